/*
 * Puts a search circle on the map near a locked card and keeps it until that card is picked, the
 * time runs out or the player has no body. The provider's events start it or end it early; in
 * between a worker runs ProcessHint, which sends out the time left. The zone node's active flag is
 * also the state that IsShown reads. Init must come before the first hint, which needs the player
 * and the arrow. The scene part at the end makes the circle and the table of places that the
 * controller works on.
 */
#include "game/profile/cards/memes_hint_controller.h"

#include <limits>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/start/provider_container.h"
#include "game/map/navigation/mission_arrow_module.h"
#include "game/map/targets/radar_target.h"
#include "game/player/player_handler.h"
#include "game/profile/memes_provider.h"
#include "game/profile/profile_configs.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/items.h"
#include "game/world/city/city.h"

namespace profile {

using engine::Node;
using engine::Vec3;

MemesHintController::MemesHintController(core::ICoroutineHandler& host, MemesProvider& memes,
                                         MemesHintBindings& scene)
    : _memes(memes), _scene(scene), _hintWorker(&host, memes.GetData().hintWorker) {
  // Twice the radius, so that the icon spans the whole circle: a radius of 50 gives a size of 100.
  _scene.hintIcon->SetSize(2 * memes.GetData().hintRadius);
  _hintWorker.SetProcessCallback([this] {
    ProcessHint();
    return engine::Routine();
  });
}

void MemesHintController::Init(player::PlayerHandler& player, map::MissionArrowModule& arrow) {
  _player = &player, _arrow = &arrow;
}
void MemesHintController::AddListeners() {
  _listening.Add(_memes.OnMemeShowHintEvent, this, &MemesHintController::OnShowHint);
  _listening.Add(_memes.OnMemeCardPickedEvent, this, &MemesHintController::OnPicked);
}
void MemesHintController::RemoveListeners() {
  _listening.Clear();
  _hintWorker.Stop();
}

// One is as good as another, so he is sent to the nearest.
void MemesHintController::OnShowHint(state::NonConsumableObject* card) {
  // A card without a place in this scene counts as infinitely far, and so does every card while
  // the player has no body.
  auto away = [this](state::NonConsumableObject* each) {
    auto spot = _scene.cards.find(each->Key());
    const Node* body = _player->GetMovingTransform();
    return spot != _scene.cards.end() && body ? Vec3::Distance(body->Position(), spot->second)
                                              : std::numeric_limits<float>::infinity();
  };
  // With the given card at 80 and two locked ones at 55 and 30, the last wins. The comparison is
  // strict, so on a tie, also between infinities, the earlier choice stays.
  for (auto* other : _memes.GetLockedCards()) {
    if (away(other) < away(card)) card = other;
  }
  // The choice can still lack a place when nothing could be measured. Then a hint that is already
  // shown goes on untouched.
  auto spot = _scene.cards.find(card->Key());
  if (spot == _scene.cards.end()) return;
  SetPoint(spot->second);
  _lastCard = card;
  _startTime = engine::TheClock().Time();
  // A running worker is kept: the new start time alone gives the new hint its full duration.
  if (!_hintWorker.IsActive()) _hintWorker.Start();
}

// Somewhere near it, so that there is something to look for.
void MemesHintController::SetPoint(Vec3 spot) {
  const MemesData& data = _memes.GetData();
  // With a radius of 60 and an offset of 0.5 the random point is scaled by 30. It shifts the
  // circle over the ground only, as its y goes into z and the height stays that of the card.
  const engine::Vec2 shift = engine::TheRandom().InsideCircle() * (data.hintRadius * data.hintMaxOffset);
  _target = spot + Vec3{shift.x, 0, shift.y};
  Node& zone = *_scene.hintZone;
  _arrow->Deactivate(zone);  // or the line and its pin would stay where the last one was
  zone.SetPosition(_target);
  zone.SetLocalScale({data.hintRadius, data.hintRadius, data.hintRadius});
  zone.SetActive(true);
  _scene.hintIcon->GetNode().SetPosition(_target);
  _scene.hintIcon->SetVisible(true);
  _arrow->Activate(zone);
  // Comes last, so that listeners find the new target and an active zone.
  OnHintShowEvent();
}

void MemesHintController::ProcessHint() {
  const MemesData& data = _memes.GetData();
  const float elapsed = engine::TheClock().Time() - _startTime;
  // A duration of zero or less means no end: no time is sent, and elapsed time never closes the
  // hint.
  const bool ends = data.hintDuration > 0;
  // At 12.5 of 60 seconds this sends 47.5, and a late step at 60.4 sends 0 and not -0.4. It must
  // stay ahead of End: the clock shows itself on each update and would come back after the hide
  // event.
  if (ends) OnHintTimeUpdatedEvent(std::clamp(data.hintDuration - elapsed, 0.0f, data.hintDuration));
  const Node* body = _player->GetMovingTransform();
  if ((ends && elapsed > data.hintDuration) || !body) return End();
  // Inside the circle only the arrow goes; the circle stays, since the card has yet to be found.
  // Walking out again doesn't bring the arrow back.
  if (Vec3::Distance(body->Position(), _target) <= data.hintRadius) _arrow->Deactivate(*_scene.hintZone);
}

void MemesHintController::OnPicked(state::NonConsumableObject* card) {
  // Other cards leave the hint alone. _lastCard keeps its value after End, so IsShown is needed to
  // keep a later pick from ending the hint twice.
  if (card == _lastCard && IsShown()) End();
}

void MemesHintController::End() {
  _scene.hintZone->SetActive(false);
  _scene.hintIcon->SetVisible(false);
  _arrow->Deactivate(*_scene.hintZone);
  _hintWorker.Stop();
  OnHintHideEvent();
}

static const scene::ScenePart part("MemesHint", [](scene::SceneBuild& build) {
  auto& bindings = build.Add("MemesHint").AddComponent<MemesHintBindings>();
  // The key must equal the item's Key(), by which OnShowHint looks it up. Of two places with the
  // same key the later one counts.
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::MemeCard))
    bindings.cards["items/" + place->what] = place->position;
  Node& zone = core::Instantiate(engine::TheContent().Require<engine::Template>("map/search_zone"),
                                 {.parent = &bindings.GetNode()});
  zone.SetActive(false);
  bindings.hintZone = zone;
  auto& icon = Node::Create("Icon", &bindings.GetNode())
                   .AddComponent<map::RadarTargetEntity>(std::string("map/icons/search_zone"));
  icon.SetVisible(false);
  bindings.hintIcon = icon;
});

static const scene::SceneObject<MemesHintController> row(
    "MemesHintController",
    [](scene::GamePlayHandler& game) {
      // The bindings are dereferenced at once, so the scene part above must have been built by
      // then.
      return std::make_unique<MemesHintController>(game, *game.ProviderContainer->MemesProvider,
                                                   *scene::GameObjects::GetSceneObject<MemesHintBindings>());
    },
    [](scene::GamePlayHandler& game, MemesHintController& self) {
      self.Init(*game.PlayerHandler, *game.Find<map::MissionArrowModule>());
    });

}  // namespace profile
