/*
 * Takes a taxi passenger from waiting on the pavement to his farewell at the goal. The brains
 * worker runs Think, which quits a job that may not go on, and otherwise hands waiting passengers
 * to AwaitTaxi and seated ones to Ride. Both act through the vehicle, while the passenger's own
 * enter and exit events lead to OnEnterCarAsync, which makes the order, and to OnExitCar, which
 * leads on to payment or dismissal. The passenger's state links these steps and keeps one from
 * running twice. Init must precede AddListeners, since it fills the world, the clients and the
 * target handler.
 */
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"

#include "game/core/base/selecting.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/job_places.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace minigames {

using engine::Routine;
using engine::Vec3;
using Self = TaxiPassengersHandler;

// The state alone is not enough: OnDead leaves a dead passenger in Waiting, and he must be neither
// suggested nor boarded.
bool Self::IsWaiting(const PassengerPtr& passenger) {
  return passenger->GetState() == Self::State::Waiting && JobClients::IsThere(*passenger) &&
         !passenger->IsDead();
}

// The rotation worker is built from _settings, so the header has to declare _settings before it.
Self::TaxiPassengersHandler(core::ICoroutineHandler& coroutines, const TaxiPassengersManagerData& data)
    : TransportJobHandler(coroutines, data, *data.settings),
      _data(data),
      _settings(*data.settings),
      _autoRotationWorker(&coroutines, _settings.autoRotationWorker) {}

void Self::Init(const JobWorld& world) {
  // The clients are built from the stored world, so it has to be filled first.
  _world.emplace(world);
  _clients.emplace(*_world, _data, _settings);
  _targetHandler.emplace(world, _settings.waitingZoneRadius);
  _taxiState = &world.machine.TaxiState;
  _spawnWorker.SetProcessCallback([this] { return SpawnPass(); });
  // Think does its whole pass in one call and hands back an empty routine; SpawnPass is a real
  // routine, with waits of its own.
  _brainsWorker.SetProcessCallback([this] { return Think(), Routine(); });
  _autoRotationWorker.SetProcessCallback([this] { return TurnToTaxi(), Routine(); });
}

void Self::AddListeners() {
  _targetHandler->AddListeners();
  _listening.Add(_taxiState->OnEnterStateEvent, [this] {
    _isFirstOrderCreated = false;
    _autoRotationWorker.Start();
  });
  _listening.Add(_taxiState->OnExitStateEvent, this, &Self::OnExitTaxiState);
  _listening.Add(_taxiState->OnEnterSearchingEvent, this, &Self::OnEnterSearching);
  _listening.Add(_taxiState->OnExitSearchingEvent, this, &Self::OnExitSearching);
  _listening.Add(_taxiState->OnCancelOrderEvent, [this](auto&) {
    // A copy is walked, so that putting a passenger out may change _list without breaking the
    // loop.
    for (const PassengerPtr& passenger : std::vector(_list)) {
      if (IsAboard(passenger)) DoEmergencyExit(*passenger);
    }
  });
}

void Self::RemoveListeners() {
  StopListening();
  // The handler may be told to stop before Init has made the target handler.
  if (_targetHandler) _targetHandler->RemoveListeners();
}

// --- the job ---

void Self::OnExitTaxiState() {
  // A new version makes CreatePassenger send back a person who was asked for before this and
  // arrives after it.
  ++_spawning.Version;
  for (const PassengerPtr& passenger : std::vector(_list)) {
    if (IsAboard(passenger)) DoEmergencyExit(*passenger);
    JobClients::Unmark(*passenger);
  }
  _autoRotationWorker.Stop();
}

