/*
 * Gives each part of a model its built or its still locked look, depending on whether its step
 * lies beyond the one reached.
 */
#include "game/pets/upgrades/step_preview.h"

#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace pets {

// Parts keep a pointer to this material, so it has to live as long as the program.
static const engine::Material& LockedMaterial() {
  static const engine::Material material = [] {
    engine::Material blue;
    blue.cover = engine::Color::Hex(0x1F6FC4);
    return blue;
  }();
  return material;
}

void ShaderStepPreview::SetStep(int step, bool highlightLastStep, bool activateParticles) {
  for (int i = 0; i < int(steps.size()); ++i) {
    for (auto& particles : steps[size_t(i)].particles) {
      if (particles) particles->SetActive(activateParticles);
    }
    for (auto& part : steps[size_t(i)].renderers) {
      if (!part) continue;
      // Both looks set the same fields, so a later call can also go back; -1 locks every part.
      const bool isLocked = i > step;
      part->material = isLocked ? &LockedMaterial() : nullptr;
      part->tint.a = isLocked ? 0.62f : 1;
      part->castsShadow = !isLocked;
      part->outline = highlightLastStep && i == step ? highlightProfile : engine::Color(1, 1, 1, 0);
    }
  }
}

}  // namespace pets
