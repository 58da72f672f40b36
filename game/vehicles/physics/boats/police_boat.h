#pragma once
// Lets the crew of a police boat leave the wheel and shoot from the deck. He walks on a small navigation mesh that
// goes wherever the boat goes, holds his fire while the boat is in the way, and is sent back to the wheel once he has
// lost the player.
//
//   if (Vec3 spot; boat.TryOpenDeck(spot)) boat.SetDeckCrew(officerStandingThere, isPlayerSeen, returnToWheel);

#include <functional>
#include <memory>
#include <optional>

#include "engine/async/task.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class Archive;
class NavObstacle;
}  // namespace engine
namespace npc {
class HumanBotUnit;
}

namespace vehicles {

struct PoliceBoatBindings {
  engine::Ref<engine::NavObstacle> obstacle;  // off while the deck is open
  engine::Ref<engine::Node> deckSpot;         // where he boards, and shoots from
};

// Metres, seconds and degrees.
struct PoliceBoatCombatSettings {
  // For its driver.
  float disembarkDistance = 25;  // so near the player he works towards a line of fire
  float disembarkSpeed = 3;      // km/h at which he leaves the wheel
  float turnThrottle = 0.5f;
  float fullSteerAngle = 30;
  float maxTurnTime = 8;
  // For the deck.
  float deckSpotSearchRadius = 1.5f;
  float lineOfFireHeight = 1.2f;  // above both of its ends
  float reboardDistance = 35;     // beyond it the player counts as lost
  float reboardDelay = 2;
  core::LayerSet deckLayerMask;  // of the boxes that make the deck, and stand on it
  void Fields(engine::Archive& a);
};

class PoliceBoat : public engine::Component {
 public:
  explicit PoliceBoat(const PoliceBoatCombatSettings& combat) : combat(combat) {}

  PoliceBoatBindings view;
  PoliceBoatCombatSettings combat;
  const PoliceBoatCombatSettings& Combat() const { return combat; }

  bool IsDeckOpen() const { return _deck != nullptr; }
  bool HasDeckCrew(const npc::HumanBotUnit* unit) const;
  // Gives the place to board at. Not on a wreck, nor while it lists.
  bool TryOpenDeck(engine::Vec3& position);
  void CloseDeck();
  // `returnToWheel` is to close the deck in the end.
  void SetDeckCrew(npc::HumanBotUnit& crew, std::function<bool()> isPlayerSeen,
                   std::function<engine::Task<>()> returnToWheel);
  bool HasLineOfFire(engine::Vec3 target) const;  // from the deck spot, past the boat itself

  static int DeckArea();

  void OnCreated() override;
  void OnDisabled() override { CloseDeck(); }
  void OnUpdate() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return -2; }  // before he thinks, and before his limbs follow him

 private:
  struct DeckCrew {
    engine::Ref<npc::HumanBotUnit> Unit;
    std::function<bool()> IsPlayerSeen;
    std::function<engine::Task<>()> ReturnToWheel;
    std::optional<engine::Task<>> Returning;
    float LostTime = 0;
    bool IsStanding = false;
    engine::AreaMask AreaMask = 0;  // these two are his own, for afterwards
    uint32_t GroundLayers = 0;
  };

  engine::Pose BoatPose() const;
  std::shared_ptr<const engine::Navigation> BuildDeck() const;
  std::optional<engine::Vec3> NearestOnDeck(engine::Vec3 point) const;
  bool IsBlockedByBoat(engine::Vec3 from, engine::Vec3 to) const;

  bool IsCrewOnDeck() const;
  void SetStanding(bool standing);
  void ReleaseCrew();
  void ControlFire();
  bool IsPlayerLost() const;
  void WatchPlayer();
  void OnTakenByPlayer();

  std::vector<engine::Ref<engine::Collider>> _colliders;
  std::shared_ptr<const engine::Navigation> _deck;  // in the boat's frame
  std::optional<DeckCrew> _crew;
};

}  // namespace vehicles
