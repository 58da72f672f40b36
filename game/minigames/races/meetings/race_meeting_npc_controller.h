/*
 * Declares the controller that its owner drives once a frame and tells of vehicles and people that
 * come or go. It holds references to the units and doesn't release them; the owner removes a unit
 * here before giving it back. One Activity and one timer serve the whole group, while each
 * Participant keeps his own walk. The methods are spread over two source files that work on the
 * same state.
 */
#pragma once
// What the people of a meeting do, one thing at a time for all: they gather and talk in turns, or go and look at the
// parked vehicles.

#include <list>
#include <optional>

#include "engine/math/vec.h"
#include "game/minigames/races/meetings/races_meetings_config.h"

namespace npc {
class CarUnit;
class HumanBotUnit;
}  // namespace npc

namespace minigames {

class RaceMeetingNpcController {
 public:
  // Either walk leads to the state named after it, except that a group visiting a vehicle together
  // goes on to Talking. All of them end in Idle.
  enum class Activity { Idle, WalkingToConversation, Talking, WalkingToVehicle, AtVehicle };
  using Vehicle = engine::Ref<npc::CarUnit>;

  RaceMeetingNpcController(const RaceMeetingNpcSettings& settings,
                           const std::vector<engine::Ref<npc::HumanBotUnit>>& npcs,
                           std::vector<Vehicle> vehicles, engine::Vec3 center);

  void UpdateFrame(float deltaTime);
  // It can be chosen from the next visit on; a running activity isn't touched.
  void AddVehicle(const Vehicle& vehicle) { _vehicles.push_back(vehicle); }
  void RemoveVehicle(const npc::CarUnit& vehicle);
  void RemoveNpc(npc::HumanBotUnit& unit);
  void Dispose();

 private:
  struct Participant {
    engine::Ref<npc::HumanBotUnit> Unit;
    // Kept after he arrives, since it marks his spot as taken for the others.
    engine::Vec3 Destination{};
    RaceMeetingNpcController::Vehicle Vehicle{};  // empty unless he visits one
    bool Departed = false, Arrived = false;
    // Both in seconds, counted down for him alone.
    float DepartureDelay = 0, InspectionRemaining = 0;

    bool CanControl() const;
    bool CanAct() const;
    float Radius() const;
  };
  using Group = std::vector<Participant*>;

  // --- race_meeting_npc_controller.cpp ---
  static float Duration(core::MinMaxValue range);
  std::optional<engine::Vec3> FindDestination(const Participant& participant, engine::Vec3 wanted) const;
  std::optional<engine::Vec3> FindFreeDestination(const Participant& participant, engine::Vec3 wanted) const;
  void BeginMove(Participant& participant, engine::Vec3 destination, Vehicle vehicle, float delay);
  void SetOff(Participant& participant) const;
  bool Advance(Participant& participant, float deltaTime) const;  // true once he is there
  void Rest(Participant& participant) const;
  void EndActivity();
  bool TryConversation();
  bool TryPair(Participant& first, Participant& second);
  void BeginTalking();
  void UpdateConversation(float deltaTime);
  void FaceSpeaker(size_t speaker);

  // --- race_meeting_vehicle_visits.cpp ---
  bool IsParked(const Vehicle& vehicle) const;
  // Side is 1 for the right and -1 for the left; along is metres from the middle towards the
  // front.
  engine::Vec3 SidePoint(const npc::CarUnit& vehicle, float side, float along) const;
  bool TryVisitVehicles();
  bool TryVisitTogether(const Group& visitors);
  bool TryLineUp(const Group& visitors, const Vehicle& vehicle, float side);
  bool TryVisitAlone(Participant& visitor);
  void BeginInspection();
  void Inspect(Participant& participant, float deltaTime);

  // Not a copy: the settings have to outlive the controller.
  const RaceMeetingNpcSettings& _settings;
  std::vector<Vehicle> _vehicles;
  const engine::Vec3 _center;
  // A list, because the groups and _speaker keep addresses of its elements. In a vector, removing
  // one person would shift the others under them.
  std::list<Participant> _participants;
  Group _active, _companions;  // the second: those of the last conversation
  Activity _activity = Activity::Idle;
  // On a walk, the time left before it is given up.
  float _remaining;  // seconds of the activity
  bool _visitVehiclesNext = false, _talkTogether = false;

  Participant* _speaker = nullptr;
  // An index into _active, so it means something only while the group talks.
  size_t _nextSpeaker = 0;
  float _turnRemaining = 0;
};

}  // namespace minigames
