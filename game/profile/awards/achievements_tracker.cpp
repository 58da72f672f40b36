/*
 * Turns game events into counters and best scores in the stored record, holds that record against
 * the rules of the settings asset, and sends what is newly reached. A changed counter takes one
 * course: write it, check the achievement rules, save. Scores go through CheckScore instead, which
 * writes the record but leaves saving to its caller. Init has to come before AddListeners, because
 * the listeners read the sources it keeps.
 */
#include "game/profile/awards/achievements_tracker.h"

#include <algorithm>

#include <fmt/format.h>

#include "game/core/device/game_services_provider.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/victim_roles.h"
#include "game/player/player_handler.h"
#include "game/profile/awards/achievement_rules.h"
#include "game/profile/awards/i_achievement_service.h"
#include "game/profile/game_service_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"
#include "game/vehicles/physics/stunt_data.h"

namespace profile {

void AchievementsTracker::AddListeners() {
  using Type = AchievementCounterType;
  const Sources& from = *_sources;
  // The events carry different arguments, so the inner lambda takes whatever comes and drops it.
  // The type is captured by value, as the handler outlives this call.
  auto count = [this](auto& event, Type type) {
    _listening.Add(event, [this, type](auto&&...) { IncrementCounterType(type); });
  };
  count(from.playerMachine.PrisonState.OnInsideEvent, Type::VisitPrison);
  count(from.playerMachine.HospitalState.OnInsideEvent, Type::VisitHospital);
  count(from.miniGameMachine.AmbulanceState.OnCompleteOrderEvent, Type::MissionAmbulance);
  count(from.miniGameMachine.TaxiState.OnCompleteOrderEvent, Type::MissionTaxi);
  count(from.miniGameMachine.HunterState.OnCompleteOrderEvent, Type::MissionHunter);
  count(from.miniGameMachine.KitchenState.OnCompleteOrderEvent, Type::MissionKitchen);
  _listening.Add(from.eventMachine.OnMountainVisit, this, &AchievementsTracker::OnMountainVisited);
  _listening.Add(from.victims.OnVictimDetectedEvent, [this](npc::IRoleVictim& victim) {
    // A kill counts only for a human victim whose last attacker relates to the player.
    if (victim.GetUnitCategory() == core::UnitCategory::Human &&
        _sources->player.IsRelatesToPlayer(victim.GetLastAttacker()))
      IncrementCounterType(Type::Kill);
  });
  _listening.Add(from.stunts.OnCompleteEvent, [this](const vehicles::StuntData& stunt) {
    CheckScore(Leaderboard::Stunt, stunt.GetTotalScore(), 1);
    // CheckScore only changes the record in memory, and no counter follows here that would save
    // it.
    _storage.Save();
  });

  auto owned = [this](state::InventorySlot& slot) { OnOwned(slot); };
  state::InventoryMachine& inventory = from.inventory;
  _listening.Add(inventory.State.OnCreatedEvent, owned);
  _listening.Add(inventory.State.OnLoadedEvent, owned);
  // A changed amount matters only for money, so weapons, vehicles and homes are not looked at
  // again here.
  _listening.Add(inventory.State.OnChangedEvent,
                 [this](state::InventorySlot& slot, int) { ProcessConsumables(slot); });
  // Catches up on what he owned before the listeners were there. The loop runs over a copy of the
  // list, so a handler that alters the inventory meanwhile cannot upset it.
  for (const auto& slot : std::vector(inventory.Settings().inventory->GetItems())) OnOwned(*slot);
}

void AchievementsTracker::IncrementCounterType(AchievementCounterType type) {
  _storage.GetData().IncrementCount(type);
  // Comes before the save, so that the new count and whatever it unlocked are stored together.
  CheckAchievements();
  _storage.Save();
}

void AchievementsTracker::SetCounterType(AchievementCounterType type, int count) {
  _storage.GetData().SetCount(type, count);
  CheckAchievements();
  _storage.Save();
}

void AchievementsTracker::CountOnce(const std::string& id, AchievementCounterType type) {
  if (_storage.GetData().HasId(id)) return;
  // The id is noted before counting, so the save inside IncrementCounterType stores both.
  // Mountains, weapons, vehicles and homes share this one set of ids.
  _storage.GetData().AddId(id);
  IncrementCounterType(type);
}

void AchievementsTracker::OnMountainVisited(const std::string& id) {
  CountOnce(id, AchievementCounterType::VisitMountain);
}

void AchievementsTracker::OnOwned(const state::InventorySlot& slot) {
  const state::ItemObject* item = slot.Item;
  // A lent thing leaves no id behind, so it still counts if he comes to own it later.
  if (slot.IsTemporary() || !item) return;
  if (dynamic_cast<const state::ConsumableObject*>(item)) return ProcessConsumables(slot);
  if (auto* weapon = dynamic_cast<const state::WeaponObject*>(item)) {
    // The id becomes part of the stored key, such as weapon_id_12. With another format, things
    // already counted would count once more.
    if (weapon->weaponCategory != core::WeaponCategory::Hand)  // he was born with his fists
      CountOnce(fmt::format("weapon_id_{}", item->id), AchievementCounterType::PurchaseGun);
  } else if (auto* thing = dynamic_cast<const state::NonConsumableObject*>(item)) {
    if (thing->nonConsumableType == state::NonConsumableType::Vehicle)
      CountOnce(fmt::format("vehicle_id_{}", item->id), AchievementCounterType::PurchaseVehicle);
    if (thing->nonConsumableType == state::NonConsumableType::Realty)
      CountOnce(fmt::format("realty_id_{}", item->id), AchievementCounterType::PurchaseHome);
  }
}

void AchievementsTracker::ProcessConsumables(const state::InventorySlot& slot) {
  auto* item = dynamic_cast<const state::ConsumableObject*>(slot.Item);
  // The cast also yields null for an empty slot, so this one test covers both.
  if (!item || item->consumableType != state::ConsumableType::Money) return;
  // The score is offered first because it does not save; SetCounterType below saves both. A
  // balance of 1500 is recorded as 1500 but sent as 1500000000.
  CheckScore(Leaderboard::Money, slot.Amount, MoneyMultiplier);
  // The counter follows the balance and can fall: 1500 and then 20 leaves 20. Achievements already
  // recorded stay.
  SetCounterType(AchievementCounterType::EarnMoney, std::max(0, slot.Amount));  // he may have debts
}

template <class Rules>
void AchievementsTracker::CheckRules(const Rules& rules) {
  GameServiceData& record = _storage.GetData();
  for (const auto& rule : rules) {
    if (record.HasAchievement(rule.achievement) || !rule.IsReady(record)) continue;
    // Recorded before anything is sent or announced, so a listener that sets off another check
    // does not unlock it twice.
    record.AddAchievement(rule.achievement);
    _service.SendAchievement(rule, {});
    OnAchievementRegistered(rule.achievement);
  }
}

void AchievementsTracker::CheckAchievements() {
  // Counter rules go first, so an achievement they unlock can complete a combination in the same
  // pass. A combination that needs one listed after it waits for the next check.
  CheckRules(_data.counterRules);
  CheckRules(_data.combinationRules);
}

void AchievementsTracker::CheckScore(Leaderboard leaderboard, int64_t score, int64_t multiplier) {
  // Read once before the loop, so several rules for one leaderboard are all measured against the
  // old best, not against the score just set.
  const int64_t best = _storage.GetData().GetScore(leaderboard);
  for (const LeaderboardRule& rule : _data.leaderboardRules) {
    // With a minimum of 1000, a delta of 500 and a best of 1000, a score of 1400 is passed over
    // and 1500 goes through.
    if (rule.leaderboard != leaderboard || score < rule.minValue || score < best + rule.minDelta) continue;
    // The plain score is kept and announced; the multiplier touches only what is sent. Otherwise
    // the next comparison would mix units.
    _storage.GetData().SetScore(leaderboard, score);
    _service.SendScore(rule, score * multiplier, {});
    OnHighScoreRegistered(leaderboard, score);
  }
}

static const scene::SceneObject<AchievementsTracker> row(
    "AchievementsTracker",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<AchievementsTracker>(*game.SaveMachine->GameServiceStorage,
                                                   *game.Data->achievementsManagerData,
                                                   *game.ProviderContainer->GameServicesProvider);
    },
    [](scene::GamePlayHandler& game, AchievementsTracker& self) {
      // The victims handler and the stunts observer are looked up and dereferenced here, so both
      // must exist by now. Init only keeps the references.
      self.Init({*game.PlayerMachine, *game.MiniGameMachine, *game.EventMachine, *game.InventoryMachine,
                 *game.PlayerHandler, *game.Find<scene::VictimsHandler>(),
                 *game.Find<vehicles::PlayerVehicleStuntsObserver>()});
    });

}  // namespace profile
