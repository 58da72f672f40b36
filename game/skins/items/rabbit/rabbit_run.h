#pragma once
// The life of one coin rabbit: it appears behind the player, hops into his view, darts aside once he has seen it, and
// bolts along the pavements.

#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace npc {
class PathHandler;
}
namespace player {
class PlayerHandler;
}

namespace skins {

class RabbitView;
struct RabbitSettings;

class RabbitRun : public engine::Tracked {
 public:
  struct Links {
    player::PlayerHandler& player;
    npc::PathHandler& paths;
    SkinCoinRewards& coins;
    const RabbitSettings& settings;
  };
  using Path = std::vector<engine::Vec3>;

  // Null when there is no way for it near him. `scatter`: so far from its usual place.
  static std::unique_ptr<RabbitRun> TrySpawn(const Links& links, float speed, float scatter);
  ~RabbitRun() { Despawn(false, false); }

  bool Update();  // once a frame; false: it is gone
  void Despawn(bool puff, bool caught);

 private:
  RabbitRun(const Links& links, float speed) : _links(links), _speed(speed) {}
  struct Threat {
    engine::Vec3 position;
    float reach;  // at which he has caught it
  };
  struct Way {
    Path points;
    size_t next = 1;
    bool IsOver() const { return next >= points.size(); }
  };

  bool Spawn(float scatter);
  std::optional<engine::Vec3> FindSpawnPoint(engine::Vec3 forward, engine::Vec3 side, float scatter) const;
  void Approach();
  void FollowApproachRoute();
  void PlanApproach();
  void OnSeen();
  bool TryPlanExitArc();
  bool TryPlanArc(engine::Vec3 forward, float toAngle);
  void StartRunning();
  bool TryStartFleeRoute();
  bool TryStartRoute(engine::Vec3 from, engine::Vec3 away, bool onlyStraight);
  bool TryContinueRoute();
  void Flee();
  bool TryTake(engine::Vec3 from, engine::Vec3 target, float clearance, Path& second, Path& third);
  bool TakeBest(Path& second, Path& third);

  bool TryStep(Way& way, float step, engine::Vec3& heading, float& moved);
  void PlaceOnGround(engine::Vec3 heading);
  static std::optional<float> GroundAt(engine::Vec3 position, float height);
  Path PathTo(engine::Vec3 from, engine::Vec3 to) const;
  static void EndAtObstacle(Path& path);
  static bool KeepsClear(const Path& path, engine::Vec3 center, float clearance);
  float StartClearance(engine::Vec3 center) const;
  float SqueezeClearance() const;

  Threat Player() const;
  engine::Vec3 CameraForward() const;  // level; zero when he looks straight up or down
  float Bearing(engine::Vec3 forward) const;
  bool IsOnScreen(engine::Vec2 share) const;  // within so much of it, about its middle
  bool PlayerTouches() const;
  void Catch();

  const Links _links;
  const float _speed;  // m/s
  engine::Ref<RabbitView> _rabbit;
  Way _route, _approachRoute;
  engine::Vec3 _pathPosition, _stuckCheckPosition;
  float _travelled = 0;
  // Seconds of game time.
  float _stuckCheckTime = 0, _approachUntil = 0, _nextApproachPlan = 0, _turnAwayAt = 0, _replanAt = 0;
  float _arcRadius = 0;
  int _arcDirection = 0;  // about the player: -1, 1; 0: not chosen yet
  bool _approaching = true, _seen = false;
};

}  // namespace skins
