#include "game/testing/story/story_player.h"
#include "game/testing/gang_fight.h"
#include "game/testing/purchase.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/worker_settings.h"
#include "game/map/navigation/target_list.h"
#include "game/minigames/jobs/hunter/prisoners_handler.h"
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/food_list.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/state/modes/game_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/kinds/activity_missions.h"
#include "game/story/missions/kinds/collection_missions.h"
#include "game/story/missions/kinds/enemy_missions.h"
#include "game/story/missions/kinds/mission_composition.h"
#include "game/story/missions/kinds/route_missions.h"
#include "game/story/missions/kinds/story_missions.h"
#include "game/story/missions/kinds/vehicle_missions.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_storage.h"
#include "game/testing/jobs/cook.h"
#include "game/world/city/city.h"

namespace game::test {

using engine::Node;
using engine::Quat;
using namespace story;

namespace {

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }

template <class Data>
const Data* As(const AbstractMissionData& step) {
  return dynamic_cast<const Data*>(&step);
}

}  // namespace

void KeepStoryAway() { engine::TheContent().Find<core::WorkerSettings>("workers/missions")->enabled = false; }

void StoryPlayer::BeginAt(int missionIndex) {
  state::Storage<MissionsStorage> storage("missions.storage");
  storage.GetData().SetMission(missionIndex);
  storage.Save();
}

StoryPlayer::StoryPlayer(engine::test::GameRun& game) : Walker(game), driver(game, *this), _run(game) {}

MissionsHandler& StoryPlayer::Missions() const { return *Game().MissionsHandler; }
const MissionContext& StoryPlayer::Context() const { return Missions().GetContext(); }
Vec3 StoryPlayer::Place(const core::WorldId* id) const {
  return Context().MapPoints.GetPoint(id)->Position();
}

IMission* CurrentStoryStep() {
  IMission* mission = Game().MissionsHandler->GetCurrentMission();
  auto* composition = dynamic_cast<MissionComposition*>(mission);
  return composition ? composition->GetCurrentSubmission() : mission;
}

std::string StoryPlayer::StepId() const { return Step() ? Step()->GetID() : ""; }

int StoryPlayer::MissionsWon() const { return Game().SaveMachine->MissionsStorage->GetData().GetMission(); }

void StoryPlayer::WaitForStep() {
  _run.WaitFor("a mission", [&] { return Step() != nullptr; }, 15);
  _run.Seconds(0.5);
}

void StoryPlayer::Insist(bool happened, const char* what) const {
  if (!happened && onSight) onSight(StepId() + " failed");
  _run.WaitFor(std::string(what) + " in " + StepId() + "; " + driver.Where(), [=] { return happened; }, 0);
}

void StoryPlayer::PlayUntil(const std::string& stepId) {
  for (WaitForStep(); StepId() != stepId; WaitForStep()) PlayStep();
}

void StoryPlayer::PlayMission() {
  WaitForStep();
  for (engine::Ref<IMission> mission = Missions().GetCurrentMission();
       mission == Missions().GetCurrentMission();) {
    PlayStep();
    Insist(!mission->IsFailed(), "a mission that does not fail");
  }
}

