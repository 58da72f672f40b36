/*
 * Runs test rigs as components on nodes of their own: one revives a person, one ticks the
 * behaviour handler, one swaps a person for an actor, and two hand the player's controls to cars.
 * Targets are picked near the player when a rig starts and held in Refs, which are tested before
 * use because people and cars can leave the street. What a rig takes, such as a release lock, a
 * pooled actor or a car's input, it gives back when it is destroyed. RigSwitches() turns four of
 * them on and off by creating and destroying their nodes.
 */
#include "game/debug/rigs.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/kit_car/vehicle_control.h"

namespace debug {

using engine::Node;
using engine::Quat;
using engine::Ref;
using engine::Vec3;
using engine::Wait;
using vehicles::MortavinCar;

namespace {

// The limit for people and cars alike; at exactly 60 a unit still counts.
constexpr float kNear = 60;  // m

// Works on a copy of the pool's list, so dropping and sorting leave the pool as it is. Units at
// 75, 40 and 12 m come back as those at 12 and 40, the nearest first, and callers rely on that
// order.
template <class Unit>
std::vector<Unit*> Near(const npc::UnitManager<Unit>& pool) {
  const Vec3 player = Game().PlayerHandler->GetPosition();
  auto distance = [player](const Unit* unit) { return Vec3::Distance(unit->Position(), player); };
  std::vector<Unit*> near = pool.Spawned();
  std::erase_if(near, [&](const Unit* unit) { return distance(unit) > kNear; });
  std::ranges::sort(near, {}, distance);
  return near;
}

// The first active one in the sorted list. Null is a normal result after the message, and
// AutoRespawn accepts it.
npc::HumanBotUnit* NearestPerson() {
  for (npc::HumanBotUnit* person : Near(Game().Find<npc::SpawnManager>()->Npc)) {
    if (person->IsActive()) return person;
  }
  Say("Nobody is near.");
  return nullptr;
}

// Keeps the order of Near(), so index 0 is the nearest car. Vehicles of another class are left
// out, and the list may be empty.
std::vector<Ref<MortavinCar>> NearCars() {
  std::vector<Ref<MortavinCar>> cars;
  for (npc::CarUnit* unit : Near(Game().Find<npc::SpawnManager>()->Car)) {
    if (auto* car = dynamic_cast<MortavinCar*>(unit->Vehicle())) cars.emplace_back(car);
  }
  if (cars.empty()) Say("No car is near.");
  return cars;
}

// On foot nothing else writes the controls of vehicles.
void SteerOnFoot() {
  const player::PlayerHandler& player = *Game().PlayerHandler;
  // A driving player's own input writes these controls; writing here too would override it.
  if (player.IsDriver()) return;
  const engine::Vec2 stick = player.GetPlayerInputManager()->MoveInput();
  vehicles::VehicleInputSystem::SetHorizontal(stick.x);
  vehicles::VehicleInputSystem::SetVertical(stick.y);
}

// Gives the player's controls to the nearest car of the simpler kind.
class TestPlayerCarInput : public engine::Component {
 public:
  // Takes the first car, from the nearest on, that has a VehicleControl in its nodes. The return
  // both hands over the input and ends the search, so the message comes only when none fits.
  void OnCreated() override {
    for (npc::CarUnit* unit : Near(Game().Find<npc::SpawnManager>()->Car)) {
      _vehicle = unit->Transform()->GetFirstBelow<vehicles::VehicleControl>(true);
      if (_vehicle) return _vehicle->SetInput(Game().PlayerHandler->GetVehicleInput());
    }
    Say("No lorry or van is near.");
  }
  void OnUpdate() override { SteerOnFoot(); }
  void OnDestroyed() override {
    // Takes the controls back, unless the car has gone or none was found.
    if (_vehicle) _vehicle->SetInput(nullptr);
  }

