#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/base/min_max_value.h"

namespace core {

struct FPSOption {
  int fps = 30;
  float fixedTimeStep = 0.02f;  // seconds between two steps of physics
  WordIDs description = kEmptyWord;
  void Fields(engine::Archive& a);
};
struct QualityOption {
  int level = 0;  // 0: Auto
  WordIDs title = kEmptyWord, description = kEmptyWord;
  void Fields(engine::Archive& a);
};
struct BoolOption {
  bool state = false;
  WordIDs title = kEmptyWord;
  void Fields(engine::Archive& a);
};
struct LanguageOption {
  SupportedLanguages language = SupportedLanguages::English;
  WordIDs title = kEmptyWord;
  std::string code;  // stored as the player's choice
  SpriteReference country;
  void Fields(engine::Archive& a);
};

// What Auto quality sets for one class of devices.
struct QualityProfile {
  std::string name;  // empty: no profile
  int qualityLevel = 0;
  float battery = 0;  // needs at least so much charge, 0 to 1
  int totalRam = 0;   // needs at least so many megabytes
  int totalRamIos = 0;
  int maxFps = 0;
  bool optionPostProcess = false;
  bool optionShadows = false;
  bool banner = false;      // the advert banner may show
  bool lowQuality = false;  // the simpler world

  static const QualityProfile Zero;
  bool IsZero() const { return name.empty(); }
  bool IsEqual(const QualityProfile& other) const { return name == other.name; }
  int MaxFps() const;  // no more than the configuration allows any profile
  void Fields(engine::Archive& a);
};
// When Auto quality changes the profile. Rates in frames per second.
struct AdaptiveQualityConfig {
  bool enabled = false;
  float alertFpsRate = 0;            // below: one profile down
  float alertLowQualityFpsRate = 0;  // the same in the simpler world
  float tierUpFpsRate = 0;           // above: try one up
  float percentileFpsRate = 0;       // which of the sampled frames is judged, 0 to below 1
  bool bannerControl = false;        // profiles decide about the banner
  int maxFps = 0;
  void Fields(engine::Archive& a);
};

// What the player can choose on the settings screen.
class SettingsData : public engine::Asset {
 public:
  TemplateReference screenTemplate;
  MinMaxValue sensitivity;  // of looking around
  std::vector<FPSOption> fpsOptions;
  std::vector<QualityOption> qualityOptions;  // Auto first
  std::vector<BoolOption> boolOptions;
  std::vector<LanguageOption> languageOptions;
  std::vector<QualityProfile> adaptiveQualityProfiles;  // the best first
  AdaptiveQualityConfig adaptiveQualitySettings;

  // Positions in the lists; -1 when there is no such option. Without Auto, the first quality option is left
  // out.
  std::vector<QualityOption> GetQualityOptions(bool withAuto) const;
  int GetQualityOptionIndex(int level, bool withAuto) const;
  int GetFPSOptionIndex(int fps) const;
  int GetBoolOptionIndex(bool state) const;
  int GetLanguageOptionIndex(SupportedLanguages language) const;
  int GetLanguageOptionIndex(const std::string& code) const;
  void Check(const std::function<void(std::string)>& report) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
