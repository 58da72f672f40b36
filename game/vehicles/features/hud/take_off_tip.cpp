/*
 * Shows a pilot on the ground one line of advice: throttle first, then climb. SetVehicle finds out
 * whether the vehicle has wings or a rotor and lays out the text; OnUpdate then decides in each
 * frame whether the tip shows and which words it has. Kinds that have been in the air are
 * remembered for as long as this component lives.
 */
#include "game/vehicles/features/hud/take_off_tip.h"

#include "game/core/screens/device_word.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_shape.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"

namespace vehicles {

using core::DeviceWord;
using enum core::WordIDs;

static constexpr DeviceWord::Words kThrottle = {fly_throttle_touch, fly_throttle_keys, fly_throttle_pad},
                                   kClimb = {fly_climb_touch, fly_climb_keys, fly_climb_pad};

engine::make::Element TakeOffTip::Make() {
  // The component sits on the outer element and switches the plate inside, so hiding the tip
  // leaves its own node on.
  return engine::make::Element("TakeOff")
      .With(core::pieces::Plate("Tip", "window")
                .Pad({24, 12})
                .Hidden()
                .With(core::pieces::Word(fly_throttle_touch)
                          .Align(engine::Place::Center)
                          .Component<DeviceWord>(kThrottle)))
      .Component<TakeOffTip>();
}

// Null is allowed and clears both controllers, which hides the tip at the next update. What has
// been flown is kept.
void TakeOffTip::SetVehicle(IVehicle* vehicle) {
  _plane = vehicle ? vehicle->GetController<SimpleAirPlaneController>() : nullptr;
  _helicopter = vehicle ? vehicle->GetController<HelicopterController>() : nullptr;
  // Below what he sits in; on a narrow screen between the dial and the buttons.
  const bool isNarrow = core::IsNarrowScreen();
  GetNode().Require<engine::Box>().SetPlace(engine::Place::Bottom,
                                            {isNarrow ? 64.0f : 0, isNarrow ? 204.0f : 190});
  auto& words = GetNode().GetFirstBelow<DeviceWord>(true)->GetNode().Require<engine::Box>();
  words.fitsWidth = !isNarrow;
  words.SetSize({240, 0});
  words.MarkLayout();
}

// Needs a plane or a helicopter: without a plane it goes straight to the helicopter.
bool TakeOffTip::IsFlying() const {
  return _plane ? _plane->State() == AirplaneState::Flying : !_helicopter->IsTouchingGround();
}

void TakeOffTip::OnUpdate() {
  engine::Node& tip = *GetNode().Find("Tip");
  const bool hasWings = _plane || _helicopter;
  const VehicleType type = _plane ? VehicleType::Plane : VehicleType::Helicopter;
  // Noted before the test below, so the tip goes in the very frame of take-off. A flight in a
  // plane does not silence the helicopter's tip.
  if (hasWings && IsFlying()) _flown.insert(type);
  tip.SetActive(hasWings && !_flown.contains(type));
  constexpr float kRolling = 3;  // m/s: early, as he still has to read it and the end of the beach is near
  if (tip.IsActive())
    tip.GetFirstBelow<DeviceWord>()->Set(_plane && _plane->GetSpeed() > kRolling ? kClimb : kThrottle);
}

}  // namespace vehicles
