/*
 * Describes the choices of the settings screen and the Auto quality profiles to the archive, and
 * finds options by value. The Fields methods pair each member with the name it has in the data.
 * The index methods share one search that gives -1 when nothing fits, and callers have to handle
 * that. Check reports content on which the lookups and fallbacks elsewhere depend, such as Auto
 * standing first.
 */
#include "game/core/settings/settings_data.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"

ENGINE_ASSET(core::SettingsData);

namespace core {

void FPSOption::Fields(engine::Archive& a) {
  a("fps", fps)("fixedTimeStep", fixedTimeStep)("description", description);
}
void QualityOption::Fields(engine::Archive& a) {
  a("level", level)("title", title)("description", description);
}
void BoolOption::Fields(engine::Archive& a) { a("state", state)("title", title); }
void LanguageOption::Fields(engine::Archive& a) {
  a("language", language)("title", title)("code", code)("country", country);
}
// Its empty name is what makes it "no profile"; IsZero and IsEqual look at nothing else.
const QualityProfile QualityProfile::Zero;
// A profile with 60 under a configured limit of 30 gives 30. The limit comes from the loaded
// configuration, not from adaptiveQualitySettings of the asset, and a limit left at 0 gives 0.
int QualityProfile::MaxFps() const {
  return std::min(maxFps, ConfigProvider::Config->AdaptiveQualityConfig.maxFps);
}
void QualityProfile::Fields(engine::Archive& a) {
  a("name", name)("qualityLevel", qualityLevel)("battery", battery)("totalRam", totalRam)(
      "totalRamIos", totalRamIos)("maxFps", maxFps)("optionPostProcess", optionPostProcess)(
      "optionShadows", optionShadows)("banner", banner)("lowQuality", lowQuality);
}
void AdaptiveQualityConfig::Fields(engine::Archive& a) {
  a("enabled", enabled)("alertFpsRate", alertFpsRate)("alertLowQualityFpsRate", alertLowQualityFpsRate)(
      "tierUpFpsRate", tierUpFpsRate)("percentileFpsRate", percentileFpsRate)("bannerControl", bannerControl)(
      "maxFps", maxFps);
}
void SettingsData::Fields(engine::Archive& a) {
  a("screenTemplate", screenTemplate)("sensitivity", sensitivity)("fpsOptions", fpsOptions)(
      "qualityOptions", qualityOptions)("boolOptions", boolOptions)("languageOptions", languageOptions)(
      "adaptiveQualityProfiles", adaptiveQualityProfiles)("adaptiveQualitySettings", adaptiveQualitySettings);
}

namespace {

// The first match wins, so a later option with the same value is never found.
template <class Option, class Test>
int IndexOf(const std::vector<Option>& options, Test test) {
  for (size_t i = 0; i < options.size(); ++i) {
    if (test(options[i])) return int(i);
  }
  return -1;
}

}  // namespace

std::vector<QualityOption> SettingsData::GetQualityOptions(bool withAuto) const {
  auto options = qualityOptions;
  // Removes by position, not by level, which is why Auto has to come first. The list is a copy, so
  // the asset keeps its entry.
  if (!withAuto && !options.empty()) options.erase(options.begin());
  return options;
}
// The position only fits a list made with the same withAuto. With levels 0, 1, 2, level 1 is at 1
// with Auto and at 0 without, where level 0 gives -1.
int SettingsData::GetQualityOptionIndex(int level, bool withAuto) const {
  return IndexOf(GetQualityOptions(withAuto),
                 [&](const QualityOption& option) { return option.level == level; });
}
int SettingsData::GetFPSOptionIndex(int fps) const {
  return IndexOf(fpsOptions, [&](const FPSOption& option) { return option.fps == fps; });
}
int SettingsData::GetBoolOptionIndex(bool state) const {
  return IndexOf(boolOptions, [&](const BoolOption& option) { return option.state == state; });
}
int SettingsData::GetLanguageOptionIndex(SupportedLanguages language) const {
  return IndexOf(languageOptions, [&](const LanguageOption& option) { return option.language == language; });
}
int SettingsData::GetLanguageOptionIndex(const std::string& code) const {
  return IndexOf(languageOptions, [&](const LanguageOption& option) { return option.code == code; });
}

// Goes through all the tests and reports each problem it meets instead of stopping at the first;
// the data is not changed.
void SettingsData::Check(const std::function<void(std::string)>& report) const {
  if (GetFPSOptionIndex(30) < 0) report("fpsOptions: 30 is missing, with which every player starts");
  if (GetQualityOptionIndex(0, true) != 0) report("qualityOptions: Auto (level 0) must come first");
  if (GetQualityOptionIndex(1, true) < 0)
    report("qualityOptions: level 1 is missing, which is used when a saved one is unknown");
  if (GetBoolOptionIndex(true) < 0 || GetBoolOptionIndex(false) < 0)
    report("boolOptions: on or off is missing");
  if (GetLanguageOptionIndex(SupportedLanguages::English) < 0) report("languageOptions: English is missing");
  // Without profiles, Auto quality has no index to request and stays uninitialized.
  if (adaptiveQualityProfiles.empty()) report("adaptiveQualityProfiles is empty");
  for (const QualityProfile& profile : adaptiveQualityProfiles) {
    // SetAdaptiveQuality compares names, so an unnamed profile would act like Zero and bring back
    // the player's own settings.
    if (profile.name.empty()) report("adaptiveQualityProfiles: a profile without a name counts as none");
  }
}

}  // namespace core
