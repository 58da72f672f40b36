// How far a player of average skill gets on foot with a gun, for those who tune the police:
//   shoot_outs [PLACE [WEAPON [SEED [LEAVES]]]]
//
// PLACE is beach, park or downtown, WEAPON pistol, shotgun or rifle. He shoots a passer-by, then whoever comes for him:
// with an unsteady hand, on the move, and behind a corner once he has been hurt. When he has LEAVES stars, or has fought
// for half a minute at five, he runs. For each number of stars it tells how long it lasted, how many of the police and
// of others he beat, and what it cost him.

#include <fmt/core.h>

#include <map>

#include "engine/base/rng.h"
#include "engine/math/measures.h"
#include "engine/ui/ui.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/unit_data.h"
#include "game/player/health/player_damage.h"
#include "game/player/health/player_health.h"
#include "game/scene/victims/victims_handler.h"
#include "game/wanted/pursuit_fixture.h"

namespace {

using engine::FlatDistance;
using engine::Vec2;
using engine::Vec3;
using wanted::test::Pursuit;

constexpr float kLongest = 480, kAtFive = 30;  // s
constexpr float kHeeded = 0.45f;               // of the arrest bar, at which he has seen it and runs
constexpr float kReaction =
    0.4f;                        // s before he turns to somebody else; thrice that if he has to look for him
constexpr float kSeen = 45;      // degrees from the middle of his view
constexpr float kEagerness = 8;  // how much of the way to a target his thumb covers in a second
constexpr float kTurning = 200;  // degrees a second at most
constexpr float kUnsteady = 1.8f;     // degrees by which he is off
constexpr Vec3 kChest(0, -0.35f, 0);  // from the head

// One star level's record. A level that is jumped over, such as 2 when the stars go from 1 to 3,
// gets no entry in the map and so isn't printed.
struct Level {
  float since = 0, lasted = 0;
  int officers = 0, others = 0, harm = 0;
};

// One run, driven step by step from Fight. Each action must let at least a frame pass, or the
// game's clock stands still and Fight's loop never ends. chase has to stay declared before
// _trigger, which is built from its engine.
class Fighter {
 public:
  Fighter(uint64_t seed, Vec3 place, const std::string& weapon, int leaves)
      : chase([&](engine::EngineOptions& options) { options.seed = seed; }, false),
        _random(seed),
        _range(weapon == "shotgun" ? 14.0f : 35.0f),
        _leaves(leaves) {
    chase.Arm(weapon,
              weapon == "shotgun" ? "ammo_shotgun"
              : weapon == "rifle" ? "ammo_heavy"
                                  : "ammo_light",
              2000);
    chase.PutAt({place.x, place.z});
    // The listeners are added only after this, so nothing that happens while the streets fill is
    // counted.
    chase.run.Seconds(15);  // the streets fill
    _home = chase.walker.Feet();
    chase.game.Find<scene::VictimsHandler>()->OnVictimDetectedEvent.Add([this](npc::IRoleVictim& victim) {
      // Victims of others are left out. The rest go to _level, which moves only in IsOver, so a
      // deed that raises the stars within a frame still counts for the level before it.
      if (!chase.player.IsPlayerDamageSource(victim.GetLastAttacker())) return;
      ++(victim.GetUnitType() == core::UnitType::Police ? levels[_level].officers : levels[_level].others);
    });
    auto& wounds = *scene::GameObjects::GetSceneObject<player::PlayerDamage>();
    // before keeps the health from the last hit, hence mutable: from 100 to 88 gives a harm of 12.
    wounds.OnDamaged.Add([this, &wounds, before = wounds.GetHealth()]() mutable {
      const int harm = std::exchange(before, wounds.GetHealth()) - wounds.GetHealth();
      // The level's sum stays for the report, while _hurt is set back by TakeCover and decides
      // when he hides again.
      levels[_level].harm += harm, _hurt += harm;
      const engine::Node* attacker =
          wounds.GetNode().Require<player::HealthManager>().LastAttacker();  // also a car
      const auto* unit = attacker ? attacker->GetInParents<npc::UnitData>() : nullptr;
      // substr throws when a key has fewer than six characters.
      harmBy[unit ? unit->Settings()->Key().substr(6) : "others"] += harm;
    });
  }

