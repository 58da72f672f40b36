#include "game/minigames/rampage/gangs/rampage_triggers_handler.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/time/coroutine_handler.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/gangs/rampage_gangsters_handler.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"
#include "game/player/player_handler.h"

namespace minigames {

using engine::Node;
using Self = RampageTriggersHandler;

void Self::Init() {
  _icons.clear();
  for (auto* icon : _links.bindings.TriggersMap->GetBelow<map::RadarTargetBehaviour>(true))
    _icons.emplace_back(*icon);
}

void Self::AddListeners() {
  _listening.Add(_links.gangsters.OnStateTriggered, this, &Self::OnStateTriggered);
}

void Self::SpawnTriggers() {
  const auto& aura = engine::TheContent().Require<engine::Template>(_links.settings.AuraPrefab.key);
  _triggers.clear();
  for (const auto& place : _links.bindings.TriggersMap->Children()) {
    Node& node = Node::Build("Rampage glow", place.get(), aura.build);
    node.SetActive(false);
    auto& view = node.Require<RampageTriggerView>();
    view.OnTriggered.Add(this, &Self::Play);
    _triggers.emplace_back(view);
  }
}

void Self::Dispose() {
  _triggers.clear();
  _trigger.Clear();
  _links.coroutines.StopCoroutine(std::exchange(_checkDistanceJob, {}));
}

void Self::DisableTriggers() {
  for (const auto& view : _triggers) {
    if (view && view->IsActiveNow()) view->Disable();
  }
}

void Self::ShowIcons(bool shown) {
  for (const auto& icon : _icons) {
    if (icon) icon->SetVisible(shown);
  }
}

// --- near and far ---

void Self::EnableCheckDistance() {
  if (!_checkDistanceJob) _checkDistanceJob = _links.coroutines.StartCoroutine(CheckDistance());
}

engine::Routine Self::CheckDistance() {
  const engine::Ref self(this);
  while (self && !_triggers.empty()) {
    if (!_links.miniGames.RampageState.IsActive()) CheckTriggers();
    co_yield engine::Wait::Seconds(_links.settings.DistanceCheckIntervalEnableObjects);
  }
}

void Self::CheckTriggers() {
  if (!_links.player.IsExplorer()) return DisableTriggers();
  const engine::Vec3 player = _links.player.GetPosition();
  for (const auto& view : _triggers) {
    if (!view) continue;
    const float distance = engine::Vec3::Distance(player, view->GetNode().Position());
    if (distance < _links.settings.DistancePlayerEnableObjects && !view->IsActiveNow()) view->Enable();
    if (distance > _links.settings.DistancePlayerEnableObjects && view->IsActiveNow()) view->Disable();
  }
  AskAgain();
}

// --- into the fight ---

void Self::Play(RampageTriggerView& view) {
  _trigger = view;
  _links.miniGames.RampagePlay();
  _refused = _links.miniGames.RampageState.IsActive() ? nullptr : &view;
}

// He came with a job or in a race, and has stayed in the glow.
void Self::AskAgain() {
  if (!_refused) return;
  const engine::Vec3 way = _links.player.GetPosition() - _refused->GetNode().Position();
  const bool isInside = way.Flat().Length() < RampageTriggerView::kRadius;
  if (!isInside || _refused->IsLocked()) return _refused.Clear();
  Play(*_refused);
}

void Self::OnStateTriggered(int triggerId) {
  auto found =
      std::ranges::find_if(_triggers, [=](const auto& view) { return view && view->Id() == triggerId; });
  if (found != _triggers.end()) _trigger = *found;
  _links.miniGames.RampagePlay();
}

}  // namespace minigames
