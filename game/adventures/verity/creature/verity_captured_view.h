#pragma once
// Verity in the altar's cage: it squats and jumps in, and then watches whoever comes near, not kindly.

#include "engine/anim/curve.h"
#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "game/npc/beasts/verity_look.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

namespace adventures {

class VerityBotConfig;

class VerityCapturedView : public engine::Component {
 public:
  using Vec3 = engine::Vec3;
  using Self = engine::Ref<VerityCapturedView>;
  float jumpDuration = 1.2f;  // s
  float jumpHeight = 1.3f;    // m where the vertical curve is 1
  engine::Curve horizontalCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
  engine::Curve verticalCurve = engine::Curve::EaseInOut(0, 0, 1, 1);
  float squashDuration = 0.18f;  // s
  engine::Ref<engine::AudioSource> audioSource;
  const engine::AudioClip* grumble = nullptr;  // when somebody comes near
  engine::Ref<npc::VerityBall> faceRenderer;
  float reactionDistance = 12;  // m
  float rotationSpeed = 360;    // degrees a second

  void Init(const VerityBotConfig& config, const engine::Quat& restRotation, bool reactToPlayer);
  void StartReaction() { _isReactionEnabled = true; }
  void UpdateReaction(Vec3 playerPosition);
  // Into the cage. Ends as cancelled with the creature.
  static engine::Task<> AnimateCaptureAsync(Self self, engine::Ref<engine::Node> target,
                                            const engine::AudioClip* sound);

  void OnCreated() override;

 private:
  void SetFace(npc::Mood face);
  static engine::Task<> SquashAsync(Self self, Vec3 scale);
  static engine::Task<> JumpArcAsync(Self self, engine::Pose start, engine::Pose end);
  static engine::Task<> BounceAndSettleAsync(Self self);

  Vec3 _baseScale{1, 1, 1};
  engine::Quat _defaultRotation;
  npc::Mood _defaultFace = npc::Mood::Calm, _angryFace = npc::Mood::Angry;
  bool _isReactionEnabled = false, _isPlayerNearby = false;
};

}  // namespace adventures
