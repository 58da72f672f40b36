#include "game/ui/hud/status_views.h"
#include "game/core/text/numbers.h"
#include "game/player/swimming/player_map_limiter.h"

#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/player/sights/player_nearest_interest_point_observer.h"
#include "game/scene/damage/i_damage.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace ui {

void PlayerHealthView::Init(player::PlayerHandler& playerHandler) {
  _healthManager = playerHandler.GetHealthManager();
}

void PlayerHealthView::AddListeners() {
  _listening.Add(_healthManager->OnDamage, this, &PlayerHealthView::Refresh);
  _listening.Add(_healthManager->OnHeal, this, &PlayerHealthView::Refresh);
}

void PlayerHealthView::Refresh() {
  float share = engine::InverseLerp(0, float(_healthManager->maxHealth), float(_healthManager->Health()));
  GetNode().Require<AnimatedSlider>().SetValue(share);
}

void AirSlider::Init(player::PlayerMapLimiter& mapLimiter) { _mapLimiter = mapLimiter; }

void AirSlider::AddListeners() {
  _listening.Add(_mapLimiter->OnEnterUnderWaterEvent, this, &AirSlider::OnEnterUnderWater);
  _listening.Add(_mapLimiter->OnUpdateUnderWaterEvent, this, &AirSlider::OnUpdateUnderWater);
  _listening.Add(_mapLimiter->OnExitUnderWaterEvent, this, &AirSlider::OnExitUnderWater);
}

void AirSlider::OnEnterUnderWater() {
  GetNode().Require<AnimatedSlider>().InitValue(1);
  hide->Stop();
  show->Run();
}

void AirSlider::OnUpdateUnderWater(float used) { GetNode().Require<AnimatedSlider>().SetValue(1 - used); }

void AirSlider::OnExitUnderWater() {
  show->Stop();
  hide->Run();
}

void PlayerPointOfInterestView::AddListeners() {
  _listening.Add(_observer->OnChanged, this, &PlayerPointOfInterestView::OnChanged);
}

void PlayerPointOfInterestView::OnChanged(const player::PointOfInterestArgs& nearest) {
  GetNode().SetActive(!_suppressed && nearest.Point && nearest.Distance <= nearest.Point->Data.ShowDistance);
  if (Visible())
    GetNode().GetFirstBelow<engine::Label>(true)->SetText(player::PointsOfInterestFormatter::Format(nearest));
}

void PlayerPointOfInterestView::SetSuppressed(bool suppressed) {
  _suppressed = suppressed;
  if (suppressed) GetNode().SetActive(false);
}

bool PlayerPointOfInterestView::Visible() const { return GetNode().IsActiveSelf(); }

void VehicleStatusView::Init(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler) {
  _playerMachine = playerMachine;
  _playerHandler = playerHandler;
}

void VehicleStatusView::AddListeners() {
  _listening.Add(_playerMachine->ExplorationState.OnDrivingEvent, [this] { OnDriving(); });
  _listening.Add(_playerMachine->ExplorationState.OnWalkingEvent, [this] { OnWalking(); });
  _listening.Add(_playerMachine->RagdollState.OnEnterStateEvent, [this] { OnWalking(); });
}

void VehicleHealthView::AddListeners() {
  VehicleStatusView::AddListeners();
  _listening.Add(GetNode().Require<engine::Slider>().OnChanged, this, &VehicleHealthView::ShowNumber);
}

void VehicleHealthView::RemoveListeners() {
  VehicleStatusView::RemoveListeners();
  _listeningToDamage.Clear();
}

void VehicleHealthView::OnDriving() {
  GetNode().SetActive(true);
  vehicles::IEnterableVehicle* vehicle = _playerHandler->GetCurrentVehicle();
  _listeningToDamage.Clear();
  _damage = vehicle ? vehicle->GetDamageSystem() : nullptr;
  if (!_damage) return;
  auto& slider = GetNode().Require<AnimatedSlider>();
  auto follow = [this, &slider] { slider.SetValue(_damage->GetHealthPercent()); };
  _listeningToDamage.Add(_damage->OnDamaged, follow);
  _listeningToDamage.Add(_damage->OnReset, follow);
  slider.InitValue(_damage->GetHealthPercent());
  ShowNumber(slider.Value());
}

void VehicleHealthView::OnWalking() {
  GetNode().SetActive(false);
  _listeningToDamage.Clear();
}

void VehicleHealthView::ShowNumber(float fraction) {
  constexpr float kRounding = 0.001f;  // or 70 of 100 would read 69
  if (_damage) value->SetText(core::Number(int(float(_damage->GetMaxHealth()) * fraction + kRounding)));
}

void VehicleNitroView::OnDriving() {
  vehicles::IEnterableVehicle* seats = _playerHandler->GetCurrentVehicle();
  vehicles::IVehicle* vehicle = seats ? seats->GetVehicle() : nullptr;
  vehicles::IVehicleTachometer* tachometer = vehicle ? vehicle->GetTachometer() : nullptr;
  if (!tachometer || !tachometer->HasPowerShift()) return;
  _tachometer = tachometer;
  GetNode().SetActive(true);
}

void VehicleNitroView::OnWalking() {
  GetNode().SetActive(false);
  _tachometer.Clear();
}

void VehicleNitroView::OnUpdate() {
  if (!_tachometer || std::fabs(_tachometer->GetPowerShift() - _boost) < 0.01f) return;
  _boost = _tachometer->GetPowerShift();
  GetNode().Require<engine::Slider>().SetValue(_boost / 100);
}

}  // namespace ui
