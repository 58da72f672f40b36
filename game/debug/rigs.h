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

// The brackets hand the player's controls from car to car, whether he sits in it or not.
class VehicleControllerTest : public engine::Component {
 public:
  explicit VehicleControllerTest(std::vector<engine::Ref<vehicles::MortavinCar>> cars)
      : allCars(std::move(cars)) {}
  std::vector<engine::Ref<vehicles::MortavinCar>> allCars;

  void SetCar(vehicles::MortavinCar* car);  // null: none
  vehicles::MortavinCar* Car() const { return _car.Get(); }
  void OnStarted() override;
  void OnUpdate() override;
  void OnDestroyed() override { SetCar(nullptr); }

 private:
  void Step(int by);
  engine::Ref<vehicles::MortavinCar> _car;
  int _index = 0;
};

std::vector<Switch> RigSwitches();

}  // namespace debug
