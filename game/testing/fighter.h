#pragma once
// Stands his ground against a band and a boss, by touches alone: he takes on whoever threatens him most, keeps moving,
// reloads behind cover and steps out of where a blow will land.
//
//   Fighter fighter(shooter, [&] { return group.Units(); });
//   shooter.Pick("items/rifle");
//   EXPECT_EQ(fighter.FightOn(120), Fighter::Outcome::Won);
//
// A Round is a moment of it (half a second at most), for whoever has other things to do in between.

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/object.h"
#include "game/testing/shooter.h"

namespace npc {
class HumanBotUnit;
}

namespace game::test {

class Fighter {
 public:
  enum class Outcome { Won, Fell, TimeIsUp };
  using Foes = std::function<std::vector<npc::HumanBotUnit*>()>;  // also dead ones

  Fighter(Shooter& shooter, Foes foes) : _me(shooter), _foes(std::move(foes)) {}

  // Where a blow is about to land: its middle and radius.
  struct Danger {
    Vec3 middle;
    float radius = 0;  // metres
  };
  std::function<std::optional<Danger>()> danger;
  std::function<bool(Vec3)> mayStandAt;  // he doesn't leave such places; none: he goes anywhere
  // When one is empty he takes the next; those that he lacks are left out.
  std::vector<std::string> guns{"items/rifle", "items/smg", "items/shotgun", "items/revolver",
                                "items/pistol"};
  // None: he is a machine. A person needs a moment for each new foe or blow, and his aim strays.
  float reaction = 0, stray = 0;  // seconds, degrees
  float keepsAway = 7;            // metres from whoever strikes
  float shootsFrom = 30;          // metres

  bool HasFoes() const;
  void Round();
  // Until nobody is left for `calm` seconds: the next wave may be on its way.
  Outcome FightOn(double seconds, double calm = 1);

 private:
  npc::HumanBotUnit* ChooseTarget();
  bool Sees(const npc::HumanBotUnit& foe) const;
  static Vec3 ChestOf(const npc::HumanBotUnit& foe);
  bool StepOutOfDanger();
  bool TakeLoadedGun();
  void Reload(const npc::HumanBotUnit& target);
  std::optional<Vec3> FindCover(const npc::HumanBotUnit& from) const;
  void CloseIn(const npc::HumanBotUnit& target);
  void Shoot(const npc::HumanBotUnit& target);
  void PushTowards(Vec3 goal);
  Vec2 Dodge(const npc::HumanBotUnit& target) const;
  bool IsFree(Vec3 way) const;

  Shooter& _me;
  Foes _foes;
  engine::Ref<npc::HumanBotUnit> _target;
  int _misses = 0, _unaimed = 0;
  std::vector<engine::Ref<npc::HumanBotUnit>> _known;
  double _noticed = 0, _warned = -1;  // when he saw the newest foe first, and the blow; -1: there is none
  bool _looksAlong = false;           // with the finger that also aims
};

}  // namespace game::test
