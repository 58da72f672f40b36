#pragma once
// What stands between a brain and its body, be that a person, a pet or a monster. The brain sets parameters and
// gives triggers; this picks the motions, by these names, from the set of the MotionPlayer on its node:
//
//   Movement                     whenever nothing else is asked for
//   Idle1, Idle2 ...             while IdleActive
//   Emote0, Emote1 ...
//   Attack1 ..., Shoot           over the others; an attack hurts at its mark "Hit"
//   Hit1 ..., CombatHit1 ..., RangedHit1 ...      flinches, over the others
//   Fall, GetUpFront, GetUpBack, Death
//
// A motion that a set lacks is left out. Motions with keys move their nodes by themselves; a body that is posed in
// code derives from this class, as PersonAnimator does.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/motion_player.h"

namespace npc {

enum class HitKind { Plain, Combat, Ranged };

class NpcAnimator : public engine::Component {
 public:
  // What it does while nobody sees it.
  enum class Culling { AlwaysAnimates, KeepsTime, Stops };

  // Lies over everything else and is driven from outside: two motions, each held at a time of its own.
  struct Overlay {
    engine::PlayingMotion first, second;
    float mix = 0;     // 0: the first, 1: the second
    float weight = 0;  // 0: not there
  };

  struct Parameters {
    float VelocityX = 0, VelocityZ = 0;  // m/s to the right and forwards
    bool IdleActive = false;
    int IdleIndex = 1, AttackIndex = 1, HitIndexExtended = 1;
    int LoopEmote = -1;  // none
    HitKind hitKind = HitKind::Plain;
    const engine::Motion* Stance = nullptr;  // how he carries himself in a fight or on the run
    bool Swimming = false;
    float SwimBlend = 0;  // 0: treads water, 1: at full speed
  };
  struct State {
    Parameters parameters;
    engine::MotionPlayer::Layers layers;
  };

  explicit NpcAnimator(engine::MotionPlayer& player);

  Parameters parameters;
  Overlay overlay;
  Culling culling = Culling::AlwaysAnimates;
  bool measuresSpeed = true;  // takes the velocity from how its node moves; off, a brain gives it
  // The marks of all motions, with the weight that their motion has in the pose. Feet give "Footstep".
  engine::Event<std::string_view, float> OnMark;

  float Speed() const;  // m/s
  void SetSpeed(float speed) { parameters.VelocityX = 0, parameters.VelocityZ = speed; }

  const engine::Motion* Find(std::string_view name) const;
  int IdleCount() const { return int(_idles.size()); }
  int HitCount(HitKind kind) const { return int(_hits[size_t(kind)].size()); }

  // Each returns its motion, or null, also while nothing is shown: callers keep their own time by it.
  const engine::Motion* Attack();
  const engine::Motion* Shoot();
  const engine::Motion* HitExtended();  // never breaks into an attack
  const engine::Motion* Emote(int id);
  void StopEmote();

  void Fall();
  void Die();
  const engine::Motion* GetUp(bool frontUp);
  bool IsInFallPose() const { return _isDown; }
  void LeaveFall(float fade);

  State Remember() const;
  void Restore(const State& state);
  void Reset();  // as it was made

  // Whether it writes the bones in this frame.
  bool IsPosing() const { return IsActive() && _isSeen; }

  void OnEnabled() override { _player.speed = 1; }
  void OnDisabled() override { _player.speed = 0; }
  void OnUpdate() override;
  int UpdateOrder() const override { return 10; }  // after the brain

 protected:
  static constexpr int kBody = 0, kAction = 1;  // the player's layers
  engine::MotionPlayer& Player() const { return _player; }
  const engine::Motion* PlayAction(const engine::Motion* motion);
  void MeasureSpeed(float delta);

 private:
  using Motions = std::vector<const engine::Motion*>;
  Motions FindSeries(const std::string& name, int first) const;
  const engine::Motion* Wanted() const;
  void PlayBody(const engine::Motion* motion, float fade);
  void ForwardMark(const std::string& name) { OnMark(name, 1); }

  engine::MotionPlayer& _player;
  const engine::Motion* _movement = nullptr;
  Motions _idles, _emotes, _attacks, _hits[3];
  const engine::Motion* _once = nullptr;  // an emote, the fall or the way up
  const engine::Motion* _attack = nullptr;
  float _onceLeft = 0;  // s
  bool _isDown = false, _isSeen = true;
  std::optional<engine::Vec3> _lastPosition;
};

}  // namespace npc
