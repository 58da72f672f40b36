#pragma once
// What an island has only while the player is near: ruins that glow, and something in the air around him. The ruins come one
// a frame.

#include <vector>

#include "engine/async/routine.h"
#include "engine/content/content.h"
#include "engine/math/vec.h"

namespace engine {
class ParticlePreset;
}

namespace adventures {

class IslandScenery : public engine::Template {
 public:
  struct Ruin {
    engine::Vec2 at;  // x and z in the world
    float yaw = 0;    // degrees
    float scale = 1;
    void Fields(engine::Archive& a);
  };

  IslandScenery();
  int look = 0;  // variant of the island's things
  engine::Color glow;
  std::vector<Ruin> ruins;
  const engine::ParticlePreset* air = nullptr;  // none: it is clear

  void Fields(engine::Archive& a) override;

 private:
  engine::Routine Raise(engine::Node& root) const;
  void AddRuin(engine::Node& root, const Ruin& ruin) const;
};

}  // namespace adventures
