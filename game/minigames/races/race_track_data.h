#pragma once
// The tracks, as content/races describes them.

#include <span>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/json.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/minigames/races/racing_meeting_transport.h"

namespace minigames {

class RacesCarDriverConfig;

ENGINE_ENUM(RaceTrackComplexity, Simple = 1, Medium, Hard);

// In content: [x, z, yaw] on the level streets, else [x, y, z, yaw]. Metres and degrees; yaw 0 looks north.
struct RaceTrackPose {
  engine::Vec3 Position;
  engine::Quat Rotation;

  std::string FromJson(const engine::Json& json);
  engine::Json ToJson() const;
};

class RaceTrackData : public engine::Asset {
 public:
  int id = 0;                              // stays for ever: saves hold it
  std::vector<RaceTrackPose> racerStarts;  // the player's first, then one for each opponent
  core::WordIDs Name = core::kEmptyWord;
  RaceTrackComplexity Complexity = RaceTrackComplexity::Simple;
  int MinDuration = 0, MaxDuration = 0;  // minutes; the pay follows their mean
  float RewardMultiplier = 1;

  virtual RacingMeetingTransport Transport() const = 0;
  int OpponentsCount() const { return int(racerStarts.size()) - 1; }
  void Fields(engine::Archive& a) override;
};

struct RaceTrackLapData {
  RaceTrackPose Start;
  std::vector<RaceTrackPose> checkpoints;  // each faces the way out of it
  std::vector<RaceTrackPose> directionArrows;
  std::vector<int> directionArrowCheckpoints;  // to which each arrow leads; left out: found from the route
  RaceTrackPose Finish;

  int CheckpointsCount() const { return int(checkpoints.size()); }
  // -1 when it names none; the number of checkpoints stands for the finish.
  int GetDirectionArrowCheckpointIndex(int arrow) const;
  void Fields(engine::Archive& a);
};

class RaceCarTrackData : public RaceTrackData {
 public:
  std::vector<RaceTrackLapData> laps;
  std::vector<RacesCarDriverConfig*> carDriverConfigs;  // each opponent draws one

  RacingMeetingTransport Transport() const override { return RacingMeetingTransport::Cars; }
  int LapsCount() const { return int(laps.size()); }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace minigames
