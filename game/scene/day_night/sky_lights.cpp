// Where sun and moon stand. The clock of the day turns the sun up and down; the moon stays where it is.

#include "engine/content/asset.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"

namespace scene {

class SkyLights : public engine::Asset {
 public:
  float sunYaw = 0;                   // degrees: where its light goes
  float moonPitch = 45, moonYaw = 0;  // degrees
  void Fields(engine::Archive& a) override {
    a("sunYaw", sunYaw)("moonPitch", moonPitch)("moonYaw", moonYaw);
  }
};

static const ScenePart part("Light", [](SceneBuild& build) {
  auto& lights = engine::TheContent().Require<SkyLights>("settings/sky_lights");
  engine::Node& sun = build.Add("Sun");
  sun.SetLocalRotation(engine::Quat::Yaw(lights.sunYaw));
  engine::TheRenderer().environment.backLight.rotation =
      engine::Quat::FromEuler(lights.moonPitch, lights.moonYaw, 0);
  build.game.Bind(DayNightCycleBindings{sun});
});

}  // namespace scene

ENGINE_ASSET(scene::SkyLights);