void StoryPlayer::PlayStep() {
  std::string id = StepId();
  const auto& step = *engine::TheContent().Find<AbstractMissionData>("missions/" + id);
  if (As<MissionDialogueData>(step) || As<MissionInventoryCountDialogueData>(step)) {
    Talk(step);
  } else if (As<MissionInventoryData>(step)) {
    Collect(step);
  } else if (auto* race = As<MissionCheckpointsData>(step)) {
    Race(*race);
  } else if (auto* theft = As<MissionStealVehicleData>(step)) {
    Steal(*theft);
  } else if (auto* trigger = As<MissionPlayerTriggerData>(step)) {
    PutAt(Place(trigger->playerTrigger), 0);
  } else if (As<MissionKillingData>(step) || As<MissionExplodeVehicleData>(step)) {
    Fight(step);
  } else if (auto* rescue = As<MissionHostageData>(step)) {
    Escort(*rescue);
  } else if (As<MissionTaxiEnterData>(step)) {
    BeginJob("units/taxi");
  } else if (As<MissionAmbulanceEnterData>(step)) {
    BeginJob("units/ambulance");
  } else if (As<MissionPoliceEnterData>(step)) {
    BeginJob("units/police_car");
  } else if (As<MissionKitchenEnterData>(step)) {
    BeginCooking();
  } else if (As<MissionRampageData>(step)) {
    GangFight(_run, *this).Win();
    _run.WaitForElement("Continue");  // the ladder shows how far he is now
    _run.Seconds(4);
    onSight("ladder");
    _run.Tap("Continue");
  } else if (As<MissionKitchenData>(step)) {
    BakePizzas();
  } else if (As<MissionTaxiData>(step)) {
    DriveTaxi();
  } else if (As<MissionAmbulanceData>(step)) {
    DriveAmbulance();
  } else if (As<MissionPoliceData>(step)) {
    HuntCriminals();
  } else if (As<MissionCinematicData>(step)) {
    UseTarget(step);
  } else if (auto* cards = As<MissionMemeCardData>(step)) {
    TakeCard(cards->cards.at(0)->Key());
  } else if (auto* food = As<MissionFoodData>(step)) {
    BuyFood(*food);
  } else {
    Insist(As<MissionZeroStarsData>(step), "a kind of step that he knows");
    LoseThePolice();
  }
  _run.Seconds(1.5);
  onSight(id + "_done");
  _run.WaitFor("the end of " + id, [&] { return StepId() != id; }, 10);
}

// On ground from which he can walk straight there.
void StoryPlayer::Approach(Vec3 goal, float distance) {
  if (driver.Vehicle()) Insist(driver.GetOut(), "getting out");
  const npc::PathHandler& paths = *Game().Find<npc::PathHandler>();
  for (int yaw = 0; yaw < 360; yaw += 30) {
    Vec3 from = goal + Quat::Yaw(float(yaw)).Forward() * distance;
    npc::PathHandler::Path path;
    if (!paths.GetNearestGroundPedestrianPosition(from, from, 0.5f)) continue;
    if (!paths.IsReachableByPedestrian(from, goal, path, 0.5f) || path.size() > 2) continue;
    return PutAt(from, YawOf(goal - from));
  }
  Insist(false, "free ground around his goal");
}

void StoryPlayer::Talk(const AbstractMissionData& step) {
  MissionCharacter& character = Context().CharacterController.GetCharacter(step.character);
  DialogueController& dialogues = *Game().DialogueController;
  Vec3 place = Place(step.meetingPointId);
  Approach(place, 6);
  _run.WaitFor("the character of " + step.id, [&] {
    return dialogues.IsDialogueInProgress() || Vec3::Distance(character.GetPosition(), place) < 2;
  });
  onSight(step.id);
  _run.WaitFor(
      "the dialogue of " + step.id,
      [&] {
        Vec3 way = character.GetPosition() - Feet();
        if (dialogues.IsDialogueInProgress()) return true;
        LookAlong(YawOf(way));
        Push({0, way.Length() > 2.5f ? 0.6f : 0});
        return false;
      },
      15);
  LetGo();
  _run.Seconds(1.5);
  onSight(step.id + "_line");
  _run.WaitFor("the last line of " + step.id, [&] {
    dialogues.NextDialogueItem();
    return !dialogues.IsDialogueInProgress();
  });
}

void StoryPlayer::Collect(const AbstractMissionData& step) {
  for (const core::WorldId* target : step.targets) {
    Approach(Place(target), 4);
    onSight(step.id);
    WalkTo(OnMap(Place(target)), 10, 0.8f);
    _run.Seconds(0.3);
  }
}

// He lowers his eyes until the button shows.
void StoryPlayer::LookDownForUse() {
  for (int swipe = 0; swipe < 20 && !engine::TheUi().FindElement("Use"); ++swipe) {
    _run.finger.Press(engine::TheUi().ScreenSize() * 0.6f);
    _run.finger.Slide({0, -20});
    _run.finger.Release();
  }
}

