/*
 * Keeps the player's settings and puts them into effect. A setter writes to the storage, flushes
 * it and only then applies the value or raises its event, so listeners that read back see the new
 * state. While an Auto quality profile is in force it overrides the stored quality, shadows,
 * post-processing and frame rate without overwriting them. The settings screen is also opened and
 * closed here, with game time paused meanwhile. Initialize supplies the time scale and the event
 * machine, so it must run before listeners are added or the screen is shown.
 */
#include "game/core/settings/settings_provider.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/device/weak_profile.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/settings/settings_screen.h"
#include "game/core/settings/settings_storage.h"
#include "game/core/start/startup_boost.h"
#include "game/core/text/localisation.h"
#include "game/core/time/time_scale_provider.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/storage/storage.h"
#include "game/vehicles/physics/time_master.h"

namespace core {

SettingsProvider::SettingsProvider(state::Storage<SettingsStorage>& storage, SettingsData* data,
                                   services::AdvertsProvider& advertsProvider, SceneProvider& sceneProvider,
                                   ConfigProvider& configProvider)
    : _storage(storage),
      _data(data),
      _advertsProvider(advertsProvider),
      _sceneProvider(sceneProvider),
      _configProvider(configProvider) {}

void SettingsProvider::Initialize(TimeScaleProvider& timeScale, state::EventMachine& eventMachine) {
  _timeScaleProvider = &timeScale;
  _eventMachine = &eventMachine;
  OnSensitivityChanged(GetSensitivity());
  ChangeLanguage(_storage.GetData().GetLanguageCode());
  // Going on would set the stored frame rate and the fallback quality, only for the profile to
  // replace them.
  if (IsAdaptiveQualityAllowed() && IsAdaptiveQualityEnabled()) return;  // its first profile follows at once
  ChangeFrameRate(GetFPS());
  ChangeQuality(GetQualityLevel());
}

void SettingsProvider::AddListeners() {
  _eventMachine->OnSettingsShow.Add(this, &SettingsProvider::ShowSettings);
}
// Unlike AddListeners, this may run without Initialize, when there is no event machine yet.
void SettingsProvider::RemoveListeners() {
  if (_eventMachine) _eventMachine->OnSettingsShow.Remove(this, &SettingsProvider::ShowSettings);
}

// --- reading -----------------------------------------------------------------------------------------------

int SettingsProvider::GetQuality() const {
  int quality = _storage.GetData().GetQuality();
  // The stored Auto is left as it is, so it counts again once the configuration allows it.
  return quality == AutoQualityIndex && !IsAdaptiveQualityAllowed() ? FallbackQualityIndex : quality;
}
// The profile comes first, then the player's choice. Auto without a profile yet gives the
// fallback, as Auto itself is not a level to draw with.
int SettingsProvider::GetQualityLevel() const {
  if (!_adaptiveProfile.IsZero()) return _adaptiveProfile.qualityLevel;
  int quality = GetQuality();
  return quality == AutoQualityIndex ? FallbackQualityIndex : quality;
}
int SettingsProvider::GetFPS() const { return _storage.GetData().GetFPS(); }
float SettingsProvider::GetSensitivity() const { return _storage.GetData().GetSensitivity(); }
// The profile only hides the player's choice, which shows again once the profile is Zero.
// GetPostprocessState works the same way.
bool SettingsProvider::GetShadowsState() const {
  return _adaptiveProfile.IsZero() ? _storage.GetData().GetShadows() : _adaptiveProfile.optionShadows;
}
bool SettingsProvider::GetPostprocessState() const {
  return _adaptiveProfile.IsZero() ? _storage.GetData().GetPostprocess() : _adaptiveProfile.optionPostProcess;
}
// Without a stored choice this is the code of the language now in use, or an empty string if that
// language is not among the options.
std::string SettingsProvider::GetLanguage() const {
  const std::string& code = _storage.GetData().GetLanguageCode();
  if (!code.empty()) return code;
  int index = _data->GetLanguageOptionIndex(Localisation::Current().CurrentLanguage());
  return index < 0 ? std::string() : _data->languageOptions[size_t(index)].code;
}
bool SettingsProvider::GetBotsState() const { return _storage.GetData().GetBots(); }
bool SettingsProvider::GetPoliceState() const { return _storage.GetData().GetPolice(); }
bool SettingsProvider::GetLeftFireState() const { return _storage.GetData().GetLeftFire(); }
bool SettingsProvider::IsAdaptiveQualityAllowed() const {
  return ConfigProvider::Config->AdaptiveQualityConfig.enabled;
}

// --- choosing ----------------------------------------------------------------------------------------------

void SettingsProvider::SetQuality(int quality) {
  // Must be stored before ChangeQuality: its event can lead through the Auto quality provider back
  // to GetQualityLevel, which reads the storage.
  _storage.GetData().SetQuality(quality);
  _storage.Flush();
  ChangeQuality(quality);
}
void SettingsProvider::SetFPS(int frameRate) {
  _storage.GetData().SetFPS(frameRate);
  _storage.Flush();
  ChangeFrameRate(frameRate);
}
void SettingsProvider::SetSensitivity(float value) {
  _storage.GetData().SetSensitivity(value);
  _storage.Flush();
  OnSensitivityChanged(value);
}
// With fireEvent false the choice is saved, but listeners hear nothing of it.
void SettingsProvider::SetShadowsState(bool on, bool fireEvent) {
  _storage.GetData().SetShadows(on);
  _storage.Flush();
  if (fireEvent) OnShadowsStateChanged(on);
}
void SettingsProvider::SetPostprocessState(bool on, bool fireEvent) {
  _storage.GetData().SetPostprocess(on);
  _storage.Flush();
  if (fireEvent) OnPostprocessStateChanged(on);
}
void SettingsProvider::SetLanguage(const std::string& code) {
  _storage.GetData().SetLanguageCode(code);
  _storage.Flush();
  ChangeLanguage(code);
}
// Nothing is applied here beyond saving; whoever listens to the event has to act on it. The police
// and left fire setters do the same.
void SettingsProvider::SetBotsState(bool on) {
  _storage.GetData().SetBots(on);
  _storage.Flush();
  OnBotsStateChanged(on);
}
void SettingsProvider::SetPoliceState(bool on) {
  _storage.GetData().SetPolice(on);
  _storage.Flush();
  OnPoliceStateChanged(on);
}
void SettingsProvider::SetLeftFireState(bool on) {
  _storage.GetData().SetLeftFire(on);
  _storage.Flush();
  OnLeftFireStateChanged(on);
}

// Profiles are compared by name alone, so changed values under the same name are not taken over.
void SettingsProvider::SetAdaptiveQuality(const QualityProfile& profile) {
  if (profile.IsEqual(_adaptiveProfile)) return;
  // Stored before ChangeQuality, both because GetQualityLevel reads it and because the event
  // raised there can call this method again, which then returns at the comparison above.
  _adaptiveProfile = profile;
  ChangeQuality(GetQualityLevel());
  // A profile sets its own capped rate in place of the player's; Zero brings the stored one back.
  ChangeFrameRate(_adaptiveProfile.IsZero() ? GetFPS() : _adaptiveProfile.MaxFps());
}

// --- applying ----------------------------------------------------------------------------------------------

void SettingsProvider::ChangeQuality(int level) {
  // Two limits apply: first what a weak device may use, then the range of the engine's levels.
  // Listeners get the value after the first one only.
  level = WeakProfile::ClampQualityLevel(level);
  engine::TheApplication().performance.quality = engine::QualityLevel(
      std::clamp(level, int(engine::QualityLevel::Low), int(engine::QualityLevel::Ultra)));
  OnQualityChanged(level);
}

// The physics step changes along with the frame rate, so both have to be set through here to stay
// matched.
void SettingsProvider::ChangeFrameRate(int frameRate) {
  StartupBoost::SetTargetFrameRate(frameRate);
  vehicles::TimeMaster::SetInitialFixedTime(GetFixedTimeStepByFrameRate(frameRate));
  OnFrameRateChanged(float(frameRate));
}

float SettingsProvider::GetFixedTimeStepByFrameRate(int frameRate) const {
  // A rate that is not listed takes the step of the first option: with 30 and 60 on offer, 45
  // gives -1, raised to 0, and so the step for 30. An empty list makes at() throw.
  return _data->fpsOptions.at(size_t(std::max(0, _data->GetFPSOptionIndex(frameRate)))).fixedTimeStep;
}

// An unknown code keeps the current language, but the event is raised all the same.
void SettingsProvider::ChangeLanguage(const std::string& code) {
  Localisation& words = Localisation::Current();
  int index = _data->GetLanguageOptionIndex(code);
  if (index >= 0) words.SetCurrentLanguage(_data->languageOptions[size_t(index)].language);
  OnLanguageChanged(words.CurrentLanguage());
}

// --- the screen --------------------------------------------------------------------------------------------

void SettingsProvider::ShowSettings(state::SettingsShowContext context) {
  // A second request while the screen is open is dropped. An unset CanShow means that showing is
  // allowed.
  if (HasScreen() || (CanShow && !CanShow())) return;
  const std::string& key = _data->screenTemplate.key;
  auto& screen = engine::TheContent().Require<engine::Template>(key);
  Pause();
  _screen = engine::Node::Build("SettingsScreen", nullptr, screen.build).Require<SettingsScreen>();
  _screen->OnCloseEvent.Add(this, &SettingsProvider::HideSettings);
  _screen->Init(*this, context, _configProvider);
}

// Game time stays paused after this; it runs again through Resume, which the closing advert and
// the way to the main menu both call first.
void SettingsProvider::HideSettings() {
  if (_screen) _screen->OnCloseEvent.Remove(this, &SettingsProvider::HideSettings);
  _screen.Clear();
}

// The flag lets only the first of several calls through, so Pause, Pause, Resume reaches the time
// scale as one Pause and one Play.
void SettingsProvider::Pause() {
  if (std::exchange(_isPaused, true)) return;
  _timeScaleProvider->Pause();
}
void SettingsProvider::Resume() {
  if (!std::exchange(_isPaused, false)) return;
  _timeScaleProvider->Play();
}

// The callback is moved on to the adverts provider, so what follows the advert is up to that
// provider.
void SettingsProvider::ShowCloseSettingsInterstitial(std::function<void()> onComplete) {
  Resume();
  _advertsProvider.ShowInterstitial("settings_close", std::move(onComplete), InterStyle::Instant);
}

void SettingsProvider::QuitToMainMenu() {
  // Resumed first, so that the pause is not carried over into the main menu.
  Resume();
  _eventMachine->FireButtonClick(ButtonGoToMainMenu);
  _sceneProvider.LoadMainMenu();
}

// Only passes the change on to listeners; saving it is left to the setters.
void SettingsProvider::ReportGameSettingChanged(GameSetting setting, bool value,
                                                state::SettingsShowContext context) {
  OnGameSettingChanged(setting, value, context);
}

}  // namespace core
