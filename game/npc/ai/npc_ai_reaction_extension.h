#pragma once
// Beside a brain: its voice. It cries out when it flees or is hit, and greets the player when their eyes meet; all by
// chance, and only near him. Outside the gameplay scene it stays silent.

#include <memory>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace core {
class Worker;
}
namespace player {
class PlayerHandler;
}

namespace npc {

class NpcBrain;
class Puppet;
class ReactionsSettings;

class NpcAiReactionExtension : public engine::Component {
 public:
  NpcAiReactionExtension(NpcBrain& brain, Puppet* puppet, const ReactionsSettings& settings);
  ~NpcAiReactionExtension() override;

  // These two know no chance, distance or pause.
  void PlayPositiveReaction();
  void PlayNegativeReaction();
  void PlayerDetectionStop() { _playerDetectionStopped = true; }
  void PlayerDetectionStart() { _playerDetectionStopped = false; }
  engine::Node* GetTarget() const;
  const core::SoundInfo& PlayReactionSound(const core::SoundsCatalog& catalogue);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnWarn();
  void OnFlee();
  void OnHit(int amount);
  void OnLoseBalance() { _isUnbalanced = true; }
  void OnRegainBalance();
  void OnDetection();
  engine::Routine CryWhenStanding();
  engine::Routine SeekEyeContact();
  engine::Routine Greet();
  void Say(const core::SoundsCatalog* catalogue);
  bool IsReactionAllowed() const;
  bool IsEyeContactBlocked() const;
  bool DoEyesMeet() const;
  void StopMovement();
  void ResumeMovement();

  NpcBrain& _ai;
  Puppet* _puppet;
  const ReactionsSettings& _settings;
  engine::Ref<engine::Node> _headTransform, _playerAttacker;
  state::EventMachine* _eventMachine = nullptr;  // null outside the gameplay scene
  player::PlayerHandler* _playerHandler = nullptr;
  std::unique_ptr<core::Worker> _playerDetection;
  float _lastReactionTime = 0;
  bool _isUnbalanced = false, _fleeReactionOnRegain = false, _playerDetectionStopped = false;
  bool _seeksEyeContact = false;
};

}  // namespace npc
