#include "game/passes/quests/tracking/followed_quest.h"

#include "game/core/text/localisation.h"
#include "game/map/mini_map_module.h"
#include "game/map/navigation/navigator_module.h"
#include "game/minigames/mini_game_machine.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/quests/tracking/quest_target.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace passes {

using Self = FollowedQuest;

Self::FollowedQuest(scene::GamePlayHandler& game, DailyQuestsProvider& quests)
    : _game(game), _quests(quests) {
  const state::BaseState& roaming = game.MiniGameMachine->ExplorationState;
  _listening.Add(quests.OnActiveItemChangedEvent, [this](IQuestTracker* before, IQuestTracker*) {
    if (_isShown && before && before->IsFinished()) Raise(before);  // it goes as one that is done
    Update();
  });
  _listening.Add(game.EventMachine->OnTargetChanged, [this](story::ITargetItem*) {
    if (!_isRaising) _isShown = false;  // another's goal now
  });
  _listening.Add(game.MiniGameMachine->ExplorationState.OnEnterStateEvent, this, &Self::OnJobOver);
  _listening.Add(core::Localisation::Current().OnLanguageChanged, [this] {
    if (_isShown) Update();
  });
  // Whoever else leads him elsewhere ends it.
  _listening.Add(game.MiniMapModule->Navigator().OnTargetChanged,
                 [&quests, &roaming](map::TargetList& before, map::TargetList& now) {
                   if (roaming.IsActive()) quests.OnTargetChanged(before, now);
                 });
}

void Self::Update() {
  const QuestBundle* bundle = _quests.GetBundle();
  const IQuestTracker* quest = bundle && bundle->IsTracking() ? _quests.GetActiveTracker() : nullptr;
  const bool isStory = quest && dynamic_cast<const QuestMissionCountRule*>(&quest->GetRule());
  if (quest && !isStory) return Raise(quest);
  if (_isShown) Raise(nullptr);
  if (isStory) _game.EventMachine->FireTargetChooseDefault();  // the mission itself leads him
}

void Self::Raise(const IQuestTracker* quest) {
  _isRaising = true;
  if (quest) {
    QuestTarget target(*quest);
    _game.EventMachine->FireTargetChanged(&target);
  } else {
    _game.EventMachine->FireTargetChanged(nullptr);
  }
  _isRaising = false;
  _isShown = quest;
}

void Self::OnJobOver() {
  _quests.RecoverActiveTarget();
  Update();
}

}  // namespace passes
