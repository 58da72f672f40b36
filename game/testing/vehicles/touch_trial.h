#pragma once
// One car on the proving ground's wide square, driven by fingers on the buttons of that scene.
//
//   EXPECT_LT(TouchTrial("marlin").BrakingDistance(100), 26);

#include <map>
#include <string>

#include "engine/testing/finger.h"
#include "game/testing/vehicles/handling_trial.h"

namespace vehicles::test {

class TouchTrial : public HandlingTrial {
 public:
  explicit TouchTrial(const std::string& name, float step = 0.02f,
                      const std::function<void(::engine::EngineOptions&)>& change = nullptr);

  ::engine::test::TestEngine engine;

 private:
  // A button knows no half way.
  void SetPedal(float pedal) override { _isHeld["Throttle"] = pedal >= 0.5f, _isHeld["Brake"] = pedal < 0; }
  void SetSteering(float steering) override {
    _isHeld["Right"] = steering > 0, _isHeld["Left"] = steering < 0;
  }
  void SetHandBrake(bool isPulled) override { _isHeld["HandBrake"] = isPulled; }
  void SetNitro(bool isPressed) override { _isHeld["Nitro"] = isPressed; }
  void BeforeStep() override;

  std::map<std::string, bool> _isHeld;  // by button
  std::map<std::string, ::engine::test::Finger> _fingers;
};

}  // namespace vehicles::test
