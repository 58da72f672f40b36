#pragma once
// The bars and labels of the display that keep themselves current. Each stands on the node that it shows and
// hides; a bar stands beside its slider.

#include <string>

#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Label;
}
namespace player {
class PlayerNearestInterestPointObserver;
struct PointOfInterestArgs;
class HealthManager;
class PlayerHandler;
class PlayerMapLimiter;
}  // namespace player
namespace scene {
class IDamage;
}
namespace state {
class PlayerMachine;
}
namespace vehicles {
class IVehicleTachometer;
}

namespace ui {

class AbstractRunnable;

class StatusView : public engine::Component {
 public:
  virtual void AddListeners() = 0;
  virtual void RemoveListeners() { _listening.Clear(); }

 protected:
  core::Subscriptions _listening;
};

class PlayerHealthView : public StatusView {
 public:
  void Init(player::PlayerHandler& playerHandler);
  void Starting() { Refresh(); }
  void AddListeners() override;

 private:
  void Refresh();
  engine::Ref<player::HealthManager> _healthManager;
};

// The air that is left under water.
class AirSlider : public StatusView {
 public:
  engine::Ref<AbstractRunnable> show, hide;
  void Init(player::PlayerMapLimiter& mapLimiter);
  void AddListeners() override;
  void OnEnterUnderWater();
  void OnUpdateUnderWater(float used);  // share of the time that he can dive
  void OnExitUnderWater();

 private:
  engine::Ref<player::PlayerMapLimiter> _mapLimiter;
};

// The nearest sight and how far it is. Stands on a plate with a label.
class PlayerPointOfInterestView : public StatusView {
 public:
  void Init(player::PlayerNearestInterestPointObserver& observer) { _observer = &observer; }
  void AddListeners() override;
  // Hides it at once. Once that is over, it waits for the next change.
  void SetSuppressed(bool suppressed);
  bool Suppressed() const { return _suppressed; }
  bool Visible() const;

 private:
  void OnChanged(const player::PointOfInterestArgs& nearest);

  player::PlayerNearestInterestPointObserver* _observer = nullptr;
  bool _suppressed = false;
};

// Of the vehicle that the player drives.
class VehicleStatusView : public StatusView {
 public:
  void Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler);
  void AddListeners() override;

 protected:
  virtual void OnDriving() = 0;
  virtual void OnWalking() = 0;
  engine::Ref<player::PlayerHandler> _playerHandler;

 private:
  engine::Ref<state::PlayerMachine> _playerMachine;
};

class VehicleHealthView : public VehicleStatusView {
 public:
  engine::Ref<engine::Label> value;  // follows the bar as it glides
  void AddListeners() override;
  void RemoveListeners() override;

 private:
  void OnDriving() override;
  void OnWalking() override;
  void ShowNumber(float fraction);
  engine::Ref<scene::IDamage> _damage;
  core::Subscriptions _listeningToDamage;
};

// Only for vehicles that have nitro.
class VehicleNitroView : public VehicleStatusView {
 public:
  void OnUpdate() override;

 private:
  void OnDriving() override;
  void OnWalking() override;
  engine::Ref<vehicles::IVehicleTachometer> _tachometer;
  float _boost = 0;
};

}  // namespace ui
