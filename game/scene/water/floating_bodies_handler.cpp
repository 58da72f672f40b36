/*
 * Makes loose rigid bodies near the player float. UpdateFrame scans for new ones at intervals and
 * puts them into _bodies; FixedUpdateFrame steps each of them, which may splash, carry it or drop
 * it from the list. Neither touches a body while the player or the water level is unknown, so Init
 * has to supply the player first.
 */
#include "game/scene/water/floating_bodies_handler.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/grabbing/grabber.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_body.h"
#include "game/scene/water/water_impact_splash_pool.h"
#include "game/scene/water/water_level.h"

namespace scene {

using engine::Bounds;
using engine::RigidBody;
using engine::Vec3;

namespace {
// Sleeping bodies are left out, so one that Step has put to sleep is not taken up again until
// something wakes it.
bool CanFloat(const RigidBody* body) {
  return body && body->IsActive() && !body->IsKinematic() && body->UsesGravity() && !body->IsSleeping();
}
}  // namespace

FloatingBodiesHandler::FloatingBodiesHandler(const FloatingBodiesSettings& settings) : _settings(settings) {}
// Defined here because the unique_ptr needs the complete WaterImpactSplashPool, which the header
// only declares.
FloatingBodiesHandler::~FloatingBodiesHandler() = default;

void FloatingBodiesHandler::Init(std::function<engine::Node*()> player,
                                 std::function<bool(const RigidBody&)> isHeld) {
  _player = std::move(player);
  _isHeld = std::move(isHeld);
}

const engine::Node* FloatingBodiesHandler::Player() const {
  return _player && WaterLevel::IsKnown() ? _player() : nullptr;
}

void FloatingBodiesHandler::UpdateFrame() {
  _scanTimer -= engine::TheClock().DeltaTime();
  if (_scanTimer > 0) return;
  // Set anew instead of added to, so a long frame leads to one scan and not to several in a row.
  _scanTimer = _settings.scanInterval;
  if (const engine::Node* player = Player()) Scan(player->Position());
}

void FloatingBodiesHandler::Scan(Vec3 player) {
  static const auto kPropLayers =
      engine::LayerMask(core::TagsLayers::MaskOf({core::TagsLayers::LayerDynamics}));
  // The box reaches from EntryMargin above the surface to scanDepth below it. With a depth of 12
  // the half height is 6.75 and the centre lies 5.25 under the surface, which gives -12 to +1.5.
  float surface = WaterLevel::SurfaceHeight(), halfHeight = (_settings.scanDepth + EntryMargin) / 2;
  engine::Found buffer[ScanBufferSize];
  int count = engine::ThePhysics().OverlapBox({player.x, surface + EntryMargin - halfHeight, player.z},
                                              {_settings.scanRadius, halfHeight, _settings.scanRadius}, {},
                                              kPropLayers, buffer);
  for (const engine::Found& found : std::span(buffer, size_t(count))) {
    if (int(_bodies.size()) >= _settings.maxBodies) break;
    // A body with several colliders can be found more than once in a scan, and again in later
    // scans; it must have one entry, or it would be lifted twice in a step.
    auto isKnown = [&](const FloatingBody& floating) { return floating.Body == found.body; };
    if (!CanFloat(found.body) || std::ranges::any_of(_bodies, isKnown)) continue;
    auto* own = found.body->GetNode().GetComponent<WaterBody>();
    // The random phase keeps bodies from bobbing in unison. One whose bottom is already under
    // water starts as not above it, and so makes no splash on being found.
    _bodies.push_back({found.body, found.collider, engine::TheRandom().Range(0.0f, 2 * engine::kPi),
                       own ? own->Density : _settings.density, found.collider->GetBounds().min.y > surface});
  }
}

void FloatingBodiesHandler::FixedUpdateFrame() {
  const engine::Node* player = Player();
  if (!player) return;
  // Runs backwards, so that erasing an entry moves only those already stepped.
  for (size_t i = _bodies.size(); i-- > 0;) {
    if (!Step(_bodies[i], player->Position())) _bodies.erase(_bodies.begin() + long(i));
  }
}

// False when it need not be watched any more.
bool FloatingBodiesHandler::Step(FloatingBody& floating, Vec3 player) {
  // Asked again at each step, since the body may have gone, fallen asleep or become kinematic
  // after the scan.
  if (!floating.Collider || !CanFloat(floating.Body.Get())) return false;
  RigidBody& body = *floating.Body;
  Bounds bounds = floating.Collider->GetBounds();
  float height = bounds.min.y - WaterLevel::SurfaceHeight();
  if (height >= EntryMargin) return false;
  // The wider keeping radius, 52.5 for a scan radius of 35, stops a body at the edge from being
  // dropped and found again by turns. Height does not count in the distance.
  if ((body.Position() - player).Flat().Length() > _settings.scanRadius * KeepRadiusPercent) {
    if (height < 0) body.Sleep();  // or it would sink
    return false;
  }
  // Only the change from above to below splashes. This comes before the question whether the body
  // is held, so a held one splashes too.
  if (floating.IsAboveWater && height <= 0) Splash(body, bounds);
  floating.IsAboveWater = height > 0;
  if (!_isHeld || !_isHeld(body)) Carry(floating, bounds);
  return true;
}

void FloatingBodiesHandler::Carry(const FloatingBody& floating, const Bounds& bounds) const {
  const engine::Clock& clock = engine::TheClock();
  // The surface swings around the sea level; at a bobSpeed of 2 one swing takes about 3.14
  // seconds.
  float surface = WaterLevel::SurfaceHeight() +
                  _settings.bobHeight * std::sin(clock.Time() * _settings.bobSpeed + floating.BobPhase);
  // The share of the body's height under water: 0.3 for one that is 1 m high with its bottom 0.3 m
  // deep. MinBodyHeight prevents a division by zero for flat bodies.
  float submersion = std::min((surface - bounds.min.y) / std::max(bounds.Size().y, MinBodyHeight), 1.0f);
  if (submersion <= 0) return;
  RigidBody& body = *floating.Body;
  float step = submersion * clock.FixedDeltaTime();
  Vec3 velocity = body.Velocity();
  // Clamped, so that a long step can stop the body but not turn it round. Fully submerged at 2 m/s
  // with the default settings, it loses 4.5 * 0.02 = 0.09 of its speed in a step of 0.02 s.
  float lost = engine::Clamp01((_settings.drag + velocity.Length() * _settings.impactDrag) * step);
  // Gravity itself is applied by the physics, which is why CanFloat asks for it. The lift equals
  // it when the submersion equals the density, so at 0.6 a body rests with 60 percent of its
  // height under water. The density must not be zero.
  velocity.y -= engine::ThePhysics().Gravity().y / floating.Density * step;
  body.SetVelocity(velocity * (1 - lost));
  body.SetAngularVelocity(body.AngularVelocity() * (1 - engine::Clamp01(_settings.angularDrag * step)));
}

void FloatingBodiesHandler::Splash(const RigidBody& body, const Bounds& bounds) {
  const FloatingBodySplashSettings& splash = _settings.splash;
  float speed = -body.Velocity().y;
  if (speed < splash.minSpeed || !splash.splash) return;
  // With the default settings, 6 m/s gives a strength of 0.5 and a scale of 0.4 for each metre of
  // width.
  float strength = engine::InverseLerp(splash.minSpeed, splash.fullSpeed, speed);
  float width = engine::Clamp(std::max(bounds.Size().x, bounds.Size().z), MinSplashWidth, MaxSplashWidth);
  if (!_splashes) _splashes = std::make_unique<WaterImpactSplashPool>(*splash.splash, splash.poolSize);
  _splashes->Play({bounds.Center().x, WaterLevel::SurfaceHeight(), bounds.Center().z},
                  width * engine::Lerp(splash.minScale, splash.maxScale, strength), strength);
}

static const SceneObject<FloatingBodiesHandler> row(
    "FloatingBodiesHandler",
    [](GamePlayHandler& game) {
      const FloatingBodiesConfig* config = game.Data->FloatingBodiesConfig;
      return std::make_unique<FloatingBodiesHandler>(config ? config->Settings : FloatingBodiesSettings());
    },
    [](GamePlayHandler& game, FloatingBodiesHandler& self) {
      // The node is asked for at each call, not stored, so the handler follows the player when his
      // moving transform changes.
      self.Init([player = game.PlayerHandler] { return player->GetMovingTransform(); },
                [&game](const engine::RigidBody& body) {
                  return game.PlayerWalkingCamera->Grabber()->HasGrabbed(body.GetNode());
                });
    });

}  // namespace scene
