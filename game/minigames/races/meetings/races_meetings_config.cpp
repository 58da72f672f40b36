/*
 * Ties the tuning values of the race meetings to the names they carry in an archive. The settings
 * nest: the asset's own Fields hands over the list of vehicle groups and the people's behaviour,
 * which holds the conversation and vehicle activity settings in turn. Apart from that, the asset
 * answers which models suit a kind of transport and reports templates that were left out.
 */
#include "game/minigames/races/meetings/races_meetings_config.h"

#include "engine/content/content.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::RacesMeetingsConfig);

namespace minigames {

void RaceMeetingConversationSettings::Fields(engine::Archive& a) {
  a("TurnDuration", TurnDuration)("TurnPause", TurnPause)("TransitionDuration", TransitionDuration);
  a("ListeningIdleAnimationId", ListeningIdleAnimationId);
}

void RaceMeetingVehicleActivitiesSettings::Fields(engine::Archive& a) {
  a("TogetherChance", TogetherChance)("SingleVisitorChance", SingleVisitorChance)("SeparateChance",
                                                                                  SeparateChance);
  a("DepartureDelay", DepartureDelay)("InspectionChance", InspectionChance)("InspectionPause",
                                                                            InspectionPause);
  a("InspectionStepDistance", InspectionStepDistance);
}

void RaceMeetingNpcSettings::Fields(engine::Archive& a) {
  a("ConversationTurns", ConversationTurns)("VehicleActivities", VehicleActivities)("IdleDuration",
                                                                                    IdleDuration);
  a("ConversationDuration", ConversationDuration)("VehicleIdleDuration", VehicleIdleDuration);
  a("ConversationDistance", ConversationDistance)("VehicleDistance", VehicleDistance);
  a("ActivityRadius", ActivityRadius)("ArrivalDistance", ArrivalDistance)("MoveTimeout", MoveTimeout);
  // MaxVehicleSpeedKmh is in km/h among metres and seconds; its default of 5 is about 1.4 m/s.
  a("NavMeshSampleDistance", NavMeshSampleDistance)("MaxVehicleSpeedKmh", MaxVehicleSpeedKmh);
  a("ConversationEmoteId", ConversationEmoteId)("ConversationAnimations", ConversationAnimations);
}

void RaceMeetingVehicleSettings::Fields(engine::Archive& a) { a("Transport", Transport)("Models", Models); }

// The first group with this transport wins, so a second group for the same one is never looked at.
// Without a match the list is empty, not an error. The caller gets his own vector, but its
// pointers lead to the shared settings.
std::vector<core::UnitSettings*> RacesMeetingsConfig::GetVehicles(RacingMeetingTransport transport) const {
  auto found = std::ranges::find(Vehicles, transport, &RaceMeetingVehicleSettings::Transport);
  return found == Vehicles.end() ? std::vector<core::UnitSettings*>() : found->Models;
}

void RacesMeetingsConfig::Fields(engine::Archive& a) {
  a("TriggerTemplate", TriggerTemplate)("MaxTriggerSpeed", MaxTriggerSpeed)("Npcs", Npcs)("Vehicles",
                                                                                          Vehicles);
  a("VehiclePromoIconTemplate", VehiclePromoIconTemplate)("VehiclePromoIconOffset", VehiclePromoIconOffset);
  a("NpcBehaviour", NpcBehaviour);
}

// One message covers both templates, whichever of them is null. Empty lists of people or vehicles
// are not reported.
void RacesMeetingsConfig::Check(const std::function<void(std::string)>& report) const {
  if (!TriggerTemplate || !VehiclePromoIconTemplate)
    report("TriggerTemplate and VehiclePromoIconTemplate are needed");
}

}  // namespace minigames
