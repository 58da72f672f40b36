#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/player/movement/player_settings.h"

namespace player {

// Moves its node, and with it the view, as a head moves above walking feet.
class HeadbobAnimator : public engine::Component {
 public:
  enum Motion : int { kStill, kWalk, kRun, kJump, kLand, kSwimIdle };

  explicit HeadbobAnimator(const ViewSettings& settings = {}) : _settings(settings) {}

  int State = kStill;
  engine::Event<> OnWalkStep, OnRunStep;  // a foot comes down

  float JumpLength() const { return _settings.jump.length; }
  float LandLength() const { return _settings.landing.length; }

  void OnDisabled() override;
  void OnAnimate() override;

 private:
  void Step(float time);

  ViewSettings _settings;
  int _shown = kStill;
  float _stepped = 0;         // steps since he began to walk
  float _walk = 0, _run = 0;  // how much of each motion shows, 0 to 1
  float _nodTime = -1;        // seconds into the nod; below 0: none
  const NodClip* _nod = nullptr;
};

}  // namespace player
