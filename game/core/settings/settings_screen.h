#pragma once
// Where the player sets the game up: a page for the picture, one for the game. It works on the
// SettingsProvider, which stores and applies every change at once. settings_screen_view.cpp builds it.

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/settings/settings_data.h"

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Label;
class Slider;
}  // namespace engine
namespace state {
enum class SettingsShowContext : int;
}

namespace core {

class OptionsWidget;
class TabBar;

struct SettingsTab {
  engine::Ref<engine::Button> button;
  engine::Ref<engine::CanvasGroup> group;  // of the button
  engine::Ref<engine::Node> page;
};

class SettingsScreen : public engine::Component {
 public:
  struct Output {
    engine::Ref<engine::Label> title, description;
  };
  engine::Ref<engine::Node> window;  // what appears and goes
  engine::Ref<engine::Slider> sensitivitySlider;
  engine::Ref<OptionsWidget> quality, fps, language, shadows, postprocess, bots, police, leftFire;
  Output qualityOutput, fpsOutput;
  engine::Ref<engine::Label> sensitivityOutput, shadowsOutput, postprocessOutput, botsOutput, policeOutput,
      leftFireOutput;
  engine::Ref<engine::Label> languageOutput;
  engine::Ref<engine::Image> languageFlag;
  engine::Ref<TabBar> tabBar;
  SettingsTab graphicsTab, gameTab;
  float selectedTabAlpha = 0.55f;
  engine::Ref<engine::Button> quitButton;
  engine::Ref<engine::Label> version;

  engine::Event<> OnCloseEvent;

  void Init(SettingsProvider& provider, state::SettingsShowContext context, ConfigProvider& configProvider);
  void Close();           // with its animation
  void OnHideComplete();  // once that has ended
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;
  void OnUpdate() override;

 private:
  engine::Routine Appear();
  void ShowStartValues();
  void ShowOutputs();
  void ShowVersion();
  void ShowTab(int index);
  void Report();
  void Quit();

  void OnQuality(int index);
  void OnFPS(int index);
  void OnLanguage(int index);
  void OnShadows(int index);
  void OnPostprocess(int index);
  void OnBots(int index);
  void OnPolice(int index);
  void OnLeftFire(int index);
  void OnSensitivity(float value);

  engine::Ref<SettingsProvider> _provider;
  const SettingsData* _data = nullptr;
  std::vector<QualityOption> _qualityOptions;  // with or without Auto
  state::SettingsShowContext _context{};
  bool _isVisible = false, _isReported = false, _initialBots = false, _initialPolice = false;
};

}  // namespace core
