#include "game/adventures/verity/altar/verity_altar_view.h"

#include <fmt/core.h>

#include <cmath>

#include "engine/audio/audio.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/adventures/verity/each_frame.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace adventures {

using core::Ln;
using core::TimeSpan;
using core::WordIDs;
using engine::Quat;

void VerityAltarView::SetupAsWaitingForFollower() {
  _isTriggered = false;
  ApplyDoorLocalRotation(openedDoorRotation);
  SetCageVisible(true);
  UpdateText(Ln::Get(WordIDs::put_your_verity_here));
}

void VerityAltarView::SetupAsCaptured(TimeSpan remaining) {
  _isTriggered = true;
  ApplyDoorLocalRotation(closedDoorRotation);
  SetCageVisible(true);
  UpdateTimerText(remaining);
}

void VerityAltarView::SetupAsBossSpawned() {
  _isTriggered = true;
  SetCageVisible(false);
  if (altarText) altarText->GetNode().SetActive(false);
}

void VerityAltarView::SetCageVisible(bool visible) {
  if (cage) cage->SetActive(visible);
  if (radarTarget) radarTarget->SetVisible(visible);
}

void VerityAltarView::UpdateText(const std::string& text) {
  if (!altarText) return;
  altarText->GetNode().SetActive(true);
  altarText->SetText(text);
}

void VerityAltarView::UpdateTimerText(TimeSpan remaining) { UpdateText(TimerText(remaining)); }

std::string VerityAltarView::TimerText(TimeSpan remaining) {
  constexpr double kManyHours = 36, kDay = 24;
  if (remaining.TotalHours() > kManyHours) {
    const int days = int(std::ceil(remaining.TotalDays()));
    return Ln::Get(WordIDs::come_back_in_value, Ln::Get(WordIDs::time_full_days, days));
  }
  if (remaining.TotalHours() > kDay) return Ln::Get(WordIDs::come_title, Ln::Get(WordIDs::tomorrow_title));
  const int64_t seconds = std::max<int64_t>(0, (remaining.ticks + TimeSpan::kSecond - 1) / TimeSpan::kSecond);
  std::string parts;
  const auto add = [&](int64_t number, WordIDs unit) {
    parts += fmt::format("{}{:02} {}", parts.empty() ? "" : " ", number, Ln::Get(unit));
  };
  if (seconds >= 3600) add(seconds / 3600, WordIDs::hours_abbrev_title);
  if (seconds / 60 % 60 > 0) add(seconds / 60 % 60, WordIDs::minutes_abbrev_title);
  if (seconds % 60 > 0 || parts.empty()) add(seconds % 60, WordIDs::unit_seconds);
  return Ln::Get(WordIDs::come_back_in_value, parts);
}

void VerityAltarView::ApplyDoorLocalRotation(Vec3 degrees) {
  if (door) door->SetLocalRotation(Quat::FromEuler(degrees));
}

engine::Task<> VerityAltarView::AnimateCloseDoorAsync(engine::Ref<VerityAltarView> self,
                                                      const engine::AudioClip* sound) {
  if (!self->door || std::exchange(self->_isDoorAnimating, true)) co_return;
  const Quat start = self->door->LocalRotation(), end = Quat::FromEuler(self->closedDoorRotation);
  if (sound && self->audioSource) self->audioSource->PlayOneShot(sound);
  co_await EachFrame(self.Get(), self->doorCloseDuration, [self, start, end](float t) {
    self->door->SetLocalRotation(Quat::Slerp(start, end, self->doorCloseCurve(t)));
  });
  self->ApplyDoorLocalRotation(self->closedDoorRotation);
  self->_isDoorAnimating = false;
}

void VerityAltarView::NoteFollower(const engine::Collider& other) {
  if (_isTriggered || !other.GetNode().GetComponent<VerityFollowerView>()) return;
  _isTriggered = true;
  OnFollowerTriggeredEvent();
}

}  // namespace adventures
