#include "game/world/culling/culling_handler.h"

#include "engine/render/camera.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace world {

void CullingHandler::Init(core::SettingsProvider& settingsProvider,
                          std::vector<engine::Ref<engine::Camera>> cameras) {
  _settingsProvider = &settingsProvider;
  _cameras = std::move(cameras);
}

void CullingHandler::AddListeners() {
  _settingsProvider->OnQualityChanged.Add(this, &CullingHandler::OnQualityChanged);
  _settingsProvider->OnShadowsStateChanged.Add(this, &CullingHandler::OnStateChanged);
  _settingsProvider->OnPostprocessStateChanged.Add(this, &CullingHandler::OnStateChanged);
}
void CullingHandler::RemoveListeners() {
  _settingsProvider->OnQualityChanged.Remove(this, &CullingHandler::OnQualityChanged);
  _settingsProvider->OnShadowsStateChanged.Remove(this, &CullingHandler::OnStateChanged);
  _settingsProvider->OnPostprocessStateChanged.Remove(this, &CullingHandler::OnStateChanged);
}

void CullingHandler::UpdateCameraSettings() {
  for (auto& camera : _cameras) {
    if (!camera) continue;
    camera->hasShadows = _settingsProvider->GetShadowsState();
    camera->hasEffects = _settingsProvider->GetPostprocessState();
  }
}

static const scene::SceneObject<CullingHandler> row(
    "CullingHandler", [](scene::GamePlayHandler&) { return std::make_unique<CullingHandler>(); },
    [](scene::GamePlayHandler& game, CullingHandler& self) {
      auto cameras = scene::GameObjects::GetSceneObjects<engine::Camera>();
      self.Init(*game.ProviderContainer->SettingsProvider, {cameras.begin(), cameras.end()});
    },
    &scene::GamePlayHandler::CullingHandler);

}  // namespace world
