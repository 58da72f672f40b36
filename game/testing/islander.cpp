#include "game/testing/islander.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/biome_settings.h"
#include "game/adventures/boss/adventure_boss.h"
#include "game/adventures/boss/adventure_boss_fight.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"

namespace game::test {

using adventures::AdventureHandler;
using adventures::AdventureStage;
using npc::HumanBotUnit;

namespace {

constexpr float kSeesThem = 32, kTheyComeFor = 14;  // metres
scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
double Now() { return engine::TheClock().TimeExact(); }

}  // namespace

Islander::Islander(engine::test::GameRun& game, const std::string& island)
    : _run(game), _me(game), _driver(game, _me), _way(game, _me, _driver), _fighter(_me, [this] {
        return Enemies();
      }) {
  _fighter.danger = [this] { return BossRing(); };
  // Before the boss he keeps clear of the gate: whoever steps out begins again.
  _fighter.mayStandAt = [this](Vec3 place) {
    constexpr float kRoom = 27;  // metres round the arena's middle
    bool hasBoss = Adventures().BossFight().Boss() && _island->IsInArena(_me.Feet());
    return !hasBoss ||
           Vec3::Distance(place, _island->GetPoint(adventures::BiomePoints::Boss)->Position()) < kRoom;
  };
  for (const auto& one : Game().Bindings<adventures::AdventuresBindings>().Biomes) {
    if (one->Settings->Id == island) _island = one;
  }
  const engine::Node& guide = *_island->GetPoint(adventures::BiomePoints::Guide);
  Vec3 before = guide.Position() + Vec3(2.2f, 0, 1);
  Vec3 way = guide.Position() - before;
  _me.PutAt(before, std::atan2(way.x, way.z) * engine::kRadToDeg);
}

AdventureHandler& Islander::Adventures() const { return *Game().Find<AdventureHandler>(); }

std::vector<HumanBotUnit*> Islander::Enemies() const {
  std::vector<HumanBotUnit*> enemies;
  for (HumanBotUnit* unit : Game().Find<npc::SpawnManager>()->Npc.Spawned()) {
    bool isHostile = unit->IsActive() && unit->Brain()->GetNode().IsActive() && unit->Template() &&
                     unit->Template()->unitType == core::UnitType::Rampage;
    if (isHostile && Vec3::Distance(unit->Position(), _me.Feet()) < kSeesThem) enemies.push_back(unit);
  }
  return enemies;
}

std::optional<Fighter::Danger> Islander::BossRing() const {
  const HumanBotUnit* boss = Adventures().BossFight().Boss();
  auto* mind =
      boss && boss->Brain() ? boss->Brain()->GetNode().GetComponent<adventures::AdventureBoss>() : nullptr;
  if (!mind || !mind->IsSlamming()) return std::nullopt;
  return Fighter::Danger{boss->Position(), mind->Slam().radius};
}

bool Islander::TalkToGuide() {
  for (double end = Now() + 20; Now() < end && !CanTap("Talk/Yes");) {
    if (CanTap("Plate")) _run.Tap("Plate");
    _run.Seconds(0.3);
  }
  if (!CanTap("Talk/Yes")) return false;
  _run.Tap("Talk/Yes");
  _run.Seconds(0.3);
  return Adventures().Active() == _island.Get();
}

void Islander::BeAPerson() {
  _isAPerson = true;
  _fighter.reaction = 0.4f, _fighter.stray = 3;
}

// Those who are at him, and all whom he is here for.
bool Islander::MustFight() const {
  for (HumanBotUnit* enemy : Enemies()) {
    if (Vec3::Distance(enemy->Position(), _me.Feet()) < kTheyComeFor || enemy->CurrentTarget()) return true;
  }
  return false;
}

void Islander::GoTo(Vec3 goal) {
  constexpr double kPatience = 3, kLooksEvery = 8, kLooks = 1.5;  // seconds
  if (_isAPerson && Now() > _lookedRound + kLooksEvery) {
    _way.LetGo();
    _run.Seconds(kLooks);
    _lookedRound = Now(), _isOnHisWay = false;
  }
  if (!_isOnHisWay || Vec3::Distance(_me.Feet(), _anchor) > 1) _anchor = _me.Feet(), _anchorTime = Now();
  if (Now() > _anchorTime + kPatience) {  // something has caught his thumb
    _way.LetGo();
    _run.Seconds(0.3);
    _anchorTime = Now();
  }
  _isOnHisWay = true;
  _way.WalkAlong(_way.WayTo(goal));
}

// Looks at it until its button shows.
bool Islander::UseWhatIsNear(Vec3 goal) {
  constexpr float kReach = 2.4f;  // metres
  if ((goal - _me.Feet()).Flat().Length() > kReach) return false;
  _isOnHisWay = false;
  _way.LetGo();
  _me.AimAt(goal, 0.6);
  if (!CanTap("Use")) return false;
  _run.Tap("Use");
  _run.Seconds(0.3);
  return true;
}

std::string Islander::Play(double seconds) {
  AdventureHandler& adventures = Adventures();
  if (adventures.Active() != _island.Get() && !TalkToGuide()) return "the guide doesn't answer";
  double end = Now() + seconds;
  while (Now() < end) {
    if (adventures.GetStage(*_island) == AdventureStage::Won) return _me.LetGo(), "";
    const std::string before = std::exchange(_doing, adventures.CurrentGoalText());
    constexpr double kReads = 3;  // seconds
    if (_isAPerson && before.substr(0, before.find(':')) != _doing.substr(0, _doing.find(':')))
      _me.LetGo(), _run.Seconds(kReads);
    if (!_me.IsWalking()) {
      ++_falls;
      _me.LetGo();
      _run.WaitFor(
          "him on his feet again", [&] { return _me.IsWalking() && !Game().UIGameHandler->IsFaded(); }, 30);
      _run.Seconds(1);  // a thumb that comes down behind the fade moves nobody
      continue;
    }
    if (MustFight() || BossRing()) {
      if (std::exchange(_isOnHisWay, false)) _way.LetGo();
      _fighter.Round();
      continue;
    }
    if (!adventures.HasNavigationTarget()) {
      const HumanBotUnit* boss = adventures.BossFight().Boss();
      if (boss)
        GoTo(boss->Position());
      else
        _me.Push({}), _me.Frame();
      continue;
    }
    Vec3 goal = adventures.NavigationPosition();
    if (!UseWhatIsNear(goal)) GoTo(goal);
  }
  _me.LetGo();
  return _doing;
}

bool Islander::TakeEgg(double seconds) {
  const auto* carrier = Game().Find<adventures::PetEggsHandler>()->Carrier();
  for (double end = Now() + seconds; Now() < end && !carrier->Held();) {
    if (!Adventures().HasNavigationTarget()) {
      _me.Frame();
    } else if (Vec3 egg = Adventures().NavigationPosition();
               !UseWhatIsNear(egg + Vec3::Up() * adventures::PetEggView::HalfHeight)) {
      GoTo(egg);
    }
  }
  _way.LetGo();
  return carrier->Held() != nullptr;
}

}  // namespace game::test
