#pragma once
// Puts patterns on models and takes them off again: on the weapon in his hands, on vehicles, on what stands in the city.
// One for the whole scene. Parts that look the same share their material.
//
//   applier.Apply(vehicle, FitOf(shape), pattern);      // takes the place of the one before
//   applier.SetBurned(vehicle, true);
//   applier.Revert(vehicle);

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/material.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace engine {
class MeshRenderer;
}

namespace skins {

struct ItemSkinPattern;

// What of a model wears a pattern.
class ItemSkinRenderers {
 public:
  static std::vector<engine::MeshRenderer*> Collect(engine::Node& root,
                                                    const std::vector<std::string>& excluded);
  // By its name. An entry of up to three letters must stand as a word of its own.
  static bool IsExcluded(std::string name, const std::vector<std::string>& excluded);
};

class ItemSkinApplier {
 public:
  explicit ItemSkinApplier(const ItemSkinsConfig& config) : _config(config) {}

  void Apply(engine::Node& root, const engine::PatternFit& fit, const ItemSkinPattern& pattern,
             bool burned = false);
  void Revert(engine::Node* root);
  bool IsApplied(const engine::Node* root) const { return _applied.contains(root); }
  void SetBurned(engine::Node& root, bool burned);  // nothing when it wears none
  void RevertAll();

 private:
  using MaterialRef = std::shared_ptr<const engine::Material>;
  struct AppliedRenderer {
    engine::Ref<engine::MeshRenderer> renderer;
    const engine::Material* original;
    MaterialRef skinned;
  };
  struct AppliedRoot {
    engine::Ref<engine::Node> root;
    std::vector<AppliedRenderer> renderers;
    engine::Ref<engine::Node> light;  // on the road
    engine::PatternFit fit;
    const ItemSkinPattern* pattern;
    bool burned;
  };

  void ReleaseDestroyed();
  MaterialRef AcquireMaterial(const engine::MeshRenderer& renderer, const engine::PatternFit& fit,
                              const ItemSkinPattern& pattern, bool burned);

  const ItemSkinsConfig& _config;
  std::unordered_map<const engine::Node*, AppliedRoot> _applied;
  std::map<std::string, std::weak_ptr<const engine::Material>> _shared;
};

}  // namespace skins
