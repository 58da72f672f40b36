/*
 * Dresses the mesh renderers under a node in a pattern by swapping their materials, and undoes it.
 * Each dressed root has an entry in `_applied` with the original materials, the fit and the burned
 * state, which Revert and SetBurned work from. Equal skinned materials are shared through
 * `_shared`, which holds them weakly; the entries in `_applied` keep them alive.
 */
#include "game/skins/items/item_skin_applier.h"

#include <fmt/core.h>

#include <algorithm>
#include <cctype>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/pattern_tile.h"

namespace skins {

using engine::Material;
using engine::MeshRenderer;
using engine::Node;

// --- what wears it -----------------------------------------------------------------------------------------

std::vector<MeshRenderer*> ItemSkinRenderers::Collect(Node& root, const std::vector<std::string>& excluded) {
  std::vector<MeshRenderer*> renderers = root.GetBelow<MeshRenderer>(true);
  std::erase_if(renderers, [&](MeshRenderer* renderer) {
    return dynamic_cast<engine::SkinnedRenderer*>(renderer) || IsExcluded(renderer->GetNode().name, excluded);
  });
  return renderers;
}

// Entries must be in lower case, since only the name is converted. Those above three characters
// match anywhere; shorter ones must not touch a letter, so "arm" catches "Arm_L" but not "Armor".
bool ItemSkinRenderers::IsExcluded(std::string name, const std::vector<std::string>& excluded) {
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  // For a match at the very start, `at - 1` wraps to the largest size_t, fails the size check and
  // counts as no letter.
  auto isLetter = [&](size_t at) { return at < name.size() && std::isalpha((unsigned char)name[at]); };
  for (const std::string& entry : excluded) {
    const size_t at = entry.empty() ? name.npos : name.find(entry);
    if (at == name.npos) continue;
    if (entry.size() > 3 || !(isLetter(at - 1) || isLetter(at + entry.size()))) return true;
  }
  return false;
}

// --- putting on and taking off -----------------------------------------------------------------------------

void ItemSkinApplier::Apply(Node& root, const engine::PatternFit& fit, const ItemSkinPattern& pattern,
                            bool burned) {
  // Dead entries go first, then the old skin comes off. Otherwise the materials noted below as
  // originals would be those of the previous skin. A pattern without texture or a fit without
  // length therefore leaves the root bare.
  ReleaseDestroyed();
  Revert(&root);
  if (!pattern.texture || fit.length <= 0) return;
  AppliedRoot applied{root, {}, {}, fit, &pattern, burned};
  for (MeshRenderer* renderer : ItemSkinRenderers::Collect(root, _config.excludedRendererNames)) {
    MaterialRef material = AcquireMaterial(*renderer, fit, pattern, burned);
    // The original has to be noted before the next line replaces it. The renderer gets a bare
    // pointer; the entry holds the reference that keeps the material alive.
    applied.renderers.push_back({renderer, renderer->material, material});
    renderer->material = material.get();
  }
  if (applied.renderers.empty()) return;
  constexpr float kShortestVehicle = 1.5f;  // m
  // Only for things longer than 1.5 m, while unburned, and if the pool colour isn't fully
  // transparent. A length of 4 m gives a light of 6 by 6.
  if (!burned && pattern.texture->pool.a > 0 && fit.length > kShortestVehicle) {
    applied.light = Node::Create("Skin's light", &root);
    const float size = fit.length * 1.5f;
    applied.light->AddComponent<engine::GroundLight>(pattern.texture->pool, size, size);
  }
  _applied.emplace(&root, std::move(applied));
}

void ItemSkinApplier::Revert(Node* root) {
  auto found = _applied.find(root);
  if (found == _applied.end()) return;
  // What somebody else has put on meanwhile stays.
  for (AppliedRenderer& worn : found->second.renderers) {
    if (worn.renderer && worn.renderer->material == worn.skinned.get())
      worn.renderer->material = worn.original;
  }
  if (found->second.light) found->second.light->Destroy();
  // Comes last: dropping the entry may free the skinned materials, which the renderers pointed to
  // until now.
  _applied.erase(found);
}

void ItemSkinApplier::SetBurned(Node& root, bool burned) {
  auto found = _applied.find(&root);
  if (found == _applied.end() || found->second.burned == burned) return;
  // A copy, because Apply starts with Revert, which erases the entry that this fit lives in.
  const engine::PatternFit fit = found->second.fit;
  Apply(root, fit, *found->second.pattern, burned);
}

void ItemSkinApplier::ReleaseDestroyed() {
  // Entries before materials: dropping an entry can let go of the last reference, so the next line
  // finds it expired.
  std::erase_if(_applied, [](const auto& applied) { return !applied.second.root; });
  std::erase_if(_shared, [](const auto& shared) { return shared.second.expired(); });
}

// Revert erases the entry it is given, which is what ends the loop. The key only serves for the
// lookup there, so a root already destroyed does no harm.
void ItemSkinApplier::RevertAll() {
  while (!_applied.empty()) Revert(const_cast<Node*>(_applied.begin()->first));
  _shared.clear();
}

ItemSkinApplier::MaterialRef ItemSkinApplier::AcquireMaterial(const MeshRenderer& renderer,
                                                              const engine::PatternFit& fit,
                                                              const ItemSkinPattern& pattern, bool burned) {
  const engine::Vec3 p = renderer.pivot;
  // Holds all that shapes the result, so renderers share a material only if these agree, lengths
  // to three decimals.
  const std::string key = fmt::format("{} {} {} {:.3f} {:.3f} {:.3f} {:.3f} {:.3f} {:.3f} {:.3f} {:.3f}",
                                      uintptr_t(renderer.material), pattern.id, burned, fit.halfWidth,
                                      fit.shoulder, fit.flank, fit.front, fit.length, p.x, p.y, p.z);
  std::weak_ptr<const Material>& shared = _shared[key];
  if (MaterialRef known = shared.lock()) return known;
  auto material = std::make_shared<Material>();
  // Only cover and glow are taken over from the original material.
  if (renderer.material) material->cover = renderer.material->cover, material->glow = renderer.material->glow;
  material->pattern = pattern.texture->Get();
  material->fit = fit;
  material->fit.pivot = p;
  if (burned) {
    // The pattern may be in use by unburned skins, so its light and motion are switched off on a
    // copy.
    auto dull = std::make_shared<engine::Pattern>(*material->pattern);
    dull->gleam = dull->glow = dull->speed = 0;
    material->pattern = dull;
    constexpr float kSoot = 0.82f;  // the pattern still shows through
    const auto* soot = engine::TheContent().Find<Material>("materials/burnt");
    material->cover = (soot ? soot->cover : engine::Color(0.1f, 0.1f, 0.1f)).WithAlpha(kSoot);
    material->glow = 0;
  }
  shared = material;
  return material;
}

}  // namespace skins
