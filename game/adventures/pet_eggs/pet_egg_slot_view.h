#pragma once

#include <functional>
#include <string>

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/world/interactables/i_menu_interactable.h"
#include "game/world/interactables/menu_entries.h"

namespace engine {
class Label;
}
namespace ui {
class WorldSign;
}

namespace adventures {

enum class PetEggSlotAction { None, Unlock, Place, Open };

// An incubator.
class PetEggSlotView : public engine::Component,
                       public world::IMenuInteractable,
                       public world::ISimpleInteraction,
                       public world::IAdInteraction {
 public:
  static constexpr int ActionsCount = 4;
  static constexpr float HopInterval = 5, HopDuration = 0.4f, HopHeight = 0.25f;     // s, s, m
  static constexpr float ShakeDuration = 1.2f, ShakeAngle = 14, ShakeFrequency = 9;  // s, degrees, a second
  static constexpr float PetShowDuration = 3.6f;  // s in which his pet stands there

  explicit PetEggSlotView(engine::Node& eggAnchor) : _eggAnchor(eggAnchor) {}

  engine::Event<PetEggSlotView&> OnInteractEvent;
  int Index = 0;

  engine::Node& EggAnchor() const { return *_eggAnchor; }
  PetEggSlotAction Action() const { return _action; }
  void Setup(int index);
  void SetTimer(const std::string& text);  // empty: none
  void SetState(PetEggSlotAction action, bool hasEgg);
  void PlayHatch(std::function<void()> onDone);

  void Init(std::string, core::MenuType) override {}
  std::string GetEventId() const override { return {}; }
  // Another one for each action, so that the menu shows a new button.
  int GetId() const override { return GetNode().ObjectId() * ActionsCount + int(_action); }
  core::MenuType GetMenuType() const override {
    return _action == PetEggSlotAction::None ? core::MenuType::None : core::MenuType::SimpleInteraction;
  }
  std::string GetButtonText() const override;
  bool IsForAd() const override { return _action == PetEggSlotAction::Unlock; }
  void Interact() override { OnInteractEvent(*this); }
  void OnUpdate() override;

 private:
  engine::Node& EntriesNode() const override { return GetNode(); }
  engine::Routine Shake(std::function<void()> onDone);
  void AddClock();
  void UpdateLook();

  engine::Ref<engine::Node> _eggAnchor;
  engine::Vec3 _anchorPosition;
  engine::Ref<ui::WorldSign> _sign;
  engine::Ref<engine::Label> _clock;  // on its plate
  engine::Ref<engine::Node> _lock, _ghost, _arrow,
      _tick;  // over a shut one; where an egg is to lie; on its plate
  std::string _timer;
  PetEggSlotAction _action = PetEggSlotAction::None;
  bool _hasEgg = false, _showsPet = false;
};

}  // namespace adventures
