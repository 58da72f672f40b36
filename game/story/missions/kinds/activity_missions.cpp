#include "game/story/missions/kinds/activity_missions.h"

#include "engine/data/archive.h"
#include "engine/scene/node.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/target_list.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/order.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/minigames/rampage/gangs/rampage_rewards_screen_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_handler.h"
#include "game/world/interactables/entries/job_entries.h"

namespace story {

void MissionMiniGameBase::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("ordersCount", ordersCount)("completeInRow", completeInRow);
}

void MissionMiniGameBase::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (ordersCount < 1) report("ordersCount must be at least 1");
}

namespace {

using minigames::MiniGameMachine;
using minigames::OrderCancelReason;

bool IsLateOrBroken(OrderCancelReason reason) {
  return reason == OrderCancelReason::TimeOver || reason == OrderCancelReason::VehicleBroken;
}
bool BreaksTheRow(const minigames::Order& order) { return IsLateOrBroken(order.CancelReason); }
bool BreaksTheRow(const minigames::AmbulanceOrder& order) { return IsLateOrBroken(order.CancelReason); }
bool BreaksTheRow(const minigames::KitchenOrder& order) {
  return order.CancelReason == OrderCancelReason::TimeOver;
}
bool BreaksTheRow(const minigames::HunterOrder& order) {
  return order.Order->CancelReason == OrderCancelReason::TimeOver;
}

// Leads whoever is not at work to where he begins soonest.
class MissionAtWork : public MissionBase {
 protected:
  void LeadToWork(const minigames::VehicleJobState& job) {
    if (BaseData().targets.empty()) return;
    Listening.Add(Context().MissionsManager.OnUpdateLoopEvent, [this, &job] {
      if (job.IsActive()) return;
      engine::Node& usual = *Point(BaseData().targets[0]);
      LeadTo(world::MiniGameInteraction::NearestStart(job.MiniGameType(), usual, Detour()), usual);
    });
  }
  void LeadToWork(const minigames::KitchenState&) {}  // there is only one
};

// `Job` points to a state of the machine.
template <auto Job>
class MissionOrders : public AbstractMission<MissionMiniGameBase, MissionAtWork> {
  std::string GetTitle() const override { return GetTitleWithCounter(_count, size_t(Data().ordersCount)); }
  bool IsAtWork() const override { return (Context().MiniGameCore->*Job).IsActive(); }

  void StartMission() override {
    auto& job = Context().MiniGameCore->*Job;
    LeadToWork(job);
    Listening.Add(job.OnCompleteOrderEvent, [this](const auto&) { OnOrderComplete(); });
    Listening.Add(job.OnCancelOrderEvent, [this](const auto& order) {
      if (Data().completeInRow && BreaksTheRow(*order)) FailMission(core::WordIDs::mission_lost_order);
    });
    OnStartedEvent(this);
  }

  void OnOrderComplete() {
    ++_count;
    if (Data().ordersCount > 1) OnUpdatedEvent(this, "order_completed_" + std::to_string(_count));
    if (_count == Data().ordersCount) CompleteMission();
  }

  int _count = 0;
};

template <auto Job>
class MissionJobEnter : public AbstractMission<AbstractMissionData, MissionAtWork> {
  void StartMission() override {
    auto& job = Context().MiniGameCore->*Job;
    LeadToWork(job);
    Listening.Add(job.OnEnterStateEvent, [this] { CompleteMission(); });
    OnStartedEvent(this);
    if (job.IsActive()) CompleteMission();
  }
};

using MissionTaxi = MissionOrders<&MiniGameMachine::TaxiState>;
using MissionAmbulance = MissionOrders<&MiniGameMachine::AmbulanceState>;
using MissionKitchen = MissionOrders<&MiniGameMachine::KitchenState>;
using MissionPolice = MissionOrders<&MiniGameMachine::HunterState>;
using MissionTaxiEnter = MissionJobEnter<&MiniGameMachine::TaxiState>;
using MissionAmbulanceEnter = MissionJobEnter<&MiniGameMachine::AmbulanceState>;
using MissionKitchenEnter = MissionJobEnter<&MiniGameMachine::KitchenState>;
using MissionPoliceEnter = MissionJobEnter<&MiniGameMachine::HunterState>;

class MissionRampage : public AbstractMission<MissionRampageData> {
  bool IsAtWork() const override { return Context().MiniGameCore->RampageState.IsActive(); }

  void StartMission() override {
    Listening.Add(Context().MiniGameCore->RampageState.OnBossDiedEvent, [this](int) { CompleteMission(); });
    OnStartedEvent(this);
    const auto* gangs = Context().GameManager.Find<minigames::RampageHandler>();
    // The story never waits for a level of the profile.
    if (!gangs || !gangs->CanBePlayed()) return CompleteMission();
    Listening.Add(Context().MissionsManager.OnUpdateLoopEvent, this, &MissionRampage::LeadToNearest);
    LeadToNearest();
  }

  void LeadToNearest() {
    const auto* ladder = Context().GameManager.Find<minigames::RampageRewardsScreenHandler>();
    engine::Node* nearest = ladder && !IsAtWork() ? ladder->GetNearestRampage() : nullptr;
    if (nearest == _shown.Get()) return;
    if (_shown) Targets->Remove(_shown.Get());
    _shown = nearest;
    if (!nearest) return;
    map::TargetOptions options = Targets->DefaultOptions;
    options.Radius = 0;  // there the fight begins, not ends
    Targets->AddTarget(nearest, options);
    Targets->ShowOnly(nearest, true);
  }

  engine::Ref<engine::Node> _shown;
};

class MissionZeroStars : public AbstractMission<MissionZeroStarsData> {
  void StartMission() override {
    state::GameMachine& game = Context().GameCore;
    OnStartedEvent(this);
    // Who was caught before this step began has not got away. It ends when he is let out, or is lost.
    const bool isArrested = game.ArrestedState.IsActive(), isDead = game.KilledState.IsActive();
    if (isArrested && Data().failOnArrest) return FailMission(core::WordIDs::mission_lost_arrest);
    if (isDead && Data().failOnDeath) return FailMission(core::WordIDs::mission_lost_death);
    if (!game.WantedState.IsActive() && !isArrested && !isDead) return CompleteMission();
    for (engine::Event<>* rid : {&game.ExplorationState.OnVanishedEvent, &game.ArrestedState.OnExitStateEvent,
                                 &game.KilledState.OnExitStateEvent}) {
      Listening.Add(*rid, [this] { CompleteMission(); });
    }
  }
};

}  // namespace

MISSION_KIND(MissionTaxi, MissionTaxiData);
MISSION_KIND(MissionAmbulance, MissionAmbulanceData);
MISSION_KIND(MissionKitchen, MissionKitchenData);
MISSION_KIND(MissionPolice, MissionPoliceData);
MISSION_KIND(MissionTaxiEnter, MissionTaxiEnterData);
MISSION_KIND(MissionAmbulanceEnter, MissionAmbulanceEnterData);
MISSION_KIND(MissionKitchenEnter, MissionKitchenEnterData);
MISSION_KIND(MissionPoliceEnter, MissionPoliceEnterData);
MISSION_KIND(MissionRampage, MissionRampageData);
MISSION_KIND(MissionZeroStars, MissionZeroStarsData);

}  // namespace story
