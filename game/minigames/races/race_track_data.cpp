/*
 * Carries race tracks between content and memory and reports what would keep one from being raced.
 * The Fields methods hand each member to the archive under its name, a car track adding its laps
 * and drivers to what the base class lists, while poses travel as short lists of numbers through
 * FromJson and ToJson.
 */
#include "game/minigames/races/race_track_data.h"

#include "engine/data/archive.h"
#include "game/minigames/races/ai/race_car_driving.h"

ENGINE_ASSET(minigames::RaceCarTrackData);

namespace minigames {

std::string RaceTrackPose::FromJson(const engine::Json& json) {
  constexpr const char* kForm = "expected [x, z, yaw] or [x, y, z, yaw]";
  // Nothing is assigned until the whole list has been accepted, so a rejected one leaves the pose
  // as it was.
  if (!json.IsList()) return kForm;
  std::vector<float> n;
  for (const engine::Json& item : json.Items()) {
    if (!item.IsNumber()) return kForm;
    n.push_back(float(item.AsFloat()));
  }
  // The short form gets height 0 in second place: [5, 7, 90] becomes [5, 0, 7, 90].
  if (n.size() == 3) n.insert(n.begin() + 1, 0);
  if (n.size() != 4) return kForm;
  *this = {{n[0], n[1], n[2]}, engine::Quat::Yaw(n[3])};
  // An empty string means success; any other is the message for whoever wrote the content.
  return {};
}

engine::Json RaceTrackPose::ToJson() const {
  engine::Json list = engine::Json::List();
  // Writes the long form even at height 0, and of the rotation only the yaw.
  for (float number : {Position.x, Position.y, Position.z, Rotation.Euler().y})
    list.Add(engine::Json(double(number)));
  return list;
}

void RaceTrackData::Fields(engine::Archive& a) {
  a("id", id)("racerStarts", racerStarts)("Name", Name)("Complexity", Complexity);
  a("MinDuration", MinDuration)("MaxDuration", MaxDuration)("RewardMultiplier", RewardMultiplier,
                                                            engine::AtLeast(0));
}

int RaceTrackLapData::GetDirectionArrowCheckpointIndex(int arrow) const {
  if (arrow < 0 || arrow >= int(directionArrowCheckpoints.size())) return -1;
  int checkpoint = directionArrowCheckpoints[size_t(arrow)];
  // With two checkpoints, 0 and 1 name them, 2 is the finish and 3 gives -1.
  return checkpoint < 0 || checkpoint > CheckpointsCount() ? -1 : checkpoint;
}

void RaceTrackLapData::Fields(engine::Archive& a) {
  a("Start", Start)("checkpoints", checkpoints)("Finish", Finish);
  a("directionArrows", directionArrows)("directionArrowCheckpoints", directionArrowCheckpoints);
}

void RaceCarTrackData::Fields(engine::Archive& a) {
  RaceTrackData::Fields(a);
  a("laps", laps)("carDriverConfigs", carDriverConfigs);
}

void RaceCarTrackData::Check(const std::function<void(std::string)>& report) const {
  if (laps.empty()) report("laps: a track needs one");
  for (const RaceTrackLapData& lap : laps) {
    if (lap.checkpoints.empty()) report("laps: a lap has no checkpoints");
  }
  // The first start is the player's, so a single one leaves 0 opponents.
  if (OpponentsCount() < 1) report("racerStarts: a race needs two");
  if (carDriverConfigs.empty()) report("carDriverConfigs: the opponents need one");
}

}  // namespace minigames
