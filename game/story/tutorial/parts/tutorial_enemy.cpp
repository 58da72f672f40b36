/*
 * Links an enemy's brain to the lesson and to the stars shown over a beaten body. A death shows
 * the stars from the start on, while arrival and death reach outside listeners only between
 * Subscribe and Unsubscribe. A separate component sends a brain at the player.
 */
#include "game/story/tutorial/parts/tutorial_enemy.h"

#include "engine/nav/nav_agent.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/stun/stun_stars_view.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace story {
using scene::GamePlayHandler;

void TutorialEnemy::OnStarted() { AI.OnDeath.Add(this, &TutorialEnemy::ShowStars); }

// Beaten, he gets up and goes once nobody sees it.
void TutorialEnemy::OnUpdate() {
  constexpr float kOutOfSight = 60;  // metres
  const GamePlayHandler* game = GamePlayHandler::Instance;
  // Stays null while the enemy lives, so the distance is measured only for a dead one.
  const engine::Node* player = game && AI.IsDead() ? game->PlayerHandler->GetMovingTransform() : nullptr;
  if (player && engine::Vec3::Distance(player->Position(), AI.GetNode().Position()) > kOutOfSight)
    GetNode().Destroy();
}

void TutorialEnemy::Subscribe() {
  _listening.Add(AI.walk.OnReachedDestination, [this] { OnReachedDestinationEvent(*this); });
  _listening.Add(AI.OnDeath, [this] { OnDeadEvent(*this); });
}

void TutorialEnemy::ShowStars() {
  if (_stars || !GamePlayHandler::Instance) return;
  _starsOwner = GamePlayHandler::Instance->Find<npc::PedestrianStunHandler>();
  if (_starsOwner) _stars = _starsOwner->ShowBodyStars(RagdollPuppet);
}

void TutorialEnemy::HideStars() {
  // The stars go back to the handler that gave them, so this must happen before both references
  // are cleared.
  if (_starsOwner && _stars) _starsOwner->ReleaseBodyStars(_stars.Get());
  _stars.Clear();
  _starsOwner.Clear();
}

void NpcAiAttackPlayerExtension::OnUpdate() {
  auto& brain = GetNode().Require<npc::NpcBrain>();
  if (!brain.IsInitialized()) return;  // it takes no orders before it has woken
  // The order is given once: after this no further update comes unless something enables the
  // component again.
  SetEnabled(false);
  if (_isStationary) {
    brain.walk.ChangeWanderType(npc::WanderType::Stationary);
    brain.Deactivate();
    brain.Agent().SetEnabled(false);
  }
  brain.OverrideCombatTarget(GamePlayHandler::Instance->PlayerHandler->GetAttacker());
}

}  // namespace story
