#pragma once
// Keeps the meetings in the city, and asks for the races state when the player comes into one's ring.

#include "game/core/screens/subscriptions.h"
#include "game/minigames/races/meetings/race_meeting_population.h"

namespace minigames {

class MiniGameMachine;

class RacesMeetingsHandler : public engine::Tracked {
 public:
  struct Links {
    MiniGameMachine& miniGameMachine;
    player::PlayerHandler& playerHandler;
    state::EventMachine& eventMachine;
    RaceMeetingPopulation::Links population;
  };

  RacesMeetingsHandler(const RacesMeetingsConfig& config, std::vector<RacingMeetingView> meetings,
                       const Links& links, std::function<bool()> canOpen)
      : _config(config), _meetings(std::move(meetings)), _links(links), _canOpen(std::move(canOpen)) {}

  engine::Task<bool> TryStartAsync(engine::CancellationToken token);  // cancel it before Dispose
  void UpdateFrame(float deltaTime);
  void ReleaseIn(std::span<const core::SpawnVolume> volumes, const npc::CarUnit* playerVehicle);
  void Dispose();

 private:
  void UpdateTriggersVisibility();

  const RacesMeetingsConfig& _config;
  const std::vector<RacingMeetingView> _meetings;
  const Links _links;
  const std::function<bool()> _canOpen;
  std::vector<engine::Ref<RacingTriggerView>> _triggers;
  std::list<RaceMeetingPopulation> _populations;
  core::Subscriptions _listening;
};

}  // namespace minigames
