#include "game/weapons/special/crowd/dancing_grenade.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/render/effects.h"
#include "game/core/catalogues/catalogues.h"
#include "game/scene/damage/damage_handler.h"
#include "game/weapons/projectiles/projectile_data.h"
#include "game/weapons/special/crowd/npc_area_effects.h"
#include "game/world/interactables/interactive_playlist.h"

namespace weapons {

void DancingGrenade::OnCreated() {
  engine::Node& music = engine::Node::Create("Music", &GetNode());
  music.SetActive(false);
  auto& source = music.AddComponent<engine::AudioSource>();
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  source.spatialBlend = 1;
  source.minDistance = _data.explosionRadius;
  _playlist = &music.AddComponent<world::InteractivePlaylist>(_data.playlist, source);
  music.AddComponent<engine::GlowSprite>(engine::Color::Hex(0xFF5FA2), 0.9f, false);
}

void DancingGrenade::Prepare() {
  ThrowableBullet::Prepare();
  _playlist->GetNode().SetActive(false);
  _playlist->player->volume = 1;
  _exploded = false;
}

void DancingGrenade::Fire(engine::Vec3) {
  Lob(ThrowForce);
  GetNode().SetLocalScale(engine::Vec3::One() *
                          DamageHandler->DancingWeaponsHandler->GetDancingGrenadeFiredScale());
  GetNode().SetRotation({});
}

void DancingGrenade::OnContactEnter(const engine::Contact& contact) {
  if (_isFired && _data.explosionLayers.Contains(contact.other.layer)) Explode();
}

void DancingGrenade::Explode() {
  if (std::exchange(_exploded, true)) return;
  DancingWeaponsHandler& handler = *DamageHandler->DancingWeaponsHandler;
  _endOfMusic = _age + handler.GetDancingDuration();
  handler.DancingExplode(GetNode().Position(), _data.explosionRadius);
  _playlist->RandomizeStartIndex();
  _playlist->GetNode().SetActive(true);
}

void DancingGrenade::OnUpdate() {
  ThrowableBullet::OnUpdate();
  if (_exploded) _playlist->player->volume = engine::Clamp01((_endOfMusic - _age) / MusicFadeOutDuration);
}

}  // namespace weapons
