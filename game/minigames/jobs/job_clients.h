#pragma once
// How the taxi and the ambulance both treat those whom they carry, from the pavement to the seat and out again.

#include "game/minigames/jobs/job_world.h"

namespace npc {
class JobCustomer;
}
namespace player {
class RigUniversal;
}

namespace minigames {

class TransportJobSettings;
class TransportJobState;
struct JobClientsData;

class JobClients {
 public:
  JobClients(const JobWorld& world, const JobClientsData& data, const TransportJobSettings& settings);

  // --- on the pavement ---
  void Enlist(npc::JobCustomer& client) const;  // he stands still from now on
  static void Mark(npc::JobCustomer& client);
  static void Unmark(npc::JobCustomer& client);
  static bool IsThere(const npc::JobCustomer& client);  // his unit is still in the world, with its brain
  void Release(npc::JobCustomer& client) const;

  // --- getting in ---
  engine::Task<npc::HumanActorUnit*> PoolActor(const npc::JobCustomer& client) const;
  void ReleaseActor(npc::HumanActorUnit* actor) const;
  bool CanBoard(const npc::JobCustomer& client) const;  // he lives, and the player drives his vehicle
  // The actor takes his place and hops onto the seat.
  void Board(npc::JobCustomer& client, npc::HumanActorUnit& actor, player::RigUniversal& seat,
             std::function<void()> onSeated, std::function<void()> onCancelled) const;

  // --- the drive ---
  void MeasureMovement();  // once in every pass of the worker
  // Counts down for a player who has got out. False when the job is over by that.
  bool KeepsJob(TransportJobState& job, float remainingTime) const;
  // Stops the vehicle within `reach` of the goal. True when it has stood there for long enough.
  bool HasArrived(npc::JobCustomer& client, float reach) const;

  // --- getting out. One who was not brought to his goal is just there; else he hops, and then `onLanded` is called. ---
  void GetOut(npc::JobCustomer& client, engine::Vec3 exit, std::function<void(engine::Vec3)> onLanded) const;
  static void SetFree(npc::JobCustomer& client);  // a frame after that: he walks about like anybody

 private:
  const JobWorld& _world;
  const JobClientsData& _data;
  const TransportJobSettings& _settings;
  engine::Vec3 _lastWaitingPosition;
  float _movingDistance = 0;
};

}  // namespace minigames
