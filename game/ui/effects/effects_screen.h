#pragma once
// Plays short shows over the display when things happen: alarm, banners, notices, the end of a mission. It
// listens by itself, and is in no group of screens, so that it hears everything.

#include <deque>
#include <functional>
#include <optional>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/story/missions/mission_reward.h"

namespace core {
class LocalisedText;
}
namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine
namespace minigames {
class MiniGameHandler;
}
namespace scene {
class PaycheckHandler;
class UIGameHandler;
}  // namespace scene
namespace state {
class GameMachine;
class PlayerMachine;
}  // namespace state
namespace story {
class IMission;
class MissionsHandler;
}  // namespace story

namespace ui {

class AbstractRunnable;
class CanvasCounter;
class FailureBanner;
class MemePicture;
class Notices;
class QuickMessages;
class SavedMarker;
class SimpleRewardsWidget;
class VanishedBanner;
class WantedAlarm;

class EffectsScreen : public engine::Component {
 public:
  struct Links {
    state::GameMachine& gameMachine;
    state::PlayerMachine& playerMachine;
    state::SaveMachine& saveMachine;
    state::EventMachine& eventMachine;
    story::MissionsHandler& missions;
    scene::PaycheckHandler& paycheck;
    pets::ProgressionProvider& progression;
    const scene::UIGameHandler& screens;
    minigames::MiniGameHandler& orderRewards;
  };

  static EffectsScreen& Build(engine::Node& node);
  void Init(Links links);

  // `onComplete` comes while the banner is still seen: the time to cover the screen.
  void BustedEffect(std::function<void()> onComplete = nullptr);
  void KilledEffect(std::function<void()> onComplete = nullptr);
  // Its callback never comes. Call DisableCanvas afterwards.
  void StopFailedEffect();
  // Count one effect in or out; the canvas is on while there is any.
  void EnableCanvas();
  void DisableCanvas();

  void OnMemeEffect(core::MemeInfo* meme);

  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  // A ready-made animation of a part that is hidden otherwise.
  struct Show {
    engine::Ref<engine::Node> container;
    engine::Ref<AbstractRunnable> animation;
    engine::Ref<engine::FeedbackPlayer> feedbacks;
  };
  void Listen();
  void Play(Show& show);
  // Titles as wide as the screen take turns, and none of them is lost.
  void Announce(std::function<void()> title);
  bool HasRoomForTitle() const;
  bool HasJustBegun() const;
  void PutOffTitle();
  void MakeRoomForFailure();
  void OnVanished();
  void OnMissionFailed(const story::IMission& mission);
  void OnRaceWon(float secondsLeft);
  void OnMissionClosing(int missionIndex, const story::MissionReward& reward);
  void OnMissionClosingPayReward(int missionIndex, const story::MissionReward& reward);

  std::optional<Links> _links;
  std::function<void()> _title;  // the last that was begun
  float _titleTime = 0;          // game time at which that was
  float _wonTime = -1e9f;        // of the last mission; game time
  std::deque<std::function<void()>> _waitingTitles;
  core::Subscriptions _listening;
  engine::Ref<CanvasCounter> _canvas;
  engine::Ref<engine::FeedbackPlayer> _starCollectedFeedbacks;
  engine::Ref<WantedAlarm> _alarm;
  engine::Ref<VanishedBanner> _vanished;
  engine::Ref<FailureBanner> _failure;
  engine::Ref<SavedMarker> _saved;
  engine::Ref<MemePicture> _meme;
  engine::Ref<Notices> _notices;
  engine::Ref<QuickMessages> _quickMessages;
  Show _discount, _propertyPurchased, _missionReward, _missionFailed;
  engine::Ref<SimpleRewardsWidget> _missionRewardsWidget;
  engine::Ref<engine::Label> _missionFailReason, _raceTime;
  engine::Ref<core::LocalisedText> _wonTitle;
  engine::Ref<engine::Node> _missionClosingRewardContainer;  // in place of an empty reward
};

}  // namespace ui
