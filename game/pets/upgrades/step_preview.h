#pragma once
// A model that is built step by step: what stands is painted, what is still to come is see-through blue.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {
class Material;
class MeshRenderer;
class ParticleSystem;
}  // namespace engine

namespace pets {

// On the root of a step's model.
class IProgressionPreview {
 public:
  virtual ~IProgressionPreview() = default;
  // Shows all steps up to this one; -1: none. The last of them may get a rim of light.
  virtual void SetStep(int step, bool highlightLastStep, bool activateParticles) = 0;
};

// The parts that one step adds.
struct StepInfo {
  std::vector<engine::Ref<engine::MeshRenderer>> renderers;
  std::vector<engine::Ref<engine::Node>> particles;
};

class ShaderStepPreview : public engine::Component, public IProgressionPreview {
 public:
  std::vector<StepInfo> steps;                                    // in the order in which they are unlocked
  engine::Color highlightProfile = engine::Color::Hex(0xFFC531);  // without alpha: no rim
  void SetStep(int step, bool highlightLastStep, bool activateParticles) override;
};

}  // namespace pets
