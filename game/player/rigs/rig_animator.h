#pragma once
// A passenger's hop from the pavement onto his seat, and back. The one who hops is an actor, who takes over the
// pose of the walking person, or hands it back at the end. Each actor has one hop at a time.

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace npc {
class HumanActorUnit;
class HumanBotUnit;
}  // namespace npc
namespace scene {
class EffectsHandler;
}

namespace player {

class RigAnimation;
class RigUniversal;

class RigAnimator : public engine::Tracked {
 public:
  using Callback = std::function<void()>;  // may be empty

  RigAnimator(core::ICoroutineHandler& coroutines, const RigAnimatorSettings& settings);
  ~RigAnimator();
  void Init(scene::EffectsHandler* effectsHandler);
  void Dispose();

  // It is cancelled when the person or the seat goes away meanwhile. When the actor does, nobody is told.
  void VehicleBoarding(npc::HumanBotUnit& bot, npc::HumanActorUnit& actor, RigUniversal* seatRig,
                       Callback onStartRigging, Callback onCompleteRigging, Callback onCanceledRigging);
  void VehicleUnBoarding(npc::HumanBotUnit& npc, npc::HumanActorUnit& actor, engine::Vec3 finishPosition,
                         const engine::Quat& finishRotation, Callback onPosingComplete);

  void PlayRiseEffect(engine::Vec3 position);
  void PlaySeatEffect(engine::Vec3 position);

 private:
  friend class RigAnimation;
  std::shared_ptr<RigAnimation> StartAnimation(npc::HumanActorUnit& actor, Callback onCanceled);

  core::ICoroutineHandler& _coroutines;
  const RigAnimatorSettings& _settings;
  engine::Ref<scene::EffectsHandler> _effectsHandler;
  std::vector<std::shared_ptr<RigAnimation>> _animations;
  bool _isDisposed = false;
};

}  // namespace player
