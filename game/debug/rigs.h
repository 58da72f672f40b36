#pragma once
// Rigs that try people and vehicles out in the running street. Each works for as long as its component lives, and with
// whoever was near when it began.

#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/node.h"
#include "game/debug/debug_tools.h"

namespace npc {
class HumanActorUnit;
class HumanBotUnit;
}  // namespace npc
namespace vehicles {
class MortavinCar;
}

namespace debug {

// Brings somebody back to life where he stood at first, after each of his deaths.
class AutoRespawn : public engine::Component {
 public:
  static constexpr float RespawnTime = 3;  // s

  explicit AutoRespawn(npc::HumanBotUnit* person);
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnDeath() { StartCoroutine(Respawn()); }
  engine::Routine Respawn();

  engine::Ref<npc::HumanBotUnit> _person;
  engine::Vec3 _position;
  engine::Quat _rotation;
};

// Lets the strange citizens think at a pace of its own.
class BotController : public engine::Component {
 public:
  float updateRate = 0.1f;  // s
  bool updateBehaviors = true;
  void OnUpdate() override;

 private:
  float _timer = 0;
};

// Blends from a person to an actor in his pose, who glides to the player, and back.
class NpcPoserTest : public engine::Component {
 public:
  static constexpr float BlendTime = 10;  // s

  static NpcPoserTest& Get();
  void Replace(npc::HumanBotUnit& person);
  void Restore();
  void OnDestroyed() override { Restore(); }

 private:
  engine::Routine Blend();

  engine::Ref<npc::HumanBotUnit> _person;
  engine::Ref<npc::HumanActorUnit> _actor;
  engine::RoutineHandle _start;
  engine::Tween _blend;
};

// Drives cars from afar, with somebody in the driver's seat: the walking player is away until it ends, and his controls
// steer. The brackets go from car to car.
class VehicleControllerTest : public engine::Component {
 public:
  explicit VehicleControllerTest(std::vector<engine::Ref<vehicles::MortavinCar>> cars)
      : allCars(std::move(cars)) {}
  std::vector<engine::Ref<vehicles::MortavinCar>> allCars;

  static VehicleControllerTest& Get();      // with the near cars, if there is none yet
  void SetCar(vehicles::MortavinCar* car);  // null: none
  void SetCar(int index);                   // goes round at both ends
  vehicles::MortavinCar* Car() const { return _car.Get(); }
  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  void Seat(vehicles::MortavinCar& car);
  engine::Ref<vehicles::MortavinCar> _car;
  engine::Ref<npc::HumanActorUnit> _actor;
  int _index = 0;
};

std::vector<Switch> RigSwitches();

}  // namespace debug
