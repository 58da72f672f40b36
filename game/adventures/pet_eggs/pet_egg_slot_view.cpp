/*
 * Shows one incubator and turns its state into looks, button text and motion. The owner sets that
 * state through SetTimer and SetState; both end in UpdateLook, which derives the visible parts
 * from the action, the timer text and two flags. OnUpdate makes a ready egg hop by moving the
 * anchor it sits on, and PlayHatch shakes the anchor before it calls back. Setup must come first,
 * as it builds the parts the others use.
 */
#include "game/adventures/pet_eggs/pet_egg_slot_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/assets/play_sound.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/ui/world/world_sign.h"
#include "game/world/city/pieces/prop_node.h"

namespace adventures {

using core::Ln;
using core::WordIDs;
using engine::Node;
using engine::Vec3;

void PetEggSlotView::Setup(int index) {
  Index = index;
  // The rest position, kept because hopping moves the anchor.
  _anchorPosition = _eggAnchor->LocalPosition();
  constexpr int kGhost = 9, kTick = 1, kArrow = 2;  // variants
  Node& node = GetNode();
  _sign = ui::WorldSign::Make(node, {.icon = "egg", .seenWithin = 25});
  _lock = world::MakePropLook("IncubatorLock", node);
  _tick = world::MakePropLook("IncubatorPlate", node, kTick);
  _arrow = world::MakePropLook("IncubatorPlate", node, kArrow);
  _ghost = world::MakePropLook("PetEgg", node, kGhost);
  _ghost->SetLocalPosition(_anchorPosition);
  _ghost->Require<engine::MeshRenderer>().tint.a = 0.4f;
  // He looks at what lies there, not at what it lies on.
  node.AddComponent<engine::BoxCollider>(Vec3(0.7f, 0.9f, 0.7f), _anchorPosition + Vec3::Up() * 0.45f);
  AddClock();
  UpdateLook();
}

void PetEggSlotView::AddClock() {
  const engine::Quat tilt = engine::Quat::FromEuler(-18, 0, 0);  // of its plate
  Node& node = Node::Create("Clock", &GetNode());
  // The second term shifts the clock by 0.05 along the plate's tilted forward axis, so that it
  // stands clear of the surface.
  node.SetLocalPose(Vec3(0, 0.34f, 0.62f) + tilt * Vec3(0, 0, 0.05f), tilt);
  ui::FacingSheet("Sheet", 300, 110, 0.0025f)
      .With(engine::make::Text("", "hud").Keep(_clock).FontSize(64).Tint("accent").Center())
      .Build(node);
}

std::string PetEggSlotView::GetButtonText() const {
  // None falls through to the open text, but GetMenuType offers no menu then.
  return Ln::Get(_action == PetEggSlotAction::Unlock  ? WordIDs::button_unlock
                 : _action == PetEggSlotAction::Place ? WordIDs::steal_egg_button_place
                                                      : WordIDs::steal_egg_button_open);
}

void PetEggSlotView::SetTimer(const std::string& text) {
  _timer = text;
  UpdateLook();
}

void PetEggSlotView::SetState(PetEggSlotAction action, bool hasEgg) {
  _action = action, _hasEgg = hasEgg;
  // An egg that leaves Open in mid-hop would otherwise hang in the air, since OnUpdate no longer
  // moves it.
  if (action != PetEggSlotAction::Open) _eggAnchor->SetLocalPosition(_anchorPosition);
  UpdateLook();
}

void PetEggSlotView::UpdateLook() {
  if (!_sign) return;  // the scene ends
  const bool isShut = _action == PetEggSlotAction::Unlock, isReady = _hasEgg && _timer.empty();
  const bool waits = !isShut && !_hasEgg && !_showsPet;
  // While the egg hatches, the action is None and the timer is empty, so the sign is hidden, yet
  // `isReady` still holds for the plate and the colour.
  std::string text = _action == PetEggSlotAction::Open ? Ln::Get(WordIDs::steal_egg_hint_hatch) : _timer;
  _sign->GetNode().SetActive(!text.empty());
  if (!text.empty()) _sign->SetText(text);
  _clock->SetText(_timer);
  _lock->SetActive(isShut);
  _ghost->SetActive(waits);
  _arrow->SetActive(waits);
  _tick->SetActive(isReady);
  const uint32_t color = isReady ? 0xFFC531 : _hasEgg ? 0xF58B3C : 0x42D9E8;  // ready, ripening, waiting
  GetNode().Require<engine::MeshRenderer>().tint = engine::Color::Hex(color);
}

// It hops when it is ready.
void PetEggSlotView::OnUpdate() {
  if (_action != PetEggSlotAction::Open) return;
  // The hop fills the first 0.4 s of each 5 s: at t = 0.2 the sine is 1 and the egg is 0.25 m up,
  // and at 0.4 it is down again.
  float t = std::fmod(engine::TheClock().Time(), HopInterval);
  // Holds in the first frame of a turn, so the sound plays once per hop.
  if (t < engine::TheClock().DeltaTime()) core::PlaySoundAt("sounds/egg hop", GetNode().Position());
  float height = t < HopDuration ? std::sin(t / HopDuration * engine::kPi) * HopHeight : 0;
  _eggAnchor->SetLocalPosition(_anchorPosition + Vec3::Up() * height);
}

void PetEggSlotView::PlayHatch(std::function<void()> onDone) { StartCoroutine(Shake(std::move(onDone))); }

// Takes the callback by value, so that it lives in the coroutine's frame across the waits.
engine::Routine PetEggSlotView::Shake(std::function<void()> onDone) {
  core::PlaySoundAt("sounds/egg crack", GetNode().Position());
  for (float t = 0; t < ShakeDuration; t += engine::TheClock().DeltaTime()) {
    // The swing widens with time: halfway, at 0.6 s, it can reach 7 of the 14 degrees.
    float angle = t / ShakeDuration * ShakeAngle * std::sin(t * ShakeFrequency * 2 * engine::kPi);
    _eggAnchor->SetLocalRotation(engine::Quat::FromEuler(0, 0, angle));
    co_yield engine::Wait::Frame();
  }
  _eggAnchor->SetLocalRotation({});
  // Set before the callback, which can lead to a refresh of this slot. The ghost and the arrow
  // then stay hidden until the 3.6 s are over.
  _showsPet = true;
  onDone();
  co_yield engine::Wait::Seconds(PetShowDuration);
  _showsPet = false;
  UpdateLook();
}

}  // namespace adventures