void StoryPlayer::UseTarget(const AbstractMissionData& step) {
  if (driver.Vehicle()) Insist(driver.GetOut(), "getting out");
  _run.WaitFor("the end of his job", [] { return Game().MiniGameMachine->ExplorationState.IsActive(); });
  bool isBed = As<MissionCinematicData>(step)->cinematic == core::Cinematic::Sleep;
  const world::Place& thing =
      *City().Nearest(isBed ? world::PlaceKind::Bed : world::PlaceKind::LookOut, Place(step.targets.at(0)));
  // At the foot of a bed; a look-out has its scanner before it.
  PutAt(thing.position + Quat::Yaw(thing.yaw).Forward() * (isBed ? 2.0f : 0.0f),
        thing.yaw + (isBed ? 180.0f : 0.0f));
  LookDownForUse();
  _run.Tap("Use");
  _run.WaitFor("the end of the scene", [&] { return IsWalking() && !Player().IsCutSceneActive(); });
}

std::string FoodButton(const MissionFoodData& step) {
  const auto& mapper = *core::ProviderContainer::Instance->InventoryMapperProvider;
  const auto& wares = engine::TheContent().Find<shop::FoodList>("food/stand")->GetShopProducts();
  const auto ware = std::ranges::find(wares, step.item, [&](const shop::ProductItemData* product) {
    return mapper.GetFoodItemByPurchasableObject(product->lots.at(0).mainItem);
  });
  return "Food" + std::to_string(ware - wares.begin() + 1);
}

void StoryPlayer::BuyFood(const MissionFoodData& step) {
  if (driver.Vehicle()) Insist(driver.GetOut(), "getting out");
  const world::Place& stand = *City().Nearest(world::PlaceKind::FoodStand, Place(step.targets.at(0)));
  PutAt(stand.position + Quat::Yaw(stand.yaw).Forward() * 2.5f, stand.yaw + 180);
  _run.Tap(FoodButton(step));
  _run.Seconds(0.5);
  onSight(step.id);
  game::test::Buy(_run, "Buy");
  _run.Seconds(0.5);
  _run.Tap("Great");
  _run.Seconds(0.5);
  _run.Tap("Close");
}

void StoryPlayer::TakeCar(Vec3 at, float yaw) {
  if (driver.Vehicle()) Insist(driver.GetOut(), "getting out");
  PutAt(at + Quat::Yaw(yaw).Right() * -4, yaw);
  Node& car = driver.Park("units/pico", at, yaw);
  _run.Seconds(0.5);
  Insist(driver.GetIn(car), "getting into his car");
}

void StoryPlayer::TakeCard(const std::string& card) {
  const auto all = City().FindAll(world::PlaceKind::MemeCard);
  const world::Place& place =
      **std::ranges::find_if(all, [&](const world::Place* each) { return "items/" + each->what == card; });
  if (driver.Vehicle()) Insist(driver.GetOut(), "getting out");
  PutAt(place.position + Vec3(0, 0, -1.5f), 0);
  LookDownForUse();
  _run.Tap("Use");
  _run.Tap("Close");
}

void StoryPlayer::Race(const MissionCheckpointsData& step) {
  auto& race = dynamic_cast<MissionCheckpoints&>(*Step());
  const Node* gate = race.GetNextGate();
  TakeCar(gate->Position() - gate->Forward() * 9, YawOf(gate->Forward()));
  _run.Seconds(1);  // the view settles behind the car
  onSight(step.id);
  std::vector<const Node*> lap{gate};
  for (const auto& child : gate->Children()) lap.push_back(child.get());
  size_t gates = step.loopsCount < 1 ? lap.size() : lap.size() * size_t(step.loopsCount) + 1;
  std::vector<Vec2> route;
  for (size_t i = 0; i < gates; ++i) {
    const Node* next = lap[i % lap.size()];
    Vec3 way = next->Position() - gate->Position();
    bool isRoundACorner = Vec3::Dot(gate->Forward(), next->Forward()) < 0.5f;
    if (isRoundACorner)
      route.push_back(OnMap(gate->Position() + gate->Forward() * Vec3::Dot(way, gate->Forward())));
    route.push_back(OnMap(next->Position() + next->Forward() * 8));
    gate = next;
  }
  Insist(driver.Follow(route, 55, step.timerTime + 10), "the course");
  onSight(step.id + "_finish");
  driver.Stop();
}

