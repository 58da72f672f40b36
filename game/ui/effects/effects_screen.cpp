/*
 * Answers events of the game with effects over the display. Listen connects the events: small
 * effects start at once, while wide titles go through Announce into _waitingTitles. OnUpdate
 * begins the first of them when HasRoomForTitle agrees, and keeps it in _title with its start in
 * _titleTime, so that PutOffTitle can put it back at the head of the queue. Whatever ends a Show
 * early must also hide it and count the canvas out, as its onComplete does otherwise. Init has to
 * come before any of this, since OnEnabled and OnUpdate do nothing without the links.
 */
#include "game/ui/effects/effects_screen.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/text/label.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/ln.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/screens/ui_game_handler.h"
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
  // Added here and not in OnEnabled, which may run many times: a second handler would count the
  // canvas out twice for one show.
  for (Show* show : {&_discount, &_propertyPurchased, &_missionReward, &_missionFailed}) {
    show->animation->Events().onComplete.Add(this, [this, show] {
      show->container->SetActive(false);
      DisableCanvas();
    });
  }
  // The discount begins only when its show has run to the end.
  _discount.animation->Events().onComplete.Add(this,
                                               [this] { _links->eventMachine.FireDiscountActivated(); });
  if (IsActive()) OnEnabled();
}

void EffectsScreen::OnEnabled() {
  if (!_links) return;
  // The effects below are ended without being counted out one by one, so the count as a whole is
  // set back.
  _canvas->Reset();
  _waitingTitles.clear();
  _notices->ReleaseAll();
  _quickMessages->ReleaseAll();
  for (ScreenEffect* effect : GetNode().GetBelow<ScreenEffect>(true)) effect->Abort();
  for (Show* show : {&_discount, &_propertyPurchased, &_missionReward, &_missionFailed}) {
    show->animation->Stop();
    show->container->SetActive(false);
  }
  Listen();
}

void EffectsScreen::Listen() {
  state::GameMachine& game = _links->gameMachine;
  state::EventMachine& events = _links->eventMachine;
  _listening.Add(game.ExplorationState.OnVanishedEvent, this, &EffectsScreen::OnVanished);
  _listening.Add(game.WantedState.OnEnterStateEvent, _alarm.Get(), &WantedAlarm::Play);
  _listening.Add(game.WantedState.OnLevelUpdated, [this](int level) {
    // Falling back to level 0 makes no sound.
    if (level > 0) _starCollectedFeedbacks->PlayFeedbacks();
  });
  for (auto* saved : {&_links->saveMachine.OnSaveAll, &_links->saveMachine.OnAutoSave})
    _listening.Add(*saved, _saved.Get(), &SavedMarker::Play);
  _listening.Add(events.OnFailNotify, _notices.Get(), &Notices::ShowFailure);
  _listening.Add(events.OnSuccessNotify, _notices.Get(), &Notices::ShowSuccess);
  _listening.Add(events.OnQuickMessage, _quickMessages.Get(), &QuickMessages::ShowText);
  _listening.Add(events.OnQuickMessageWithIcon, _quickMessages.Get(), &QuickMessages::ShowWithIcon);
  _listening.Add(events.OnDiscountDiamondReceived, [this] { Play(_discount); });
  _listening.Add(_links->missions.OnRaceWonEvent, this, &EffectsScreen::OnRaceWon);
  _listening.Add(_links->missions.OnClosingEvent, this, &EffectsScreen::OnMissionClosing);
  _listening.Add(_links->missions.OnFailedEvent,
                 [this](const story::IMission* mission) { OnMissionFailed(*mission); });
  _listening.Add(_links->orderRewards.OnScreenOpenedEvent, [this](auto&) { PutOffTitle(); });
  _listening.Add(_links->playerMachine.CutSceneState.OnPresentPropertyEnterEvent, [this](auto*) {
    // First the running title goes back to the queue, then the property takes its place. It
    // doesn't queue itself, but HasRoomForTitle holds the titles back while it shows.
    PutOffTitle();
    Play(_propertyPurchased);
  });
}

void EffectsScreen::EnableCanvas() { _canvas->In(); }
void EffectsScreen::DisableCanvas() { _canvas->Out(); }

void EffectsScreen::BustedEffect(std::function<void()> onComplete) {
  MakeRoomForFailure();
  _failure->Play(FailureBanner::Kind::Busted, std::move(onComplete));
}
void EffectsScreen::KilledEffect(std::function<void()> onComplete) {
  MakeRoomForFailure();
  _failure->Play(FailureBanner::Kind::Killed, std::move(onComplete));
}
void EffectsScreen::StopFailedEffect() { _failure->Abort(); }

// --- titles ---

// In a cell, a ward, a race or below the full map he has other things to read: they wait until he sees the street again.
bool EffectsScreen::HasRoomForTitle() const {
  // Alarm, saved marker, meme, notices, quick messages and discount aren't asked about: a title
  // may run beside them.
  const state::GameMachine& game = _links->gameMachine;
  return !_missionReward.container->IsActiveSelf() && !_missionFailed.container->IsActiveSelf() &&
         !_propertyPurchased.container->IsActiveSelf() && !_vanished->IsRunning() && !_failure->IsRunning() &&
         !game.ArrestedState.IsActive() && !game.KilledState.IsActive() &&
         !_links->eventMachine.HasPreparedRace() && !_links->orderRewards.IsRewardsScreenOpened() &&
         !_links->screens.IsFaded() && !core::IsGameCovered() &&
         core::TopMessage::IsFreeFor(core::TopRank::Mission);
}

void EffectsScreen::Announce(std::function<void()> title) {
  _waitingTitles.push_back(std::move(title));
  // With the way free, the title starts within this call and not a frame later. Older ones still
  // go first, as OnUpdate takes the front of the queue.
  OnUpdate();
}

