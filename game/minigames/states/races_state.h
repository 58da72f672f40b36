#pragma once
// A visit to a race meeting. Who hears of its start or its end can still read where it is.

#include "game/minigames/races/racing_meeting_transport.h"
#include "game/minigames/states/mini_game_state.h"

namespace minigames {

ENGINE_ENUM(RacingMeetingPlace, None, SchoolParking, Airport);

class RacesState final : public state::BaseState, public IMiniGameState {
 public:
  core::MiniGameType MiniGameType() const override { return core::MiniGameType::Races; }
  RacingMeetingPlace Place() const { return _place; }
  RacingMeetingTransport Transport() const { return _transport; }

  using BaseState::OnEnterState;
  void OnEnterState(RacingMeetingPlace place, RacingMeetingTransport transport) {
    _place = place, _transport = transport;
    OnEnterState();
  }
  void OnExitState() override {
    BaseState::OnExitState();
    _place = RacingMeetingPlace::None, _transport = RacingMeetingTransport::Cars;
  }

 private:
  RacingMeetingPlace _place = RacingMeetingPlace::None;
  RacingMeetingTransport _transport = RacingMeetingTransport::Cars;
};

}  // namespace minigames
