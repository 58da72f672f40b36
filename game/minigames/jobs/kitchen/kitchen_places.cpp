/*
 * Moves the pizza, its ingredients and its package through the kitchen's stations. A station's
 * trigger reports an entering item through an event; Place, called from outside, then marks the
 * station busy and starts a coroutine that animates the item and raises a second event when it is
 * done. A busy station ignores what enters. FinishStage stops the coroutines and tweens together,
 * so a placing cut short does not raise its closing event.
 */
#include "game/minigames/jobs/kitchen/kitchen_places.h"

#include "engine/anim/pose_tweens.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/ui/graphic.h"
#include "game/player/player_handler.h"
#include "game/ui/animation/animations.h"

namespace minigames {

namespace ease = engine::ease;
using engine::Collider;
using engine::Node;
using engine::Quat;
using engine::Ref;
using engine::Routine;
using engine::Tween;
using engine::TweenLocalScale;
using engine::Vec3;
using engine::Wait;

// --- the room ---

void KitchenRoom::Init(player::PlayerHandler& playerHandler) { _playerHandler = playerHandler; }
// Only the trigger is switched, not the node, because the room's lamps hang from the same node.
void KitchenRoom::StartStage() { GetNode().Require<Collider>().SetEnabled(true); }
void KitchenRoom::FinishStage() { GetNode().Require<Collider>().SetEnabled(false); }

void KitchenRoom::OnTriggerEnter(Collider& other) {
  if (_playerHandler->IsPlayer(&other.GetNode())) OnPlayerEnterTrigger();
}

void KitchenRoom::OnTriggerExit(Collider& other) {
  if (_playerHandler->IsPlayer(&other.GetNode())) OnPlayerExitTrigger();
}

// --- all stations ---

void KitchenPlace::StartStage() {
  _isBusy = false;
  GetNode().SetActive(true);
}

// Coroutines stop before the tweens, so that no routine waiting for a tween goes on to its next
// step. The list is emptied before the loop, so it can't change while it is walked through.
void KitchenPlace::FinishStage() {
  _isBusy = false;
  StopAllCoroutines();
  for (Tween& tween : std::exchange(_tweens, {})) tween.Stop();
  GetNode().SetActive(false);
}

void KitchenPlace::NoticeAnew() {
  auto& trigger = GetNode().Require<Collider>();
  trigger.SetEnabled(false);
  trigger.SetEnabled(true);
}

// Keeps a handle to the tween so that FinishStage can stop it. A tween started without this would
// outlive the stage.
Tween KitchenPlace::Play(Tween tween) { return _tweens.emplace_back(std::move(tween)); }

Wait KitchenPlace::Await(Tween tween) {
  return Wait::Until([tween = Play(std::move(tween))] { return tween.IsOver(); });
}

// The turning is already playing on return, but the move is not registered yet: the caller must
// pass it to Play or Await. Both last equally long, so waiting for the move covers the turning
// too.
Tween KitchenPlace::SlideHere(Node& item, float seconds, engine::Ease turning, engine::Ease moving) {
  Play(TweenWorldRotation(item, GetNode().Rotation(), {.duration = seconds, .ease = turning}));
  return TweenWorldPosition(item, GetNode().Position(), {.duration = seconds, .ease = moving});
}

// --- the table on which the pizza is put together ---

void KitchenConstructionPlace::StartStage(KitchenMealView& meal) {
  _meal = meal;
  meal.StopMove();
  iconChanged->SetStartState();
  StartStage();
}

// The base goes first, so no placing is under way when the pizza is let loose. The reference is
// emptied as it is used, so finishing twice does not release the pizza twice.
void KitchenConstructionPlace::FinishStage() {
  KitchenPlace::FinishStage();
  if (_meal) std::exchange(_meal, {})->StartMove();
}

void KitchenConstructionPlace::ChangeIcon(const core::SpriteReference& icon) {
  iconChanged->Run();
  currentIngredient->SetSprite(icon);
  NoticeAnew();  // what was brought too early
}

// A piece that comes in while another is being placed is dropped here without an event. It gets
// its chance when ChangeIcon makes the trigger report anew.
void KitchenConstructionPlace::OnTriggerEnter(Collider& other) {
  auto* ingredient = other.GetNode().GetComponent<KitchenIngredientView>();
  if (ingredient && !_isBusy) OnIngredientDetected(*ingredient);
}

// Sets the busy flag without testing it, unlike the other stations, so it must be called only
// while the table is idle.
void KitchenConstructionPlace::Place(KitchenIngredientView& ingredient,
                                     std::vector<KitchenExtraPlace> extras) {
  _isBusy = true;
  StartCoroutine(Placing(ingredient, std::move(extras)));
}

// The list is taken by value because the coroutine goes on after the caller has returned.
Routine KitchenConstructionPlace::Placing(Ref<KitchenIngredientView> ingredient,
                                          std::vector<KitchenExtraPlace> extras) {
  Node& whole = ingredient->GetNode();
  auto anyAngle = [] { return engine::TheRandom().Range(0.0f, 360.0f); };
  for (const KitchenExtraPlace& extra : extras) {
    Quat tumbled = Quat::FromEuler(Vec3{anyAngle(), anyAngle(), anyAngle()});
    // A lone piece takes over the rotation of the whole ingredient; several start at random angles
    // and turn into their slots in flight.
    extra.ExtraItem->GetNode().SetLocalRotation(extras.size() == 1 ? whole.Rotation() : tumbled);
  }

  ingredient->StopMove();
  co_yield Await(
      TweenLocalScale(whole, {}, {.duration = _settings->ingredientScaleDownDuration, .ease = ease::InBack}));
  whole.SetActive(false);

  placedAnimation->PlayFeedbacks();
  float flight = _settings->extrasMovingDuration;
  Tween last;
  for (const KitchenExtraPlace& extra : extras) {
    Node& piece = extra.ExtraItem->GetNode();
    Play(TweenLocalScale(piece, Vec3::One(),
                         {.duration = _settings->extrasScaleUpDuration, .ease = ease::OutBack}));
    Play(TweenLocalOrientation(piece, extra.PlaceItem.rotation, {.duration = flight, .ease = ease::Linear}));
    last = Play(TweenLocalPosition(piece, extra.PlaceItem.position, {.duration = flight, .ease = ease::In}));
  }
  // The flights start together and last equally long, so the last one stands for all. The growing
  // has its own duration and is not waited for.
  co_yield Await(last);
  // Cleared before the event: a listener that calls ChangeIcon makes the trigger report anew, and
  // a busy table would ignore that.
  _isBusy = false;
  OnIngredientPlaced(*ingredient);
}

// --- the oven ---

void KitchenCookingPlace::StartStage() {
  KitchenPlace::StartStage();
  SetBurning(false);
}

void KitchenCookingPlace::FinishStage() {
  // Emptied before the node is switched off, so an exit raised by that finds no pizza and is not
  // reported.
  _meal.Clear();
  _takenOut.Clear();
  SetBurning(false);
  KitchenPlace::FinishStage();
}

void KitchenCookingPlace::SetBurning(bool isBurning) {
  burner->SetActive(isBurning);
  information->SetActive(!isBurning);
  isBurning ? placedAnimation->PlayFeedbacks() : placedAnimation->StopFeedbacks();
}

// The oven stays busy from Place until Extract, not just during the slide. The pizza just taken
// out is refused until OnUpdate or TakeBack forgets it.
void KitchenCookingPlace::OnTriggerEnter(Collider& other) {
  auto* meal = other.GetNode().GetComponent<KitchenMealView>();
  if (meal && !_isBusy && _takenOut != meal) OnMealEnterTrigger(*meal);
}

// Leaving counts only once a pizza has arrived, so brushing the trigger's edge during the slide is
// not taken for an extraction.
void KitchenCookingPlace::OnTriggerExit(Collider& other) {
  auto* meal = other.GetNode().GetComponent<KitchenMealView>();
  if (meal && _meal) OnMealExitTrigger(*meal);
}

void KitchenCookingPlace::Place(KitchenMealView& meal) {
  if (!std::exchange(_isBusy, true)) StartCoroutine(Placing(meal));
}

// The pizza stays a loose body, or it could not be taken out again; so it must not gather speed on its way. It goes in by
// itself: a tap that comes too late to put it in must not take it out raw.
Routine KitchenCookingPlace::Placing(Ref<KitchenMealView> meal) {
  constexpr float kTimeToSee = 1.5f;  // seconds
  meal->SetTakeable(false);
  // Played and polled by hand rather than awaited, since the velocities must be reset every frame.
  Tween slide = Play(SlideHere(meal->GetNode(), _settings->mealMovingCookingDuration, ease::InOut, ease::In));
  while (!slide.IsOver()) {
    meal->ResetVelocities();
    co_yield Wait::Frame();
  }
  // Physics still acts on the loose body during the slide, so it is put exactly in place at the
  // end.
  meal->GetNode().SetPose(GetNode().Position(), GetNode().Rotation());
  meal->ResetVelocities();
  // Set before the event, or a listener that calls Extract would be turned away.
  _meal = meal;
  OnMealPlaced(*meal);
  SetBurning(true);
  co_yield Wait::Seconds(kTimeToSee);
  // The pizza may have gone during the wait, hence the test.
  if (meal) meal->SetTakeable(true);
}

// Does nothing for a pizza that has not arrived or is not the one inside. The pizza is remembered
// as taken out before the oven becomes free, since it still lies within the trigger and could be
// put straight back.
void KitchenCookingPlace::Extract(KitchenMealView& meal) {
  if (_meal.Get() != &meal) return;
  _meal.Clear();
  meal.SetTakeable(true);
  _takenOut = meal;
  _isBusy = false;
  SetBurning(false);
  OnMealExtracted(meal);
}

// In the hands of one who stands still it swings at the oven's edge, and the oven would snatch it back.
void KitchenCookingPlace::OnUpdate() {
  constexpr float kCarriedAway = 1.5f;  // metres
  // Height does not count: lifted 2 metres straight up the pizza is still at the oven, carried 1.6
  // metres sideways it is away.
  const bool isAway =
      _takenOut && engine::FlatDistance(_takenOut->GetNode().Position(), GetNode().Position()) > kCarriedAway;
  if (isAway) _takenOut.Clear();
}

// The memory is cleared first, or OnTriggerEnter would refuse the pizza when the trigger reports
// it again. Once it has been carried away there is nothing to do.
void KitchenCookingPlace::TakeBack() {
  if (_takenOut) std::exchange(_takenOut, {}), NoticeAnew();
}

// --- the table on which it is packed ---

void KitchenPackingPlace::OnTriggerEnter(Collider& other) {
  auto* meal = other.GetNode().GetComponent<KitchenMealView>();
  if (meal && !_isBusy) OnMealEnterTrigger(*meal);
}

// The station stays busy after the placing, until the stage starts or finishes, so it takes one
// pizza per stage.
void KitchenPackingPlace::Place(KitchenMealView& meal, KitchenPackageView& package) {
  if (!std::exchange(_isBusy, true)) StartCoroutine(Placing(meal, package));
}

Routine KitchenPackingPlace::Placing(Ref<KitchenMealView> meal, Ref<KitchenPackageView> package) {
  Node& pizza = meal->GetNode();
  package->StopMove();
  meal->StopMove();
  co_yield Await(SlideHere(pizza, _settings->mealMovingPackagingDuration, ease::OutBack, ease::InBack));

  placedAnimation->PlayFeedbacks();
  co_yield Await(TweenLocalScale(
      pizza, {}, {.duration = _settings->mealScaleDownPackagingDuration, .ease = ease::InBack}));
  // The pizza is gone before the package begins to grow, so the two are not seen together.
  pizza.SetActive(false);

  co_yield Await(TweenLocalScale(package->GetNode(), Vec3::One(),
                                 {.duration = _settings->packageScaleUpDuration, .ease = ease::OutBack}));
  package->StartMove();
  OnMealPlaced(*meal);
}

// --- the hatch ---

void KitchenDeliveryPlace::OnTriggerEnter(Collider& other) {
  auto* package = other.GetNode().GetComponent<KitchenPackageView>();
  if (package && !_isBusy) OnPackageEnterTrigger(*package);
}

void KitchenDeliveryPlace::Place(KitchenPackageView& package) {
  if (!std::exchange(_isBusy, true)) StartCoroutine(Placing(package));
}

Routine KitchenDeliveryPlace::Placing(Ref<KitchenPackageView> package) {
  package->StopMove();
  // The slide lasts DeliveryTime, the same span by which the order monitor measures its delivery
  // progress.
  co_yield Await(SlideHere(package->GetNode(), _settings->DeliveryTime(), ease::InOutBack, ease::InBack));
  package->StartMove();
  // The package is loose again before the event, so listeners find it ready to be taken.
  placedAnimation->PlayFeedbacks();
  OnPackagePlaced(*package);
}

}  // namespace minigames
