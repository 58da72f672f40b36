#pragma once
// A podium of the dream machine: a covered car and a hopping question mark until he has chosen, then his dream, its name
// and how far the money goes. It offers one action, which changes with the dream's state. dream_podium_template.cpp
// builds it.

#include <functional>
#include <string>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_economy.h"
#include "game/world/interactables/i_menu_interactable.h"
#include "game/world/interactables/menu_entries.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace machines {

struct DreamMachineVehicleEntry;

ENGINE_ENUM(DreamMachineAction, None, Select, TradeIn, Purchase, Retry);

struct DreamMachinePodiumState {
  bool Visible = false, HasTarget = false;
  const DreamMachineVehicleEntry* Entry = nullptr;  // of the dream
  int FixedPrice = 0;
  DreamMachineProgress Progress;
  DreamMachineAction Action = DreamMachineAction::None;
};

// The bar under the name; it counts to a new amount.
class DreamMachineProgressDisplay {
 public:
  engine::Ref<engine::Slider> bar;
  engine::Ref<engine::Label> text;
  void SetState(const DreamMachinePodiumState& state);
  void SetAmount(float amount);
  void Reset();

 private:
  engine::Tween _counting;
  const DreamMachineVehicleEntry* _entry = nullptr;
  int _price = 0, _target = 0;
  float _amount = 0;
};

class DreamMachinePodiumView : public engine::Component,
                               public world::IMenuInteractable,
                               public world::ISimpleInteraction,
                               public world::ISoftPriceInteraction {
 public:
  static constexpr float HopInterval = 3, HopDuration = 0.6f, HopHeight = 0.35f;  // seconds, seconds, metres
  static constexpr float ModelClearance = 0.3f;  // metres from the model to the sign

  // What the template holds.
  engine::Ref<engine::Node> header, questionMark, cover, modelAnchor, progressRoot;
  engine::Ref<engine::Label> title, modelName;
  engine::Ref<engine::FeedbackPlayer> clickFeedback;
  DreamMachineProgressDisplay progress;
  // Of the camera that looks at the dream: yaw from the podium's and pitch, in degrees.
  engine::Vec2 inspectionOrbit{-65, 35};
  float inspectionDistanceScale = 1, inspectionVerticalOffset = 0;

  void Initialize(std::function<void(DreamMachinePodiumView&)> onAction) { _onAction = std::move(onAction); }
  void SetState(const DreamMachinePodiumState& state);
  void SetModelBounds(const engine::Bounds& bounds, std::vector<engine::Bounds> parts);
  void SetModelState(bool ready, bool failed);
  // Shows another vehicle for as long as he chooses; without bounds it is still loading.
  void SetPreview(bool previewing, const std::string& name = {}, const engine::Bounds& bounds = {});
  void SetInspection(bool inspecting);
  void Release();

  engine::Event<> OnFrameEvent;
  const engine::Bounds& ModelBounds() const { return _bounds; }
  const std::vector<engine::Bounds>& ModelParts() const { return _parts; }
  bool IsPreviewing() const { return _previewing; }
  DreamMachineAction Action() const { return _action; }
  engine::Vec3 InspectionTitlePosition() const;
  engine::Vec2 InspectionOrbit() const;
  float HeaderWorldHeight() const;  // with the room below it, in metres

  void Init(std::string, core::MenuType) override {}
  std::string GetEventId() const override { return "dream_machine"; }
  int GetId() const override { return (GetNode().ObjectId() * 397) ^ _revision; }
  core::MenuType GetMenuType() const override;
  std::string GetButtonText() const override { return _label; }
  bool ShowsSoftPrice() const override { return _action == DreamMachineAction::Purchase; }
  void Interact() override;

  void OnCreated() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  engine::Node& EntriesNode() const override { return GetNode(); }
  void Refresh();
  void PlaceHeader(const engine::Bounds& bounds);
  DreamMachineAction FindAction() const;
  std::string LabelOf(DreamMachineAction action) const;
  std::string NameLine() const;

  std::function<void(DreamMachinePodiumView&)> _onAction;
  DreamMachinePodiumState _state;
  engine::Bounds _bounds, _previewBounds;
  std::vector<engine::Bounds> _parts;
  engine::Vec3 _markRest, _headerRest;
  float _hopTime = 0;
  bool _ready = false, _failed = false, _inspecting = false, _previewing = false;
  std::string _previewName, _label;
  DreamMachineAction _action = DreamMachineAction::None;
  int _revision = 0;
};

}  // namespace machines
