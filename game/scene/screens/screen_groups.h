#pragma once
// Which canvases of the HUD show in which state of the player.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/asset.h"

namespace scene {

// Names of screens (game_screen.h), or paths of nodes in the scene.
using CanvasesState = std::vector<std::string>;

class ScreenGroups : public engine::Asset {
 public:
  CanvasesState all;  // nothing else is ever touched
  CanvasesState walking, driving, selfie, ragdoll;
  CanvasesState beforePrison, inPrison, outPrison, beforeHospital, inHospital, outHospital;
  CanvasesState presentProperty, overviewProperty, dialogue, cinematic;
  // By the name of a Cinematic, and of a PlayerPauseType; the others show `cinematic`.
  std::unordered_map<std::string, CanvasesState> cinematicExtended, pauseCanvasesState;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace scene
