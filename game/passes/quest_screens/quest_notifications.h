#pragma once
// Short messages over the street: new quests, rewards that wait, an upgrade within reach. Each has one button that leads
// there. SbpDqScreen shows them one after the other; what has lost its point by then is never shown.

#include <functional>
#include <string>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/data/enum.h"
#include "game/core/assets/icon_scope.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace shop {
class GiftPickupItem;
}

namespace passes {

class PassDataProvider;

ENGINE_ENUM(NotificationType, None, Quests, Levels, Progression);

struct DailyQuestMessage {
  std::string text, action;  // the second is its button's
  std::string key;           // an input action that presses it
  std::function<void()> onClick;
};

class BaseNotificationPresenter : public engine::Tracked {
 public:
  struct Reward {
    core::IconSource icon;
    std::string sprite;  // in place of the icon
    std::string count;
  };

  BaseNotificationPresenter(NotificationType type, std::string placement, DailyQuestMessage message)
      : _type(type), _placement(std::move(placement)), _message(std::move(message)) {}
  virtual ~BaseNotificationPresenter() { _fading.Stop(); }

  virtual bool IsValid() const { return true; }  // it still has a point
  virtual std::vector<Reward> GetRewards() const { return {}; }
  NotificationType GetNotificationType() const { return _type; }
  const std::string& GetPlacement() const { return _placement; }
  bool IsActive() const { return bool(_plate); }
  bool IsFinished() const { return _isFinished; }

  // In seconds; then it fades and is finished.
  void Show(engine::Node& list, core::IconScope& icons, float lifetime, float hideDuration);
  void PutOff();  // as if it had not been shown yet
  void Stop();    // at once

 private:
  const NotificationType _type;
  const std::string _placement;
  const DailyQuestMessage _message;
  engine::Ref<engine::Node> _plate;
  engine::Tween _fading;
  bool _isFinished = false;
};

// Finished quests whose rewards wait.
class TrackersNotificationPresenter : public BaseNotificationPresenter {
 public:
  TrackersNotificationPresenter(std::string placement, DailyQuestMessage message,
                                std::vector<QuestPtr> quests)
      : BaseNotificationPresenter(NotificationType::Quests, std::move(placement), std::move(message)),
        _trackers(std::move(quests)) {}
  bool IsValid() const override;
  std::vector<Reward> GetRewards() const override;  // all of them together

 private:
  const std::vector<QuestPtr> _trackers;
};

// Rewards of a pass's levels.
class SbpNotificationPresenter : public BaseNotificationPresenter {
 public:
  using Gifts = std::vector<const shop::GiftPickupItem*>;
  SbpNotificationPresenter(std::string placement, DailyQuestMessage message, const PassDataProvider& data,
                           Gifts gifts)
      : BaseNotificationPresenter(NotificationType::Levels, std::move(placement), std::move(message)),
        _data(data),
        _gifts(std::move(gifts)) {}
  bool IsValid() const override;
  std::vector<Reward> GetRewards() const override;

 private:
  const PassDataProvider& _data;
  const Gifts _gifts;
};

}  // namespace passes
