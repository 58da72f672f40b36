#pragma once
// A meeting in the city: where its people and vehicles stand, and the ring that opens its menu.

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/minigames/states/races_state.h"

namespace player {
class PlayerHandler;
}  // namespace player
namespace world {
class CitySolids;
}  // namespace world

namespace minigames {

struct RacingMeetingView {
  RacingMeetingPlace Place = RacingMeetingPlace::None;
  RacingMeetingTransport Transport = RacingMeetingTransport::Cars;
  engine::Vec3 MeetingSpawnPosition;
  std::vector<engine::Pose> npcPlaces, transportPlaces;
};

struct RacesBindings {
  std::vector<RacingMeetingView> Meetings;
  engine::Ref<world::CitySolids> Solids;
  std::function<float(engine::Vec2)> GroundHeight;
};

// Fires once when he is inside and slow enough, and again only after he has been outside.
class RacingTriggerView : public engine::Component {
 public:
  engine::Event<RacingMeetingPlace, RacingMeetingTransport> OnEnterEvent;
  engine::Event<> OnRushThroughEvent;  // also once, with a car that is too fast

  void Init(const RacingMeetingView& meeting, player::PlayerHandler& playerHandler, float maxSpeedKmh,
            std::function<bool()> canOpen);
  void Reset();
  void SetVisible(bool visible);

  void OnTriggerEnter(engine::Collider& other) override { Track(other); }
  void OnTriggerStay(engine::Collider& other) override { Track(other); }
  void OnTriggerExit(engine::Collider& other) override;
  void OnFixedUpdate() override;

 private:
  void Track(engine::Collider& other);
  bool BelongsToPlayer(const engine::Collider& collider) const;
  bool IsSlowEnough() const;
  void ResetWhenOutsideAura();

  std::vector<engine::Ref<engine::Collider>> _playerColliders;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<engine::Collider> _auraCollider;
  std::function<bool()> _canOpen;
  float _maxTriggerSpeed = 0;
  RacingMeetingPlace _place = RacingMeetingPlace::None;
  RacingMeetingTransport _transport = RacingMeetingTransport::Cars;
  bool _triggered = false, _rushedThrough = false;
};

}  // namespace minigames
