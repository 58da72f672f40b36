#pragma once
// What makes a car a taxi, an ambulance or a police car. content/jobs/vehicles.json says which cars are.

#include "engine/anim/tween.h"
#include "engine/scene/node.h"
#include "game/core/base/easing.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/states/mini_game_state.h"

namespace player {
class Hint;
class RigUniversal;
}  // namespace player
namespace vehicles {
class IVehiclePassenger;
}

namespace minigames {

// It keeps the signs over the car in step with who drives it.
class AbstractSpecializedVehicle : public engine::Component, public IJobVehicle {
 public:
  static constexpr const char* RewardIconPath = "RewardIconHolder";
  static constexpr float OffsetFromHint = 1.5f;  // metres

  engine::Ref<player::Hint> hint;  // shows where the player has left it
  std::vector<engine::Ref<engine::Node>> extraHints;
  bool IsLocked = false;  // its job starts only after an advert

  virtual std::string GetMenuEventId() const = 0;
  void SetActiveRewardIcon(bool active);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  void ShowSigns(bool shown);
  void AddMenu();

  engine::Ref<engine::Node> _rewardIcon;
  core::Subscriptions _listening;
};

class TaxiVehicle final : public AbstractSpecializedVehicle {
 public:
  std::string GetMenuEventId() const override { return "mini_taxi"; }
  core::MiniGameType GetMenuMiniGameType() const override { return core::MiniGameType::Taxi; }
};

class PoliceVehicle final : public AbstractSpecializedVehicle {
 public:
  std::string GetMenuEventId() const override { return "mini_police"; }
  core::MiniGameType GetMenuMiniGameType() const override { return core::MiniGameType::Hunter; }
};

class AmbulanceVehicle final : public AbstractSpecializedVehicle {
 public:
  using Callback = std::function<void()>;

  engine::Ref<engine::Node> rearDoorLeft, rearDoorRight;              // on their hinges; it may have none
  float rearDoorDeltaAngle = 110;                                     // degrees
  float rearDoorsOpenDuration = 0.5f, rearDoorsCloseDuration = 0.4f;  // seconds
  core::EasingName rearDoorsOpenEasing = core::EasingName::EaseOutBack;
  core::EasingName rearDoorsCloseEasing = core::EasingName::EaseIn;
  engine::Ref<engine::Node> rearExitPosition;
  engine::Ref<player::RigUniversal> patientRig;

  std::string GetMenuEventId() const override { return "mini_ambulance"; }
  core::MiniGameType GetMenuMiniGameType() const override { return core::MiniGameType::Ambulance; }

  // They open and close the doors. Each ends the move before it, whose callback is then never called.
  void PrepareBoarding(Callback onComplete = nullptr);
  void PrepareUnboarding(Callback onComplete = nullptr);
  bool EnterPatient(vehicles::IVehiclePassenger& patient);  // false when one is inside
  void ExitPatient(vehicles::IVehiclePassenger& patient);
  engine::Vec3 GetExitPosition() const { return rearExitPosition->Position(); }

  void OnDisabled() override;

 private:
  void TurnDoors(float angle, float duration, core::EasingName easing, Callback onComplete);
  void SetDoors(float angle);

  engine::Ref<vehicles::IVehiclePassenger> _patient;
  engine::Tween _turning;
  float _doorAngle = 0;
};

}  // namespace minigames
