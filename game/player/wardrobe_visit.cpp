#include "game/player/wardrobe_visit.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {

void VisitWardrobe(const PlayerHandler& player, state::EventMachine& events) {
  constexpr float kStanding = 1;  // m/s
  const engine::Node* camera = player.GetCameraTransform();
  if (!camera) return;
  vehicles::IEnterableVehicle* vehicle = player.GetCurrentVehicle();
  const auto* body = vehicle ? vehicle->GetVehicleGo()->GetComponent<engine::RigidBody>() : nullptr;
  const bool isInTheAir = vehicle && vehicle->GetVehicle() && !vehicle->GetVehicle()->IsGrounded();
  if (isInTheAir || (body && body->Velocity().Length() > kStanding))
    return events.FireFailNotify(core::WordIDs::wardrobe_stop_first);
  const engine::Vec3 angles = camera->Rotation().Euler();
  events.FireSkinCustomizationStart(
      {{player.GetGroundPosition(), engine::Quat::FromEuler(0, angles.y, angles.z)}});
}

}  // namespace player
