/*
 * Moves particle systems between a pool shared by all sockets and the socket that plays. Play
 * borrows one, OnLateUpdate carries it along, and after Stop it goes back only when its last
 * particle has died. Disabling the socket gives it back at once.
 */
#include "game/scene/effects/pooled_effect_socket.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/effect_ground.h"
#include "game/scene/objects/pool_handler.h"

namespace scene {
namespace {

using engine::ParticleSystem;

// The effects of all sockets, kept across scene loads.
class SharedEffects : public engine::Component {
 public:
  static PoolHandler<ParticleSystem>& Pool() {
    static engine::Ref<SharedEffects> shared;
    // If the root has been destroyed, the next call builds a new one with an empty pool.
    if (!shared) {
      engine::Node& root = engine::Node::Create("PooledEffects");
      root.KeepAcrossScenes();
      shared = root.AddComponent<SharedEffects>();
      shared->_pool.SetDefaultParent(&root);
    }
    return shared->_pool;
  }

 private:
  PoolHandler<ParticleSystem> _pool;
};

}  // namespace

engine::Vec3 PooledEffectSocket::Position() const { return GetNode().Position(); }

void PooledEffectSocket::OnEnabled() {
  if (PlayOnEnable) Play();
}

void PooledEffectSocket::Play() {
  if (!Template || !IsActive() || IsPlaying()) return;
  // After a Stop the effect may still be held while it dies; it is then started again instead of
  // borrowing a second.
  if (!_effect) Acquire();
  _stopping = false;
  // Makes Follow look for the ground at once instead of up to half a second later.
  _nextLook = 0;
  Follow();
  _effect->Play();
}

void PooledEffectSocket::Stop() {
  if (!IsPlaying()) return;
  _effect->StopEmitting();
  _stopping = true;
}

void PooledEffectSocket::Acquire() {
  PooledItem<ParticleSystem>& item = SharedEffects::Pool().Pool(*Template);
  _item = item;
  _effect = item.GetItem();
  // Kept before any override, because Release has to put it back for the next borrower.
  _templateColor = _effect->settings.colorTo;
  if (OverrideStartColor) SetStartColor(StartColor);
}

void PooledEffectSocket::SetStartColor(engine::Color color) {
  if (_effect) _effect->settings.colorTo = color;
}

void PooledEffectSocket::Follow() {
  engine::Node& effect = _effect->GetNode();
  effect.SetPose(GetNode().Position(), GetNode().Rotation());
  effect.SetLocalScale(GetNode().Scale());
  constexpr float kLook = 0.5f;  // seconds
  const double now = engine::TheClock().Time();
  if (now < _nextLook) return;
  _nextLook = now + kLook;
  engine::SetGround(effect, engine::FindGround(effect.Position()));
}

void PooledEffectSocket::OnLateUpdate() {
  if (!_effect) return;
  // An effect that wasn't stopped is kept even when no particle lives at the moment.
  if (!_stopping || _effect->IsAlive()) {
    Follow();
  } else {
    Release();
  }
}

void PooledEffectSocket::Release() {
  if (_effect) {
    _effect->StopEmitting();
    _effect->Clear();
    SetStartColor(_templateColor);
  }
  if (_item) _item->Release();
  _item.Clear();
  _effect.Clear();
  _stopping = false;
}

}  // namespace scene
