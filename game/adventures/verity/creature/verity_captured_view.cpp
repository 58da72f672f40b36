/*
 * Moves the captured creature into the cage and afterwards lets it react to the player. The
 * capture is a chain of coroutines, a squash, a jump and a bounce, each changing the node frame by
 * frame. UpdateReaction is called from outside with the player's position and turns the creature
 * and changes its face. Both parts rely on the scale and the rest rotation remembered earlier.
 */
#include "game/adventures/verity/creature/verity_captured_view.h"

#include <cfloat>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/creature/verity_follower_config.h"
#include "game/adventures/verity/each_frame.h"

namespace adventures {

using engine::Pose;
using engine::Quat;
using engine::Task;
using engine::Vec3;

// The squash and the bounce are measured from this scale and return to it, so it is taken before
// either can change it.
void VerityCapturedView::OnCreated() { _baseScale = GetNode().LocalScale(); }

void VerityCapturedView::Init(const VerityBotConfig& config, const Quat& restRotation, bool reactToPlayer) {
  _defaultFace = config.DefaultFace;
  _angryFace = config.AngryFace;
  _defaultRotation = restRotation;
  _isReactionEnabled = reactToPlayer;
  SetFace(_defaultFace);
}

void VerityCapturedView::SetFace(npc::Mood face) {
  if (faceRenderer) faceRenderer->SetMood(face);
}

void VerityCapturedView::UpdateReaction(Vec3 playerPosition) {
  if (!_isReactionEnabled) return;
  const Vec3 offset = playerPosition - GetNode().Position();
  const bool isNear = offset.SqrLength() <= reactionDistance * reactionDistance;
  // Face and grumble change only when the player crosses the reaction distance, not on every frame
  // he stays within it.
  if (std::exchange(_isPlayerNearby, isNear) != isNear) {
    SetFace(isNear ? _angryFace : _defaultFace);
    if (isNear && grumble && audioSource) audioSource->PlayOneShot(grumble);
  }
  // Nearness counts height, but the look is level. A player straight above leaves no direction,
  // and it turns to its rest rotation instead.
  const bool looks = isNear && offset.Flat().SqrLength() > FLT_MIN;
  const Quat target = looks ? Quat::LookRotation(offset.Flat().Normalized()) : _defaultRotation;
  GetNode().SetRotation(
      Quat::RotateTowards(GetNode().Rotation(), target, rotationSpeed * engine::TheClock().DeltaTime()));
}

Task<> VerityCapturedView::AnimateCaptureAsync(Self self, engine::Ref<engine::Node> target,
                                               const engine::AudioClip* sound) {
  if (!target) co_return;
  const Pose start{self->GetNode().Position(), self->GetNode().Rotation()};
  co_await SquashAsync(self, self->_baseScale * 0.8f);
  // The cage may have gone during the squash; the capture then ends as cancelled instead of
  // jumping nowhere.
  if (!target) throw engine::Cancelled();
  self->GetNode().SetLocalScale(self->_baseScale);
  if (sound && self->audioSource) self->audioSource->PlayOneShot(sound);
  // The cage's pose is read once here, so the jump aims at where it stood after the squash.
  co_await JumpArcAsync(self, start, {target->Position(), target->Rotation()});
  co_await BounceAndSettleAsync(self);
}

Task<> VerityCapturedView::SquashAsync(Self self, Vec3 scale) {
  co_await EachFrame(self.Get(), self->squashDuration, [self, scale](float t) {
    self->GetNode().SetLocalScale(Vec3::Lerp(self->_baseScale, scale, t));
  });
}

Task<> VerityCapturedView::JumpArcAsync(Self self, Pose start, Pose end) {
  co_await EachFrame(self.Get(), self->jumpDuration, [self, start, end](float t) {
    const Vec3 along = Vec3::Lerp(start.position, end.position, engine::Clamp01(self->horizontalCurve(t)));
    self->GetNode().SetPose(along + Vec3::Up() * (self->verticalCurve(t) * self->jumpHeight),
                            Quat::Slerp(start.rotation, end.rotation, t));
  });
  // Puts it exactly at the end, whatever value the curves finish with.
  self->GetNode().SetPose(end.position, end.rotation);
}

Task<> VerityCapturedView::BounceAndSettleAsync(Self self) {
  constexpr float kTime = 0.25f, kMore = 0.15f;  // s, of its size
  co_await EachFrame(self.Get(), kTime, [self](float t) {
    // Begins at 1.15 of its size and shrinks evenly: halfway it is 1.075.
    self->GetNode().SetLocalScale(self->_baseScale * (1 + kMore * (1 - t)));
  });
  self->GetNode().SetLocalScale(self->_baseScale);
}

}  // namespace adventures
