// Where an adventure leads him: to the running task, through the arena's door to the boss, or to the egg.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/boss/adventure_boss_fight.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/map/navigation/navigator_module.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace adventures {

using engine::Vec3;

void AdventureHandler::StartNavigation(BiomeRoot& biome) {
  _navigation = {.Id = biome.Settings->Id,
                 .Target = engine::Node::Create("AdventureNavigationTarget", &biome.GetNode())};
}

void AdventureHandler::UpdateNavigation() {
  float now = engine::TheClock().Time();
  if (!_active || now < _navigation.NextUpdate) return;
  _navigation.NextUpdate = now + NavigationInterval;
  Vec3 target;
  if (!FindNavigationTarget(PlayerPosition(), target)) return ReleaseNavigation();
  _hasNavigationTarget = true;
  _navigationPosition = target;
  _navigation.Target->SetPosition(target);
  if (_links.game.HasJob()) return;  // a taxi leads to where its passenger wants to go
  const map::NavigatorModule& navigator = _links.navigator;
  bool isOurs = navigator.ActiveTargetId() == _navigation.Id;
  // A destination of his own hides this way only for as long as it lasts.
  if (isOurs) _navigation.IsVisible = navigator.IsVisible() || navigator.HasOwnDestination();
  bool line = !_task || _task->NavigationLine();
  bool hasChanged = (target - _navigation.IssuedPosition).SqrLength() >
                        NavigationReissueDistance * NavigationReissueDistance ||
                    line != _navigation.IssuedLine;
  if (!isOurs || !_navigation.IsIssued || (navigator.IsVisible() && hasChanged))
    IssueNavigation(target, line);
}

void AdventureHandler::IssueNavigation(Vec3 target, bool line) {
  auto list = std::make_shared<map::TargetList>(_navigation.Id);
  list->Visible = _navigation.IsVisible;
  list->AddTarget(
      _navigation.Target.Get(),
      map::TargetOptions{.Radius = NavigationReachRadius, .Highlight = false, .Arrow = true, .Line = line});
  _links.navigator.Navigate(list);
  _navigation.IssuedPosition = target;
  _navigation.IsIssued = true;
  _navigation.IssuedLine = line;
}

// What another feature has put there meanwhile stays.
void AdventureHandler::ReleaseNavigation() {
  _hasNavigationTarget = false;
  if (std::exchange(_navigation.IsIssued, false) && _links.navigator.ActiveTargetId() == _navigation.Id)
    _links.navigator.Release();
}

void AdventureHandler::StopNavigation() {
  ReleaseNavigation();
  if (_navigation.Target) _navigation.Target->Destroy();
  _navigation = {.IsVisible = false};
}

bool AdventureHandler::FindNavigationTarget(Vec3 from, Vec3& target) {
  if (_task) return _task->TryGetNavigationTarget(from, target);
  switch (GetStage(*_active)) {
    case AdventureStage::Boss:
      return FindBossTarget(from, target);
    case AdventureStage::Won: {  // until he has held his egg
      const PetEggSettings* reward = EggOf(*_active);
      const PetEggView* egg = IsEggWaiting(*_active) ? _links.petEggs.FindEgg(*reward) : nullptr;
      bool waits = egg && egg->GetNode().IsActive() && !egg->WasTaken();
      if (waits) target = egg->GetNode().Position();
      return waits;
    }
    default:
      return false;
  }
}

// To the arena's door first, unless he is there or already nearer to the boss.
bool AdventureHandler::FindBossTarget(Vec3 from, Vec3& target) const {
  if (_active->IsInArena(from)) return false;
  const npc::HumanBotUnit* boss = _bossFight->Boss();
  const engine::Node* home = boss ? nullptr : _active->GetPoint(_active->Settings->Boss.pointId);
  if (!boss && !home) return false;
  target = boss ? boss->Position() : home->Position();
  if (const engine::Node* door = _active->GetPoint(BiomePoints::ArenaExit)) {
    Vec3 outside = door->Position();
    if (Vec3::Distance(from, outside) > NavigationReachRadius &&
        Vec3::Distance(from, target) >= Vec3::Distance(outside, target))
      target = outside;
  }
  return true;
}

}  // namespace adventures
