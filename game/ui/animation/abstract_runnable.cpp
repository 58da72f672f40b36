#include "game/ui/animation/abstract_runnable.h"

#include "engine/scene/node.h"

namespace ui {

void AniShorts::RunOrForce(AbstractRunnable& runnable) {
  runnable.GetNode().IsActive() ? runnable.Run() : runnable.SetFinishState();
}

void AniShorts::Restart(AbstractRunnable& runnable) {
  runnable.Stop();
  runnable.Run();
}

void AniAutoPlayer::OnEnabled() { universalAnimation->Run(); }
void AniAutoPlayer::OnDisabled() {
  if (useOnDisable && universalAnimation) universalAnimation->Stop();
}

}  // namespace ui
