/*
 * Notes the social network's start and then the activation of the app, keeping the started state
 * in the journal alone.
 */
#include "game/services/outside/facebook_service_component.h"

#include "engine/base/log.h"
#include "game/services/journal.h"

namespace services {

void FacebookServiceComponent::Initialize(Journal& journal) {
  engine::log::Info("[FacebookServiceComponent] FB SDK initialization started");
  // A second Initialize skips this entry but still writes ActivateApp again.
  if (!journal.IsStarted(Journal::Facebook)) journal.Start(Journal::Facebook, "Init");
  Activate(journal);
}

void FacebookServiceComponent::Activate(Journal& journal) {
  if (!journal.IsStarted(Journal::Facebook)) return;
  engine::log::Info("[FacebookServiceComponent] FB SDK initialized. App activated");
  journal.Write(Journal::Facebook, "ActivateApp");
}

}  // namespace services
