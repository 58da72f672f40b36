#pragma once
// Answers a press on something locked with a small note above it: the level that unlocks it. One at a time.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace profile {
struct ProfileLevelingFeaturePopupData;
}

namespace ui {

class ProfileLevelingScreen : public engine::Component {
 public:
  static constexpr float kGrowSeconds = 0.2f, kHoldSeconds = 2, kShrinkSeconds = 0.3f;
  engine::Vec2 popupOffset{0, 96};

  static ProfileLevelingScreen& Build(engine::Node& node);
  void Init(state::EventMachine& eventMachine) { _eventMachine = &eventMachine; }
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void OnFeatureBlocked(const profile::ProfileLevelingFeaturePopupData& data);

  state::EventMachine* _eventMachine = nullptr;
  engine::Ref<engine::Node> _popupsAnchor, _item;
  core::Subscriptions _listening;
};

}  // namespace ui
