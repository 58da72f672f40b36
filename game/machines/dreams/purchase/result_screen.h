/*
 * Separates the view, which holds the widgets and fills in one vehicle, from the screen that owns
 * the window's life. The screen counts as open from Show to Close, also while the view is loading,
 * so _view can be empty although IsOpened is true. The coroutines are static and take Refs,
 * because the screen or the view may be gone when they resume.
 */
#pragma once
// His dream has come true: its picture, and a button that has it brought to him at once.

#include <memory>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/machines/dreams/inspection/inspection_session.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine
namespace vehicles {
class ManualSpawnerController;
}

namespace machines {

class DreamMachineResultView : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> name;
  engine::Ref<engine::Button> doneButton, spawnButton;
  void SetVehicle(const state::ItemObject& vehicle);

 private:
  core::IconScope _icons{"DreamResult"};
};

class DreamMachineResultScreen : public engine::Tracked {
 public:
  DreamMachineResultScreen(core::TemplateReference view, const DreamMachineInterruptions& interruptions,
                           state::InventoryMachine& inventory, const state::InventoryMapperProvider& mapper,
                           vehicles::ManualSpawnerController& spawner, player::PlayerHandler& player);
  // Gives back the pause and the protection if the window is still open, and raises OnClosedEvent
  // in that case.
  ~DreamMachineResultScreen() { Close(); }

  engine::Event<> OnClosedEvent;
  bool IsOpened() const { return _creator != nullptr; }
  // Ignored while a window is open. Only the address is kept, so the vehicle must live at least
  // until Close.
  void Show(const state::ItemObject& vehicle);
  void Close();

 private:
  using Creator = core::LocalAssetReferenceCreator<DreamMachineResultView>;
  static engine::Task<> ShowAsync(engine::Ref<DreamMachineResultScreen> self,
                                  std::shared_ptr<Creator> creator);
  static engine::Task<> Spawn(engine::Ref<DreamMachineResultScreen> self, core::UnitSettings* unit,
                              engine::Ref<DreamMachineResultView> view);
  void RequestSpawn();
  void TellItFailed();

  const core::TemplateReference _reference;
  const DreamMachineInterruptions _interruptions;
  state::InventoryMachine& _inventory;
  const state::InventoryMapperProvider& _mapper;
  vehicles::ManualSpawnerController& _spawner;
  player::PlayerHandler& _player;
  // New for each opening and null when closed. It is shared with ShowAsync, so a loading can
  // finish after Close.
  std::shared_ptr<Creator> _creator;
  engine::Ref<DreamMachineResultView> _view;
  const state::ItemObject* _vehicle = nullptr;
  core::WindowHold _hold;
  core::Subscriptions _listening;
};

}  // namespace machines
