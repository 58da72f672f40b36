#pragma once
// The player's options.

#include <string>

#include "engine/data/field_rule.h"

namespace core {

struct SettingsStorage {
  int quality = 0;  // 0: chosen by the device
  int fps = 30;
  float sensitivity = 10;  // of the camera
  bool shadows = false;
  bool postprocess = false;
  std::string languageCode;  // empty: not chosen yet
  bool bots = false;
  bool police = true;
  bool leftFire = true;

  template <class A>
  void Fields(A& a) {
    a("quality", quality, engine::AtLeast(0));
    a("fps", fps, engine::Between(1, 240));
    a("sensitivity", sensitivity, engine::Between(0, 100));
    a("shadows", shadows);
    a("postprocess", postprocess);
    a("languageCode", languageCode);
    a("bots", bots);
    a("police", police);
    a("leftFire", leftFire);
  }
  int GetQuality() const { return quality; }
  void SetQuality(int value) { quality = value; }
  int GetFPS() const { return fps; }
  void SetFPS(int value) { fps = value; }
  float GetSensitivity() const { return sensitivity; }
  void SetSensitivity(float value) { sensitivity = value; }
  bool GetShadows() const { return shadows; }
  void SetShadows(bool value) { shadows = value; }
  bool GetPostprocess() const { return postprocess; }
  void SetPostprocess(bool value) { postprocess = value; }
  const std::string& GetLanguageCode() const { return languageCode; }
  void SetLanguageCode(std::string value) { languageCode = std::move(value); }
  bool GetBots() const { return bots; }
  void SetBots(bool value) { bots = value; }
  bool GetPolice() const { return police; }
  void SetPolice(bool value) { police = value; }
  bool GetLeftFire() const { return leftFire; }
  void SetLeftFire(bool value) { leftFire = value; }
};

}  // namespace core
