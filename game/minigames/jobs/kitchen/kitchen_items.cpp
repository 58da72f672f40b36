#include "game/minigames/jobs/kitchen/kitchen_items.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"

namespace minigames {

using engine::Color;
using engine::Quat;
using engine::RigidBody;
using engine::Vec3;

void KitchenItemView::StartMove() {
  auto& body = GetNode().Require<RigidBody>();
  body.SetKinematic(false);
  body.SetDetectsCollisions(true);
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
  Color color = Color::Lerp(_raw, _baked, engine::Clamp01(readiness));
  GetNode().Require<engine::MeshRenderer>().tint =
      Color::Lerp(color, kBurnt, engine::Clamp01(engine::InverseLerp(kBeginsToBurn, kAllBurnt, readiness)));
}

// Toppings lie in rings, each a hair higher than the last so that no two flicker.
const std::vector<KitchenMealView::Slot>& KitchenMealView::Slots() {
  static const std::vector<Slot> slots = [] {
    constexpr float kRingStep = 0.09f;
    std::vector<Slot> all = {{KitchenIngredientType::PizzaBase, {{0, 0.03f, 0}, {}}},
                             {KitchenIngredientType::PizzaSauce, {{0, 0.06f, 0}, {}}}};
    for (int ring = 0; ring < 4; ++ring) {
      for (int count = std::max(1, 6 * ring), i = 0; i < count; ++i) {
        Vec3 at = Quat::Yaw(360 * float(i) / float(count)).Forward() * (kRingStep * float(ring));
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
  _free = Slots();
  _extras.clear();
}

std::optional<KitchenExtraPlace> KitchenMealView::AddExtra(KitchenExtraView& piece,
                                                           KitchenIngredientType type) {
  std::vector<size_t> fitting;
  for (size_t i = 0; i < _free.size(); ++i) {
    if (_free[i].type == type) fitting.push_back(i);
  }
  if (fitting.empty()) return std::nullopt;
  size_t chosen = fitting[size_t(engine::TheRandom().Range(0, int(fitting.size())))];
  _extras.push_back({piece, _free[chosen].pose});
  _free.erase(_free.begin() + long(chosen));
  return _extras.back();
}

void KitchenMealView::ShowReadiness(float readiness) {
  for (const KitchenExtraPlace& extra : _extras) extra.ExtraItem->ShowReadiness(readiness);
}

}  // namespace minigames
