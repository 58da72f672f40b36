#pragma once
// Keeps the display and the mini map in step with a running race.

#include "game/minigames/races/session/i_race_session.h"
#include "game/minigames/races/ui/races_hud_view.h"

namespace map {
class MiniMapModule;
}  // namespace map

namespace minigames {

class RacesUIConfig;
struct RaceMenuActions;

class RacesHudController : public engine::Tracked {
 public:
  RacesHudController(RacesHudView& view, const RacesUIConfig& config, const RaceMenuActions& actions,
                     map::MiniMapModule* miniMap, player::PlayerHandler& player);

  void Bind(std::shared_ptr<IRaceSession> session);  // null gives the mini map back
  void UpdateFrame(float deltaTime);
  void SetCountdown(int seconds);
  void ShowStartTitle();
  void SetResumeCountdown(int seconds);

 private:
  bool IsInTheAir() const;
  void Recover();
  void UpdateWarnings(float deltaTime);
  bool IsStillInGate() const;
  bool FacesBackwards() const;
  void UpdateRemainingRoute();
  void UpdateZoom(float deltaTime);
  void PointAtMissedGate(bool missed);

  RacesHudView& _view;
  const RacesUIConfig& _config;
  engine::Ref<map::MiniMapModule> _miniMap;
  player::PlayerHandler& _player;
  std::shared_ptr<IRaceSession> _session;
  engine::Ref<engine::Node> _recoveryTarget;
  const std::shared_ptr<RaceRoute::Path> _remainingRoute = std::make_shared<RaceRoute::Path>();
  std::pair<int, int> _remainingFrom{-1, -1};  // passed gates and whole metres to the next, when it was made
  float _zoom = 1, _zoomVelocity = 0;
  int _resumeCountdown = 0;
  float _startTitleTime = 0;
  float _backwardsTime = 0;  // seconds
};

}  // namespace minigames
