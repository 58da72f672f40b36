#include "game/scene/payments/coins_handler.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_manager_data.h"
#include "game/world/interactables/pickup_item.h"

namespace scene {

using engine::Node;
using engine::Vec3;
using world::PickupItem;

CoinsHandler::CoinsHandler(core::ICoroutineHandler& coroutines, const CoinsManagerData& data)
    : _coroutines(coroutines), _data(data), _checkWorker(&coroutines, data.coinCheckerSettings) {}

void CoinsHandler::Init(std::function<Vec3()> playerPosition) {
  _checkWorker.SetProcessCallback([this, playerPosition = std::move(playerPosition)] {
    Vec3 player = playerPosition();
    TryReleaseItems(_coinsList, player);
    TryReleaseItems(_tokensList, player);
    return engine::Routine();
  });
}

void CoinsHandler::TryReleaseItems(Pickups& list, Vec3 player) {
  std::erase_if(list, [&](const Pickup& pickup) {
    if (pickup.IsActive()) {
      float distance = Vec3::Distance(pickup.item->GetTransform().Position(), player);
      if (pickup.item->GetLifeTime() < _data.coinLifeTime || distance < _data.coinReleaseDistance)
        return false;
    }
    if (pickup.item) pickup.item->Release();
    return true;
  });
}

// --- dropping ---

PickupItem& CoinsHandler::Create(const core::TemplateReference& source, Pickups& list,
                                 CollectedCurrency value) {
  auto& item = _pool.Pool(source);
  list.push_back({item, value});
  PickupItem& pickup = item.GetItem();
  pickup.pickAmount = pickup.totalAmount = value.Money + value.Tokens;
  if (auto* body =
          pickup.GetNode().GetComponent<engine::RigidBody>()) {  // nothing is left of its last flight
    body->SetVelocity({});
    body->SetAngularVelocity({});
  }
  return pickup;
}

PickupItem& CoinsHandler::SpawnCoin(int value) {
  return Create(_data.coinTemplate, _coinsList, {.Money = value});
}
PickupItem& CoinsHandler::SpawnToken(int value) {
  return Create(_data.tokenTemplate, _tokensList, {.Tokens = value});
}

std::vector<int> CoinsHandler::SplitCostIntoDenominations(int cost, int denomination) {
  if (cost < 1) return {};
  if (denomination < 1) return {cost};
  std::vector<int> values(size_t(cost / denomination), denomination);
  if (cost % denomination > 0) values.push_back(cost % denomination);
  return values;
}

std::vector<int> CoinsHandler::SplitCostIntoDenominations(int cost) const {
  return SplitCostIntoDenominations(cost, _data.CoinDenomination);
}

void CoinsHandler::SpawnCoinsWithExplosion(Vec3 position, const std::vector<int>& values) {
  engine::Rng& random = engine::TheRandom();
  float force = random.Range(_data.minCoinExplosionForce, _data.maxCoinExplosionForce);
  for (int value : values) {
    engine::Vec2 aside = random.InsideCircle() * _data.coinExplosionSpawnRadius;
    Throw(SpawnCoin(value), position + Vec3(aside.x, 0, aside.y), position, force);
  }
}

void CoinsHandler::SpawnCoinsWithExplosion(Vec3 position, int totalMoney, int denomination) {
  SpawnCoinsWithExplosion(position, SplitCostIntoDenominations(totalMoney, denomination));
}

void CoinsHandler::SpawnCoinsWithExplosion(Vec3 position, int totalMoney) {
  SpawnCoinsWithExplosion(position, totalMoney, _data.CoinDenomination);
}

float CoinsHandler::DirectedForce(float distanceToPlayer) const {
  return std::max(distanceToPlayer, DirectedExplosionMinDistance) * _data.rewardExplosionKaijuForceModifier;
}

void CoinsHandler::SpawnCoinWithDirectedExplosion(Vec3 position, Vec3 explosion, int value,
                                                  float distanceToPlayer) {
  Throw(SpawnCoin(value), position, explosion, DirectedForce(distanceToPlayer));
}

void CoinsHandler::SpawnTokenWithDirectedExplosion(Vec3 position, Vec3 explosion, int value,
                                                   float distanceToPlayer) {
  Throw(SpawnToken(value), position, explosion, DirectedForce(distanceToPlayer));
}

void CoinsHandler::Throw(PickupItem& pickup, Vec3 position, Vec3 explosion, float force) {
  pickup.GetNode().SetPose(position, engine::Quat::LookRotation(engine::TheRandom().OnSphere()));
  if (auto* body = pickup.GetNode().GetComponent<engine::RigidBody>()) {
    _coroutines.StartCoroutine(Explode(body, explosion, force));
  }
}

engine::Routine CoinsHandler::Explode(engine::Ref<engine::RigidBody> body, Vec3 explosion, float force) {
  co_yield engine::Wait::Frame();
  if (!body || !body->IsActive()) co_return;
  body->AddExplosionForce(force, explosion, _data.coinExplosionRadius, _data.coinExplosionHeightModifier);
}

// --- looking for them ---

std::vector<Node*> CoinsHandler::GetCoins() const {
  std::vector<Node*> coins;
  for (const Pickup& pickup : _coinsList) {
    if (pickup.IsActive()) coins.push_back(&pickup.item->GetTransform());
  }
  return coins;
}

CurrencySearchResult CoinsHandler::FindOrCollectNearest(Vec3 position, float pickupDistance,
                                                        float searchDistance, const Node* preferredTarget,
                                                        const std::function<bool(Node&)>& canSeek,
                                                        Node*& target, CollectedCurrency& currency) {
  target = nullptr;
  currency = {};
  if (pickupDistance < 0 || searchDistance < 0) return CurrencySearchResult::None;

  const float reach = pickupDistance * pickupDistance, range = searchDistance * searchDistance;
  float nearestPickup = reach, nearestSeek = range;  // all of these are squared
  Pickups* source = nullptr;
  Pickups::iterator pickup;
  Node* seek = nullptr;
  for (Pickups* list : {&_coinsList, &_tokensList}) {
    for (auto entry = list->begin(); entry != list->end(); ++entry) {
      if (!entry->IsActive()) continue;
      Node& node = entry->item->GetTransform();
      float distance = (node.Position() - position).SqrLength();
      if (distance <= nearestPickup) {
        source = list, pickup = entry, nearestPickup = distance;
        continue;
      }
      bool preferredFound = seek && seek == preferredTarget;
      if (!canSeek || preferredFound || distance <= reach || distance > range) continue;
      if ((&node == preferredTarget || distance <= nearestSeek) && canSeek(node))
        seek = &node, nearestSeek = distance;
    }
  }

  if (source) {
    currency = pickup->value;
    pickup->item->Release();
    source->erase(pickup);
    return CurrencySearchResult::Collected;
  }
  target = seek;
  return seek ? CurrencySearchResult::Found : CurrencySearchResult::None;
}

static const SceneObject<CoinsHandler> row(
    "CoinsHandler",
    [](GamePlayHandler& game) { return std::make_unique<CoinsHandler>(game, *game.Data->coinsManagerData); },
    [](GamePlayHandler& game, CoinsHandler& self) {
      self.Init([player = game.PlayerHandler] { return player->GetPosition(); });
    },
    &GamePlayHandler::CoinsHandler);

}  // namespace scene
