#include "game/ui/hud/hit_sides.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/pictures/painter.h"
#include "game/npc/brain/npc_targets.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/state/modes/player_machine.h"

namespace ui {

using engine::Vec2;
using engine::Vec3;

namespace {

// A glow along the edge, widest and brightest where the middle's ray at this angle meets it.
void AddGlow(std::vector<engine::UiPoint>& points, engine::Rect area, float angle, engine::Color color) {
  constexpr int kSteps = 24;
  constexpr float kHalfSpan = 0.75f;  // radians
  constexpr float kReach = 0.34f;     // of the way inwards
  auto at = [&](int step) {
    const float aside = engine::Lerp(-1.0f, 1.0f, float(step) / kSteps);
    const Vec2 way(std::sin(angle + aside * kHalfSpan), std::cos(angle + aside * kHalfSpan));
    const float toEdge = std::min(area.width / 2 / std::max(std::fabs(way.x), 1e-4f),
                                  area.height / 2 / std::max(std::fabs(way.y), 1e-4f));
    const float strength = std::pow(std::cos(aside * engine::kPi / 2), 2.0f);
    const Vec2 edge = way * toEdge;
    return std::array{engine::UiPoint{area.Center() + edge * (1 - kReach * strength), {}, color.WithAlpha(0)},
                      engine::UiPoint{area.Center() + edge, {}, color.WithAlpha(color.a * strength)}};
  };
  for (int step = 0; step < kSteps; ++step) {
    const auto [a, b] = at(step);
    const auto [d, c] = at(step + 1);
    points.insert(points.end(), {a, b, c, a, c, d});
  }
}

// Points from the middle outwards, with a dark edge.
void AddArrow(std::vector<engine::UiPoint>& points, engine::Rect area, float angle, engine::Color color) {
  constexpr float kFromMiddle = 0.4f;                        // of the way to the upper edge
  constexpr float kLong = 64, kHalfWidth = 60, kNotch = 22;  // units
  constexpr float kEdge = 7;
  const Vec2 way(std::sin(angle), std::cos(angle)), across(way.y, -way.x);
  const Vec2 base = area.Center() + way * (area.height / 2 * kFromMiddle);
  for (float edge : {kEdge, 0.0f}) {
    const Vec2 tip = base + way * (kLong + 1.5f * edge), notch = base + way * (kNotch - 1.5f * edge);
    const Vec2 left = base - across * (kHalfWidth + 2 * edge) - way * edge;
    const Vec2 right = base + across * (kHalfWidth + 2 * edge) - way * edge;
    const engine::Color tint = edge > 0 ? engine::Color::Hex(0x14203A).WithAlpha(color.a * 0.8f) : color;
    for (Vec2 corner : {tip, left, notch, tip, notch, right}) points.push_back({corner, {}, tint});
  }
}

}  // namespace

void HitSides::Init(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine) {
  _player = &playerHandler;
  _playerMachine = &playerMachine;
}

void HitSides::AddListeners() {
  player::HealthManager& health = *_player->GetHealthManager();
  _listening.Add(health.OnDamage, [this, &health] { Mark(health.LastAttacker()); });
  _listening.Add(_playerMachine->ExplorationState.OnDrivingEvent, this, &HitSides::WatchVehicle);
  auto forgetVehicle = [this] { _listeningToVehicle.Clear(); };
  _listening.Add(_playerMachine->ExplorationState.OnWalkingEvent, forgetVehicle);
  _listening.Add(_playerMachine->RagdollState.OnEnterStateEvent, forgetVehicle);
}

void HitSides::RemoveListeners() {
  _listening.Clear();
  _listeningToVehicle.Clear();
}

void HitSides::WatchVehicle() {
  _listeningToVehicle.Clear();
  vehicles::IEnterableVehicle* vehicle = _player->GetCurrentVehicle();
  scene::IDamage* damage = vehicle ? vehicle->GetDamageSystem() : nullptr;
  if (damage) _listeningToVehicle.Add(damage->OnDamaged, [this, damage] { Mark(damage->GetLastAttacker()); });
}

// A fall, a wall and his own grenade come from nobody.
void HitSides::Mark(engine::Node* attacker) {
  // What touches people is a copy of the car, which stands beside it in the tree.
  if (auto* copy = attacker ? attacker->GetInParents<scene::VirtualParent>() : nullptr)
    attacker = &copy->GetParent();
  if (!attacker || _player->IsRelatesToPlayer(attacker)) return;
  if (!npc::Target(attacker).CanBeHurt() && !attacker->GetInParents<scene::IAttackerProvider>()) return;
  const float now = engine::TheClock().Time();
  std::erase_if(_sides,
                [&](const Side& side) { return side.attacker == attacker || now - side.time >= duration; });
  _sides.push_back({attacker, attacker->Position(), now});
}

std::vector<HitSides::Glow> HitSides::Glows() {
  constexpr float kFading = 0.7f;  // of its time
  std::vector<Glow> glows;
  for (Side& side : _sides) {
    const float left = 1 - (engine::TheClock().Time() - side.time) / duration;
    if (left <= 0) continue;
    if (side.attacker) side.position = side.attacker->Position();
    const Vec3 way = side.position - _player->GetPosition(), look = _player->GetDirection();
    glows.push_back({std::atan2(way.x, way.z) - std::atan2(look.x, look.z), std::min(left / kFading, 1.0f)});
  }
  return glows;
}

bool HitSides::IsGlowing() const {
  return std::ranges::any_of(
      _sides, [&](const Side& side) { return engine::TheClock().Time() - side.time < duration; });
}

void HitSides::Draw(engine::Painter& painter, engine::Rect area) {
  constexpr float kInView = 0.77f;  // cosine: whom he sees needs no arrow
  std::vector<engine::UiPoint> points;
  for (const Glow& glow : Glows()) {
    const engine::Color faded = color.WithAlpha(color.a * glow.strength);
    AddGlow(points, area, glow.angle, faded);
    if (std::cos(glow.angle) < kInView) AddArrow(points, area, glow.angle, faded);
  }
  if (!points.empty()) painter.Triangles(points, nullptr);
}

}  // namespace ui
