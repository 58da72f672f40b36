#include "game/ui/hud/wanted_screen.h"

#include "engine/feedback/feedback.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/map/above_map.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/screen_row.h"
#include "game/ui/widgets/sparks.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

constexpr float kStarSize = 80;

const ScreenRow<WantedScreen> row("WantedScreen", [](scene::GamePlayHandler& game, WantedScreen& self) {
  self.Init(*game.Machine, *game.MiniMapModule);
});

}  // namespace

WantedScreen& WantedScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<WantedScreen>();
  self._stars.resize(state::WantedState::MaxLevel);
  auto stars = make::Row(0).Named("Stars");
  for (size_t i = 0; i < self._stars.size(); ++i) {
    auto lit = make::Icon("hud/star_lit", kStarSize)
                   .Named("Star" + std::to_string(i + 1))
                   .Center()
                   .Keep(self._stars[i]);
    stars.Add(make::Icon("hud/star_dim", kStarSize).Named("Slot").With(lit));
  }
  stars.Add(make::Element("Sparks")
                .Size(0, 0)
                .At(Place::Left)
                .Component<Sparks>()
                .Tint("accent")
                .Keep(self._starsParticle));
  auto bar = [](Bar& parts, const char* name, const char* icon, const char* color, core::WordIDs word) {
    return pieces::Gauge(name, icon, color, 520, 36)
        .With(pieces::Word(word, "hud small").Fill({64, -4, 16, -4}).Align(Place::Center).OneLine(14))
        .Keep(parts.progress)
        .Keep(parts.container);
  };
  make::Screen("Wanted", core::CanvasOrder::kDisplay)
      .Keep(self._screenCanvas)
      .With(core::ScreenPlan::kStars(make::Column(0))
                .Component<core::KeepsMarkersOff>()
                .With(stars,
                      bar(self._arrest, "Arrest", "hud/handcuffs", "police", core::WordIDs::wanted_arrest)
                          .Do([](engine::Node& node) {
                            node.AddComponent<AniAutoPlayer>(shows::Pulse(node, 1.1f, 0.4f));
                          })
                          .Component<engine::FeedbackPlayer>(std::string("ui/arrest_near"))
                          .Keep(self._arrestTick),
                      bar(self._escaping, "Escaping", "eye", "confirm", core::WordIDs::wanted_escape)))
      .Build(node);
  for (auto& star : self._stars) star->SetEnabled(false);
  self._screenCanvas->SetEnabled(false);
  return self;
}

void WantedScreen::Init(state::GameMachine& gameMachine, map::MiniMapModule& miniMap) {
  _state = gameMachine.WantedState;
  map::KeepAboveMap(*_screenCanvas, miniMap);
}

void WantedScreen::AddListeners() {
  _listening.Add(_state->OnEnterStateEvent, this, &WantedScreen::OnEntered);
  _listening.Add(_state->OnExitStateEvent, [this] { _screenCanvas->SetEnabled(false); });
  _listening.Add(_state->OnLevelUpdated, this, &WantedScreen::OnLevelUpdated);
  auto follow = [this](Bar& bar, engine::Event<>& entered, engine::Event<>& left,
                       engine::Event<float>& updated) {
    _listening.Add(entered, [&bar] { bar.container->SetActive(true); });
    _listening.Add(left, [&bar] { bar.container->SetActive(false); });
    _listening.Add(updated, [&bar](float share) { bar.progress->SetValue(share); });
  };
  follow(_arrest, _state->OnEnterArrestZoneEvent, _state->OnExitArrestZoneEvent,
         _state->OnArrestPercentUpdatedEvent);
  _listening.Add(_state->OnArrestPercentUpdatedEvent, this, &WantedScreen::OnArrestUpdated);
  follow(_escaping, _state->OnEnterVanishZoneEvent, _state->OnExitVanishZoneEvent,
         _state->OnVanishPercentUpdatedEvent);
}

void WantedScreen::OnEntered() {
  for (auto& star : _stars) {
    star->GetNode().SetLocalScale(engine::Vec3::One());
    star->GetBox().SetPosition({});
  }
  for (Bar* bar : {&_escaping, &_arrest}) {
    bar->container->SetActive(false);
    bar->progress->SetValue(0);
  }
  _screenCanvas->SetEnabled(true);
}

void WantedScreen::OnLevelUpdated(int level) {
  for (size_t i = 0; i < _stars.size(); ++i) {
    bool lit = int(i) < level;
    if (_stars[i]->IsEnabled() == lit) continue;
    _stars[i]->SetEnabled(lit);
    if (lit) Celebrate(i);
  }
}

// He may be looking at the road: he hears it too, about once a second.
void WantedScreen::OnArrestUpdated(float share) {
  constexpr float kTicks = 8;
  const int ticks = share > 0 ? 1 + int(share * kTicks) : 0;
  if (std::exchange(_ticks, ticks) < ticks && _arrestTick->IsActive()) _arrestTick->PlayFeedbacks();
}

void WantedScreen::Celebrate(size_t star) {
  _starsParticle->GetBox().SetPosition({(float(star) + 0.5f) * kStarSize, 0});
  if (!IsActive()) return;
  _starsParticle->Play();
  engine::TweenLocalScale(_stars[star]->GetNode(), engine::Vec3::One(), {starEffectScale, starEffectScale, 1},
                          {.duration = starEffectDuration, .ease = engine::ease::Wobble});
}

}  // namespace ui
