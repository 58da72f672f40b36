#include "game/services/adverts/break_pause_provider.h"

#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/scene/objects/game_objects.h"
#include "game/services/adverts/break_pause_screen.h"
#include "game/services/service_configs.h"

namespace services {
namespace {

BreakPauseScreen* Screen() { return scene::GameObjects::GetSceneObject<BreakPauseScreen>(); }

}  // namespace

void BreakPauseProvider::Run(std::function<void()> onComplete, std::function<bool()> mayCome) {
  if (_mode == BreakMode::Instant) {
    if (onComplete) onComplete();
    return;
  }
  if (_isPaused) return;
  BreakPauseScreen* known = Screen();
  BreakPauseScreen& screen = known ? *known : CreateScreen();
  if (screen.IsProgress()) return;
  OnBreakPauseRun(screen);
  screen.mayCome = std::move(mayCome);
  screen.SetTimer(float(core::ConfigProvider::Config->AdConfig.BreakPauseDuration), std::move(onComplete));
  screen.GetNode().SetActive(true);
}

BreakPauseScreen& BreakPauseProvider::CreateScreen() const {
  const std::string& key = _data->screenTemplate.key;
  auto& screen = engine::TheContent().Require<engine::Template>(key);
  return core::Instantiate<BreakPauseScreen>(screen);
}

BreakPauseScreen* BreakPauseProvider::InProgress() const {
  BreakPauseScreen* screen = Screen();
  return screen && screen->IsProgress() ? screen : nullptr;
}

void BreakPauseProvider::Pause() {
  _isPaused = true;
  if (BreakPauseScreen* screen = InProgress()) screen->GetNode().SetActive(false);
}

void BreakPauseProvider::Resume() {
  _isPaused = false;
  if (BreakPauseScreen* screen = InProgress()) screen->GetNode().SetActive(true);
}

void BreakPauseProvider::Stop() {
  if (BreakPauseScreen* screen = Screen()) screen->Stop();
}

void BreakPauseProvider::Restart() {
  if (BreakPauseScreen* screen = InProgress()) screen->RestartTimer();
}

}  // namespace services