  // Chooses one action a round, in order of urgency: flee, escape the arrest, hide, shoot. The
  // actions run for several frames and ask IsOver themselves, so that they break off when the run
  // ends.
  std::string Fight() {
    const float start = Pursuit::Now();
    levels[0].since = start;
    float five = 0;
    while (!IsOver()) {
      if (Pursuit::Now() - start > kLongest) return "still wanted";
      if (_level == 5 && five == 0) five = Pursuit::Now();
      // With leaves 0 only the half minute at five stars sends him off; with 3 he goes as soon as
      // IsOver has seen three. left is never cleared, so from then on he only flees.
      if (!left && ((_leaves > 0 && _level >= _leaves) || (five > 0 && Pursuit::Now() - five > kAtFive)))
        left = Pursuit::Now(), leftAt = _level;
      if (left > 0) {
        Flee();
      } else if (chase.stars.ArrestPercent() > kHeeded) {
        RunOn();
      } else if (_hurt >= 12 && Pursuit::Now() - _covered > 8 && _random.Range(0.0f, 1.0f) < 0.6f) {
        // Needs 12 harm since he last hid and 8 s since then. A failed roll isn't final: the next
        // round rolls again.
        TakeCover();
      } else {
        ShootOrSeek();
      }
    }
    // IsOver closes a level only when a higher one begins, so the last is closed here.
    levels[_level].lasted = Pursuit::Now() - levels[_level].since;
    const state::GameMachine& machine = *chase.game.Machine;
    // The order matters: what is neither an arrest nor lost health can only be the stars having
    // gone back to none.
    return machine.ArrestedState.IsActive()
               ? fmt::format("ARRESTED, having gone {:.0f} m in the last 8 s", Gone(8))
           : chase.player.GetHealth() < 1 ? "knocked out"
                                          : "got away";
  }

  std::map<int, Level> levels;
  std::map<std::string, int> harmBy;
  float left = 0;
  int leftAt = 0, most = 0;
  Pursuit chase;

 private:
  // The infinite distance lets the first candidate win. node is tested again while frames pass,
  // since the target may be gone by then.
  struct Target {
    engine::Ref<engine::Node> node;
    Vec3 offset = kChest;
    float distance = INFINITY;
    std::function<bool()> isDown;
    Vec3 Point() const { return node->Position() + offset; }
  };

  // More than a question: it also notes each rise of the stars, so whatever lets time pass should
  // keep asking it. A fall isn't followed: after 3 stars, time at 2 still counts for 3. Having no
  // stars ends the run only once he has had some.
  bool IsOver() {
    const int now = chase.Stars();
    if (now > _level) {
      levels[_level].lasted = Pursuit::Now() - levels[_level].since;
      _level = now, most = std::max(most, now);
      levels[now].since = Pursuit::Now();
    }
    return chase.player.GetHealth() < 1 || chase.game.Machine->ArrestedState.IsActive() ||
           (_level > 0 && now == 0);
  }
  void Frame() {
    chase.walker.Frame();
    Trace();
  }
  void Trace() {
    if (Pursuit::Now() - _lastTrace < 0.25f) return;
    _lastTrace = Pursuit::Now();
    _trace.push_back(chase.walker.Feet());
  }
  // Adds up the way walked, not the distance from where he was, so going to and fro counts in
  // full. Samples are 0.25 s apart: for 8 s it takes the last 31 steps, as the 32nd would make 8 <
  // 8. With fewer than two samples the result is 0.
  float Gone(float seconds) const {
    float gone = 0;
    for (size_t i = _trace.size(); i-- > 1 && float(_trace.size() - i) * 0.25f < seconds;)
      gone += FlatDistance(_trace[i], _trace[i - 1]);
    return gone;
  }
  bool Sees(Vec3 point, Vec3 from) const {
    return !engine::ThePhysics().Linecast(from + Vec3::Up() * 1.6f, point,
                                          engine::LayerMask(core::TagsLayers::WorldLayers));
  }

