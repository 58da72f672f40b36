#include "game/weapons/picker/weapon_picker_hint_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/ui/canvas.h"

namespace weapons {
namespace {

constexpr float kPressBegins = 0.4f, kPressEnds = 0.65f;  // shares of a period

}  // namespace

void WeaponPickerHintView::SetVisible(bool visible) {
  _isVisible = visible;
  group->GetNode().SetActive(visible);
  group->alpha = 1;
  finger->SetPosition(fingerPosition);
  finger->GetNode().SetLocalScale(engine::Vec3::One());
}

void WeaponPickerHintView::Show() {
  if (_isVisible) return;
  _shownTime = engine::TheClock().UnscaledTime();
  SetVisible(true);
  group->alpha = 0;
}

void WeaponPickerHintView::OnUpdate() {
  if (!_isVisible) return;
  float shown = engine::TheClock().UnscaledTime() - _shownTime, phase = engine::Repeat(shown / tapPeriod, 1);
  group->alpha = engine::Clamp01(shown / fadeDuration);
  _readFor += engine::TheClock().UnscaledDeltaTime();
  words->SetActive(_readFor < readingTime);
  float away = 1 - engine::SmoothStep(0, kPressBegins, phase) + engine::SmoothStep(kPressEnds, 1, phase);
  float press = std::sin(engine::InverseLerp(kPressBegins, kPressEnds, phase) * engine::kPi);
  finger->SetPosition(fingerPosition + tapDistance * away);
  finger->GetNode().SetLocalScale(engine::Vec3::One() * engine::Lerp(1, pressScale, press));
}

}  // namespace weapons
