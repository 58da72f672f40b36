#pragma once
// The guards of one egg. They sleep until the player is near, close a ring round him, take turns to dash, and carry a
// dropped egg back to its nest.

#include <map>
#include <memory>
#include <vector>

#include "game/adventures/pet_eggs/guards/pet_egg_guard.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class IDamage;
}

namespace adventures {

class PetEggCarrier;
class PetEggView;

class PetEggGuardPack : public engine::Tracked {
 public:
  using Vec3 = engine::Vec3;

  static constexpr float MaxTrackedSpeed = 40, VelocitySmoothing = 8;  // m/s, a second
  static constexpr float PlaceDistance = 1.2f,
                         RespawnSnapDistance = 3;  // metres, the first for one of usual size
  static constexpr int RespawnTries = 8;
  static constexpr float SightLow = 0.5f, SightHigh = 5, ViewMargin = 0.15f;  // metres, share of the picture

  struct Spot {
    core::UnitSettings* unit;
    engine::Pose home;
  };
  struct Links {
    engine::Node& point;  // the nest
    PetEggView& egg;
    PetEggCarrier& carrier;
    player::PlayerHandler& playerHandler;
    scene::IDamage* playerDamage;  // may be none
    npc::UnitManager<npc::HumanBotUnit>& manager;
    const PetEggGuardSettings& settings;
    const PetEggPickupSettings& pickup;
    const map::ObjectHighlighter& highlighter;
    AdventureCorpses& corpses;
  };
  PetEggGuardPack(const std::vector<Spot>& spots, const Links& links);

  void UpdateFrame(Vec3 player, float runSpeed);
  void Sleep();
  void OnPlayerDamaged(const engine::Node* attacker);
  bool IsAwake() const { return _isAwake; }
  const std::vector<std::unique_ptr<PetEggGuard>>& Guards() const { return _guards; }

 private:
  bool IsSeen() const;
  bool IsEggLying() const;
  void TrackPlayer(Vec3 player);
  void UpdateCollector();
  void Collect(bool isLying);
  PetEggGuard* FindCollector() const;
  void OnGuardDied(const PetEggGuard& guard);
  void UpdateRing(Vec3 player);
  void ArrangeNewcomers();
  void Regroup();
  void SendToSlots(Vec3 player);
  void UpdateAttack(Vec3 player, float runSpeed);
  float GetReach(int count, float runSpeed) const;
  void Hit(const PetEggGuard& guard);
  void CancelAttack();
  float PresentAngle(const PetEggGuard& guard) const;
  bool TryGetRespawnPoint(Vec3 home, engine::Pose& place) const;

  const Links _links;
  engine::Ref<PetEggView> _egg;
  std::vector<std::unique_ptr<PetEggGuard>> _guards;
  std::vector<PetEggGuard*> _ring;
  std::map<const PetEggGuard*, float> _angles;  // on the ring, radians
  bool _isAwake = false, _isEngaged = false, _isCarrying = false;
  PetEggGuard* _collector = nullptr;  // who fetches the egg
  Vec3 _lastPlayer, _playerVelocity;
  bool _hasLastPlayer = false;
  Vec3 _ringCenter, _ringCenterVelocity, _arrangedCenter;
  bool _hasRing = false, _isRegrouping = false;
  int _lastShotFrame = -1;
};

}  // namespace adventures
