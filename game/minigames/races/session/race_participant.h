#pragma once
// A racer, on the road or in the air: his vehicle, what puts it back, and what shows an opponent to the player.

#include "game/minigames/races/session/i_race_session.h"
#include "game/minigames/races/session/race_recovery.h"
#include "game/npc/spawning/loan.h"

namespace npc {
class HumanActorUnit;
}  // namespace npc

namespace minigames {

class RaceBotNameplateView;

struct RaceParticipant {
  // Nobody else releases the vehicle from now on.
  RaceParticipant(npc::CarUnit& vehicle, const RaceSessionServices& services);

  engine::Ref<npc::CarUnit> Vehicle;
  RaceRecoveryState Recovery;
  engine::Ref<RaceRecoveryProtection> Protection;
  int FinishedPosition = 0;
  std::string Name;  // of an opponent

  bool IsSpawned() const;
  bool IsDestroyed() const;
  bool IsAlive() const { return IsSpawned() && !IsDestroyed(); }
  bool IsPlayerSeated() const;
  // Moves the player over from his feet or from another vehicle; `isReplacing` is true meanwhile.
  void SeatPlayer(bool& isReplacing, const engine::CancellationSource& lifetime) const;
  // An opponent's person at the controls; false when the race has ended meanwhile.
  engine::Task<bool> SpawnActorAsync(engine::CancellationToken token);
  void ShowPlace(std::span<const RaceStanding> standings) const;
  void Refresh() const;  // full health and a full tank
  // As the race ends: nothing protects him any longer from a wreck that blows up.
  void MendUnderPlayer() const;
  void Release(bool keepVehicle);

  // --- `field` holds all racers, him too ---
  template <class Field>
  void Introduce(const Field& field) {  // an icon on the map and a nickname that nobody else has
    std::vector<std::string> taken;
    for (const RaceParticipant& other : field) taken.push_back(other.Name);
    AddSigns(taken);
  }
  template <class Field>
  bool HasRoomAt(const engine::Pose& pose, engine::LayerMask layers, const Field& field) const {
    return Protection->IsClear(pose, layers) &&
           std::ranges::none_of(field, [&](const RaceParticipant& other) {
             return &other != this && other.IsSpawned() && Protection->Overlaps(*other.Protection, pose);
           });
  }
  // Mends him, and lets him pass through others until he is clear of them.
  template <class Field>
  void BeginRecovery(const Field& field) {
    Mend([this, &field](const engine::Pose& pose, engine::LayerMask layers) {
      return HasRoomAt(pose, layers, field);
    });
  }

 private:
  void AddSigns(std::span<const std::string> takenNames);
  void Mend(std::function<bool(const engine::Pose&, engine::LayerMask)> hasRoom);

  const RaceSessionServices& _services;
  npc::Loan<npc::CarUnit> _loan;
  engine::Ref<npc::HumanActorUnit> _actor;
  engine::Ref<engine::Node> _radarMarker;
  engine::Ref<RaceBotNameplateView> _nameplate;
};

}  // namespace minigames
