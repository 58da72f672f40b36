/*
 * Plays the jobs through a real MiniGameMachine and PlayerMachine on the test engine. Two lambdas
 * tell the machine which car is driven and whether a job is unlocked, and the helpers put the
 * player in a car, damage it and make orders. The tests report to the machine and then look at the
 * job's state, or at heard, where Note collects a word for each event in the order they came.
 */
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/rampage_storage.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/events_settings.h"
#include "game/state/modes/player_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

namespace minigames {
namespace {

using Job = core::MiniGameType;
using vehicles::IEnterableVehicle;

// Tells the machine which job a car belongs to; Job::None makes it an ordinary car.
struct Badge : engine::Component, IJobVehicle {
  explicit Badge(Job job) : job(job) {}
  Job GetMenuMiniGameType() const override { return job; }
  Job job;
};

class JobStatesTest : public testing::Test {
 protected:
  JobStatesTest() {
    player.Start();
    machine.AddListeners();
    machine.Start();
  }

  // It has 100 of health, and is broken below 20.
  static IEnterableVehicle& Car(Job job) {
    engine::Node& node = engine::Node::Create("Car");
    node.AddComponent<scene::UnitDamageReceiver>();
    node.AddComponent<Badge>(job);
    return node.AddComponent<vehicles::VehicleEnterableView>();
  }
  IEnterableVehicle& GetIn(IEnterableVehicle& car) {
    // Set before Drive, as the machine asks for the driven vehicle through the lambda it was built
    // with.
    driven = &car;
    player.Drive();
    return car;
  }
  void GetOut() {
    driven = nullptr;
    player.Walk();
  }
  static void Hurt(IEnterableVehicle& car, int amount) {
    car.GetDamageSystem()->DoDamage(amount, nullptr, false);
  }
  static OrderPtr Ride(int price = 45) {
    auto order = std::make_shared<Order>("ride", price);
    // The time must be above zero: the ambulance reports it as soon as the picking starts, and an
    // order with none would be cancelled at once.
    order->Time = 60;
    return order;
  }
  static AmbulanceOrderPtr Call() {
    return std::make_shared<AmbulanceOrder>(AmbulanceOrder{"", Ride(), Ride()});
  }
  // The order is returned so that a test can still read its status after the hunt.
  HunterOrderPtr StartHunt() {
    auto order = std::make_shared<HunterOrder>(HunterOrder{"", Ride(), {}});
    machine.HunterRequestDecision(order);
    machine.HunterAcceptDecision();
    return order;
  }
  template <class... Args>
  void Note(engine::Event<Args...>& event, const char* word) {
    event.Add([this, word](Args...) { heard += std::string(word) + " "; });
  }

