/*
 * Outlines a model while the player is within the highlight's distance and makes the outline
 * transparent when he is not. Renderers are looked up once for each model and kept until Reset.
 */
#include "game/adventures/world/part_highlighter.h"

#include "engine/render/mesh_renderer.h"
#include "game/adventures/tasks/adventure_task_settings.h"

namespace adventures {

using engine::Node;

void PartHighlighter::Apply(Node* model, const PartHighlight& highlight, engine::Vec3 player) {
  if (!model || highlight.profile.a <= 0) return;
  // Compares squares to save the root: at a distance of 3, a player 2 metres away gives 4 < 9.
  bool inRange = (player - model->Position()).SqrLength() < highlight.distance * highlight.distance;
  engine::MeshRenderer* effect = EffectOf(*model);
  if (effect) effect->outline = inRange ? highlight.profile : engine::Color(1, 1, 1, 0);
}

void PartHighlighter::Clear(Node* model) {
  engine::MeshRenderer* effect = model ? EffectOf(*model) : nullptr;
  if (effect) effect->outline.a = 0;
}

engine::MeshRenderer* PartHighlighter::EffectOf(Node& model) {
  auto [found, isNew] = _effects.try_emplace(&model);
  // A search that finds nothing is remembered too, so a renderer added later is not noticed before
  // Reset.
  if (isNew) found->second = model.GetFirstBelow<engine::MeshRenderer>(true);
  return found->second.Get();
}

}  // namespace adventures
