/*
 * Outlines the first mesh renderer found below a node and remembers it, so that the next highlight
 * can clear the old one first.
 */
#include "game/weapons/targeting/object_highlighter.h"

#include "engine/render/mesh_renderer.h"

namespace weapons {

void ObjectHighlighter::Highlight(engine::Node* target) {
  if (!target) return;
  HighlightOff();
  _last = target->GetFirstBelow<engine::MeshRenderer>();
  if (_last) _last->outline = profile, _last->outlineWidth = width;
}

void ObjectHighlighter::HighlightOff() {
  if (_last) _last->outline.a = 0;
  _last.Clear();
}

}  // namespace weapons
