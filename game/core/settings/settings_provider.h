#pragma once
// The player's options: stored, applied to the engine, and announced to whoever goes by them. While Auto
// quality is chosen, its profile stands in for quality, frame rate, shadows and light effects.

#include <functional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/settings/settings_data.h"
#include "game/scene/objects/pausable.h"
#include "game/state/storage/storage.h"

namespace state {
enum class SettingsShowContext : int;
}

namespace core {

struct SettingsStorage;

class SettingsScreen;

ENGINE_ENUM(GameSetting, Bots, Police);

class SettingsProvider : public engine::Tracked, public scene::IPausable {
 public:
  static constexpr int AutoQualityIndex = 0;
  static constexpr int FallbackQualityIndex = 1;
  static constexpr const char* ButtonGoToMainMenu = "settings_go_to_main_menu";

  SettingsProvider(state::Storage<SettingsStorage>& storage, SettingsData* data,
                   services::AdvertsProvider& advertsProvider, SceneProvider& sceneProvider,
                   ConfigProvider& configProvider);
  void Initialize(TimeScaleProvider& timeScale, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();

  engine::Event<int> OnQualityChanged;      // the level that is applied
  engine::Event<float> OnFrameRateChanged;  // frames per second
  engine::Event<float> OnSensitivityChanged;
  engine::Event<bool> OnShadowsStateChanged, OnPostprocessStateChanged;
  engine::Event<SupportedLanguages> OnLanguageChanged;
  engine::Event<bool> OnBotsStateChanged, OnPoliceStateChanged, OnLeftFireStateChanged;
  engine::Event<GameSetting, bool, state::SettingsShowContext> OnGameSettingChanged;  // for reports

  int GetQuality() const;       // as chosen; 0: Auto
  int GetQualityLevel() const;  // as drawn
  int GetFPS() const;
  float GetSensitivity() const;  // of looking around
  bool GetShadowsState() const;
  bool GetPostprocessState() const;
  std::string GetLanguage() const;  // the code of an option
  bool GetBotsState() const;
  bool GetPoliceState() const;
  bool GetLeftFireState() const;  // whether a second fire button stands on the left
  bool IsAdaptiveQualityAllowed() const;
  bool IsAdaptiveQualityEnabled() const { return GetQuality() == AutoQualityIndex; }
  const SettingsData& GetData() const { return *_data; }
  const std::vector<QualityProfile>& GetAdaptiveQualityProfiles() const {
    return _data->adaptiveQualityProfiles;
  }

  // Stored at once and applied.
  void SetQuality(int quality);
  void SetFPS(int frameRate);
  void SetSensitivity(float value);
  void SetShadowsState(bool on, bool fireEvent);
  void SetPostprocessState(bool on, bool fireEvent);
  void SetLanguage(const std::string& code);
  void SetBotsState(bool on);
  void SetPoliceState(bool on);
  void SetLeftFireState(bool on);
  // Auto quality's choice; QualityProfile::Zero gives the player's own settings back.
  void SetAdaptiveQuality(const QualityProfile& profile);

  // Applied or announced without storing.
  void ChangeQuality(int level);
  void ChangeFrameRate(int frameRate);
  void ChangeLanguage(const std::string& code);
  void ChangeSensitivity(float value) { OnSensitivityChanged(value); }
  void ChangeShadowsState(bool on) { OnShadowsStateChanged(on); }
  void ChangePostprocessState(bool on) { OnPostprocessStateChanged(on); }

  // --- the screen; the event hub opens it ---
  std::function<bool()> CanShow;  // others may keep it closed
  void ShowSettings(state::SettingsShowContext context);
  void HideSettings();
  bool HasScreen() const { return _screen.IsAlive(); }
  void Pause() override;
  void Resume() override;
  bool IsPaused() const override { return _isPaused; }
  void ShowCloseSettingsInterstitial(std::function<void()> onComplete);
  void QuitToMainMenu();
  void ReportGameSettingChanged(GameSetting setting, bool value, state::SettingsShowContext context);

 private:
  float GetFixedTimeStepByFrameRate(int frameRate) const;

  state::Storage<SettingsStorage>& _storage;
  SettingsData* _data;
  services::AdvertsProvider& _advertsProvider;
  SceneProvider& _sceneProvider;
  ConfigProvider& _configProvider;
  state::EventMachine* _eventMachine = nullptr;
  TimeScaleProvider* _timeScaleProvider = nullptr;
  engine::Ref<SettingsScreen> _screen;  // dies with its scene
  QualityProfile _adaptiveProfile;      // without a name: none
  bool _isPaused = false;
};

}  // namespace core
