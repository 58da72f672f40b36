#include "game/adventures/pet_eggs/pet_egg_slot_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/ui/world/world_sign.h"

namespace adventures {

using core::Ln;
using core::WordIDs;
using engine::Vec3;

void PetEggSlotView::Setup(int index) {
  Index = index;
  _anchorPosition = _eggAnchor->LocalPosition();
  _sign = ui::WorldSign::Make(GetNode(), {.icon = "egg", .seenWithin = 25});
  UpdateSign();
}

std::string PetEggSlotView::GetButtonText() const {
  return Ln::Get(_action == PetEggSlotAction::Unlock  ? WordIDs::button_unlock
                 : _action == PetEggSlotAction::Place ? WordIDs::steal_egg_button_place
                                                      : WordIDs::steal_egg_button_open);
}

void PetEggSlotView::SetTimer(const std::string& text) {
  _timer = text;
  UpdateSign();
}

void PetEggSlotView::SetState(PetEggSlotAction action, bool) {
  _action = action;
  if (action != PetEggSlotAction::Open) _eggAnchor->SetLocalPosition(_anchorPosition);
  UpdateSign();
}

void PetEggSlotView::UpdateSign() {
  std::string text = _action == PetEggSlotAction::Open ? Ln::Get(WordIDs::steal_egg_hint_hatch) : _timer;
  if (!_sign) return;
  _sign->GetNode().SetActive(!text.empty());
  if (!text.empty()) _sign->SetText(text);
}

// It hops when it is ready.
void PetEggSlotView::OnUpdate() {
  if (_action != PetEggSlotAction::Open) return;
  float t = std::fmod(engine::TheClock().Time(), HopInterval);
  float height = t < HopDuration ? std::sin(t / HopDuration * engine::kPi) * HopHeight : 0;
  _eggAnchor->SetLocalPosition(_anchorPosition + Vec3::Up() * height);
}

void PetEggSlotView::PlayHatch(std::function<void()> onDone) { StartCoroutine(Shake(std::move(onDone))); }

engine::Routine PetEggSlotView::Shake(std::function<void()> onDone) {
  for (float t = 0; t < ShakeDuration; t += engine::TheClock().DeltaTime()) {
    float angle = t / ShakeDuration * ShakeAngle * std::sin(t * ShakeFrequency * 2 * engine::kPi);
    _eggAnchor->SetLocalRotation(engine::Quat::FromEuler(0, 0, angle));
    co_yield engine::Wait::Frame();
  }
  _eggAnchor->SetLocalRotation({});
  onDone();
}

}  // namespace adventures
