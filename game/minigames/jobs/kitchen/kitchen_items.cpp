/*
 * Gives the kitchen's items their behaviour: switching their physics on and off, colouring
 * toppings as they bake, and finding room for them on a pizza. The meal draws a free place of the
 * right type for each piece, marks it busy and keeps the piece, so that later a single readiness
 * reaches all of them.
 */
#include "game/minigames/jobs/kitchen/kitchen_items.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/scene/markers/markers.h"

namespace minigames {

using engine::Color;
using engine::Quat;
using engine::RigidBody;
using engine::Vec3;

void KitchenItemView::StartMove() {
  auto& body = GetNode().Require<RigidBody>();
  body.SetKinematic(false);
  body.SetDetectsCollisions(true);
  // Comes after the body has stopped being kinematic, since ResetVelocities leaves kinematic
  // bodies alone.
  ResetVelocities();
}

void KitchenItemView::StopMove() {
  auto& body = GetNode().Require<RigidBody>();
  body.SetDetectsCollisions(false);
  body.SetKinematic(true);
}

void KitchenItemView::ResetVelocities() {
  auto& body = GetNode().Require<RigidBody>();
  if (body.IsKinematic()) return;
  body.SetVelocity({});
  body.SetAngularVelocity({});
}

void KitchenExtraView::ShowReadiness(float readiness) {
  constexpr Color kBurnt = Color::Hex(0x4A3228);
  constexpr float kBeginsToBurn = 1.05f, kAllBurnt = 1.4f;
  // Two blends follow each other: raw to baked up to 1, then baked to burnt from 1.05 to 1.4. At
  // 1.225 the piece is fully baked and half burnt.
  Color color = Color::Lerp(_raw, _baked, engine::Clamp01(readiness));
  GetNode().Require<engine::MeshRenderer>().tint =
      Color::Lerp(color, kBurnt, engine::Clamp01(engine::InverseLerp(kBeginsToBurn, kAllBurnt, readiness)));
}

std::vector<const KitchenIngredientPlace*> KitchenIngredientPlacesManager::GetAllFree(
    KitchenIngredientType type) const {
  std::vector<const KitchenIngredientPlace*> free;
  for (const KitchenIngredientPlace& place : _places) {
    // Busy places are known by address, so the list of places must not be copied or moved while
    // any is in use.
    if (place.type == type && std::ranges::count(_busy, &place) == 0) free.push_back(&place);
  }
  return free;
}

// Toppings lie in rings, each a hair higher than the last so that no two flicker.
const std::vector<KitchenIngredientPlace>& KitchenMealView::Places() {
  // Built once, at the first call, and shared by all meals, which keeps the addresses of the
  // places steady.
  static const std::vector<KitchenIngredientPlace> slots = [] {
    constexpr float kRingStep = 0.09f;
    std::vector<KitchenIngredientPlace> all = {{KitchenIngredientType::PizzaBase, {{0, 0.03f, 0}, {}}},
                                               {KitchenIngredientType::PizzaSauce, {{0, 0.06f, 0}, {}}}};
    for (int ring = 0; ring < 4; ++ring) {
      // The middle counts as a ring of one, since 6 * 0 would give none. The rings hold 1, 6, 12
      // and 18 places, 37 in all, at radii from 0 to 0.27.
      for (int count = std::max(1, 6 * ring), i = 0; i < count; ++i) {
        Vec3 at = Quat::Yaw(360 * float(i) / float(count)).Forward() * (kRingStep * float(ring));
        // The list already holds base and sauce, so heights run from 0.0664 to 0.0736, just above
        // the sauce, whose top is at 0.065.
        at.y = 0.066f + 0.0002f * float(all.size());
        all.push_back({KitchenIngredientType::PizzaTopping, {at, Quat::Yaw(137.5f * float(all.size()))}});
      }
    }
    return all;
  }();
  return slots;
}

void KitchenMealView::Init() {
  StopMove();
  SetTakeable(true);
  // Places and pieces are cleared together; a place left busy would be lost to the next pizza.
  _manager.Free();
  _extras.clear();
}

void KitchenMealView::SetTakeable(bool takeable) {
  // The component's presence is the state, so asking twice for the same thing changes nothing.
  auto* mark = GetNode().GetComponent<scene::NotGrabbable>();
  if (mark && takeable) GetNode().RemoveComponent(*mark);
  if (!mark && !takeable) GetNode().AddComponent<scene::NotGrabbable>();
}

std::optional<KitchenExtraPlace> KitchenMealView::AddExtra(KitchenExtraView& piece,
                                                           KitchenIngredientType type) {
  const auto free = _manager.GetAllFree(type);
  // Base and sauce have one place each, so a second of either gets none, and the caller has to
  // expect an empty answer.
  if (free.empty()) return std::nullopt;
  const KitchenIngredientPlace& place = *free[size_t(engine::TheRandom().Range(0, int(free.size())))];
  _manager.Busy(place);
  _extras.push_back({piece, place.pose});
  return _extras.back();
}

void KitchenMealView::ShowReadiness(float readiness) {
  for (const KitchenExtraPlace& extra : _extras) extra.ExtraItem->ShowReadiness(readiness);
}

}  // namespace minigames
