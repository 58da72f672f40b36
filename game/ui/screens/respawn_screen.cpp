#include "game/ui/screens/respawn_screen.h"

#include "engine/engine.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;

const ScreenRow<RespawnScreen> row("RespawnScreen", [](scene::GamePlayHandler& game, RespawnScreen& self) {
  self.Init({*game.PaycheckHandler, *game.PlayerMachine, *game.EventMachine, *game.PlayerHandler});
});

}  // namespace

RespawnScreen& RespawnScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<RespawnScreen>();
  auto variation = [&self](Variation& parts, const char* name, const char* icon, WordIDs goOn,
                           WordIDs offer) {
    auto respawn = make::Column(16)
                       .Keep(parts.offer)
                       .With(pieces::Word(offer, "muted").Align(engine::Place::Center),
                             pieces::WordButton("Respawn", WordIDs::respawn_button, "advert", "film")
                                 .OnClick(&self, &RespawnScreen::OnRespawnClicked));
    return make::Panel("Choice", "window")
        .Component<core::NewToFingers>()
        .At(engine::Place::Bottom, 0, 64)
        .MinSize(520, 0)
        .Pad(24)
        .Gap(16)
        .Keep(parts.panel)
        .With(respawn,
              core::WithKey(pieces::WordButton(name, goOn, "primary", icon)
                                .OnClick(&self, &RespawnScreen::OnVariationClicked),
                            "AcceptCall"),
              make::Bar("Progress")
                  .Height(12)
                  .Do([](engine::Node& bar) { bar.Require<engine::Box>().fitsWidth = true; })
                  .Keep(parts.progress));
  };
  make::Screen("RespawnOffer", core::CanvasOrder::kRespawn)
      .Keep(self._canvas)
      .Component<core::FreesCursor>()
      .With(variation(self._hospital, "ToHospital", "hud/cross", WordIDs::respawn_to_hospital,
                      WordIDs::respawn_offer_hospital),
            variation(self._prison, "ToPrison", "hud/handcuffs", WordIDs::respawn_to_prison,
                      WordIDs::respawn_offer_prison))
      .Build(node);
  self.SetShown(false);
  return self;
}

void RespawnScreen::ShowScreen(bool prison) {
  if (!core::ConfigProvider::Config->ShowRespawnScreen) return;
  _isPrison = prison;
  _isRespawnClicked = _isRewardShowed = false;
  Variation& shown = prison ? _prison : _hospital;
  (prison ? _hospital : _prison).panel->SetActive(false);
  shown.offer->SetActive(_links->paycheck.IsDiscountAvailable());
  engine::ShowElement(*shown.panel);
  _autoAcceptTween.Stop();
  _autoAcceptTween =
      engine::TheTweens().Float(this, 0, 1, [&shown](float share) { shown.progress->SetValue(share); },
                                {.duration = HoldDuration, .ease = engine::ease::Linear});
  SetShown(true);
}

void RespawnScreen::HideScreen() {
  SetShown(false);
  _autoAcceptTween.Stop();
}

void RespawnScreen::SetShown(bool shown) {
  _canvas->SetEnabled(shown);
  _canvas->GetNode().Require<core::FreesCursor>().SetEnabled(shown);
}

void RespawnScreen::OnRespawnClicked() {
  _isRespawnClicked = true;
  HideScreen();
  auto later = [self = engine::Ref(this)](void (RespawnScreen::*step)()) {
    return [self, step] {
      if (self) (self.Get()->*step)();
    };
  };
  _links->paycheck.ShowRewarded(std::string("respawn_") + PlaceName(), later(&RespawnScreen::OnReward),
                                later(&RespawnScreen::OnAdvertCancelled));
}

void RespawnScreen::OnReward() {
  OnRewardShowed();
  _isRewardShowed = true;
  _links->playerHandler.EnableRespawn();
  if (_isPrison) {
    _links->playerMachine.ArrestedRespawn(state::LeaveState::Escape);
  } else {
    _links->playerMachine.KilledRespawn(state::LeaveState::Escape);
  }
  _links->eventMachine.FireExitPlacementSelected("respawn_screen", PlaceName());
}

void RespawnScreen::OnAdvertCancelled() {
  _isRespawnClicked = _isRewardShowed = false;
  OnVariationButtonClicked(_isPrison);
}

void RespawnScreen::OnVariationClicked() {
  _isRespawnClicked = false;
  HideScreen();
  OnVariationButtonClicked(_isPrison);
  _links->eventMachine.FireButtonClick(PlaceName());
}

}  // namespace ui
