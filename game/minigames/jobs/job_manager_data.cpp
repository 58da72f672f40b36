/*
 * Binds the settings of the driving jobs to their names in the content and tests whether the
 * values fit together. Each Fields calls those of its bases first and then adds its own, and the
 * Check methods are chained in the same way. Rules for a single value stand beside its field,
 * while those that compare values or look into lists are in Check. Problems are reported, and the
 * checking goes on after them.
 */
#include "game/minigames/jobs/job_manager_data.h"

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/spawning/spawn_settings.h"

// Only the concrete assets are listed; DrivingJobSettings and TransportJobSettings serve as their
// bases.
ENGINE_ASSET(minigames::TaxiPassengersSettings);
ENGINE_ASSET(minigames::TaxiPassengersManagerData);
ENGINE_ASSET(minigames::AmbulancePatientsSettings);
ENGINE_ASSET(minigames::AmbulancePatientsManagerData);
ENGINE_ASSET(minigames::HunterSettings);
ENGINE_ASSET(minigames::PrisonersManagerData);

namespace minigames {

namespace {

using Report = std::function<void(std::string)>;

// A template, because the hunter's list holds HunterOrderDifficulty, and a vector of these is not
// a vector of its base.
template <class Difficulties>
void CheckDifficulties(const Difficulties& difficulties, const Report& report) {
  if (difficulties.empty()) report("orderDifficulties: it needs at least one");
  for (const core::OrderDifficulty& difficulty : difficulties) {
    // Both rates must be positive; an entry with one of them at 0 is reported, and the loop goes
    // on to the next.
    if (difficulty.distancePerDollar > 0 && difficulty.distancePerSecond > 0) continue;
    report("orderDifficulties: distancePerDollar and distancePerSecond must be above 0");
  }
}

}  // namespace

void DrivingJobSettings::Fields(engine::Archive& a) {
  a("brokenVehicleHealthPercent", brokenVehicleHealthPercent)("orderGoldReward", orderGoldReward);
  a("orderMinPrice", orderMinPrice, engine::AtLeast(0))("orderMaxPrice", orderMaxPrice, engine::AtLeast(0))(
      "orderStartTime", orderStartTime);
  a("orderBonuses", orderBonuses)("orderDistances", orderDistances);
  a("zoneReleaseDelay", zoneReleaseDelay)("zoneShrinkDuration", zoneShrinkDuration);
}

// Equal prices pass, so 50 and 50 make a fixed price, while a minimum of 150 with a maximum of 20
// is reported.
void DrivingJobSettings::Check(const Report& report) const {
  if (orderDistances.empty()) report("orderDistances: it needs at least one");
  if (orderMaxPrice < orderMinPrice) report("orderMaxPrice: must not be below orderMinPrice");
}

std::string CallSettings::CallTitle() const {
  // An empty list gives an empty title and never reaches the index. Below, the code relies on
  // Range leaving out its upper bound: three titles ask for Range(0, 3) and may yield 0, 1 or 2.
  if (callTitles.empty()) return {};
  return core::Ln::Get(callTitles[size_t(engine::TheRandom().Range(0, int(callTitles.size())))]);
}

void CallSettings::Fields(engine::Archive& a) {
  a("callTitles", callTitles)("incomeCallExpireTime", incomeCallExpireTime);
  a("extraRejectTimeDelay", extraRejectTimeDelay);
  // CallSettings is no asset and has no Check, so the list is tested here, after it was read and
  // not when the archive is writing.
  if (a.IsReading() && callTitles.empty()) a.Report("callTitles: it needs at least one");
}

void TransportJobSettings::Fields(engine::Archive& a) {
  DrivingJobSettings::Fields(a);
  a("brainsWorker", brainsWorker)("orderDifficulties", orderDifficulties)("orderCancelTime", orderCancelTime);
  // Shared by the three short waits: boarding, stopping and getting out.
  constexpr engine::FieldRule kMoment = engine::Between(0, 60);  // s
  a("waitingZoneRadius", waitingZoneRadius)("boardingDistance", boardingDistance);
  a("boardingTime", boardingTime, kMoment)("stopTime", stopTime, kMoment);
  a("stoppingMoveDistance", stoppingMoveDistance)("unBoardingTime", unBoardingTime, kMoment);
}

void TransportJobSettings::Check(const Report& report) const {
  // The override replaces the base's Check, so without this call the distances and prices would go
  // untested.
  DrivingJobSettings::Check(report);
  CheckDifficulties(orderDifficulties, report);
}

// No Check of its own: the one from TransportJobSettings applies to the taxi as it is.
void TaxiPassengersSettings::Fields(engine::Archive& a) {
  TransportJobSettings::Fields(a);
  a("autoRotationWorker", autoRotationWorker)("autoRotationMaxDistance", autoRotationMaxDistance);
  a("followRadius", followRadius)("isImmortalPassengers", isImmortalPassengers)("canBringDown", canBringDown);
  a("moneyExplosionEffect", moneyExplosionEffect)("moneyExplosionHeightOffset", moneyExplosionHeightOffset);
}

void AmbulancePatientsSettings::Fields(engine::Archive& a) {
  TransportJobSettings::Fields(a);
  // The second base has its own fields, which are bound only because they are asked for here.
  CallSettings::Fields(a);
  a("isImmortalPatients", isImmortalPatients);
  a("healingEffect", healingEffect)("healingEffectHeightOffset", healingEffectHeightOffset);
}

// JobClientsData has no Fields, so each of the two managers binds its catalogue and spawn settings
// itself.
void TaxiPassengersManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("spawnSettings", spawnSettings)("settings", settings);
}

