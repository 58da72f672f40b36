#pragma once
// The enemies of a lesson. They are no units of the city, so nobody calls the police for them.

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"

namespace npc {
class NpcBrain;
class PedestrianStunHandler;
class Puppet;
class StunStarsView;
}  // namespace npc

namespace story {

// On the root of a person.
class TutorialEnemy : public engine::Component {
 public:
  TutorialEnemy(npc::NpcBrain& brain, npc::Puppet& puppet) : AI(brain), RagdollPuppet(puppet) {}

  npc::NpcBrain& AI;
  npc::Puppet& RagdollPuppet;
  std::string Template;  // its name

  // Raised between Subscribe and Unsubscribe.
  engine::Event<TutorialEnemy&> OnReachedDestinationEvent, OnDeadEvent;
  void Subscribe();
  void Unsubscribe() { _listening.Clear(); }

  void ShowStars();
  void HideStars();

  void OnStarted() override;
  void OnUpdate() override;
  void OnDisabled() override { HideStars(); }

 private:
  core::Subscriptions _listening;
  engine::Ref<npc::StunStarsView> _stars;
  engine::Ref<npc::PedestrianStunHandler> _starsOwner;
};

// Beside a brain: it goes for the player from its first moment.
class NpcAiAttackPlayerExtension : public engine::Component {
 public:
  explicit NpcAiAttackPlayerExtension(bool isStationary = false) : _isStationary(isStationary) {}
  void OnUpdate() override;

 private:
  bool _isStationary;
};

}  // namespace story
