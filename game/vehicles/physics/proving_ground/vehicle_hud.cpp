/*
 * Shows the state of one vehicle on labels and meters. Initialize looks up its parts once, and
 * OnUpdate writes their values out each frame, passing over parts the vehicle lacks. Finished
 * stunts add to the score through a callback, outside the frame update. A separate component
 * counts frames for the FPS label.
 */
#include "game/vehicles/physics/proving_ground/vehicle_hud.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/vehicles/physics/dynamics/drivetrain/gearbox_transmission.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension_properties.h"

namespace vehicles {

// Call it again for each new vehicle, since the parts found here belong to the one passed in.
void VehicleHud::Initialize(engine::Node& newVehicle) {
  _vp = newVehicle.GetComponent<VehicleParent>();
  _engine = newVehicle.GetFirstBelow<Motor>(true);
  _trans = newVehicle.GetFirstBelow<Transmission>(true);
  _propertySetter = newVehicle.GetComponent<PropertyToggleSetter>();
  _stunter = stuntMode ? newVehicle.GetComponent<StuntDetect>() : nullptr;
  // The labels follow stuntMode alone, so they also show for a vehicle that has no StuntDetect.
  stuntText->GetNode().SetActive(stuntMode);
  scoreText->GetNode().SetActive(stuntMode);
  if (!_stunter) return;
  // In the city the stunt's payment keeps the score.
  _stunter->GetStunts().GetStateController().OnComplete.Add(this, [&stunter = *_stunter] {
    stunter.Score += float(stunter.GetStunts().GetData().GetTotalScore());
  });
}

void VehicleHud::OnUpdate() {
  if (!_vp) return;
  constexpr float kMilesPerHour = 2.23694f;
  // velMag is in m/s: 10 gives 22 MPH.
  speedText->SetText(fmt::format("{:.0f} MPH", _vp->velMag * kMilesPerHour));
  gearText->SetText(GearText());
  if (_engine) {
    rpmMeter->SetValue(_engine->TargetPitch);
    // Without boost the division would be by zero, so the meter is left as it was.
    if (_engine->maxBoost > 0) boostMeter->SetValue(_engine->boost / _engine->maxBoost);
  }
  if (_stunter) ShowStunts();
  // A vehicle without presets counts as preset 0. The names below must keep the order in which the
  // presets were added.
  size_t preset = _propertySetter ? _propertySetter->currentPreset : 0;
  propertySetterText->SetText(preset == 0   ? "Normal Steering"
                              : preset == 1 ? "Skid Steering"
                                            : "Crab Steering");
}

std::string VehicleHud::GearText() const {
  if (auto* gearbox = dynamic_cast<const GearboxTransmission*>(_trans.Get())) {
    int gear = gearbox->currentGear;
    // Index 0 is reverse and 1 neutral, so the first forward gear has index 2 and shows as 1.
    return "Gear: " + (gear == 0 ? "R" : gear == 1 ? "N" : std::to_string(gear - 1));
  }
  // A missing transmission fails both casts and leaves the label empty.
  auto* gliding = dynamic_cast<const ContinuousTransmission*>(_trans.Get());
  return gliding ? fmt::format("Ratio: {:.2f}", gliding->currentRatio) : "";
}

void VehicleHud::ShowStunts() {
  _stunter->StuntString = _stunter->GetStunts().GetData().Title;
  if (!_stunter->StuntString.empty()) {
    stuntText->SetText(_stunter->StuntString);
    // Set anew while there is a title, so the text stays for 2 s after the title has gone.
    _stuntEndTime = 2;
  } else if ((_stuntEndTime -= engine::TheClock().DeltaTime()) <= 0) {
    stuntText->SetText("");
  }
  scoreText->SetText(core::Ln::Fill("Score: {0:n0}", {core::FormatValue(_stunter->Score)}));
}

void PerformanceStats::Restart() { GlobalControl::ReloadActiveScene(); }

void PerformanceStats::OnUpdate() {
  ++_frames;
  // Unscaled time keeps the rate right when the game runs slowed.
  _fpsUpdateTime -= engine::TheClock().UnscaledDeltaTime();
  if (_fpsUpdateTime > 0) return;
  // The frames counted over about one second are the rate; the exchange starts the next count at
  // 0.
  fpsText->SetText("FPS: " + std::to_string(std::exchange(_frames, 0)));
  _fpsUpdateTime = 1;
}

}  // namespace vehicles