void EffectsScreen::OnUpdate() {
  if (!_links) return;
  // What puts a title off here also makes HasRoomForTitle fail, so it can't start again in the
  // same call.
  if (core::IsGameCovered() || !core::TopMessage::IsFreeFor(core::TopRank::Mission)) PutOffTitle();
  if (_waitingTitles.empty() || !HasRoomForTitle()) return;
  // Kept after it has begun, because PutOffTitle may need to queue it again. The time is set
  // before the call, so that HasJustBegun is right from the first moment.
  _title = std::move(_waitingTitles.front());
  _waitingTitles.pop_front();
  _titleTime = engine::TheClock().Time();
  _title();
}

// It is shown again, unless he has had the time to read it.
void EffectsScreen::PutOffTitle() {
  constexpr float kRead = 2;  // s
  // A title begun at 10 s and covered at 11.5 s comes back later; covered at 12.5 s, it counts as
  // read and is dropped.
  const bool isRead = engine::TheClock().Time() - _titleTime >= kRead;
  for (Show* show : {&_missionReward, &_missionFailed}) {
    if (!show->container->IsActiveSelf()) continue;
    show->animation->Stop();
    show->container->SetActive(false);
    DisableCanvas();
    // At the front, so that it comes again before those that have waited behind it.
    if (!isRead) _waitingTitles.push_front(_title);
  }
  if (!_vanished->IsRunning()) return;
  _vanished->Abort();
  // Abort doesn't count the canvas out, so it is done here.
  DisableCanvas();
  if (!isRead) _waitingTitles.push_front(_title);
}

// An arrest doesn't wait.
void EffectsScreen::MakeRoomForFailure() {
  // With a start of 0 its age is the whole game time, so once that has reached two seconds
  // PutOffTitle takes the escape for read and doesn't bring it back after the arrest.
  if (_vanished->IsRunning()) _titleTime = 0;  // they have him after all
  PutOffTitle();
}

void EffectsScreen::OnVanished() {
  // A race calls the police off: that is no escape, and the countdown needs the place.
  if (_links->eventMachine.HasPreparedRace()) return;
  if (_missionReward.container->IsActiveSelf() && HasJustBegun()) return;  // it has won the mission
  // The time of the escape is taken now, but judged when the title's turn comes, which may be much
  // later. By then he may be wanted again.
  Announce([this, now = engine::TheClock().Time()] {
    // Works in both orders: an escape at 100 s and a mission won at 99.8 s or 100.3 s belong
    // together, and only the mission is told. _wonTime starts far in the past, so that the first
    // escape of a game matches nothing.
    const bool hasWon = std::fabs(_wonTime - now) < 0.5f;
    if (!hasWon && !_links->gameMachine.WantedState.IsActive()) _vanished->Play();
  });
}

// What ends a mission is told by the mission's own title.
bool EffectsScreen::HasJustBegun() const {
  constexpr float kSameMoment = 0.5f;  // s
  // Counted from the moment the title began to show, not from when it was announced.
  return engine::TheClock().Time() - _titleTime < kSameMoment;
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
  // Only the reason is copied, as the title may run when the mission itself is no longer at hand.
  Announce([this, reason = mission.GetFailReason()] {
    _missionFailReason->SetText(core::Ln::Get(reason));
    // The parent is the plate around the text; without a reason the whole plate goes.
    _missionFailReason->GetNode().Parent()->SetActive(reason != core::kEmptyWord);
    Play(_missionFailed);
  });
}

void EffectsScreen::OnRaceWon(float secondsLeft) {
  const std::string time = core::Strings::GetRemainingTimeMS(secondsLeft);
  Announce([this, left = core::Ln::Get(core::WordIDs::banner_time_left, time)] {
    // Races and missions share one banner, so each sets the title and all three parts of the
    // plate, whatever the other has left there.
    _wonTitle->SetWord(core::WordIDs::victory_title);
    _raceTime->SetText(left);
    _raceTime->GetNode().Parent()->SetActive(true);
    _missionRewardsWidget->GetNode().SetActive(false);
    _missionClosingRewardContainer->SetActive(false);
    Play(_missionReward);
  });
}

void EffectsScreen::OnMissionClosing(int missionIndex, const story::MissionReward& reward) {
  _wonTime = engine::TheClock().Time();
  // An escape already on show is cut off here; one that still waits finds out by _wonTime when its
  // turn comes.
  if (_vanished->IsRunning() && HasJustBegun()) {  // the escape was the mission's last step
    _vanished->Abort();
    DisableCanvas();
  }
  Announce([this, reward] {
    _wonTitle->SetWord(core::WordIDs::banner_mission_won);
    _raceTime->GetNode().Parent()->SetActive(false);
    _missionRewardsWidget->GetNode().SetActive(!reward.IsEmpty());
    _missionClosingRewardContainer->SetActive(reward.IsEmpty());
    _missionRewardsWidget->SetRewardMoney(reward.amount);
    _missionRewardsWidget->SetRewardToken(_links->progression.GetTokens(reward.tokens));
    Play(_missionReward);
  });
  // Not at the end of the show: neither the next mission nor leaving the game can lose it.
  OnMissionClosingPayReward(missionIndex, reward);
}

// Kept out of the title's function on purpose: a title that is put off runs again, and would pay a
// second time.
void EffectsScreen::OnMissionClosingPayReward(int missionIndex, const story::MissionReward& reward) {
  if (reward.IsEmpty()) return;
  _links->paycheck.AddMissionReward(missionIndex, reward.amount,
                                    _links->progression.GetTokens(reward.tokens));
}

}  // namespace ui
