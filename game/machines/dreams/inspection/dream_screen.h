#pragma once
// What choosing a dream and selling for one share: a row of cards below, the podium above it, and a camera that a finger
// turns. dream_screen_view.cpp builds the view.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Box;
class Button;
class Label;
}  // namespace engine
namespace core {
class ItemCardView;
class PriceButtonView;
class YesNoDialog;
}  // namespace core
namespace ui {
class UniteSwipeController;
}

namespace machines {

class DreamMachineInspectionSession;
class DreamMachinePodiumView;

class DreamMachineScreenView : public engine::Component {
 public:
  engine::Ref<engine::Box> panel;
  engine::Ref<engine::Node> content;  // of the cards
  engine::Ref<engine::Label> description, message, emptyShelf;
  engine::Ref<engine::Button> closeButton, retryButton;
  engine::Ref<core::PriceButtonView> actButton;
  engine::Ref<ui::UniteSwipeController> orbitInput;
  engine::Event<> OnFrameEvent;

  core::ItemCardView& AddCard(const state::ItemObject& vehicle, engine::Color color);
  void ClearCards();
  // The share of the screen's height that the panel covers.
  float PanelScreenFraction() const;
  void OnUpdate() override { OnFrameEvent(); }

 private:
  core::IconScope _icons{"DreamVehicles"};
};

class DreamMachineScreen : public engine::Tracked {
 public:
  DreamMachineScreen(core::TemplateReference view, std::unique_ptr<DreamMachineInspectionSession> session);
  virtual ~DreamMachineScreen();
  bool IsBusy() const { return _creator != nullptr; }  // open, or about to be
  void Open(DreamMachinePodiumView& podium);
  void Close();

 protected:
  virtual bool CanShow() const = 0;
  virtual void Initialize() = 0;  // the view stands
  virtual void Release() = 0;     // it is about to go
  virtual void Tick() = 0;        // each frame
  void ListenToInventory(state::InventoryMachine& inventory, const std::function<void()>& onChange);
  void DropQuestion();

  engine::Ref<DreamMachineScreenView> View;
  engine::Ref<DreamMachinePodiumView> Podium;
  const std::unique_ptr<DreamMachineInspectionSession> Session;
  core::Subscriptions Listening;  // ends with the view
  std::string CloseReason;        // for the reports; empty: none is told
  engine::Ref<core::YesNoDialog> Question;

 private:
  using Creator = core::LocalAssetReferenceCreator<DreamMachineScreenView>;
  static engine::Task<> OpenAsync(engine::Ref<DreamMachineScreen> self, std::shared_ptr<Creator> creator);
  void OnFrame();

  const core::TemplateReference _reference;
  std::shared_ptr<Creator> _creator;
  bool _isOpened = false;
};

}  // namespace machines
