/*
 * Lends the kitchen its ingredients, pieces, pizzas and boxes from pools, and takes them back at
 * the end. Everything lent is kept in a list with its home pose and a mark for whether it is used,
 * and the other methods work on these lists: used things are passed over by the hint arrow and by
 * the return of what has fallen. Init must come before AddListeners, and SpawnIngredients before
 * MakeActive, since it creates the arrow.
 */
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

namespace {

// Scale and pose are set at every loan, because a pooled item may still have those of its last
// use. The pose is also stored as the home to which a fallen item returns. The reference returned
// is to the item and not into units, so later loans do not invalidate it.
template <class T>
T& Spawn(scene::PoolHandler<T>& pool, std::vector<KitchenUnit<T>>& units, const core::TemplateReference& kind,
         const Node& at, float scale) {
  scene::PooledItem<T>& pooled = pool.Pool(kind);
  pooled.GetTransform().SetLocalScale(Vec3::One() * scale);
  pooled.GetTransform().SetPose(at.Position(), at.Rotation());
  units.push_back({pooled, pooled.GetItem(), {at.Position(), at.Rotation()}});
  return pooled.GetItem();
}

template <class T>
bool IsUsed(const std::vector<KitchenUnit<T>>& units, const T& item) {
  return std::ranges::any_of(units, [&](auto& unit) { return unit.isUsed && unit.ContainsItem(item); });
}

// The mark is set and never cleared here; an item that is not in the list changes nothing.
template <class T>
void Use(std::vector<KitchenUnit<T>>& units, const T& item) {
  for (KitchenUnit<T>& unit : units) unit.isUsed |= unit.ContainsItem(item);
}

}  // namespace

KitchenUnits::KitchenUnits(const KitchenSettings& settings, const KitchenBindings& bindings)
    : _settings(settings), _bindings(bindings) {}

// TryUnGrab copes with a missing grabber, but AddListeners needs the player's handler to be set.
void KitchenUnits::Init(player::Grabber& grabber, player::PlayerHandler& playerHandler) {
  _grabber = grabber;
  _playerHandler = playerHandler;
}

void KitchenUnits::AddListeners() {
  _listening.Add(_playerHandler->OnOwnItemEvent, [this](const player::TemporaryOwningInfo& taken) {
    // Hides the arrow when he takes the very item it points at. The item stays remembered, so the
    // arrow can return if it falls.
    if (_ingredientHint && taken.Item.Get() == _activeTransform.Get()) _ingredientHint->SetCanShow(false);
  });
}

// --- lending ---

void KitchenUnits::SpawnIngredients() {
  constexpr float kHintScale = 0.3f;
  for (const auto& spawner : _bindings.room->spawners) {
    KitchenIngredientView& ingredient =
        Spawn(_ingredientsPool, _ingredients, spawner->data.mainTemplate, spawner->GetNode(), 1);
    // MakeActive finds ingredients by this pointer, and a pooled view may still have another
    // ingredient's data.
    ingredient.data = &spawner->data;
    ingredient.StartMove();
  }
  // One arrow serves until ReleaseAllGroups destroys it, so a further call must not make a second.
  if (_ingredientHint) return;
  Node& arrow = core::Instantiate(scene::ObjectPool::TemplateOf(_bindings.ingredientHintTemplate), {});
  arrow.SetLocalScale(Vec3::One() * kHintScale);
  _ingredientHint = arrow.Require<player::Hint>();
  _ingredientHint->SetCanShow(false);
}

KitchenMealView& KitchenUnits::SpawnMeal() {
  KitchenMealView& meal =
      Spawn(_mealPool, _meals, _settings.mealTemplate, _bindings.constructionPlace->GetNode(), 1);
  meal.Init();
  return meal;
}

// Makes the pieces that one ingredient becomes. They start at the ingredient with no size, and the
// result pairs them with their places for the caller to move them to. A piece that finds no place
// is still lent, and taken back later, but is missing from the result.
std::vector<KitchenExtraPlace> KitchenUnits::SpawnExtras(KitchenMealView& meal,
                                                         const KitchenIngredientView& ingredient) {
  const KitchenIngredientData& data = *ingredient.data;
  std::vector<KitchenExtraPlace> places;
  // The random count is drawn once, before the first pass, and then counted down.
  for (int count = data.GetExtrasCount(); count > 0; --count) {
    KitchenExtraView& piece = Spawn(_extrasPool, _extras, data.GetExtraTemplate(), ingredient.GetNode(), 1);
    piece.GetNode().SetParent(&meal.GetNode());
    // The scale is set after the parent, as it is relative to the pizza.
    piece.GetNode().SetLocalScale({});
    piece.ShowReadiness(0);
    if (auto place = meal.AddExtra(piece, data.type)) places.push_back(*place);
  }
  return places;
}

