#pragma once
// What the display shows during a race.

#include <span>

#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/minigames/races/race_progress.h"
#include "game/minigames/races/ui/race_air_checkpoint_navigation.h"

namespace minigames {

class RacesHudView : public engine::Tracked {
 public:
  engine::Event<> OnLeaveEvent, OnRecoverEvent;
  engine::Event<bool> OnQuestionEvent;  // whether he is being asked if he wants to leave
  engine::Ref<engine::Node> Root;
  engine::Ref<RaceAirCheckpointNavigation> AirNavigation;

  engine::make::Element Make();

  void SetStatistics(int place, int racers, int passed, int total, float elapsedSeconds);
  void SetStandings(std::span<const RaceStanding> standings,
                    engine::Box* miniMap);  // below it, if there is one
  void SetMissedCheckpoint(bool missed) { _missedCheckpoint->SetActive(missed); }
  void SetWrongWay(bool facesIt) { _wrongWay->SetActive(facesIt); }
  void SetRouteWarning(bool visible, engine::Color color);
  void SetRecoveryAvailable(bool available) { _recover->SetActive(available); }
  void SetTurn(std::optional<float> angle, float metres);
  void SetCountdown(int value, engine::Color color = {});  // 0 hides it
  void ShowStartTitle();
  void SetLeaveConfirmation(bool shown);
  bool IsLeaveConfirmationShown() const { return _leaveConfirmation->IsActiveSelf(); }

 private:
  engine::make::Element MakeLeaveConfirmation();
  void Announce(std::string text, engine::Color color, const char* sound);

  engine::Ref<engine::Label> _position, _elapsedTime, _checkpoints, _turnDistance, _countdown,
      _routeWarningLabel, _standings;
  engine::Ref<engine::Image> _turnDirection;
  engine::Ref<engine::Button> _closeQuestion;
  engine::Ref<engine::Box> _standingsPlate;
  engine::Ref<engine::Node> _turn, _missedCheckpoint, _wrongWay, _routeWarning, _recover, _leaveConfirmation;
};

// Heard from nowhere, also in a pause. Its player stays below `host`.
void PlayRaceSound(engine::Node& host, const std::string& feedback);

}  // namespace minigames