void StoryPlayer::DriveByRoad(Vec3 goal) {
  npc::PathHandler::Path path;
  bool isThere = Game().Find<npc::PathHandler>()->TryCreateLongVehiclePath(driver.Position(), goal, path, 3);
  Insist(isThere, "a way for a car");
  std::vector<Vec2> route;
  for (Vec3 point : path) route.push_back(OnMap(point));
  Insist(driver.Follow(route, 35, 280, 2.5f), "the drive");
  driver.Stop();
}

void StoryPlayer::Steal(const MissionStealVehicleData& step) {
  Approach(Place(step.vehicles[0].vehicle.placeId), 8);
  _run.WaitFor("the car of " + step.id, [&] { return !Context().VehiclesController.GetVehicles().empty(); });
  _run.Seconds(1);
  onSight(step.id);
  Node& car = *Context().VehiclesController.GetVehicles().back()->ConcreteUnit()->Transform();
  driver.PutBeside(car);
  Insist(driver.GetIn(car), "getting in");
  Insist(Game().Machine->WantedState.IsActive(), "the police's interest");
  LoseThePolice();
  DriveByRoad(Place(step.vehicles[0].parkingPlace));
  onSight(step.id + "_parking");
  Game().Machine->Wanted();  // as he would still be
  Insist(driver.GetOut(), "getting out");
}

void StoryPlayer::Fight(const AbstractMissionData& step) {
  _run.Seconds(1);
  Approach(Place(step.zones[0].id), 12);
  _run.Seconds(1);
  onSight(step.id);
  Node* him = Player().GetAttacker();
  for (const auto& enemy : Context().EnemiesController.GetEnemies()) {
    if (!enemy->CanRelease()) enemy->ConcreteUnit()->Kill(him);
  }
  if (!As<MissionExplodeVehicleData>(step)) return;
  for (const auto& car : Context().VehiclesController.GetVehicles()) {
    scene::IDamage& damage = *car->ConcreteUnit()->Damage();
    if (!car->CanRelease()) damage.DoDamage(damage.GetMaxHealth(), him, false);
  }
}

void StoryPlayer::Escort(const MissionHostageData& step) {
  MissionCharacter& hostage = Context().CharacterController.GetCharacter(step.hostageCharacter);
  Fight(step);
  _run.Seconds(1);
  LoseThePolice();
  Approach(hostage.GetPosition(), 5);
  _run.Seconds(1);
  onSight(step.id + "_free");
  TakeCar(*Game().Find<npc::PathHandler>()->GetNearestRoadNode(hostage.GetPosition()), 0);
  _run.WaitFor("the hostage in the car",
               [&] { return hostage.GetState() == MissionCharacterState::Passenger; });
  _run.Seconds(2);
  onSight(step.id + "_aboard");
  std::vector<Vec2> route;
  for (Vec3 point : City().Roads().FindPath(driver.Position(),
                                            Place(step.hostageDestinationPointId) - Vec3(9, 0, 0), {})) {
    route.push_back(OnMap(point));
  }
  Insist(driver.Follow(route, 50, 240), "the drive home");
  driver.Stop();
}

void StoryPlayer::BeginJob(const char* vehicle) {
  if (!Game().MiniGameMachine->ExplorationState.IsActive()) return;
  LetGo();
  if (!_shift) _shift.emplace(_run);
  PutAt(Place(engine::TheContent().Find<AbstractMissionData>("missions/" + StepId())->targets[0]) -
            Vec3(3, 0, 0),
        0);
  Insist(_shift->Take(vehicle), "getting into the job's vehicle");
}

