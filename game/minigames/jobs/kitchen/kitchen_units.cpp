#include "game/minigames/jobs/kitchen/kitchen_units.h"

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "game/core/assets/instantiate.h"
#include "game/player/finder/detector_views.h"
#include "game/player/grabbing/grabber.h"
#include "game/player/player_handler.h"

namespace minigames {

using engine::Node;
using engine::Vec3;

KitchenUnits::KitchenUnits(const KitchenSettings& settings, const KitchenBindings& bindings)
    : _settings(settings), _bindings(bindings) {}

void KitchenUnits::Init(player::Grabber& grabber, player::PlayerHandler& playerHandler) {
  _grabber = grabber;
  _playerHandler = playerHandler;
}

void KitchenUnits::AddListeners() {
  _listening.Add(_playerHandler->OnOwnItemEvent, [this](const player::TemporaryOwningInfo& taken) {
    if (_ingredientHint && taken.Item.Get() == _activeTransform.Get()) _ingredientHint->SetCanShow(false);
  });
}

// --- lending ---

template <class T>
T& KitchenUnits::Spawn(scene::PoolHandler<T>& pool, const core::TemplateReference& kind, const Node& at,
                       float scale) {
  scene::PooledItem<T>& pooled = pool.Pool(kind);
  pooled.GetTransform().SetLocalScale(Vec3::One() * scale);
  pooled.GetTransform().SetPose(at.Position(), at.Rotation());
  _units.push_back({pooled, pooled.GetItem()});
  return pooled.GetItem();
}

void KitchenUnits::SpawnIngredients() {
  constexpr float kHintScale = 0.3f;
  for (const auto& spawner : _bindings.room->spawners) {
    KitchenIngredientView& ingredient =
        Spawn(_ingredientsPool, spawner->data.mainTemplate, spawner->GetNode(), 1);
    ingredient.data = &spawner->data;
    ingredient.StartMove();
  }
  if (_ingredientHint) return;
  Node& arrow = core::Instantiate(scene::ObjectPool::TemplateOf(_bindings.ingredientHintTemplate), {});
  arrow.SetLocalScale(Vec3::One() * kHintScale);
  _ingredientHint = arrow.Require<player::Hint>();
  _ingredientHint->SetCanShow(false);
}

KitchenMealView& KitchenUnits::SpawnMeal() {
  KitchenMealView& meal = Spawn(_mealPool, _settings.mealTemplate, _bindings.constructionPlace->GetNode(), 1);
  meal.Init();
  return meal;
}

std::vector<KitchenExtraPlace> KitchenUnits::SpawnExtras(KitchenMealView& meal,
                                                         const KitchenIngredientView& ingredient) {
  const KitchenIngredientData& data = *ingredient.data;
  std::vector<KitchenExtraPlace> places;
  for (int count = data.GetExtrasCount(); count > 0; --count) {
    KitchenExtraView& piece = Spawn(_extrasPool, data.GetExtraTemplate(), ingredient.GetNode(), 1);
    piece.GetNode().SetParent(&meal.GetNode());
    piece.GetNode().SetLocalScale({});
    piece.ShowReadiness(0);
    if (auto place = meal.AddExtra(piece, data.type)) places.push_back(*place);
  }
  return places;
}

KitchenPackageView& KitchenUnits::SpawnPackage() {
  return Spawn(_packagePool, _settings.packageTemplate, _bindings.packingPlace->GetNode(), 0);
}

// --- using ---

void KitchenUnits::MakeActive(const KitchenIngredientData& data) {
  constexpr float kGap = 0.1f;  // metres
  for (const KitchenUnit& unit : _units) {
    auto* ingredient = dynamic_cast<KitchenIngredientView*>(unit.item.Get());
    if (!ingredient || unit.isUsed || ingredient->data != &data) continue;
    Node& node = ingredient->GetNode();
    float height = node.Require<engine::BoxCollider>().Size().y;
    _ingredientHint->GetNode().SetPosition(node.Position() + Vec3::Up() * (height + kGap));
    _ingredientHint->SetCanShow(true);
    _activeTransform = node;
    return;
  }
}

bool KitchenUnits::IsUsed(const engine::Component& item) const {
  return std::ranges::any_of(_units, [&](auto& unit) { return unit.isUsed && unit.item.Get() == &item; });
}

void KitchenUnits::Use(const engine::Component& item) {
  for (KitchenUnit& unit : _units) unit.isUsed |= unit.item.Get() == &item;
}

void KitchenUnits::UseMeal(KitchenMealView& meal) {
  for (const KitchenExtraPlace& extra : meal.GetExtras()) Use(*extra.ExtraItem);
  meal.ClearExtras();
  Use(meal);
}

void KitchenUnits::TryUnGrab(const Node& item) {
  if (_grabber && _grabber->HasGrabbed(item)) _grabber->Throw(0);
}

// --- taking back ---

void KitchenUnits::ReleaseAllGroups() {
  for (const KitchenUnit& unit : std::exchange(_units, {})) {
    if (unit.item) Release(unit);
  }
  if (_ingredientHint) std::exchange(_ingredientHint, {})->GetNode().Destroy();
}

void KitchenUnits::Release(const KitchenUnit& unit) {
  Node& node = unit.item->GetNode();
  TryUnGrab(node);
  // It must neither be taken again nor count for the next order while it shrinks.
  if (auto* body = node.GetComponent<KitchenItemView>()) body->StopMove();
  auto giveBack = [&node, wrapper = unit.wrapper] {
    if (wrapper) wrapper->Release();
    node.SetParent(nullptr, false);  // a piece leaves its pizza
    node.SetLocalScale(Vec3::One());
  };
  if (!node.IsActive()) return giveBack();
  engine::TweenLocalScale(
      node, {},
      {.duration = _settings.releaseScaleDuration, .ease = engine::ease::InBack, .onComplete = giveBack});
}

}  // namespace minigames