// Brings back the map marks and zones that OnExitSearching took from those who still wait. If an
// automatic order is under way, nobody else is suggested.
void Self::OnEnterSearching() {
  for (const PassengerPtr& passenger : _list) {
    if (!IsWaiting(passenger)) continue;
    JobClients::Mark(*passenger);
    passenger->ShowOnMap();
    ZoneOf(*passenger).ShowAt(passenger->GetZone()->GetTransform().Position(), _settings.waitingZoneRadius);
  }
  if (!_world->HasAutoOrder(core::MiniGameType::Taxi) || !TryStartAutoOrder()) SuggestPassenger();
}

void Self::OnExitSearching() {
  ++_spawning.Version;
  for (const PassengerPtr& passenger : _list) {
    if (!IsWaiting(passenger)) continue;
    passenger->HideOnMap();
    ZoneOf(*passenger).ShrinkAway(_settings);
  }
}

// Picks the nearest who waits, measured in a straight line from the player. With nobody waiting it
// passes null, on which the target handler stops leading.
void Self::SuggestPassenger() {
  if (!_taxiState->IsSearching()) return;
  Passenger* nearest = nullptr;
  float least = std::numeric_limits<float>::infinity();
  for (const PassengerPtr& passenger : _list) {
    if (!IsWaiting(passenger)) continue;
    float distance = Vec3::Distance(passenger->GetPosition(), _world->PlayerPosition());
    if (distance < least) nearest = passenger.get(), least = distance;
  }
  _world->machine.TaxiSuggestPassenger(nearest);
}

void Self::Think() {
  _clients->MeasureMovement();
  float remaining = 0;
  if (_taxiState->IsDelivering()) {
    // Nobody is aboard any more while he gets out at his goal. That he reached in time.
    remaining = std::ranges::any_of(_list, IsAboard)
                    ? _taxiState->Order()->Time - (JobWorld::Now() - _taxiState->OrderStartTime())
                    : _taxiState->RemainingTime();
  }
  // Quitting ends the pass at once, so nobody boards or rides for a job that is over.
  if (!_clients->KeepsJob(*_taxiState, remaining)) return _world->machine.TaxiQuit();
  if (!_taxiState->IsActive()) return;
  for (const PassengerPtr& passenger : std::vector(_list)) {
    if (passenger->GetState() == State::Boarded) {
      Ride(*passenger, remaining);
    } else if (IsWaiting(passenger)) {
      AwaitTaxi(*passenger);
    }
  }
}

void Self::TurnToTaxi() {
  for (const PassengerPtr& passenger : _list) {
    if (!IsWaiting(passenger) || !passenger->CanAutoRotate()) continue;
    float distance = Vec3::Distance(passenger->GetPosition(), _world->PlayerPosition());
    // Nearer than this he is left alone, and farther off too. With a follow radius of 5 and a
    // maximum of 20, he turns at 5.1 and at 20, but not at 5.
    bool isInSight = distance > _settings.followRadius && distance <= _settings.autoRotationMaxDistance;
    if (isInSight && passenger->GetOriginDistance() < _settings.waitingZoneRadius) {
      passenger->RotateTowards(_world->player.GetMovingTransform());
    }
  }
}

// Runs on every pass for each one who waits, so each condition is tested afresh until he gets in
// or his boarding is cancelled.
void Self::AwaitTaxi(Passenger& passenger) {
  // The job is still searching while the first one hops in.
  if (!_taxiState->IsSearching() || !passenger.CanMove() || std::ranges::any_of(_list, IsAboard)) return;
  // This is his distance from his own origin, not from the taxi: once he is off his place he goes
  // back first and his boarding starts over.
  if (_settings.canBringDown && passenger.GetOriginDistance() > _settings.boardingDistance) {
    passenger.ReturnToOrigin();
    return passenger.CancelBoarding();
  }
  if (Vec3::Distance(passenger.GetPosition(), _world->PlayerPosition()) > _settings.boardingDistance)
    return passenger.CancelBoarding();  // or he would jump in when it next drives past
  // He must have been boarding for longer than boardingTime: with 1.5 seconds set, 1.5 is not yet
  // enough. The player's seat is checked only after this, so time spent beside him on foot counts
  // too.
  if (_settings.canBringDown) {
    passenger.StartBoarding(JobWorld::Now());
    if (passenger.GetBoardingDuration(JobWorld::Now()) <= _settings.boardingTime) return;
  }
  if (!_taxiState->IsPlayerInVehicle()) return;
  // Ride and OnExitCar ask the passenger for his vehicle, so it is set before he enters.
  passenger.SetVehicle(_taxiState->GetVehicle());
  passenger.GetVehicle()->EnterPassenger(passenger);
}

