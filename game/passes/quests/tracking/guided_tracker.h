#pragma once
// What most trackers share: the city's services, passes that come every few seconds, and the ways to a goal.

#include <functional>

#include "engine/async/routine.h"
#include "game/core/screens/subscriptions.h"
#include "game/map/navigation/navigation_helper.h"
#include "game/map/navigation/navigator_module.h"
#include "game/minigames/mini_game_machine.h"
#include "game/passes/quests/i_quest_tracker.h"
#include "game/passes/quests/tracking/quest_context.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"

namespace passes {

template <class TRule>
class GuidedTracker : public BaseQuestTracker<TRule> {
 public:
  void StartTracking() override { Listen(); }
  void StopTracking() override {
    _listening.Clear();
    if (_routine) Game().StopCoroutine(std::exchange(_routine, {}));
  }
  void UserTargetDeactivated() override {
    _guiding.Clear();
    if (this->HasTarget() && IsLeading()) Navigator().Release();
  }

 protected:
  virtual void Listen() {}
  scene::GamePlayHandler& Game() const { return this->Context()->Game; }
  map::NavigatorModule& Navigator() const { return this->Context()->Navigator; }
  template <class... Args, class Callback>
  void On(engine::Event<Args...>& event, Callback callback) {
    _listening.Add(event, std::move(callback));
  }

  // Each so many seconds of game time, until he has done it.
  void Every(float seconds, std::function<void()> pass) {
    if (_routine) Game().StopCoroutine(std::exchange(_routine, {}));
    _routine = Game().StartCoroutine(Repeat(seconds, std::move(pass)));
  }

  // --- ways to the goal ---
  // A job may have the navigator meanwhile: its way is none of the quest's business.
  bool IsLeading() const { return Navigator().ActiveTargetId() == this->GetRuleId(); }
  void ShowWay(bool shown) {
    if (IsLeading()) shown ? Navigator().Enable() : Navigator().Disable();
  }
  // The next stretch of a way that he follows already stays put away if he has done that, and leaves him a place of
  // his own.
  void LeadTo(std::shared_ptr<map::TargetList> list) {
    list->IsKnown = IsLeading();
    list->Visible = !IsLeading() || Navigator().IsWanted();
    Navigator().Navigate(std::move(list));
  }
  void LeadToNext() {
    if (this->IsUserTarget() && IsLeading()) Navigator().NavigateNext(nullptr, false);
  }
  // At the wheel `onward` leads on; without it nothing needs to be shown there.
  void LeadToVehicle(std::function<void()> onward = nullptr) {
    auto toVehicle = [this] { LeadTo(map::NavigationHelper::GetForVehicle(this->GetRuleId())); };
    auto drive = [this, onward] { onward&& IsLeading() ? onward() : ShowWay(false); };
    state::ExplorationState& walking = Game().PlayerMachine->ExplorationState;
    _guiding.Add(walking.OnDrivingEvent, drive);
    _guiding.Add(walking.OnTryLeaveVehicleEvent,
                 [this, onward, toVehicle](auto) { onward&& IsLeading() ? toVehicle() : ShowWay(true); });
    toVehicle();
    if (walking.IsDriving()) drive();
  }
  // He is at work then, and needs no way.
  void LeadToJob(core::MiniGameType type) {
    LeadTo(map::NavigationHelper::GetForMiniGameType(this->GetRuleId(), type));
    state::BaseState* job = Game().MiniGameMachine->GetState(type);
    if (!job) return;
    _guiding.Add(job->OnEnterStateEvent, [this] { ShowWay(false); });
    _guiding.Add(job->OnExitStateEvent, [this] { ShowWay(true); });
    if (job->IsActive()) ShowWay(false);
  }

  core::Subscriptions _guiding;

 private:
  engine::Routine Repeat(float seconds, std::function<void()> pass) {
    while (!this->IsFinished()) {
      co_yield engine::Wait::Seconds(seconds);
      pass();
    }
  }

  core::Subscriptions _listening;
  engine::RoutineHandle _routine;
};

}  // namespace passes