  // Members are made in this order: the engine comes first, since the next line already reads its
  // content, and the machine comes after all that it refers to.
  engine::test::TestEngine engine;
  state::EventMachine events{*engine::TheContent().FindAll<state::EventsSettings>().front()};
  state::PlayerMachine player;
  state::Storage<RampageStorage> rampages{"rampage.storage"};
  TaxiPassengersSettings taxiRules;
  AmbulancePatientsSettings ambulanceRules;
  HunterSettings hunterRules;
  IEnterableVehicle* driven = nullptr;
  bool isUnlocked = true;
  MiniGameMachine machine{{player,
                           events,
                           {[this] { return driven; }, [this](auto) { return isUnlocked; }},
                           rampages,
                           taxiRules,
                           ambulanceRules,
                           hunterRules}};
  TaxiState& taxi = machine.TaxiState;
  AmbulanceState& ambulance = machine.AmbulanceState;
  HunterState& hunter = machine.HunterState;
  std::string heard;
};

TEST_F(JobStatesTest, AJobStartsInItsOwnVehicleWhenItIsOpenAndAgainFiveSecondsAfterItWasQuit) {
  GetIn(Car(Job::None));
  EXPECT_TRUE(machine.ExplorationState.IsActive());
  GetOut();
  isUnlocked = false;
  GetIn(Car(Job::Taxi));
  EXPECT_FALSE(taxi.IsActive());
  // Open now, but locked by the state itself, so even six seconds start nothing.
  isUnlocked = taxi.IsLocked = true;
  engine.Seconds(6);
  EXPECT_FALSE(taxi.IsActive());

  // The listener takes the lock away during the attempt, so the same call goes on to start the
  // job.
  machine.OnTryEnterMiniGame.Add([](IMiniGameState& job) { job.IsLocked = false; });
  machine.TryEnterMiniGame();
  EXPECT_TRUE(taxi.IsSearching());
  // A race cannot begin while a job is running.
  EXPECT_FALSE(machine.TryEnterRacesState(RacingMeetingPlace::Airport, RacingMeetingTransport::Air));

  machine.TaxiQuit();
  // 4.8 seconds are still short of five; 0.4 more make 5.2.
  engine.Seconds(4.8);
  EXPECT_FALSE(taxi.IsActive());
  engine.Seconds(0.4);
  EXPECT_TRUE(taxi.IsActive());
  GetOut();
  EXPECT_FALSE(taxi.IsActive());
}

TEST_F(JobStatesTest, OnlyThePassengersOwnTaxiStopsTheCountdown) {
  IEnterableVehicle& own = GetIn(Car(Job::Taxi));
  machine.TaxiEnterOrder(Ride());
  GetOut();
  float since = taxi.CancelOrderStartTime();
  // Time passes before he sits in another taxi, so a countdown begun anew would show a later
  // start.
  engine.Seconds(2);
  GetIn(Car(Job::Taxi));
  EXPECT_TRUE(taxi.IsCancelOrderStarted());
  GetOut();
  EXPECT_EQ(taxi.CancelOrderStartTime(), since);
  GetIn(own);
  EXPECT_FALSE(taxi.IsCancelOrderStarted());
  EXPECT_TRUE(taxi.IsDelivering());
}

TEST_F(JobStatesTest, ARideThatEndsDuringTheCountdownIsPaidWithItsBonusAndEndsTheJob) {
  GetIn(Car(Job::Taxi));
  machine.TaxiEnterOrder(Ride(45));
  int bonus = 0;
  // The bonus is read inside the listener, so it must be set before the event is raised. Half of
  // 45 is 22.5, which is rounded up to 23.
  taxi.OnCompleteOrderEvent.Add([&](const OrderPtr& order) { bonus = order->Bonus; });
  GetOut();
  machine.TaxiCompleteOrder(core::OrderBonus{.multiplier = 0.5f});
  EXPECT_EQ(bonus, 23);
  EXPECT_EQ(taxi.Order()->Status, OrderStatus::Completed);
  EXPECT_FALSE(taxi.IsActive());
}

TEST_F(JobStatesTest, ARideFailsByTimeByABreakdownAndByAnArrest) {
  IEnterableVehicle& car = GetIn(Car(Job::Taxi));
  machine.TaxiEnterOrder(Ride());
  machine.TaxiUpdateRemainingTime(0);
  EXPECT_EQ(taxi.Order()->CancelReason, OrderCancelReason::TimeOver);
  EXPECT_TRUE(taxi.IsSearching());

  machine.TaxiEnterOrder(Ride());
  // 100 - 80 leaves 20, which is not below the limit; one more makes 19 and breaks the car.
  Hurt(car, 80);
  EXPECT_TRUE(taxi.IsDelivering());
  Hurt(car, 1);
  EXPECT_EQ(taxi.Order()->CancelReason, OrderCancelReason::VehicleBroken);
  EXPECT_FALSE(taxi.IsSearching());
  taxi.RepairVehicle();
  EXPECT_TRUE(taxi.IsSearching());

  machine.TaxiEnterOrder(Ride());
  Note(taxi.OnCancelOrderEvent, "cancel");
  Note(taxi.OnExitStateEvent, "exit");
  // The arrest ends the state, and the order must be cancelled before the exit is announced.
  player.Arrest();
  EXPECT_EQ(heard, "cancel exit ");
  EXPECT_EQ(taxi.Order()->CancelReason, OrderCancelReason::PlayerQuitVehicle);
}

TEST_F(JobStatesTest, DoorsThatCloseAfterACancelledCallStartNoDelivery) {
  GetIn(Car(Job::Ambulance));
  machine.AmbulanceRequestAcceptance(Call());
  machine.AmbulanceAccept();
  machine.AmbulanceCancelOrder();
  // The cancel has cleared the picking flag, so this report is dropped.
  machine.AmbulanceDelivery();
  EXPECT_FALSE(ambulance.IsDelivering());
  EXPECT_TRUE(ambulance.IsWaitingCall());

  machine.AmbulanceRequestAcceptance(Call());
  machine.AmbulanceAccept();
  machine.AmbulanceDelivery();
  machine.AmbulanceCompleteOrder(core::OrderBonus{.multiplier = 0.2f});
  for (const OrderPtr& drive : {ambulance.Order()->PickingOrder, ambulance.Order()->DeliveringOrder}) {
    EXPECT_EQ(drive->Status, OrderStatus::Completed);
    EXPECT_EQ(drive->Bonus, 9);
  }
}

TEST_F(JobStatesTest, AHuntOutlivesItsCarAndEndsTheJobWhenItIsFinishedOnFoot) {
  IEnterableVehicle& car = GetIn(Car(Job::Hunter));
  Note(hunter.OnEnterSearchingZoneEvent, "in");
  Note(hunter.OnExitSearchingZoneEvent, "out");
  Note(hunter.OnVehicleStateUpdatedEvent, "car");
  StartHunt();
  // This leaves 10 of health, a broken car, but nothing is heard of it until the hunt is over:
  // "car" comes last.
  Hurt(car, 90);
  for (float distance : {10.0f, 0.0f, 0.0f, 5.0f}) machine.HunterUpdateRemainingDistance(distance);
  machine.HunterCompleteOrder({});
  EXPECT_EQ(heard, "in out car ");
  EXPECT_FALSE(hunter.IsWaitingCall());

  hunter.RepairVehicle();
  HunterOrderPtr second = StartHunt();
  GetOut();
  EXPECT_TRUE(hunter.IsOrder());
  // He is on foot, so the end of the hunt quits the job.
  machine.HunterCompleteOrder({});
  EXPECT_EQ(second->Order->Status, OrderStatus::Completed);
  EXPECT_TRUE(machine.ExplorationState.IsActive());
}

TEST_F(JobStatesTest, AHuntThatBeginsInsideItsZoneSaysSoThoughTheLastOneEndedInOne) {
  GetIn(Car(Job::Hunter));
  Note(hunter.OnEnterSearchingZoneEvent, "in");
  // The first hunt ends inside, so the zone flag is still set when the second begins. The distance
  // starts again at infinity, which makes the first 0 an entry; the second 0 adds nothing.
  for (int hunt = 0; hunt < 2; ++hunt) {
    StartHunt();
    for (float distance : {0.0f, 0.0f}) machine.HunterUpdateRemainingDistance(distance);
    machine.HunterCompleteOrder({});
  }
  EXPECT_EQ(heard, "in in ");
}

TEST_F(JobStatesTest, APizzaWhoseTimeRunsOutLeavesItsStageBeforeTheNextOrderIsAwaited) {
  KitchenState& kitchen = machine.KitchenState;
  machine.KitchenPlay();
  machine.KitchenEnterOrder(std::make_shared<KitchenOrder>("pizza", 50));
  machine.KitchenCooking();
  Note(kitchen.OnConstructionIngredientCompleteEvent, "ingredient");
  Note(kitchen.OnExitCookingEvent, "cooled");
  Note(kitchen.OnCancelOrderEvent, "cancel");
  Note(kitchen.OnEnterWaitingEvent, "wait");
  // The pizza is already cooking, so the ingredient is refused and its word stays out of heard.
  machine.KitchenCompleteConstructionIngredient(0);
  machine.KitchenUpdateRemainingTime(0);
  EXPECT_EQ(heard, "cooled cancel wait ");
  player.Kill();
  EXPECT_FALSE(kitchen.IsActive());
}

TEST_F(JobStatesTest, WhatIsCollectedWinsTimeUpToTheFullCount) {
  CollectorState& run = machine.CollectorState;
  machine.TryEnterCollectorState();
  machine.CollectorStartCollecting(
      {.CurrentMaximum = 2, .TimeLimit = 3, .StartTime = engine::TheClock().Time()});
  engine.Seconds(1);
  // Three are cut to the full count of 2, and the bonus leaves 3 - (1 - 5) = 7 seconds. The next
  // report comes when all is collected, so its 5 seconds must not be added.
  machine.CollectorCollect({.BonusTime = 5, .Delta = 3});
  machine.CollectorCollect({.BonusTime = 5});
  EXPECT_EQ(run.CollectedCount(), 2);
  EXPECT_NEAR(run.RemainingTime(), 7, 0.1);
}

TEST_F(JobStatesTest, RampagesAreCountedAndRacesAnnounced) {
  machine.RampagePlay();
  machine.RampageExit();
  ASSERT_TRUE(machine.TryEnterRacesState(RacingMeetingPlace::Airport, RacingMeetingTransport::Air));
  EXPECT_TRUE(events.IsInRaces());
  // The place is read while the state is being left, so it must still be known then.
  machine.RacesState.OnExitStateEvent.Add([&] { heard = engine::NameOf(machine.RacesState.Place()); });
  machine.RacesQuit();
  EXPECT_EQ(heard, "Airport");
  EXPECT_FALSE(events.IsInRaces());

  machine.RampagePlay();
  player.Kill();
  // Two plays make two attempts, and the races between them do not reset the count.
  EXPECT_EQ(machine.RampageState.Data.AttemptNumber, 2);
  EXPECT_EQ(machine.RampageState.Data.Reason, "die");
}

}  // namespace
}  // namespace minigames