  // The police first, then their cars, then, when none are there, anybody.
  Target Choose(bool mustSee) {
    Target best;
    auto consider = [&](engine::Node* node, Vec3 offset, float handicap, std::function<bool()> isDown) {
      if (!node) return;
      // The handicap only ranks: a rider 4 m away counts as 19 m, losing to an officer at 18 but
      // beating one at 20. It is taken off again for the weapon's range.
      const float distance = FlatDistance(node->Position(), chase.walker.Feet()) + handicap;
      if (distance >= best.distance || (mustSee && distance - handicap > _range)) return;
      if (mustSee && !Sees(node->Position() + offset, chase.walker.Feet())) return;
      best = {node, offset, distance, std::move(isDown)};
    };
    for (const auto& officer : chase.units.Pedestrians())
      if (!officer->IsDead())
        consider(officer->HumanBotUnit()->Head(), kChest, 0, [=] { return officer->IsDead(); });
    for (const auto& rider : chase.units.Riders()) {
      if (!rider->IsDead() && rider->GetPosition().y < 4)
        consider(rider->CarUnit()->Transform(), {0, 0.9f, 0}, 15, [=] { return rider->IsDead(); });
    }
    if (best.node) return best;
    for (npc::HumanBotUnit* one : chase.pools.Npc.Spawned())
      if (!one->IsDead() && one->Brain()->isAtLiberty)
        consider(one->Head(), kChest, 0, [=] { return one->IsDead(); });
    return best;
  }

  void ShootOrSeek() {
    const Target target = Choose(true);
    if (!target.node) return Seek();
    const Vec3 eyes = chase.player.GetCameraTransform()->Rotation().Forward();
    // In view he reacts after 0.4 s, otherwise after 1.2 s.
    const bool isSeen = Vec3::Angle(eyes, target.Point() - chase.player.GetPosition()) < kSeen;
    const float reaction = isSeen ? kReaction : 3 * kReaction;
    for (const float end = Pursuit::Now() + reaction; Pursuit::Now() < end && !IsOver(); Frame())
      Strafe(target);
    Vec3 sights = eyes;
    Vec2 off;
    // This left is the angle still to turn and hides the field of that name. It starts at 180 so
    // that he can't fire before aim has measured it.
    float last = Pursuit::Now(), left = 180;
    // Gives the point to look at, 10 m ahead along the sights, and moves the hand on by the time
    // since the last call. A second call in the same instant changes nothing.
    auto aim = [&] {
      const Vec3 here = chase.player.GetPosition();
      const float passed = Pursuit::Now() - std::exchange(last, Pursuit::Now());
      if (!target.node || passed <= 0) return here + sights * 10;
      Strafe(target);
      Trace();
      // His thumb lags behind, and trembles.
      const Vec3 way = (target.Point() - here).Normalized();
      left = Vec3::Angle(sights, way);
      // From 25 degrees upwards the limit of 200 a second holds; below that he slows down, at 10
      // degrees to 80 a second.
      const float step = std::min(left * kEagerness, kTurning) * passed;
      // The error fades by 3 a second while the noise grows with the root of the time. So its
      // spread hardly depends on the length of a frame, and as 6 is twice 3, the factor behind it
      // sets the size.
      off = off * (1 - 3 * passed) + _random.InsideCircle() * (std::sqrt(6 * passed) * 1.4f * kUnsteady);
      sights = Vec3::Lerp(sights, way, left > 0.01f ? std::min(1.0f, step / left) : 1).Normalized();
      const Vec3 side = Vec3::Cross(Vec3::Up(), sights).Normalized();
      return here + (sights + (side * off.x + Vec3::Up() * (off.y * 0.6f)) * engine::kDegToRad) * 10;
    };
    for (const float end = Pursuit::Now() + 3; Pursuit::Now() < end && !IsOver() && target.node &&
                                               !target.isDown() && chase.stars.ArrestPercent() < kHeeded;) {
      // He fires only within 4 degrees of the target and while the button is there, then lifts the
      // finger, which makes bursts.
      if (left < 4 && engine::TheUi().FindElement("Fire")) _trigger.Rest(engine::TheUi().TapPoint("Fire"));
      chase.walker.Track(aim, 0.001f, 0.3);
      _trigger.Lift();
      if (left < 4) chase.walker.Track(aim, 0.001f, 0.2);
    }
    Frame();
  }
  // Sideways to and fro, and back from whoever comes close.
  void Strafe(const Target& target) {
    // Only sets the stick; the caller lets the time pass. If he has moved less than 1 m since the
    // last choice, he surely changes sides, otherwise in 70% of cases.
    if (Pursuit::Now() > _turnAt) {
      const bool isStuck = FlatDistance(_turnedAt, chase.walker.Feet()) < 1;
      _side = isStuck || _random.Range(0.0f, 1.0f) < 0.7f ? -_side : _side;
      _turnAt = Pursuit::Now() + _random.Range(0.8f, 2.2f);
      _turnedAt = chase.walker.Feet();
      _stands = _random.Range(0.0f, 1.0f) < 0.3f;
    }
    const float near = FlatDistance(target.node->Position(), chase.walker.Feet());
    if (near < 7) return chase.walker.Push({_side * 0.3f, -0.9f});
    chase.walker.Push(_stands ? Vec2() : Vec2(_side * 0.9f, 0));
  }

