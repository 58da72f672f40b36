#include "game/testing/fighter.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/nav/navigation.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/view.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"

namespace game::test {

using npc::HumanBotUnit;

namespace {

constexpr float kNotices = 60;             // metres
constexpr float kStays = 5, kHidden = 20;  // metres that it counts to be his target, or out of sight
constexpr double kAims = 0.5;              // seconds
constexpr float kHalfWide = 0.75f;         // share of his width: so far from his middle a shot still hits
constexpr float kBurst = 0.3f;             // seconds
constexpr int kFewRounds = 1;              // when he reloads though somebody is near
constexpr int kTooManyMisses = 8;

constexpr double kFrame = engine::test::TestEngine::kFrame;

}  // namespace

Vec3 Fighter::ChestOf(const HumanBotUnit& foe) {
  const npc::NpcBrain* brain = foe.Brain();
  return foe.Position() + Vec3::Up() * (brain ? brain->hitPointHeight * brain->GetNode().Scale().y : 1.1f);
}

bool Fighter::Sees(const HumanBotUnit& foe) const {
  return !scene::View::IsViewBlocked(_me.Player().GetPosition(), ChestOf(foe),
                                     core::TagsLayers::GetEyeContactObstaclesLayers());
}

bool Fighter::HasFoes() const {
  return std::ranges::any_of(_foes(), [](const HumanBotUnit* foe) { return foe && foe->IsActive(); });
}

// Whoever is near and in sight; he doesn't change his mind for a step.
HumanBotUnit* Fighter::ChooseTarget() {
  HumanBotUnit* best = nullptr;
  float least = kNotices;
  for (HumanBotUnit* foe : _foes()) {
    if (!foe || !foe->IsActive()) continue;
    float distance = Vec3::Distance(foe->Position(), _me.Feet());
    float threat = distance + (Sees(*foe) ? 0 : kHidden) - (_target == foe ? kStays : 0);
    if (threat < least) least = threat, best = foe;
  }
  if (!(_target == best)) _misses = 0;
  if (best && std::ranges::none_of(_known, [best](const auto& foe) { return foe == best; })) {
    _known.emplace_back(best);
    _noticed = engine::TheClock().TimeExact();
  }
  _target = best;
  return best;
}

Fighter::Outcome Fighter::FightOn(double seconds, double calm) {
  engine::Clock& clock = engine::TheClock();
  const double end = clock.TimeExact() + seconds;
  double lastFoe = clock.TimeExact();
  while (clock.TimeExact() < end) {
    if (!_me.IsWalking()) return _me.LetGo(), Outcome::Fell;
    if (HasFoes()) lastFoe = clock.TimeExact();
    if (clock.TimeExact() - lastFoe > calm) return _me.LetGo(), Outcome::Won;
    Round();
  }
  _me.LetGo();
  return Outcome::TimeIsUp;
}

void Fighter::Round() {
  if (StepOutOfDanger()) return;
  HumanBotUnit* target = ChooseTarget();
  if (target && mayStandAt && !mayStandAt(_me.Feet())) return CloseIn(*target);
  if (!target) {
    _me.Push({});
    return _me.Frame();
  }
  const weapons::IWeaponStatus& gun = *_me.Items().GetWeaponStatus();
  if (gun.GetTotalAmmoCount() == 0 && TakeLoadedGun()) return;
  if (gun.GetAmmoCount() < kFewRounds && gun.GetTotalAmmoCount() > 0) return Reload(*target);
  bool isInReach = Vec3::Distance(target->Position(), _me.Feet()) < shootsFrom && Sees(*target);
  isInReach&& _misses < kTooManyMisses ? Shoot(*target) : CloseIn(*target);
}

// --- his feet ---

void Fighter::PushTowards(Vec3 goal) {
  Vec3 way = (goal - _me.Feet()).Flat();
  Vec3 seen = engine::Quat::Yaw(-_me.Yaw()) * way.Normalized();
  _me.Push({seen.x, seen.z});
}

bool Fighter::IsFree(Vec3 way) const {
  if (mayStandAt && !mayStandAt(_me.Feet() + way)) return false;
  return !engine::TheNavigation().Raycast(_me.Feet(), _me.Feet() + way, 0, engine::kAllAreas);
}

bool Fighter::StepOutOfDanger() {
  std::optional<Danger> ring = danger ? danger() : std::nullopt;
  const double now = engine::TheClock().TimeExact();
  if (!ring || _warned < 0) _warned = ring ? now : -1;
  if (!ring || now < _warned + reaction) return false;
  constexpr float kMargin = 1;  // metres
  Vec3 out = (_me.Feet() - ring->middle).Flat();
  if (out.Length() > ring->radius + kMargin) return false;
  out = out.SqrLength() > 0.01f ? out.Normalized() : Vec3(0, 0, 1);
  for (float turn : {0.0f, 40.0f, -40.0f, 80.0f, -80.0f, 120.0f, -120.0f}) {
    Vec3 way = engine::Quat::Yaw(turn) * out * (ring->radius + kMargin);
    if (!IsFree(way) && turn > -120) continue;
    PushTowards(_me.Feet() + way);
    break;
  }
  _me.Frame();
  return true;
}

void Fighter::CloseIn(const HumanBotUnit& target) {
  std::vector<Vec3> corners;
  engine::TheNavigation().FindPath(_me.Feet(), target.Position(), 0, engine::kAllAreas, corners);
  Vec3 next = target.Position();
  for (Vec3 corner : corners) {
    if ((corner - _me.Feet()).Flat().Length() < 0.7f) continue;
    next = corner;
    break;
  }
  _looksAlong = true;
  const Vec3 before = _me.Feet();
  for (double passed = 0; passed < kAims; passed += kFrame) {
    Vec3 way = next - _me.Feet();
    _me.LookAlong(std::atan2(way.x, way.z) * engine::kRadToDeg);
    PushTowards(next);
    _me.Frame();
  }
  constexpr float kStuck = 0.2f;  // metres: at the edge of a rock, say
  if (Vec3::Distance(before, _me.Feet()) < kStuck) {
    _me.Push({int(engine::TheClock().Time()) % 2 ? 1.0f : -1.0f, -0.3f});
    for (double passed = 0; passed < kAims; passed += kFrame) _me.Frame();
  }
  if (Sees(target)) _misses = std::max(0, _misses - 2);
}

// From side to side, and back from whoever is at him.
Vec2 Fighter::Dodge(const HumanBotUnit& target) const {
  float side = int(engine::TheClock().Time() / 1.7f) % 2 ? 1.0f : -1.0f;
  Vec3 right = engine::Quat::Yaw(_me.Yaw()) * Vec3(1, 0, 0);
  if (!IsFree(right * side * 1.5f)) side = -side;
  bool isNear = Vec3::Distance(target.Position(), _me.Feet()) < keepsAway;
  bool hasRoom = IsFree(engine::Quat::Yaw(_me.Yaw()) * Vec3(0, 0, -2));
  return isNear ? Vec2(side * (hasRoom ? 0.5f : 1), hasRoom ? -0.85f : 0) : Vec2(side * 0.6f, 0);
}

// --- his gun ---

bool Fighter::TakeLoadedGun() {
  const state::InventoryObject& inventory =
      *scene::GamePlayHandler::Instance->InventoryMachine->Settings().inventory;
  for (const std::string& key : guns) {
    auto* gun = engine::TheContent().Find<state::WeaponObject>(key);
    auto rounds = gun && gun->ammunitionType ? inventory.GetSlot(gun->ammunitionType) : nullptr;
    if (!gun || !inventory.HasPersistentItem(gun) || !rounds || rounds->Amount == 0) continue;
    _me.LetGo();
    _me.Pick(key);
    return true;
  }
  return false;
}

void Fighter::Shoot(const HumanBotUnit& target) {
  if (std::exchange(_looksAlong, false)) _me.LetGo();  // the view follows the first finger only
  _me.Push(_unaimed > 1 ? Vec2() : Dodge(target));     // he stands still for a difficult shot
  if (engine::TheClock().TimeExact() < _noticed + reaction) return _me.Frame();
  engine::Ref<HumanBotUnit> foe(const_cast<HumanBotUnit*>(&target));
  int before = target.Brain()->currentHealth;
  float distance = std::max(Vec3::Distance(target.Position(), _me.Feet()), 1.0f);
  const engine::NavAgent* body = target.Agent();
  float degrees = std::atan2(kHalfWide * (body ? body->radius : 0.4f), distance) * engine::kRadToDeg;
  const Vec3 aside = engine::Quat::Yaw(_me.Yaw()).Right() * distance *
                     std::tan(engine::TheRandom().Range(-stray, stray) * engine::kDegToRad);
  bool isOnHim =
      _me.Track([&] { return foe && foe->Brain() ? ChestOf(*foe) + aside : Vec3(); }, degrees, kAims);
  _unaimed = isOnHim ? 0 : _unaimed + 1;
  if (!isOnHim || !foe || !foe->IsActive() || !CanTap("Fire")) return;
  _me.Fire(kBurst);
  bool hasHit = !foe || !foe->Brain() || foe->Brain()->currentHealth < before;
  _misses = hasHit ? 0 : _misses + 1;
}

// Out of their sight if there is such a place near by, else on the run.
void Fighter::Reload(const HumanBotUnit& target) {
  constexpr double kLongest = 4;  // seconds
  std::optional<Vec3> cover = FindCover(target);
  if (CanTap("Reload")) _me.Reload();
  for (double passed = 0; passed < kLongest && _me.Items().GetWeaponStatus()->GetAmmoCount() == 0;
       passed += kFrame) {
    if (danger && danger()) return;
    bool isThere = cover && Vec3::Distance(*cover, _me.Feet()) < 0.6f;
    cover ? PushTowards(isThere ? _me.Feet() : *cover) : _me.Push(Dodge(target));
    if (isThere) _me.Push({});
    _me.Frame();
  }
}

std::optional<Vec3> Fighter::FindCover(const HumanBotUnit& from) const {
  std::optional<Vec3> nearest;
  float least = 9;  // metres that he runs for it
  for (int i = 0; i < 24; ++i) {
    Vec3 way = engine::Quat::Yaw(float(i % 12) * 30).Forward() * (i < 12 ? 3.5f : 7.0f);
    Vec3 place = _me.Feet() + way;
    if (!IsFree(way) || way.Length() >= least) continue;
    if (!scene::View::IsViewBlocked(place + Vec3::Up() * 1.4f, ChestOf(from),
                                    core::TagsLayers::GetEyeContactObstaclesLayers()))
      continue;
    least = way.Length(), nearest = place;
  }
  return nearest;
}

}  // namespace game::test
