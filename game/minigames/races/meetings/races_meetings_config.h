#pragma once
// Who and what stands about at the meetings. Metres and seconds.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"
#include "game/minigames/races/racing_meeting_transport.h"

namespace engine {
class Template;
}  // namespace engine

namespace minigames {

struct RaceMeetingConversationSettings {
  core::MinMaxValue TurnDuration{1.5f, 3}, TurnPause{0.5f, 1};
  float TransitionDuration = 0.2f;  // the shortest pause
  int ListeningIdleAnimationId = 3;
  void Fields(engine::Archive& a);
};

struct RaceMeetingVehicleActivitiesSettings {
  float TogetherChance = 0.35f, SingleVisitorChance = 0.3f, SeparateChance = 0.35f;  // against each other
  core::MinMaxValue DepartureDelay{0.8f, 1.4f};
  float InspectionChance = 0.7f;  // of a step along the vehicle after each pause
  core::MinMaxValue InspectionPause{1.5f, 3}, InspectionStepDistance{1, 2};
  void Fields(engine::Archive& a);
};

struct RaceMeetingNpcSettings {
  RaceMeetingConversationSettings ConversationTurns;
  RaceMeetingVehicleActivitiesSettings VehicleActivities;
  core::MinMaxValue IdleDuration{2, 5}, ConversationDuration{6, 10}, VehicleIdleDuration{4, 8};
  float ConversationDistance = 2, VehicleDistance = 1;
  float ActivityRadius = 20, ArrivalDistance = 0.3f;
  float MoveTimeout = 20;
  float NavMeshSampleDistance = 1.5f;
  float MaxVehicleSpeedKmh = 5;             // a faster one is not parked
  int ConversationEmoteId = 1;              // without gestures
  std::vector<int> ConversationAnimations;  // emotes; each speaker draws one
  void Fields(engine::Archive& a);
};

struct RaceMeetingVehicleSettings {
  RacingMeetingTransport Transport = RacingMeetingTransport::Cars;
  std::vector<core::UnitSettings*> Models;  // each needs an item
  void Fields(engine::Archive& a);
};

class RacesMeetingsConfig : public engine::Asset {
 public:
  engine::Template* TriggerTemplate = nullptr;
  float MaxTriggerSpeed = 10;  // km/h
  std::vector<core::UnitSettings*> Npcs;
  std::vector<RaceMeetingVehicleSettings> Vehicles;
  engine::Template* VehiclePromoIconTemplate = nullptr;
  float VehiclePromoIconOffset = 1.5f;  // above the roof
  RaceMeetingNpcSettings NpcBehaviour;

  std::vector<core::UnitSettings*> GetVehicles(RacingMeetingTransport transport) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
