#include "game/ui/effects/effects_screen.h"

#include "engine/feedback/feedback.h"
#include "engine/ui/text/label.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/pets/progression_provider.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/ui/effects/banners.h"
#include "game/ui/effects/messages.h"
#include "game/ui/widgets/reward_widgets.h"

namespace ui {

void EffectsScreen::Init(Links links) {
  _links.emplace(links);
  for (Show* show : {&_discount, &_propertyPurchased, &_missionReward, &_missionFailed, &_autoSave}) {
    show->animation->Events().onComplete.Add(this, [this, show] {
      show->container->SetActive(false);
      DisableCanvas();
    });
  }
  _discount.animation->Events().onComplete.Add(this,
                                               [this] { _links->eventMachine.FireDiscountActivated(); });
  if (IsActive()) OnEnabled();
}

void EffectsScreen::OnEnabled() {
  if (!_links) return;
  _canvas->Reset();
  _notices->ReleaseAll();
  _quickMessages->ReleaseAll();
  for (ScreenEffect* effect : GetNode().GetBelow<ScreenEffect>(true)) effect->Abort();
  for (Show* show : {&_discount, &_propertyPurchased, &_missionReward, &_missionFailed, &_autoSave}) {
    show->animation->Stop();
    show->container->SetActive(false);
  }
  Listen();
}

void EffectsScreen::Listen() {
  state::GameMachine& game = _links->gameMachine;
  state::EventMachine& events = _links->eventMachine;
  _listening.Add(game.ExplorationState.OnVanishedEvent, [this] {
    // A race calls the police off: that is no escape, and the countdown needs the place. So does a mission's reward.
    if (!_links->eventMachine.HasPreparedRace() && !_missionReward.container->IsActiveSelf())
      _vanished->Play();
  });
  _listening.Add(game.WantedState.OnEnterStateEvent, _alarm.Get(), &WantedAlarm::Play);
  _listening.Add(game.WantedState.OnLevelUpdated, [this](int level) {
    if (level > 0) _starCollectedFeedbacks->PlayFeedbacks();
  });
  _listening.Add(_links->saveMachine.OnSaveAll, _saved.Get(), &SavedMarker::Play);
  _listening.Add(_links->saveMachine.OnAutoSave, [this] { Play(_autoSave); });
  _listening.Add(events.OnFailNotify, _notices.Get(), &Notices::ShowFailure);
  _listening.Add(events.OnSuccessNotify, _notices.Get(), &Notices::ShowSuccess);
  _listening.Add(events.OnQuickMessage, _quickMessages.Get(), &QuickMessages::ShowText);
  _listening.Add(events.OnQuickMessageWithIcon, _quickMessages.Get(), &QuickMessages::ShowWithIcon);
  _listening.Add(events.OnDiscountDiamondReceived, [this] { Play(_discount); });
  _listening.Add(_links->missions.OnClosingEvent, this, &EffectsScreen::OnMissionClosing);
  _listening.Add(_links->missions.OnFailedEvent,
                 [this](const story::IMission* mission) { OnMissionFailed(*mission); });
  _listening.Add(_links->playerMachine.CutSceneState.OnPresentPropertyEnterEvent,
                 [this](auto*) { Play(_propertyPurchased); });
}

void EffectsScreen::EnableCanvas() { _canvas->In(); }
void EffectsScreen::DisableCanvas() { _canvas->Out(); }

void EffectsScreen::BustedEffect(std::function<void()> onComplete) {
  EndMissionReward();
  _failure->Play(FailureBanner::Kind::Busted, std::move(onComplete));
}
void EffectsScreen::KilledEffect(std::function<void()> onComplete) {
  EndMissionReward();
  _failure->Play(FailureBanner::Kind::Killed, std::move(onComplete));
}
void EffectsScreen::StopFailedEffect() { _failure->Abort(); }

// The two banners have one place. The reward is paid already.
void EffectsScreen::EndMissionReward() {
  if (!_missionReward.container->IsActiveSelf()) return;
  _missionReward.animation->Stop();
  _missionReward.container->SetActive(false);
  DisableCanvas();
}

void EffectsScreen::OnMemeEffect(core::MemeInfo* meme) {
  if (meme) _meme->Play(meme->memeImage);
}

// One that is still running starts afresh, and counts once.
void EffectsScreen::Play(Show& show) {
  if (!show.container->IsActiveSelf()) EnableCanvas();
  show.container->SetActive(true);
  AniShorts::Restart(*show.animation);
  if (show.feedbacks) show.feedbacks->PlayFeedbacks();
}

void EffectsScreen::OnMissionFailed(const story::IMission& mission) {
  // A mission's time may run out during a race, and he would think that the race is lost.
  if (_links->eventMachine.HasPreparedRace()) return;
  const core::WordIDs reason = mission.GetFailReason();
  _missionFailReason->SetText(core::Ln::Get(reason));
  _missionFailReason->GetNode().Parent()->SetActive(reason != core::kEmptyWord);
  Play(_missionFailed);
}

void EffectsScreen::OnMissionClosing(int missionIndex, const story::MissionReward& reward) {
  _missionRewardsWidget->GetNode().SetActive(!reward.IsEmpty());
  _missionClosingRewardContainer->SetActive(reward.IsEmpty());
  _missionRewardsWidget->SetRewardMoney(reward.amount);
  _missionRewardsWidget->SetRewardToken(_links->progression.GetTokens(reward.tokens));
  if (_vanished->IsRunning()) {  // the escape was the mission's last step
    _vanished->Abort();
    DisableCanvas();
  }
  Play(_missionReward);
  // At the start of the show: neither the next mission nor leaving the game can lose it.
  OnMissionClosingPayReward(missionIndex, reward);
}

void EffectsScreen::OnMissionClosingPayReward(int missionIndex, const story::MissionReward& reward) {
  if (reward.IsEmpty()) return;
  _links->paycheck.AddMissionReward(missionIndex, reward.amount,
                                    _links->progression.GetTokens(reward.tokens));
}

}  // namespace ui