  void Seek() {
    Target target = Choose(false);
    // Targets 90 m or more from where he began are not followed; he goes back there instead.
    const Vec3 goal =
        target.node && FlatDistance(target.node->Position(), _home) < 90 ? target.node->Position() : _home;
    if (FlatDistance(goal, chase.walker.Feet()) < 2) return Frame();
    Go(goal, 0.7f);
  }
  // Walks for at most this many seconds. False means that there is no path; true doesn't mean that
  // he has arrived.
  bool Go(Vec3 goal, float seconds) {
    npc::PathHandler::Path way;
    const float end = Pursuit::Now() + seconds;
    if (!chase.game.Find<npc::PathHandler>()->IsReachableByPedestrian(chase.walker.Feet(), goal, way, 6))
      return Frame(), false;
    for (size_t i = 1; i < way.size(); ++i) {
      for (Vec3 left; (left = (way[i] - chase.walker.Feet()).Flat()).Length() > 0.7f &&
                      Pursuit::Now() < end && !IsOver();
           Frame()) {
        const float yaw = std::atan2(left.x, left.z) * engine::kRadToDeg;
        chase.walker.LookAlong(yaw);
        // He stands until he faces the way to within 50 degrees, so that he doesn't run off in a
        // wrong direction.
        chase.walker.Push({0, std::fabs(engine::DeltaAngle(chase.walker.Yaw(), yaw)) < 50 ? 1.0f : 0.0f});
      }
    }
    chase.walker.LetGo();
    Frame();
    return true;
  }