void Self::Ride(Passenger& passenger, float remaining) {
  if (passenger.IsEmergencyExit() || !_taxiState->IsDelivering()) return;
  MiniGameMachine& machine = _world->machine;
  machine.TaxiUpdateRemainingDistance(
      Vec3::Distance(passenger.GetPosition(), passenger.GetDestination()->Position()));
  machine.TaxiUpdateRemainingTime(remaining);

  if (passenger.GetState() != State::Boarded) return;  // his time has run out
  // While the cancel countdown runs he stays seated, even at his goal.
  if (!_clients->HasArrived(passenger, _settings.followRadius) || _taxiState->IsCancelOrderStarted()) return;
  if (!passenger.GetVehicle()) return DoEmergencyExit(passenger);
  if (!passenger.GetVehicle()->CanExit()) return;
  // Has to come before the exit: OnExitCar cancels an order that is being delivered if its
  // passenger is not on his goal.
  passenger.SetOnGoal();
  passenger.GetVehicle()->ExitPassenger(passenger);
}

// --- in and out ---

engine::Task<> Self::OnEnterCarAsync(PassengerPtr passenger, Seat seat) {
  // The handler may be gone when a wait ends, so what runs later holds this reference and tests
  // it.
  engine::Ref self(this);
  auto giveUp = [self, passenger] {
    // This can be called late, when he is already out; then he is no longer aboard and nothing
    // happens.
    if (self && IsAboard(passenger)) self->DoEmergencyExit(*passenger);
  };
  // The plain `this` in the condition will do, because AwaitActor tests its own reference to the
  // handler before calling it.
  npc::HumanActorUnit* actor =
      co_await AwaitActor(passenger, seat, [this] { return _taxiState->IsActive(); }, giveUp);
  if (!actor) co_return;

  // The order is made from the place where he stood, but the machine gets it only once he is
  // seated.
  OrderPtr order = CreateOrder(passenger->GetPosition());
  passenger->SetDestination(order->Destination.Transform.Get());
  Zone& zone = ZoneOf(*passenger);
  // One zone serves twice: it shrinks at the waiting place and then shows at the goal. Goal and
  // size are copied, since the callback outlives this function's locals.
  zone.ShrinkAway(_settings, [&zone, goal = passenger->GetDestination()->Position(),
                              size = _settings.waitingZoneRadius] { zone.ShowAt(goal, size); });
  // The taxi may have broken down during his hop.
  auto onSeated = [self, order, giveUp] {
    self && self->_taxiState->IsSearching() ? self->_world->machine.TaxiEnterOrder(order) : giveUp();
  };
  _clients->Board(*passenger, *actor, *seat, onSeated, giveUp);
}

OrderPtr Self::CreateOrder(Vec3 from) const {
  const auto& difficulty = core::Selecting::SelectOneByWeights(_settings.orderDifficulties);
  const auto& band = core::Selecting::SelectOneByWeights(_settings.orderDistances);
  const OrderDestination& goal = ChooseDestination(_world->places.inTheLane, from, band);
  // The quote is based on the straight line from the pick-up to the goal, not on the length of the
  // road.
  auto order = std::make_shared<Order>(
      QuoteOrder("taxi_order", _settings, difficulty, {Vec3::Distance(from, goal.Transform->Position())},
                 _world->RatesOf(core::MiniGameType::Taxi, difficulty.tokensReward)));
  order->Destination = goal;
  return order;
}

