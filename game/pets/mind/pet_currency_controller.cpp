#include "game/pets/mind/pet_currency_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/mind/pet_behaviour_controller.h"
#include "game/pets/pets_settings.h"
#include "game/player/player_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace pets {

using engine::Node;
using engine::Vec3;
using scene::CurrencySearchResult;

namespace {

float Now() { return engine::TheClock().Time(); }

}  // namespace

void PetCurrencyController::UpdateFrame() {
  const PetBotUnit* pet = _pet.unit();
  if (!pet || _pet.lifeState() != PetLifeState::Alive || _pet.mode() == PetBehaviourMode::Hold)
    return CancelSeek();
  if (Now() < _nextCurrencyCheckTime) return;
  _nextCurrencyCheckTime = Now() + CurrencyCheckInterval;
  std::erase_if(_ignoredUntil, [](const auto& coin) { return coin.second <= Now(); });

  const float leash = _settings.RadiusFollowingPlayer;
  const bool maySeek = _links.behaviour.CanSeekCurrency() &&
                       Vec3::Distance(pet->Position(), _links.playerHandler.GetPosition()) <= leash;
  Node* target = nullptr;
  scene::CollectedCurrency found;
  std::function<bool(Node&)> filter;
  if (maySeek) filter = [this](Node& coin) { return CanSeek(coin); };
  const CurrencySearchResult result = _links.coinsHandler.FindOrCollectNearest(
      pet->Position(), _settings.CoinPickupDistance, maySeek ? 2 * leash : _settings.CoinPickupDistance,
      maySeek ? _seekTarget.Get() : nullptr, filter, target, found);
  if (result == CurrencySearchResult::Collected) {
    Collect(found);
  } else if (result == CurrencySearchResult::Found && maySeek && target) {
    if (const auto destination = TryGetDestination(*target)) return Seek(*target, *destination);
  }
  CancelSeek();
}

void PetCurrencyController::Seek(Node& coin, Vec3 destination) {
  const float distance = Vec3::Distance(_pet.unit()->Position(), coin.Position());
  if (&coin != _seekTarget.Get() || _lastDistance - distance >= ProgressDistance) {
    _seekTarget = coin;
    _lastDistance = distance;
    _lastProgressTime = Now();
  } else if (Now() - _lastProgressTime >= ProgressTimeout) {
    _ignoredUntil[coin.ObjectId()] = Now() + RetryDelay;
    return CancelSeek();
  }
  _links.behaviour.SetCurrencyDestination(destination);
}

bool PetCurrencyController::CanSeek(const Node& coin) const {
  const auto ignored = _ignoredUntil.find(coin.ObjectId());
  if (ignored != _ignoredUntil.end() && ignored->second > Now()) return false;
  return Vec3::Distance(coin.Position(), _links.playerHandler.GetPosition()) <=
             _settings.RadiusFollowingPlayer &&
         TryGetDestination(coin);
}

std::optional<Vec3> PetCurrencyController::TryGetDestination(const Node& coin) const {
  const engine::NavAgent& agent = _pet.unit()->Brain()->Agent();
  if (!agent.IsActive() || !agent.IsOnMesh()) return std::nullopt;
  const engine::Navigation& ways = engine::TheNavigation();
  engine::NavHit nearest;
  if (!ways.FindNearest(coin.Position(), _settings.CoinPickupDistance, agent.agentType, agent.areaMask,
                        &nearest) ||
      Vec3::Distance(nearest.position, coin.Position()) > _settings.CoinPickupDistance)
    return std::nullopt;
  std::vector<Vec3> corners;
  if (ways.FindPath(agent.NextPosition(), nearest.position, agent.agentType, agent.areaMask, corners) !=
      engine::PathState::Complete)
    return std::nullopt;
  return nearest.position;
}

void PetCurrencyController::Collect(const scene::CollectedCurrency& currency) {
  _links.storage.GetData().collectedTokens += currency.Tokens;
  _links.storage.GetData().collectedMoney += currency.Money;
  _links.storage.RequestFlush();
  const Node* place = _pet.unit()->View()->InfoViewPoint.Get();
  if (_links.effectsHandler && place) {
    _links.effectsHandler->PlayEffect(
        currency.Tokens > 0 ? core::EffectName::MemeCoinPick : core::EffectName::MoneyPick,
        place->Position() + Vec3::Up() * MoneyPickEffectHeightOffset, {});
  }
  OnBankChanged();
}

bool PetCurrencyController::Withdraw() {
  PetsStorage& bank = _links.storage.GetData();
  const int money = bank.collectedMoney, tokens = bank.collectedTokens;
  if (money < 1 && tokens < 1) return false;
  state::Trade trade{&_links.storage};
  // Emptied first: whoever hears of the money may look into the bank.
  bank.collectedMoney = bank.collectedTokens = 0;
  if (money > 0) _links.inventoryMachine.ChangeMoneyAmount(money);
  if (tokens > 0) _links.inventoryMachine.ChangeTokenAmount(tokens);
  _links.saveMachine.SilentSave();
  trade.Done();
  OnBankChanged();
  return true;
}

void PetCurrencyController::CancelSeek() {
  _seekTarget.Clear();
  _links.behaviour.SetCurrencyDestination(std::nullopt);
}

void PetCurrencyController::Release() {
  CancelSeek();
  _ignoredUntil.clear();
  _nextCurrencyCheckTime = 0;
}

}  // namespace pets
