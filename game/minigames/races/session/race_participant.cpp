/*
 * Looks after one vehicle in a race together with what is hung on it: protection, driver, radar
 * marker and nameplate. The constructor takes the vehicle on loan, and Release undoes the
 * additions before it ends the loan. In between, Mend restores health and starts protection after
 * a recovery. The parts are optional, so the methods test for them before use.
 */
#include "game/minigames/races/session/race_participant.h"

#include "engine/base/log.h"
#include "game/core/catalogues/catalogues.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/races/ai/race_bot_nameplate_view.h"
#include "game/minigames/races/ai/races_participants_config.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace minigames {

using Self = RaceParticipant;

Self::RaceParticipant(npc::CarUnit& vehicle, const RaceSessionServices& services)
    : Vehicle(vehicle),
      Recovery(services.Config.Recovery()),
      Protection(vehicle.Transform()->GetComponent<RaceRecoveryProtection>()),
      _services(services),
      _loan(vehicle) {
  // A vehicle that raced before may still carry the component, and it is then used again. A new
  // one starts disabled, so nobody is protected before his first recovery.
  if (Protection) return;
  Protection = vehicle.Transform()->AddComponent<RaceRecoveryProtection>();
  Protection->SetEnabled(false);
}

bool Self::IsSpawned() const { return Vehicle && Vehicle->IsSpawned(); }

bool Self::IsDestroyed() const {
  // Health below 1 counts as destroyed even if the vehicle is not dead yet: 0.6 is a wreck, 1 is
  // not.
  return Vehicle->IsDead() || (Vehicle->Damage() && Vehicle->Damage()->GetHealth() < 1);
}

bool Self::IsPlayerSeated() const {
  return IsSpawned() && _services.Player.GetCurrentVehicle() == Vehicle->EnterableVehicle();
}

// Does nothing to a player who already sits in this vehicle. If he cannot leave another one he is
// not on foot, so no entry is tried and the caller finds him unseated.
void Self::SeatPlayer(bool& isReplacing, const engine::CancellationSource& lifetime) const {
  auto isOnFoot = [&] { return !_services.Player.GetCurrentVehicle(); };
  // Set while he changes seats, so that those who watch him leave can tell it from his own choice.
  isReplacing = true;
  if (!isOnFoot() && !IsPlayerSeated())
    _services.PlayerMachine.TryLeaveVehicle(state::VehicleExitReason::MiniGameVehicleReplace);
  // Leaving may have ended the session, and he must not be put into a vehicle that is being given
  // back.
  if (!lifetime.IsCancelled() && isOnFoot())
    _services.PlayerMachine.TryEnterVehicle(Vehicle->EnterableVehicle());
  isReplacing = false;
}

engine::Task<bool> Self::SpawnActorAsync(engine::CancellationToken token) {
  auto& pool = _services.Spawns.Actor;
  npc::HumanActorUnit* actor =
      co_await pool.PoolAsync(_services.Config.ParticipantsConfig->Drivers->GetRandomActor(),
                              Vehicle->Position(), Vehicle->Rotation(), token);
  if (token.IsCancelled()) {
    // The actor is not stored yet, so Release would not find it.
    pool.Release(actor);
    co_return false;
  }
  _actor = actor;
  if (Vehicle->DriverRig()) actor->SetRig(*Vehicle->DriverRig());
  actor->SetDrivingLoop();
  co_return true;
}

void Self::AddSigns(std::span<const std::string> takenNames) {
  const RacesParticipantsConfig& config = *_services.Config.ParticipantsConfig;
  // A child of the vehicle's node, so it follows along. It has to be destroyed in Release, or the
  // vehicle would carry it into its next use.
  _radarMarker = engine::Node::Create("Racer icon", Vehicle->Transform());
  _radarMarker->AddComponent<map::RadarTargetEntity>(config.BotRadarIcon);
  _nameplate = RaceBotNameplateView::Create(*Vehicle, config, takenNames);
  Name = _nameplate->Nickname();
}

void Self::ShowPlace(std::span<const RaceStanding> standings) const {
  if (_nameplate) _nameplate->SetPosition(RaceStanding::GetParticipantPosition(standings, Vehicle->ID()));
}

void Self::Mend(std::function<bool(const engine::Pose&, engine::LayerMask)> hasRoom) {
  const RaceRecoverySettings& settings = _services.Config.Recovery();
  const engine::Vec3 from = Vehicle->Position();
  // Logged before the health is reset, since afterwards a wreck could not be told from the others.
  engine::log::Debug("[Races] Recovered \"{}\"{} from ({:.0f}, {:.0f}).", Name,
                     IsDestroyed() ? " as a wreck" : "", from.x, from.z);
  Refresh();
  Protection->Begin(settings,
                    [this, hasRoom, ignored = engine::LayerMask(settings.IgnoredCollisionLayers.mask)] {
                      // Reads the pose when it is called, not now, so it tests the place the
                      // vehicle has reached by then. It holds this participant, so protection must
                      // be detached before he goes.
                      return hasRoom({Vehicle->Position(), Vehicle->Rotation()}, ignored);
                    });
  Recovery.Reset();
}

void Self::Refresh() const {
  if (Vehicle->Damage()) Vehicle->Damage()->ResetHealth();
}
void Self::MendUnderPlayer() const {
  // A wreck is mended only with the player inside, so that he is not left sitting in it when the
  // race ends.
  if (IsPlayerSeated() && IsDestroyed()) Refresh();
}

void Self::Release(bool keepVehicle) {
  if (Protection) Protection->Detach();
  if (_radarMarker) _radarMarker->Destroy();
  if (_nameplate) _nameplate->Release();
  // The actor may have gone back to its pool already, and must not be released twice.
  if (_actor && _actor->IsSpawned()) _services.Spawns.Actor.Release(_actor.Get());
  if (keepVehicle) {
    _loan.LetGo();
  } else {
    _loan.GiveBack();
  }
}

}  // namespace minigames
