/*
 * Plays a pizza job as a player would, by walking, aiming and tapping, and judges the steps by the
 * state of the job or of the player's hands. MakePizza runs them in order and stops at the first
 * that fails, since each starts from what the one before has left. The constructor's event
 * handlers keep the gauge's readiness and the number of ingredients laid, and Until lets frames
 * pass while a step waits for such a value to change.
 */
#include "game/testing/jobs/cook.h"

#include "engine/scene/scene.h"
#include "engine/ui/ui.h"
#include "game/minigames/jobs/kitchen/kitchen_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/city/city.h"

namespace game::test {

using minigames::KitchenIngredientData;
using scene::GameObjects;
using scene::GamePlayHandler;

namespace {

template <class View>
engine::Node& NodeOf() {
  for (View* item : GameObjects::GetSceneObjects<View>()) {
    if (item->IsActive()) return item->GetNode();
  }
  throw engine::InvalidOperation("The kitchen has no such item.");
}

}  // namespace

Cook::Cook(engine::test::GameRun& game) : Shooter(game), _run(game) {
  Job().OnEnterOrderEvent.Add(this, [this](auto&) { _readiness = 0, _ingredientsOn = 0; });
  // The index counts from zero: the third ingredient, index 2, makes the count 3, which is also
  // the index of the next one to bring.
  Job().OnConstructionIngredientCompleteEvent.Add(this, [this](int index) { _ingredientsOn = index + 1; });
  Job().OnCookingStateUpdatedEvent.Add(this, [this](const minigames::KitchenCookingState& gauge) {
    const auto& info = GamePlayHandler::Instance->Find<minigames::KitchenHandler>()->GetCookingInfo();
    // A share of GetProgress(1), not the raw progress: if that were 50, a gauge at 48 would give
    // 0.96, the value MakePizza waits for.
    _readiness = gauge.Progress / info.GetProgress(1);
  });
}

minigames::KitchenState& Cook::Job() const {
  return GamePlayHandler::Instance->MiniGameMachine->KitchenState;
}

engine::Node& Cook::Item(const KitchenIngredientData& ingredient) const {
  for (auto* item : GameObjects::GetSceneObjects<minigames::KitchenIngredientView>()) {
    // Compared by address, so the caller must pass the recipe's own object; an equal copy would
    // find nothing.
    if (item->IsActive() && item->data == &ingredient) return item->GetNode();
  }
  throw engine::InvalidOperation("The kitchen has no " + ingredient.Key() + ".");
}

bool Cook::Until(const std::function<bool()>& happened, double seconds) {
  // Time is counted in frames of kFrame, not by a clock. The condition is asked before each frame,
  // so one that is already true costs none, and the return below catches what the last frame
  // brought.
  for (double passed = 0; passed < seconds && !happened(); passed += engine::test::TestEngine::kFrame)
    Frame();
  return happened();
}

bool Cook::GoTo(const char* place) {
  Vec3 spot = City().Find(place).position;
  return WalkTo({spot.x, spot.z}, 10);
}

bool Cook::Take(engine::Node& item) {
  if (!AimAt(item.Position() + Vec3::Up() * 0.05f) || !engine::TheUi().FindElement("Interact")) return false;
  _run.Tap("Interact");
  return Player().IsGrab;
}

bool Cook::HoldOut(const char* place) {
  const world::Place& spot = City().Find(place);
  if (CanTap("CloseStrip"))
    _run.Tap("CloseStrip");  // the skin machine opens by itself, and covers the counter
  return GoTo(place) && AimAt(spot.position + engine::Quat::Yaw(spot.yaw) * Vec3(0, 1.5f, 2));
}

// --- in and out; the table stands between the passage and the counter ---

void Cook::PutAtTheDoor() { PutAt(City().Find("door_pizzeria")); }

bool Cook::BeginWork() {
  if (!HoldOut("kitchen")) return false;
  _run.Tap("Start");
  return Until([&] { return Job().IsActive(); }) && GoTo("kitchen_passage");
}

bool Cook::WalkOut() { return GoTo("kitchen_passage") && GoTo("door_pizzeria"); }

// --- a pizza ---

bool Cook::MakePizza() {
  return AwaitOrder() && Assemble() && PutIntoOven() && TakeOutAt(0.96f) && Pack() && Serve();
}

bool Cook::AwaitOrder() {
  return GoTo("kitchen_delivery") && GoTo("kitchen_oven") && GoTo("kitchen_assembly") &&
         Until([&] { return Job().IsOrder(); }, 10);
}

bool Cook::Bring(const KitchenIngredientData& ingredient) {
  engine::Node& item = Item(ingredient);
  constexpr float kWithinReach = 2.6f;  // metres
  if (!WalkTo({item.Position().x, item.Position().z}, 10, kWithinReach) || !Take(item)) return false;
  return HoldOut("kitchen_assembly");
}

bool Cook::Assemble() {
  const auto& ingredients = Job().Order()->Recipe->ingredients;
  // Begins after what already lies there: with two on, it brings index 2 and goes on once the
  // count exceeds 2. Bring only holds an ingredient out, so this wait is what shows that it was
  // laid.
  for (int next = _ingredientsOn; next < int(ingredients.size()); ++next) {
    if (!Bring(*ingredients[size_t(next)]) || !Until([&] { return _ingredientsOn > next; })) return false;
  }
  return Job().IsCooking();
}

bool Cook::PutIntoOven() {
  if (!Player().IsGrab && !Take(NodeOf<minigames::KitchenMealView>())) return false;
  return HoldOut("kitchen_oven") && Until([&] { return !Player().IsGrab; });
}

bool Cook::TakeOutAt(float readiness, bool stepsBack) {
  engine::Node& pizza = NodeOf<minigames::KitchenMealView>();
  _run.Seconds(0.5);
  // He aims first and waits afterwards, so that the tap can follow soon after the gauge gets
  // there.
  if (!AimAt(pizza.Position() + Vec3::Up() * 0.05f) || !Until([&] { return _readiness >= readiness; }, 30))
    return false;
  _run.WaitForElement("Interact", 2);  // what has just gone in stays there for a moment
  _run.Tap("Interact");
  if (stepsBack) Push({0, -1});
  _run.Seconds(0.5);
  LetGo();
  return Player().IsGrab;
}

bool Cook::Pack() {
  return HoldOut("kitchen_packing") && Until([&] { return Job().IsDelivery(); });
}

bool Cook::Serve() {
  // Fetched before the handover, so that the wait below watches this order even if the job has
  // moved on.
  minigames::KitchenOrderPtr order = Job().Order();
  if (!Take(NodeOf<minigames::KitchenPackageView>())) return false;
  // The rewards may be shown before he has come to a halt.
  const world::Place& hatch = City().Find("kitchen_delivery");
  GoTo("kitchen_delivery");
  // The condition also moves him: each call turns him along the hatch's yaw until the order is
  // completed, and then lets go.
  return Until([&] {
    bool isServed = order->Status == minigames::OrderStatus::Completed;
    isServed ? LetGo() : LookAlong(hatch.yaw);
    return isServed;
  });
}

}  // namespace game::test
