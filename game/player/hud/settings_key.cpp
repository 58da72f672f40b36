#include "game/player/hud/settings_key.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"

namespace player {

// What covers the game, a screen or the loader, has the key for itself, also in the frame in which it closes by it.
void SettingsKey::OnUpdate() {
  auto* container = core::ProviderContainer::Instance;
  bool isCovered =
      container && (container->TimeScaleProvider->Paused() || container->SceneProvider->IsLoading());
  bool isTaken = isCovered || core::TakesMenuKey::IsTaken();
  bool wasTaken = std::exchange(_wasTaken, isTaken);
  if (!isTaken && !wasTaken && engine::TheInput().WentDown("Menu")) _open();
}

}  // namespace player