// The box is lent at scale 0, so it is not seen until it is scaled up.
KitchenPackageView& KitchenUnits::SpawnPackage() {
  return Spawn(_packagePool, _packages, _settings.packageTemplate, _bindings.packingPlace->GetNode(), 0);
}

// --- using ---

void KitchenUnits::MakeActive(const KitchenIngredientData& data) {
  // Takes the first unused match. If there is none, the arrow stays as it was.
  for (const auto& unit : _ingredients) {
    if (unit.item && !unit.isUsed && unit.item->data == &data) return SetHintArrow(unit.item->GetNode());
  }
}

void KitchenUnits::SetHintArrow(Node& item) {
  constexpr float kGap = 0.1f;  // metres
  float height = item.Require<engine::BoxCollider>().Size().y;
  // A box 0.2 high puts the arrow 0.3 above the item's position.
  _ingredientHint->GetNode().SetPosition(item.Position() + Vec3::Up() * (height + kGap));
  _ingredientHint->SetCanShow(true);
  _activeTransform = item;
}

bool KitchenUnits::IsUsedIngredient(const KitchenIngredientView& ingredient) const {
  return IsUsed(_ingredients, ingredient);
}
bool KitchenUnits::IsUsedMeal(const KitchenMealView& meal) const { return IsUsed(_meals, meal); }
bool KitchenUnits::IsUsedPackage(const KitchenPackageView& package) const {
  return IsUsed(_packages, package);
}

void KitchenUnits::UseIngredient(const KitchenIngredientView& ingredient) { Use(_ingredients, ingredient); }
void KitchenUnits::UsePackage(const KitchenPackageView& package) { Use(_packages, package); }

void KitchenUnits::UseMeal(KitchenMealView& meal) {
  // The pieces have to be marked before ClearExtras, which makes the pizza forget them.
  for (const KitchenExtraPlace& extra : meal.GetExtras()) Use(_extras, *extra.ExtraItem);
  meal.ClearExtras();
  Use(_meals, meal);
}

// Lets go without any force, and leaves his hands alone if he holds something else.
void KitchenUnits::TryUnGrab(const Node& item) {
  if (_grabber && _grabber->HasGrabbed(item)) _grabber->Throw(0);
}

// Whatever is at or below the height of the room's node goes home. Used items are skipped, as the
// kitchen itself is moving them.
template <class T>
void KitchenUnits::BringBackFallen(const std::vector<KitchenUnit<T>>& units) {
  const float floor = _bindings.room->GetNode().Position().y;
  for (const KitchenUnit<T>& unit : units) {
    if (unit.isUsed || !unit.item || unit.item->GetNode().Position().y > floor) continue;
    Node& node = unit.item->GetNode();
    // He must let go first, or his grip would act on the item after the move. The speed is cleared
    // too, since it would carry on the fall from the new place.
    TryUnGrab(node);
    node.SetPose(unit.home.position, unit.home.rotation);
    unit.item->ResetVelocities();
    if (_activeTransform.Get() == &node) SetHintArrow(node);
  }
}

// Pieces are left out because they hang on their pizza and return with it.
void KitchenUnits::BringBackFallen() {
  BringBackFallen(_ingredients);
  BringBackFallen(_meals);
  BringBackFallen(_packages);
}

// --- taking back ---

template <class T>
void KitchenUnits::ReleaseGroup(std::vector<KitchenUnit<T>>& units) {
  // The list is emptied before the first release, so nothing that happens during it can find an
  // old unit there.
  for (const KitchenUnit<T>& unit : std::exchange(units, {})) {
    if (unit.item) Release(unit.item->GetNode(), unit.wrapper);
  }
}

void KitchenUnits::ReleaseAllGroups() {
  ReleaseGroup(_ingredients);
  ReleaseGroup(_extras);
  ReleaseGroup(_meals);
  ReleaseGroup(_packages);
  // The reference is cleared along with the arrow, which lets the next SpawnIngredients make a new
  // one.
  if (_ingredientHint) std::exchange(_ingredientHint, {})->GetNode().Destroy();
}

// Shrinks the item and then gives it back to its pool. The node must live until the tween ends, as
// the callback refers to it; the wrapper is copied.
void KitchenUnits::Release(Node& node, engine::Ref<scene::PooledObject> wrapper) {
  TryUnGrab(node);
  // It must neither be taken again nor count for the next order while it shrinks.
  if (auto* body = node.GetComponent<KitchenItemView>()) body->StopMove();
  auto giveBack = [&node, wrapper] {
    if (wrapper) wrapper->Release();
    node.SetParent(nullptr, false);  // a piece leaves its pizza
    node.SetLocalScale(Vec3::One());
  };
  // On an inactive node nobody would see the shrinking, so it is given back at once.
  if (!node.IsActive()) return giveBack();
  engine::TweenLocalScale(
      node, {},
      {.duration = _settings.releaseScaleDuration, .ease = engine::ease::InBack, .onComplete = giveBack});
}

}  // namespace minigames
