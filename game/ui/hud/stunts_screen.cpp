#include "game/ui/hud/stunts_screen.h"

#include <fmt/core.h>

#include "engine/feedback/feedback.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/numbers.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/screen_row.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"

namespace ui {
namespace {

namespace make = engine::make;

// Right below a message. Further down it would lie on the markers of what is ahead.
constexpr core::ScreenSpot kPlace{engine::Place::Top, 0, 324};

const ScreenRow<StuntsScreen> row("StuntsScreen", [](scene::GamePlayHandler& game, StuntsScreen& self) {
  self.Init(*game.Find<vehicles::PlayerVehicleStuntsObserver>(), *game.PaycheckHandler);
});

}  // namespace

StuntsScreen& StuntsScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<StuntsScreen>();
  engine::Ref<engine::Node> combo;
  make::Screen("Stunts", core::CanvasOrder::kDisplay)
      .With(
          kPlace(make::Column(0))
              .Component<core::BelowLasting>(true, kPlace.y)
              .Turn(3)
              .Keep(combo)
              .With(make::Text("", "hud").Named("Stunt").Align(engine::Place::Center).Keep(self._stuntsText),
                    make::Text("", "shout")
                        .Named("Score")
                        .FontSize(80)
                        .Align(engine::Place::Center)
                        .Keep(self._scoreText)))
      .Build(node);
  engine::Node& score = self._scoreText->GetNode();
  self._stuntsShow = shows::PopIn(*combo);
  self._stuntsCountUpdated = shows::Punch(score, 1.4f);
  self._stuntsComplete =
      shows::Sequence(node, {shows::Punch(score, 1.8f, 0.35f), shows::Hold(node, 1), shows::FadeOut(*combo)});
  self._stuntsFailed =
      shows::Sequence(node, {shows::Shake(*combo), shows::Hold(node, 0.4f), shows::FadeOut(*combo)});
  self._stuntsComplete->Events().onStarted.Add(&self, &StuntsScreen::OnPay);
  self._stuntsComplete->Events().onComplete.Add(&self, &StuntsScreen::ComboHidden);
  self._stuntsFailed->Events().onComplete.Add(&self, &StuntsScreen::ComboHidden);
  self._tick = node.AddComponent<engine::FeedbackPlayer>("ui/stunt_tick");
  self._paid = node.AddComponent<engine::FeedbackPlayer>("ui/stunt_paid");
  self._failed = node.AddComponent<engine::FeedbackPlayer>("ui/stunt_failed");
  self._stuntsShow->SetStartState();
  return self;
}

void StuntsScreen::Init(vehicles::PlayerVehicleStuntsObserver& observer, scene::PaycheckHandler& paycheck) {
  _observer = observer;
  _paycheck = paycheck;
}

void StuntsScreen::AddListeners() {
  _listening.Add(_observer->OnStartedEvent, [this](auto&&...) { OnStuntStarted(); });
  _listening.Add(_observer->OnCompleteEvent, this, &StuntsScreen::OnComplete);
  _listening.Add(_observer->OnCanceledEvent, [this](auto&&...) { OnCanceled(); });
  _listening.Add(_observer->OnUpdatedEvent, this, &StuntsScreen::OnUpdated);
}

void StuntsScreen::OnStuntStarted() {
  if (++_startedCount != 1 || _updateLocked) return;
  _stuntsCount = 1;
  ShowCombo();
}

void StuntsScreen::ShowCombo() {
  _scoreText->SetText("");
  _stuntsText->SetText("");
  _scoreText->color = engine::TheLook().ColorOf("accent");
  _stuntsShow->Run();
}

void StuntsScreen::OnUpdated(const vehicles::StuntData& stunt) {
  if (_updateLocked) return;
  _scoreText->SetText(fmt::format("{} x {}", core::Number(stunt.GetScore()), stunt.Count));
  _stuntsText->SetText(stunt.Title);
  if (std::exchange(_stuntsCount, stunt.Count) == stunt.Count) return;
  _stuntsCountUpdated->Run();
  _tick->PlayFeedbacks();
}

void StuntsScreen::OnComplete(const vehicles::StuntData& stunt) {
  --_startedCount;
  if (_updateLocked) return;
  _lastCompleteStunt = stunt;
  _scoreText->SetText(core::Number(stunt.GetTotalScore()));
  _stuntsText->SetText(stunt.Title);
  ShowResult(*_stuntsComplete, "money");
  if (_paycheck->GetStuntPayment(stunt) > 0) _paid->PlayFeedbacks();  // not for every hop off a kerb
}

void StuntsScreen::OnCanceled() {
  --_startedCount;
  if (_updateLocked) return;
  ShowResult(*_stuntsFailed, "danger");
  _failed->PlayFeedbacks();
}

void StuntsScreen::ShowResult(AbstractRunnable& animation, const char* color) {
  _updateLocked = true;
  _scoreText->color = engine::TheLook().ColorOf(color);
  animation.Run();
}

void StuntsScreen::ComboHidden() {
  _updateLocked = false;
  if (_startedCount > 0) ShowCombo();
}

void StuntsScreen::OnPay() { _paycheck->Pay(_lastCompleteStunt); }

}  // namespace ui