void StoryPlayer::BeginCooking() {
  LetGo();
  Cook cook(_run);
  cook.PutAtTheDoor();
  Insist(cook.BeginWork(), "beginning in the kitchen");
}

void StoryPlayer::BakePizzas() {
  Cook cook(_run);
  if (!cook.Job().IsActive()) BeginCooking();
  for (std::string id = StepId(); StepId() == id; _run.Seconds(2)) {
    Insist(cook.MakePizza(), "a pizza");
    _run.WaitForElement("Continue");
    onSight(id);
    _run.Tap("Continue");
  }
  Insist(cook.WalkOut(), "leaving the kitchen");
  _run.WaitFor("the end of the job", [&] { return !cook.Job().IsActive(); });
}

// Order after order until the step is done; then he gives the job up.
void StoryPlayer::Work(const std::function<void()>& nextMove) {
  auto shows = [](const char* button) { return engine::TheUi().FindElement(button) != nullptr; };
  engine::Ref<IMission> step = Step();
  bool isDone = false;
  core::Subscriptions listening;
  listening.Add(step->OnCompleteEvent, [&](IMission*) { isDone = true; });
  for (int move = 0; move < 100 && !isDone; ++move) {
    _shift->completed.reset();
    shows("AcceptCall") ? _run.Tap("AcceptCall") : nextMove();
    _run.Seconds(2);
    if (!_shift->completed) continue;
    _run.WaitForElement("Continue");
    onSight(step->GetID());
    _run.Tap("Continue");
  }
  Insist(isDone, "enough orders");
  _run.Seconds(2);
  _run.Tap("Exit");
  _run.Seconds(0.5);
  if (shows("Yes")) _run.Tap("Yes");
  _run.WaitFor("the end of the job", [] { return Game().MiniGameMachine->ExplorationState.IsActive(); });
}

void StoryPlayer::DriveTaxi() {
  BeginJob("units/taxi");
  Work([&] {
    minigames::TaxiState& taxi = Game().MiniGameMachine->TaxiState;
    if (taxi.IsDelivering()) return _shift->Appear(taxi.Order()->Destination.Transform->Position());
    auto& passengers = Game().Find<minigames::TaxiPassengersHandler>()->Passengers();
    if (passengers.size() < 2) return;
    Vec3 waiting = passengers.back()->GetPosition();
    // Appearing again would only knock him down again.
    if (Vec3::Distance(waiting, Player().GetPosition()) < 8) return;
    Vec3 lane;  // beside him; on his other side may stand anything
    if (Game().Find<npc::PathHandler>()->GetNearestVehiclePosition(waiting, lane, 8)) _shift->Appear(lane);
  });
}

void StoryPlayer::DriveAmbulance() {
  BeginJob("units/ambulance");
  Work([&] {
    minigames::AmbulanceState& ambulance = Game().MiniGameMachine->AmbulanceState;
    if (!ambulance.IsOrder()) return;
    const auto& drive =
        ambulance.IsPicking() ? ambulance.Order()->PickingOrder : ambulance.Order()->DeliveringOrder;
    _shift->Appear(drive->Destination.Transform->Position());
  });
}

void StoryPlayer::HuntCriminals() {
  BeginJob("units/police_car");
  Work([&] {
    minigames::HunterState& hunter = Game().MiniGameMachine->HunterState;
    if (!hunter.IsOrder()) return;
    _shift->Appear(hunter.Order()->Order->Destination.Transform->Position());
    for (const auto& criminal : std::vector(Game().Find<minigames::PrisonersHandler>()->CurrentGroup())) {
      criminal->HumanBotUnit()->Kill(Player().GetAttacker());
    }
  });
}

void StoryPlayer::LoseThePolice() {
  if (Game().Machine->WantedState.IsActive()) Game().Machine->Vanish(false);
}

}  // namespace game::test
