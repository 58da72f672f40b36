#pragma once
// A console that searches the city, district by district. The template "ui/city_scanner" makes one: a sheet of
// 1.6 by 0.9 m, dark until it is started. Times are seconds of game time.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace ui {

class CityScannerScreen : public engine::Component {
 public:
  float totalDuration = 5, totalDelayDuration = 1, dotIncrementDuration = 0.8f, activationDuration = 0.8f;
  float scanningTitleMinAlpha = 0.5f, scanningTitleMaxAlpha = 1;
  float scanningTitleAlphaRate = 0.6f, scanningTitleAlphaDelay = 0.1f;
  std::vector<core::WordIDs> destinationsTexts;
  engine::Color destinationStartColor = engine::Color::Hex(0x2FBF71),
                destinationFinishColor = engine::Color::Hex(0xC8FFD9);
  float destinationHoldDuration = 0.3f, destinationColorRate = 0.5f, destinationColorDelay = 0.1f;

  engine::Event<> OnAnimationFinished;

  static CityScannerScreen& Build(engine::Node& node);
  void StartAnimation();

 private:
  engine::Routine Animate();
  engine::Routine AddDots();
  engine::Routine NameDestinations();

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::Label> _scanningTitle, _destinationTitle;
  engine::Ref<engine::FeedbackPlayer> _sonarFeedbacks, _sonarCompleteFeedbacks;
};

}  // namespace ui