void Self::OnExitCar(Passenger& passenger) {
  // Taken before he is moved, as it decides which exit is near.
  Vec3 seat = passenger.GetPosition();
  // Set before the order can be cancelled: the cancel listener puts out whoever is still aboard,
  // and would otherwise come back here for him.
  passenger.SetState(State::Delivered);
  // A taxi that is taken from the world puts him out, and without him the order would never end.
  if (_taxiState->IsDelivering() && !passenger.IsOnGoal()) _world->machine.TaxiCancelOrder();
  if (!passenger.HumanActorUnit()) {  // he never got in
    passenger.CancelBoarding();
    passenger.HideOnMap();
    passenger.HideZone();
    return SuggestPassenger();
  }
  // With no vehicle there is no exit to place him at, so his actor is hidden and no money is paid.
  if (!passenger.GetVehicle()) {
    passenger.HideActor();
    passenger.HideZone();
    return passenger.SetEmergencyExit();
  }

  Vec3 exit = passenger.GetVehicle()->GetNearExitPosition(seat);
  // Pushes him outwards on the level. With the car at 0 and its exit at x = 2, he comes out at x =
  // 3.
  exit +=
      (exit - passenger.GetVehicle()->GetVehicleGo()->Position()).Flat().Normalized() * ExitPositionOffset;
  // The shared pointer keeps the passenger until the callback, while the handler is only referred
  // to and tested.
  _clients->GetOut(passenger, exit, [self = engine::Ref(this), passenger = Keep(passenger)](Vec3 where) {
    if (self) self->Pay(passenger, where);
  });
  if (passenger.IsEmergencyExit() || !passenger.IsOnGoal()) Dismiss(passenger, false);
}

void Self::Pay(const PassengerPtr& passenger, Vec3 where) {
  // Asked again here, because the order may have ended while he was getting out. Then he leaves
  // unhappy and nothing is paid.
  bool isPaid = _taxiState->IsDelivering();
  Dismiss(*passenger, isPaid);
  if (!isPaid) return;
  // Remaining time and order are read for the bonus before the call that completes the order.
  _world->machine.TaxiCompleteOrder(
      ChooseBonus(_settings.orderBonuses, _taxiState->RemainingTime(), _taxiState->Order()->Time));
  _world->effects.PlayEffect(_settings.moneyExplosionEffect,
                             where + Vec3::Up() * _settings.moneyExplosionHeightOffset);
}

void Self::DoEmergencyExit(Passenger& passenger) {
  passenger.SetEmergencyExit();
  // Leaving the vehicle may already bring OnExitCar through his exit event. The state check below
  // calls it directly only if that has not happened, as when there is no vehicle.
  if (passenger.GetVehicle()) passenger.GetVehicle()->ExitPassengers();  // also where there is no room
  if (passenger.GetState() != State::Delivered) OnExitCar(passenger);
}

void Self::OnDead(Passenger& passenger) {
  // If he dies while his actor is still awaited, he is put out first; AwaitActor then finds him no
  // longer Boarding and releases the actor.
  if (passenger.GetState() == State::Boarding) DoEmergencyExit(passenger);
  ZoneOf(passenger).ShrinkAway(_settings);
  passenger.RemoveListeners();
  SuggestPassenger();
}

// The zone starts to shrink now, but the emotion plays a frame later, once he has been set free.
void Self::Dismiss(Passenger& passenger, bool isHappy) {
  ZoneOf(passenger).ShrinkAway(_settings);
  SetFreeSoon(passenger, isHappy ? &Passenger::PlaySuccessEmotion : &Passenger::PlayFailEmotion);
}

static const scene::SceneObject<TaxiPassengersHandler> row(
    "TaxiPassengersHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Self>(game, *game.Data->taxiPassengersManagerData);
    },
    [](scene::GamePlayHandler& game, Self& self) { self.Init(JobWorld::Of(game)); });

}  // namespace minigames
