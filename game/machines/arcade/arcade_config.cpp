/*
 * Ties the arcade's settings to the keys of their data and judges what was read. The Fields of a
 * game runs that of its base first, so a dino's entry holds the keys of a mini game, then those of
 * a runner, then its own two. Limits on a single value stand beside its key; a rule that spans two
 * fields, such as forced spins against the layout, is left to Check.
 */
#include "game/machines/arcade/arcade_config.h"

#include "engine/data/named_content.h"
#include "game/core/text/word_ids.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(machines::SnakeConfig);
ENGINE_ASSET(machines::BrickBreakerConfig);
ENGINE_ASSET(machines::FlappyConfig);
ENGINE_ASSET(machines::DinoConfig);
ENGINE_ASSET(machines::WheelConfig);
ENGINE_ASSET(machines::ArcadeMachineServiceData);

namespace machines {

void MiniGameConfig::Fields(engine::Archive& a) {
  a("ArcadeType", ArcadeType)("Price", Price, engine::Price)("GameTitleTextKey", GameTitleTextKey)(
      "GameDescriptionTextKey", GameDescriptionTextKey)("ScoreToGoldMultiplier", ScoreToGoldMultiplier,
                                                        engine::AtLeast(0))("light", light);
  engine::NameContent(a, "tune", tune, engine::MayBeMissing);
}
void SnakeConfig::Fields(engine::Archive& a) {
  MiniGameConfig::Fields(a);
  // The lower limits belong to this pass over the data. A config that is filled in by code does
  // not go through them and may be smaller, such as a bowl of 4 by 1.
  a("columns", columns, engine::AtLeast(8))("rows", rows, engine::AtLeast(8))(
      "MoveRate", MoveRate, engine::AtLeast(0.01))("Acceleration", Acceleration)("StartLength", StartLength,
                                                                                 engine::AtLeast(1));
}
void BrickBreakerConfig::Fields(engine::Archive& a) {
  MiniGameConfig::Fields(a);
  a("Levels", Levels)("GridPaddingY", GridPaddingY)("ScoreForLv1", ScoreForLv1)("ScoreForLv2", ScoreForLv2)(
      "ScoreForLv3", ScoreForLv3)("Lives", Lives)("PaddleSpeed", PaddleSpeed)(
      "BallSpeed", BallSpeed, engine::AtLeast(1))("BallSpeedupPerHit", BallSpeedupPerHit)("BallSpeedMax",
                                                                                          BallSpeedMax);
  // Asked while reading alone, because the same function also serves an archive that is not
  // reading.
  if (a.IsReading() && Levels.empty()) a.Report("Levels: it needs at least one");
}
void RunnerConfig::Fields(engine::Archive& a) {
  MiniGameConfig::Fields(a);
  a("zoom", zoom)("BaseSpeed", BaseSpeed)("AccelerationPerSecond", AccelerationPerSecond)(
      "JumpForce", JumpForce)("Gravity", Gravity)("SpawnIntervalMin", SpawnIntervalMin)("SpawnIntervalMax",
                                                                                        SpawnIntervalMax);
}
void FlappyConfig::Fields(engine::Archive& a) {
  RunnerConfig::Fields(a);
  a("GapMin", GapMin)("GapMax", GapMax)("GapPadding", GapPadding);
}
void DinoConfig::Fields(engine::Archive& a) {
  RunnerConfig::Fields(a);
  a("PteroHeightMin", PteroHeightMin)("PteroHeightMax", PteroHeightMax);
}
void SectorContent::Fields(engine::Archive& a) {
  a("SectionType", SectionType)("Amount", Amount, engine::AtLeast(0))("Weight", Weight, engine::AtLeast(0));
}
void WheelConfig::Fields(engine::Archive& a) {
  MiniGameConfig::Fields(a);
  a("Layout", Layout)("SubstituteSector", SubstituteSector)("ContentList", ContentList)(
      "Buy1CostMem", Buy1CostMem, engine::Price)("Buy10CostMem", Buy10CostMem, engine::Price)(
      "ForcedSpins", ForcedSpins)("SpinDuration", SpinDuration)("ExtraRevolutions", ExtraRevolutions);
}
// A forced spin is an index into Layout: with 8 sectors, 7 passes, while 8 and -1 are reported.
// The loop goes on after a bad entry, so one run names them all; with an empty Layout that is
// every entry there is.
void WheelConfig::Check(const std::function<void(std::string)>& report) const {
  if (Layout.empty()) report("Layout has no sector");
  for (int index : ForcedSpins) {
    if (index < 0 || index >= int(Layout.size())) report("ForcedSpins names a sector that is not there");
  }
}

// Takes the first game of that type in the cabinet's order, and gives null when the data has none.
// Whoever follows the pointer at once needs the type to be in the data.
MiniGameConfig* ArcadeMachineServiceData::Find(ArcadeTypes type) const {
  for (MiniGameConfig* game : games) {
    if (game->ArcadeType == type) return game;
  }
  return nullptr;
}
void ArcadeMachineServiceData::Fields(engine::Archive& a) { a("games", games); }

}  // namespace machines