  // The best place near him by `worth`, among those that he can walk to.
  template <class Worth>
  Vec3 Best(float from, float to, Worth worth) {
    // If none of the 24 tries finds ground, he stays where he is.
    Vec3 best = chase.walker.Feet();
    float most = -INFINITY;
    for (int i = 0; i < 24; ++i) {
      const float angle = _random.Range(0.0f, 2 * engine::kPi), distance = _random.Range(from, to);
      Vec3 point = chase.walker.Feet() + Vec3(std::sin(angle), 0, std::cos(angle)) * distance;
      if (!chase.game.Find<npc::PathHandler>()->GetNearestGroundPedestrianPosition(point, point, 3)) continue;
      const float value = worth(point);
      if (value > most) most = value, best = point;
    }
    return best;
  }
  int Watchers(Vec3 point) const {
    int watchers = 0;
    for (const auto& one : chase.units.Pedestrians())
      watchers += !one->IsDead() && Sees(point + Vec3::Up() * 1.2f, one->GetPosition());
    for (const auto& one : chase.units.Riders())
      watchers += !one->IsDead() && Sees(point + Vec3::Up() * 1.2f, one->GetPosition());
    return watchers;
  }
  // 60 is the answer when nobody is near or left, so being farther away gains nothing more.
  float Nearest(Vec3 point) const {
    float nearest = 60;
    for (const auto& one : chase.units.Pedestrians())
      if (!one->IsDead()) nearest = std::min(nearest, FlatDistance(point, one->GetPosition()));
    for (const auto& one : chase.units.Riders())
      if (!one->IsDead()) nearest = std::min(nearest, FlatDistance(point, one->GetPosition()));
    return nearest;
  }
  void TakeCover() {
    _hurt = 0;
    const Vec3 place = Best(5, 16, [&](Vec3 point) {
      // A watcher weighs as much as 10 m: a hidden place 15 m away (-15) beats one at 6 m that one
      // of them sees (-16).
      return -10.0f * float(Watchers(point)) - FlatDistance(point, chase.walker.Feet());
    });
    Go(place, 4);
    _covered = Pursuit::Now();
    for (const float end = Pursuit::Now() + 2;
         Pursuit::Now() < end && !IsOver() && Nearest(chase.walker.Feet()) > 7;)
      Frame();
  }
  void RunOn() {
    Go(Best(12, 25,
            [&](Vec3 point) {
              // The point at 0.4 of the way counts too, lest he run past the police to a good
              // place: 30 + 3 loses to 20 + 15.
              return Nearest(point) + Nearest(Vec3::Lerp(chase.walker.Feet(), point, 0.4f));
            }),
       3);
  }
  void Flee() {
    // Here a watcher costs 12 m: 60 m from the nearest but seen by two gives 36, less than 40 m
    // unseen.
    Go(Best(20, 45, [&](Vec3 point) { return Nearest(point) - 12.0f * float(Watchers(point)); }), 5);
  }

  engine::Rng _random;
  engine::test::Finger _trigger{chase.run.engine, 16};
  const float _range;
  const int _leaves;
  Vec3 _home, _turnedAt;
  std::vector<Vec3> _trace;
  int _level = 0, _hurt = 0;
  float _covered = -100, _turnAt = 0, _side = 1, _lastTrace = 0;
  bool _stands = false;
};

const std::map<std::string, Vec3> kPlaces{
    {"beach", {-134, 0, 52}}, {"park", {8, 0, -38}}, {"downtown", {402, 0, -344}}};

void Tell(uint64_t seed, const std::string& place, const std::string& weapon, int leaves) {
  Fighter fighter(seed, kPlaces.at(place), weapon, leaves);
  const std::string end = fighter.Fight();
  fmt::print("{:8} {:7} {}:", place, weapon, seed);
  for (const auto& [level, one] : fighter.levels)
    fmt::print(" | {}* {:3.0f} s {:2}+{} beaten, -{}", level, one.lasted, one.officers, one.others, one.harm);
  fmt::print(" | {} stars, {}", fighter.most, end);
  if (fighter.left > 0)
    fmt::print(" ({:.0f} s after he left at {})", Pursuit::Now() - fighter.left, fighter.leftAt);
  for (const auto& [unit, harm] : fighter.harmBy) fmt::print(", {} {}", unit, harm);
  fmt::print("\n");
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** words) {
  auto word = [&](int index, const char* otherwise) {
    return std::string(index < count ? words[index] : otherwise);
  };
  const std::string place = word(1, "park"), weapon = word(2, "rifle");
  // Checked here because Tell's at() throws on an unknown place, and Fighter would give an unknown
  // weapon light ammunition.
  if (!kPlaces.contains(place) || (weapon != "pistol" && weapon != "shotgun" && weapon != "rifle")) {
    return fmt::print(stderr, "shoot_outs [beach|park|downtown [pistol|shotgun|rifle [SEED [LEAVES]]]]\n"), 2;
  }
  Tell(std::stoul(word(3, "1")), place, weapon, std::stoi(word(4, "0")));
}
