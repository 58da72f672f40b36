#include "game/adventures/world/biome_gate.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/scene/node.h"

namespace adventures {

using engine::Vec3;

void BiomeGate::SetOpen(bool open, bool animated) {
  if (open == _isOpen || !door) return;
  if (!std::exchange(_hasClosedPosition, true)) _closedPosition = door->LocalPosition();
  _isOpen = open;
  // While it is shut nobody finds a way through.
  if (auto* obstacle = door->GetFirstBelow<engine::NavObstacle>(true)) obstacle->SetEnabled(!open);
  Vec3 target = open ? _closedPosition - Vec3::Up() * openDepth : _closedPosition;
  _move.Stop();  // told to turn back on its way, it does
  if (!animated) return door->SetLocalPosition(target);
  PlaySound(moveSound);
  _move = engine::TweenLocalPosition(
      *door, target, {.duration = openDuration, .onComplete = [this] { PlaySound(stopSound); }});
}

Vec3 BiomeGate::DoorPosition() const { return door ? door->Position() : GetNode().Position(); }

void BiomeGate::PlaySound(const engine::AudioClip* clip) const {
  if (!clip || !door) return;
  auto* source = door->GetComponent<engine::AudioSource>();
  if (!source) source = &door->AddComponent<engine::AudioSource>();
  source->group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  source->spatialBlend = 1;
  source->minDistance = 5, source->maxDistance = soundMaxDistance;
  source->PlayOneShot(clip, soundVolume);
}

}  // namespace adventures
