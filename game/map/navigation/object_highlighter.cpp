#include "game/map/navigation/object_highlighter.h"

#include "engine/data/archive.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

ENGINE_ASSET(map::HighlightProfile);

namespace map {
namespace {

// A pooled thing does not take its rim into its next life.
class OutlineEffect : public engine::Component {
 public:
  explicit OutlineEffect(const HighlightProfile& profile) : _profile(profile) {}
  void SetHighlighted(bool on) {
    for (auto* renderer : GetNode().GetBelow<engine::MeshRenderer>(true)) {
      renderer->outline = on ? _profile.outline : _profile.outline.WithAlpha(0);
      renderer->outlineWidth = _profile.outlineWidth;
    }
  }
  void OnDisabled() override { SetHighlighted(false); }

 private:
  const HighlightProfile& _profile;
};

}  // namespace

void HighlightProfile::Fields(engine::Archive& a) { a("outline", outline)("outlineWidth", outlineWidth); }

void ObjectHighlighter::Activate(engine::Node* target) const {
  if (_profile && target && !target->GetComponent<OutlineEffect>())
    target->AddComponent<OutlineEffect>(*_profile);
  Show(target);
}

void ObjectHighlighter::Switch(engine::Node* target, bool on) const {
  if (auto* effect = _profile && target ? target->GetComponent<OutlineEffect>() : nullptr)
    effect->SetHighlighted(on);
}

}  // namespace map
