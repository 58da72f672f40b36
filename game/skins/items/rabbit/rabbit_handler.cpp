/*
 * Rolls for a rabbit at a fixed interval and moves those that are out. Each rabbit is a RabbitRun
 * owned by the list here; a frame first updates the runs and drops the finished ones, then decides
 * whether a roll is due. The developers' call skips the roll but passes the same conditions and
 * the same spawn. AddListeners sets the time of the first roll and registers for the frames;
 * RemoveListeners undoes that and drops the runs.
 */
#include "game/skins/items/rabbit/rabbit_handler.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/npc/beasts/beast_look.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/movement/default_movement.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_object.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"

namespace skins {

RabbitHandler::RabbitHandler(scene::GamePlayHandler& game)
    : _game(game), _settings(game.ProviderContainer->ItemSkinsProvider->Config()) {}

void RabbitHandler::AddListeners() {
  if (_settings.rabbitPrefab) {
    // Keeps their shape in memory: no frame waits for it when one appears.
    engine::Node& shape = engine::Node::Create("Rabbit's shape", &_game.GetNode());
    shape.SetActive(false);
    _settings.rabbitPrefab->Make(shape);
  }
  // The first roll comes a whole interval after the start, not in the first frame.
  _nextRoll = float(engine::TheClock().Time()) + _settings.rabbitRollInterval;
  _game.RegisterUpdater(*this);
}
void RabbitHandler::RemoveListeners() {
  _game.UnregisterUpdater(*this);
  _runs.clear();
}

float RabbitHandler::Chance() const { return _settings.rabbitChance; }
float RabbitHandler::RollInterval() const { return _settings.rabbitRollInterval; }

void RabbitHandler::UpdateFrame() {
  // Goes first, so that a run which ends in this frame no longer counts in HasRabbit below.
  std::erase_if(_runs, [](const auto& run) { return !run->Update(); });
  const auto now = float(engine::TheClock().Time());
  // Pushed on while one is out: with an interval of 60 s and the last one gone at 100, the next
  // roll comes at about 160.
  if (HasRabbit()) _nextRoll = now + _settings.rabbitRollInterval;
  if (!_settings.rabbitPrefab || now < _nextRoll) return;
  // Set before the outcome is known, so a lost roll or a refused spawn also costs a whole
  // interval.
  _nextRoll = now + _settings.rabbitRollInterval;
  if (engine::TheRandom().Chance(Chance()) && CanSpawn()) TrySpawn(0);
}

bool RabbitHandler::CanSpawn() const {
  const player::PlayerHandler& player = *_game.PlayerHandler;
  return _game.ProviderContainer->SkinGachaProvider->WantsCoins() && _game.IsGamePlayReady() &&
         player.IsExplorer() && !player.IsDriver() && !player.IsPaused() &&
         !_game.ProviderContainer->TimeScaleProvider->Paused();
}

bool RabbitHandler::TrySpawn(float scatter) {
  auto run = RabbitRun::TrySpawn({*_game.PlayerHandler, *_game.Find<npc::PathHandler>(),
                                  *_game.ProviderContainer->SkinCoinRewards, _settings},
                                 PlayerRunSpeed() * _settings.rabbitSpeedMultiplier, scatter);
  // Null when no spawn point or no first way was found; nothing enters the list then.
  if (!run) return false;
  _runs.push_back(std::move(run));
  return true;
}

float RabbitHandler::PlayerRunSpeed() {
  // Looked up again at each spawn until it is found, then kept.
  if (!_playerMovement) _playerMovement = scene::GameObjects::GetSceneObject<player::DefaultMovement>();
  return _playerMovement && _playerMovement->runSpeed > 0 ? _playerMovement->runSpeed
                                                          : _settings.rabbitFallbackSpeed;
}

std::string RabbitHandler::TrySpawnNow() {
  constexpr float kScatter = 3;  // m, so that several don't stand in each other
  const SkinGachaProvider& gacha = *_game.ProviderContainer->SkinGachaProvider;
  if (!_settings.rabbitPrefab) return "the config has no rabbit prefab";
  if (!gacha.IsActive()) return "the gacha is off or every skin is owned";
  // CanSpawn asks this too, but its answer below speaks of the player, so this reason has to be
  // told apart first.
  if (!gacha.WantsCoins()) return "saved coins already cover every skin left";
  if (!CanSpawn()) return "the player must be on foot, with no window open and no pause";
  // With none out the scatter is 0, as at a roll.
  return TrySpawn(HasRabbit() ? kScatter : 0) ? "" : "no pedestrian path near the player";
}

static const scene::SceneObject<RabbitHandler> row(
    "RabbitHandler", [](scene::GamePlayHandler& game) { return std::make_unique<RabbitHandler>(game); },
    nullptr, &scene::GamePlayHandler::RabbitHandler);

}  // namespace skins
