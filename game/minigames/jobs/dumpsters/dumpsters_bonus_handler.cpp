/*
 * Pays for recycled garbage with coins and tokens that pop out of the dumpster. Each recycling
 * joins a queue, and one routine works through it, so payouts from several dumpsters come one
 * after another. For each piece it spawns coins, then tokens, and a separate short routine throws
 * each pickup that has a rigid body. AddListeners() connects it to the garbage handler, and
 * Dispose() stops the payout and empties the queue.
 */
#include "game/minigames/jobs/dumpsters/dumpsters_bonus_handler.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/physics/rigid_body.h"
#include "game/core/time/coroutine_handler.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/minigames/jobs/dumpsters/garbage_handler.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/scene/payments/coins_handler.h"
#include "game/world/interactables/pickup_item.h"

namespace minigames {

using engine::Node;
using engine::Ref;
using engine::Routine;
using engine::Wait;
using Self = DumpstersBonusHandler;

world::PickupItem& DumpstersBonusSpawner::Spawn(PickupType type, int amount) const {
  return type == PickupType::Coin ? _coinsHandler.SpawnCoin(amount) : _coinsHandler.SpawnToken(amount);
}

Self::DumpstersBonusHandler(DumpstersWorld world, const DumpstersBonusConfig& config,
                            DumpstersBonusSpawner bonusSpawner,
                            pets::ProgressionProvider& progressionProvider, GarbageHandler& garbageHandler)
    : _world(world),
      _config(config),
      _bonusSpawner(bonusSpawner),
      _progressionProvider(progressionProvider),
      _garbageHandler(garbageHandler) {}

void Self::AddListeners() {
  _listening.Add(_garbageHandler.OnGarbageRecycled, this, &Self::OnGarbageRecycled);
}

void Self::Dispose() {
  _world.routines.StopCoroutine(_receiveBonusJob);
  // Needed as well as the stop: an entry left behind would keep the size from being 1 at the next
  // payout, and no routine would start.
  _payouts.clear();
}

void Self::OnGarbageRecycled(int count, Node& spawnPoint) {
  if (count < 1) return;
  _payouts.push_back({count, spawnPoint});
  // A payout stays in the queue until it is done, so a size of 1 means that no other was running.
  // A second one makes it 2 and waits its turn.
  if (_payouts.size() == 1) _receiveBonusJob = _world.routines.StartCoroutine(ReceiveBonus());
}

Routine Self::ReceiveBonus() {
  for (; !_payouts.empty(); _payouts.pop_front()) {
    const Payout payout = _payouts.front();
    for (int i = 0; i < payout.count; ++i) {
      co_yield SpawnAndConfigureItem(PickupType::Coin, payout.spawnPoint);
      co_yield SpawnAndConfigureItem(PickupType::Token, payout.spawnPoint);
    }
    OnBonusSpawned();
  }
}

Routine Self::SpawnAndConfigureItem(PickupType type, Ref<Node> spawnPoint) {
  // The price of a single piece of garbage; tokens also pass through the player's progression.
  int cost = type == PickupType::Coin ? _world.rules.garbageCostCoins
                                      : _progressionProvider.GetTokens(_world.rules.garbageCostTokens);
  const std::vector<int> values =
      scene::CoinsHandler::SplitCostIntoDenominations(cost, _config.CostDenominator);
  // Leaves before the closing pause, so a currency that pays nothing costs no time.
  if (values.empty()) co_return;
  for (int value : values) {
    Node& pickup = _bonusSpawner.Spawn(type, value).GetNode();
    pickup.SetPose(spawnPoint->Position(), spawnPoint->Rotation());
    if (auto* pop = spawnPoint->GetComponent<engine::FeedbackPlayer>()) pop->PlayFeedbacks();
    if (auto* body = pickup.GetComponent<engine::RigidBody>()) {
      _world.routines.StartCoroutine(Launch(*body, spawnPoint->Forward()));
      // Three pickups with bodies take three of these waits, then one CurrencySpawnInterval.
      co_yield Wait::Seconds(_config.CoinsSpawnInterval);
    }
  }
  co_yield Wait::Seconds(_config.CurrencySpawnInterval);
}

Routine Self::Launch(Ref<engine::RigidBody> body, engine::Vec3 direction) {
  float speed = engine::TheRandom().Range(_config.MinForwardForce, _config.MaxForwardForce);
  co_yield Wait::Frame();
  // The pickup may be gone or switched off after the frame's wait. VelocityChange ignores mass, so
  // the drawn number is a speed: 5 along a forward tilted up 50 degrees gives about 3.8 up and 3.2
  // ahead.
  if (body && body->IsActive()) body->AddForce(direction * speed, engine::ForceMode::VelocityChange);
}

}  // namespace minigames
