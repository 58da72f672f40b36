#pragma once
// Draws a rim around the thing that the player is sent to.

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace engine {
class Node;
}  // namespace engine

namespace map {

class HighlightProfile : public engine::Asset {
 public:
  engine::Color outline;
  float outlineWidth = 0.006f;  // as a share of the screen's height
  void Fields(engine::Archive& a) override;
};

class ObjectHighlighter {
 public:
  explicit ObjectHighlighter(const HighlightProfile* profile) : _profile(profile) {}  // null: it does nothing
  void Activate(engine::Node* target) const;
  // Only for what has been activated before.
  void Hide(engine::Node* target) const { Switch(target, false); }
  void Show(engine::Node* target) const { Switch(target, true); }

 private:
  void Switch(engine::Node* target, bool on) const;
  const HighlightProfile* _profile;
};

}  // namespace map