void AmbulancePatientsManagerData::Fields(engine::Archive& a) {
  a("charactersCatalog", charactersCatalog)("spawnSettings", spawnSettings)("settings", settings);
}

void HunterOrderTarget::Fields(engine::Archive& a) {
  // The content says "template", which is a keyword in C++, hence the other name of the member.
  a("template", unitTemplate)("killTime", killTime)("killPrice", killPrice, engine::Price);
}

void HunterOrderTargetGroup::Fields(engine::Archive& a) {
  // A weight of 0 is allowed; a negative one breaks the rule.
  a("targets", targets)("weight", weight, engine::AtLeast(0));
}

void HunterOrderDifficulty::Fields(engine::Archive& a) {
  // Brings in the two distance rates, which CheckDifficulties tests for the hunter too.
  OrderDifficulty::Fields(a);
  a("groups", groups);
}

void HunterSettings::Fields(engine::Archive& a) {
  DrivingJobSettings::Fields(a);
  CallSettings::Fields(a);
  a("spawnWorker", spawnWorker)("huntingWorker", huntingWorker)("orderDifficulties", orderDifficulties);
  a("searchingRadius", searchingRadius)("playerDetectionRadius", playerDetectionRadius);
  a("pedestrianSpeed", pedestrianSpeed)("spawnDelay", spawnDelay);
  a("minDistanceBetweenSpawns", minDistanceBetweenSpawns);
  a("releaseSettings", releaseSettings)("releaseDelay", releaseDelay);
}

void HunterSettings::Check(const Report& report) const {
  DrivingJobSettings::Check(report);
  CheckDifficulties(orderDifficulties, report);
  for (const HunterOrderDifficulty& difficulty : orderDifficulties) {
    // True when no group lacks targets, which also holds for an empty list of groups; that is why
    // the next line tests for this separately. Groups with 2 and 0 targets lead to one report for
    // the whole difficulty.
    bool isManned =
        std::ranges::none_of(difficulty.groups, [](auto& group) { return group.targets.empty(); });
    if (difficulty.groups.empty() || !isManned)
      report("orderDifficulties: each needs groups, and they targets");
  }
}

void PrisonersManagerData::Fields(engine::Archive& a) { a("settings", settings); }

}  // namespace minigames