 private:
  Ref<vehicles::VehicleControl> _vehicle;
};

template <class T>
Switch RigSwitch(const char* name, std::function<void(Node&)> add) {
  // The state is looked up in the scene and not remembered, so a rig that was made another way, as
  // by VehicleControllerTest::Get(), also shows as on.
  return {name, [] { return scene::GameObjects::GetSceneObject<T>() != nullptr; },
          [name, add](bool on) {
            // Whatever is there goes in both cases. Switching on again therefore starts afresh,
            // with whoever is near now.
            if (auto* present = scene::GameObjects::GetSceneObject<T>()) present->GetNode().Destroy();
            if (on) add(Node::Create(name));
          }};
}

}  // namespace

// --- back to life ---

AutoRespawn::AutoRespawn(npc::HumanBotUnit* person) : _person(person) {}

void AutoRespawn::OnCreated() {
  // With nobody near the rig exists but does nothing.
  if (!_person) return;
  // Taken once, at the start: however far he walks before a death, he comes back here.
  _position = _person->Position(), _rotation = _person->Rotation();
  _person->LockRelease();  // else the street clears him away
  _person->Damage()->OnDead.Add(this, &AutoRespawn::OnDeath);
}

void AutoRespawn::OnDestroyed() {
  // The counterpart of the lock in OnCreated; without it he would stay locked after the rig has
  // gone.
  if (_person) _person->UnlockRelease();
}

// Started anew by each death. He is tested again after the wait, since he may have gone in those
// three seconds.
engine::Routine AutoRespawn::Respawn() {
  co_yield Wait::Seconds(RespawnTime);
  if (_person) _person->Respawn(_position, _rotation);
}

// --- thinking ---

void BotController::OnUpdate() {
  if (!updateBehaviors) return;
  _timer += engine::TheClock().DeltaTime();
  if (_timer < updateRate) return;
  // Starts from zero and drops the surplus. With frames of 0.03 s the sum passes 0.1 at the
  // fourth, so the handler runs every 0.12 s, and at most once in a frame.
  _timer = 0;
  if (scene::GamePlayHandler::Instance) Game().NpcProactiveHandler->UpdateFrame();
}

// --- a person and his actor ---

NpcPoserTest& NpcPoserTest::Get() {
  auto* present = scene::GameObjects::GetSceneObject<NpcPoserTest>();
  return present ? *present : Node::Create("NpcPoserTest").AddComponent<NpcPoserTest>();
}

void NpcPoserTest::Replace(npc::HumanBotUnit& person) {
  // One pair at a time: the former person is shown and unlocked before the new one is taken.
  Restore();
  _person = person;
  // He will be hidden but is still needed for the way back, so he must not be released meanwhile.
  person.LockRelease();
  _start = StartCoroutine(Blend());
}

// Puts an actor in the person's place in the same pose, then moves it to the player while the pose
// fades. The person stays hidden until Restore().
engine::Routine NpcPoserTest::Blend() {
  co_yield Wait::Seconds(0.1f);
  if (!_person || !_person->Model()) co_return;
  const Vec3 from = _person->Position();
  const Quat turn = _person->Rotation();
  auto& settings = *engine::TheContent().Find<core::UnitSettings>("units/worker_actor");
  _actor = Game().Find<npc::SpawnManager>()->Actor.PoolPrefab(&settings, from, turn);
  _actor->Stop();
  _actor->SetFallingLoop();
  // The pose is copied before the person is hidden, so the actor takes over just as he stood.
  _actor->SetPose(*_person->Model(), 1);
  _person->Hide();
  co_yield Wait::Frame();
  if (!_actor) co_return;
  _actor->Play();
  // At a share of 0.25 the copied pose still weighs 0.75 and the actor is a quarter of the way
  // along.
  _blend = engine::TheTweens().Float(this, 0, 1,
                                     [this, from, turn](float share) {
                                       if (!_actor) return;
                                       // Read at each step, so the end of the way moves with the
                                       // player while the start stays fixed.
                                       const player::PlayerHandler& goal = *Game().PlayerHandler;
                                       const Quat to = Quat::LookRotation(goal.GetDirection().Flat());
                                       _actor->SetPoseWeight(1 - share);
                                       _actor->Transform()->SetPose(
                                           Vec3::Lerp(from, goal.GetGroundPosition(), share),
                                           Quat::Slerp(turn, to, std::clamp(share, 0.0f, 1.0f)));
                                     },
                                     {.duration = BlendTime});
}

void NpcPoserTest::Restore() {
  // The routine and the tween stop first, as both work on the actor that is about to go back to
  // its pool.
  StopCoroutine(_start);
  _blend.Stop();
  if (!scene::GamePlayHandler::Instance) return;  // the street ends
  if (_actor) Game().Find<npc::SpawnManager>()->Actor.Release(_actor.Get());
  if (_person) _person->Show(), _person->UnlockRelease();
  // Emptied so that a second call finds nothing to do; Replace(), the tool and OnDestroyed() all
  // come through here.
  _actor.Clear(), _person.Clear();
}

// --- from car to car ---

void VehicleControllerTest::SetCar(MortavinCar* car) {
  // Either component may be absent from a car, so each is looked up and tested.
  auto equip = [](MortavinCar& with, bool on) {
    if (auto* stunts = with.GetNode().GetComponent<vehicles::StuntDetect>()) stunts->SetEnabled(on);
    if (auto* assist = with.GetNode().GetComponent<vehicles::JumpAssist>()) assist->SetEnabled(on);
  };
  if (_car) {
    _car->SetInput(nullptr);
    equip(*_car, false);
  }
  // Holds just a driver whom Seat() has put in. One who came with the car is not in _actor and
  // stays in his seat.
  if (_actor) Game().Find<npc::SpawnManager>()->Actor.Release(_actor.Get());
  _actor.Clear();
  _car = car;
  if (!car) return;
  equip(*car, true);
  Seat(*car);
  car->ActivateVehicle();
  car->SetInput(Game().PlayerHandler->GetVehicleInput());
  if (auto* camera = scene::GameObjects::GetSceneObject<vehicles::VehicleCamera>()) camera->SetVehicle(car);
}

// A car of the traffic has its driver.
void VehicleControllerTest::Seat(MortavinCar& car) {
  auto* seat = car.carTransform->GetComponent<player::RigUniversal>();
  if (!seat || seat->Actor) return;
  auto& settings = *engine::TheContent().Find<core::UnitSettings>("units/worker_actor");
  _actor = Game().Find<npc::SpawnManager>()->Actor.PoolPrefab(&settings, car.carTransform->Position(), {});
  _actor->SetRig(*seat);
  _actor->SetDrivingLoop();
}

// NearCars() is asked only when a new rig is made; a present one keeps the list it began with.
VehicleControllerTest& VehicleControllerTest::Get() {
  auto* present = scene::GameObjects::GetSceneObject<VehicleControllerTest>();
  return present ? *present
                 : Node::Create("VehicleControllerTest").AddComponent<VehicleControllerTest>(NearCars());
}

void VehicleControllerTest::OnCreated() {
  // With no cars the player keeps his body and view, since there would be nothing to drive.
  if (!allCars.empty() && Game().PlayerHandler->IsWalker()) {
    Game().PlayerHandler->DisablePlayerElements();
    scene::GameObjects::GetSceneObject<vehicles::VehicleCamera>()->GetNode().SetActive(true);
    scene::GameObjects::GetSceneObject<vehicles::PlayerVehicleInput>()->GetNode().SetActive(true);
  }
  // A plain 0 fits the int overload exactly, so this is the first car and not a null pointer. It
  // comes after the camera is switched on, because SetCar hands the camera its car.
  SetCar(0);
}

void VehicleControllerTest::OnDestroyed() {
  if (!scene::GamePlayHandler::Instance) return;  // the street ends
  SetCar(nullptr);
  // Clears the last steering, which would otherwise remain in the shared input.
  vehicles::VehicleInputSystem::ResetInput();
  Game().PlayerHandler->EnablePlayerElements();
}

void VehicleControllerTest::OnUpdate() {
  SteerOnFoot();
  if (engine::TheInput().WentDown(engine::Key::LeftBracket)) SetCar(_index - 1);
  if (engine::TheInput().WentDown(engine::Key::RightBracket)) SetCar(_index + 1);
}

void VehicleControllerTest::SetCar(int index) {
  // The index then counts in the shortened list, so after a loss the same number may mean another
  // car.
  std::erase_if(allCars, [](const auto& car) { return !car; });  // those that have left the street
  if (allCars.empty()) return;
  const int count = int(allCars.size());
  // The % of a negative number is not positive in C++, hence the added count. With three cars, -1
  // gives (-1 + 3) % 3 = 2, the last one, and 3 gives 0.
  _index = (index % count + count) % count;
  SetCar(allCars[size_t(_index)].Get());
}

// NpcPoserTest has no switch here; the Replace and Restore tools reach it through Get(). The
// lambdas look for people and cars at the moment of switching on, not when this list is made.
std::vector<Switch> RigSwitches() {
  return {RigSwitch<AutoRespawn>("AutoRespawn",
                                 [](Node& node) { node.AddComponent<AutoRespawn>(NearestPerson()); }),
          RigSwitch<BotController>("BotController", [](Node& node) { node.AddComponent<BotController>(); }),
          RigSwitch<TestPlayerCarInput>("TestPlayerCarInput",
                                        [](Node& node) { node.AddComponent<TestPlayerCarInput>(); }),
          RigSwitch<VehicleControllerTest>("VehicleControllerTest", [](Node& node) {
            node.AddComponent<VehicleControllerTest>(NearCars());
          })};
}

}  // namespace debug
