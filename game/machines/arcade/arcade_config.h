#pragma once
// The arcade's games: what a start costs, what a point pays, and what makes each of them hard
// (content/machines/arcade.json). Lengths are units of the game's own field.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"
#include "game/machines/arcade/arcade_types.h"

namespace machines {

class MiniGameConfig : public engine::Asset {
 public:
  ArcadeTypes ArcadeType = ArcadeTypes::None;
  int Price = 0;  // tokens; 0: free
  core::WordIDs GameTitleTextKey = core::kEmptyWord, GameDescriptionTextKey = core::kEmptyWord;
  int ScoreToGoldMultiplier = 0;  // money for a point
  engine::Color light;            // of the cabinet
  std::string tune;
  // Its name in reports.
  std::string Name() const { return Key().substr(Key().rfind('/') + 1); }
  void Fields(engine::Archive& a) override;
};

class SnakeConfig : public MiniGameConfig {
 public:
  int columns = 20, rows = 20;
  float MoveRate = 0.5f;      // seconds for a step, at first
  float Acceleration = 0.5f;  // seconds less after each bite
  int StartLength = 3;
  void Fields(engine::Archive& a) override;
};

class BrickBreakerConfig : public MiniGameConfig {
 public:
  // Each has rows of numbers from 0 to 3, with blanks between them: the hits that a brick takes.
  std::vector<std::vector<std::string>> Levels;
  float GridPaddingY = 16;  // over the first row
  int ScoreForLv1 = 10, ScoreForLv2 = 20, ScoreForLv3 = 40;
  int Lives = 3;
  float PaddleSpeed = 900, BallSpeed = 900, BallSpeedupPerHit = 6, BallSpeedMax = 1300;  // units/s
  void Fields(engine::Archive& a) override;
};

// Both runners.
class RunnerConfig : public MiniGameConfig {
 public:
  float zoom = 1;  // how much larger than the others it is drawn
  float BaseSpeed = 520, AccelerationPerSecond = 18, JumpForce = 1200, Gravity = -2800;  // units, seconds
  float SpawnIntervalMin = 1, SpawnIntervalMax = 1.8f;                                   // seconds
  void Fields(engine::Archive& a) override;
};
class FlappyConfig : public RunnerConfig {
 public:
  float GapMin = 180, GapMax = 260, GapPadding = 80;
  void Fields(engine::Archive& a) override;
};
class DinoConfig : public RunnerConfig {
 public:
  float PteroHeightMin = 110, PteroHeightMax = 180;
  void Fields(engine::Archive& a) override;
};

struct SectorContent {
  WheelSectionType SectionType = WheelSectionType::Soft;
  int Amount = 0;
  int Weight = 1;
  void Fields(engine::Archive& a);
};
class WheelConfig : public MiniGameConfig {
 public:
  std::vector<SectorContent> Layout;
  SectorContent SubstituteSector;  // in place of the prizes when he has them all
  std::vector<state::ItemObject*> ContentList;
  int Buy1CostMem = 10, Buy10CostMem = 90;  // tokens
  std::vector<int> ForcedSpins;             // where the first spins of a life end
  float SpinDuration = 2.4f;                // seconds
  int ExtraRevolutions = 3;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class ArcadeMachineServiceData : public engine::Asset {
 public:
  std::vector<MiniGameConfig*> games;  // as the cabinet shows them
  MiniGameConfig* Find(ArcadeTypes type) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace machines
