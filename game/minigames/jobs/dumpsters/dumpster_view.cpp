/*
 * Turns what happens at the dumpster into events, and plays its movements. Colliders that enter or
 * leave the trigger change the observer's list, and the view passes the observer's events on; a
 * press of the green button becomes OnButtonClicked. Lid swings and the shake report their end
 * through a callback, so the owner can chain them. Init() must supply the garbage layers by which
 * the observer picks what to count.
 */
#include "game/minigames/jobs/dumpsters/dumpster_view.h"

#include "engine/anim/tween.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_machine.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/world/interactables/pickup_item.h"

namespace minigames {

using engine::Collider;
using engine::Node;
using engine::Ref;
using engine::Vec3;

// --- the inside ---

// Coins and tokens lie on the same layer, and are his.
bool DumpsterTriggerObserver::IsGarbage(const Node& object) {
  return !object.GetComponent<world::PickupItem>();
}

void DumpsterTriggerObserver::OnTriggerEnter(Collider& other) {
  if (!_layers.Contains(other.GetNode().layer) || !IsGarbage(other.GetNode())) return;
  // A collider that is already listed is not counted twice.
  if (std::ranges::count(_inside, &other, &Ref<Collider>::Get)) return;
  _inside.emplace_back(other);
  OnGarbageAdded(other.GetNode());
}

void DumpsterTriggerObserver::OnTriggerExit(Collider& other) {
  // Reports just what was listed, so coins leave unnoticed, and an exit that follows
  // DropVanished() is not reported again.
  if (std::erase_if(_inside, [&](const Ref<Collider>& one) { return one.Get() == &other; }))
    OnGarbageDroppedOut(other.GetNode());
}

void DumpsterTriggerObserver::DropVanished() {
  // Runs from the back, so that an erase does not shift entries still to be looked at. Each one is
  // erased before its event, so listeners already see the lower Count().
  for (size_t i = _inside.size(); i-- > 0;) {
    Collider* collider = _inside[i].Get();
    if (collider && collider->IsActive()) continue;
    _inside.erase(_inside.begin() + long(i));
    OnGarbageDroppedOut(collider ? collider->GetNode() : GetNode());  // one that was destroyed has no node
  }
}

// --- the buttons ---

void DumpsterInteractiveButton::Enable() {
  // Interact() switched it off, and this is where it comes on again.
  buttonCollider->SetEnabled(true);
  Show(true);
}

void DumpsterInteractiveButton::Disable() { Show(false); }

void DumpsterInteractiveButton::Show(bool green) {
  _isGreen = green;
  greenButton->SetActive(green);
  redButton->SetActive(!green);
}

void DumpsterInteractiveButton::Interact() {
  clickFeedback->PlayFeedbacks();
  buttonCollider->SetEnabled(false);
  // Down and back take duration each, so at 0.15 OnInteract comes 0.3 seconds after the press.
  Move(offset, [this] { Move(-offset, [this] { OnInteract(); }); });
}

void DumpsterInteractiveButton::Move(Vec3 by, std::function<void()> then) {
  engine::TweenLocalPosition(
      *greenButton, greenButton->LocalPosition() + by,
      {.duration = duration, .ease = engine::ease::InBack, .onComplete = std::move(then)});
}

void DumpsterInteractiveRedButton::Interact() {
  if (auto* services = core::ProviderContainer::Instance)
    services->EventMachine->FireFailNotify(core::WordIDs::notify_dumpster_fail_empty);
}

// --- the whole ---

void DumpsterView::Init(bool isEaster, core::LayerSet garbageLayers) {
  IsEaster = isEaster;
  // Read from the obstacle, which must be set by now.
  Paddings = obstacle->size;
  triggerObserver->Init(garbageLayers);
}

void DumpsterView::OnEnabled() {
  _listening.Add(triggerObserver->OnGarbageAdded, [this](Node& object) { OnGarbageAdded(object); });
  _listening.Add(triggerObserver->OnGarbageDroppedOut, [this](Node& object) { OnGarbageDroppedOut(object); });
  _listening.Add(interactiveButton->OnInteract, [this] {
    // The button may have turned red during the press, for instance when the last piece fell out;
    // then the press does not count.
    if (interactiveButton->IsGreen()) OnButtonClicked();
  });
}

void DumpsterView::Open(Callback onComplete) { Play(*openAnimation, std::move(onComplete)); }
void DumpsterView::Close(Callback onComplete) { Play(*closeAnimation, std::move(onComplete)); }

void DumpsterView::Play(ui::AbstractRunnable& animation, Callback onComplete) {
  // Drops the callback of a swing that has not ended, so it will not fire for this one.
  _untilComplete.Clear();
  _untilComplete.Add(animation.Events().onComplete, [this, onComplete = std::move(onComplete)] {
    _untilComplete.Clear();
    onComplete();
  });
  animation.SetStartState();
  animation.Run();
}

void DumpsterView::Shake(float duration, float magnitude, Callback onComplete) {
  StartCoroutine(Shaking(duration, magnitude, std::move(onComplete)));
}

engine::Routine DumpsterView::Shaking(float duration, float magnitude, Callback onComplete) {
  shakeFeedback->PlayFeedbacks();
  // Each offset is taken from this place and not from the last one, so the shake cannot drift. At
  // a magnitude of 0.1 it strays up to 0.1 on each axis.
  const Vec3 rest = GetNode().LocalPosition();
  // A paused frame adds nothing to elapsed, so the shake resumes with its time left. With a
  // duration of 0 the loop is skipped and onComplete runs at once.
  for (float elapsed = 0; elapsed < duration; elapsed += engine::TheClock().DeltaTime()) {
    // In a pause it stands still with the rest of the world.
    if (engine::TheClock().DeltaTime() > 0) {
      float x = engine::TheRandom().Range(-1.0f, 1.0f), y = engine::TheRandom().Range(-1.0f, 1.0f);
      GetNode().SetLocalPosition(rest + Vec3(x, y, 0) * magnitude);
    }
    co_yield engine::Wait::Frame();
  }
  GetNode().SetLocalPosition(rest);
  shakeFeedback->StopFeedbacks();
  onComplete();
}

}  // namespace minigames
