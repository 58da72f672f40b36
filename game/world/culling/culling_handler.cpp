/*
 * Decides which entities are switched off, measured from a position that the links supply.
 * Register gives each entity a pooled target; a worker then runs through the targets in slices,
 * wakes what is near at once and queues what is far. The queue is worked off a limited number per
 * frame, with each target checked again just before. Removed targets are only marked and stay in
 * the list until Purge at the end of a cycle, so that loops paused between frames keep their
 * indices. Init must come before AddListeners and the start of the worker, as both use the links.
 */
#include "game/world/culling/culling_handler.h"

#include <algorithm>
#include <utility>

#include "engine/render/cameras/camera.h"
#include "game/core/base/tags_layers.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/culling/auto_culling_manager_data.h"

namespace world {

using engine::Routine;
using engine::Vec3;
using engine::Wait;

void CullQueue::Add(CullingTarget& target) {
  // The set tells whether the target is queued already, the vector keeps the order.
  if (_entries.insert(&target).second) _targets.push_back(&target);
}

void CullQueue::Remove(CullingTarget& target) {
  if (_entries.erase(&target)) std::erase(_targets, &target);
}

void CullQueue::Clear() {
  _targets.clear();
  _entries.clear();
}

CullingHandler::CullingHandler(core::ICoroutineHandler& coroutines, const AutoCullingManagerData& data)
    : _data(data), _cullingWorker(&coroutines, data.cullingWorker) {}

void CullingHandler::Init(Links links, const std::vector<CullingEntity*>& entities) {
  // Set before the entities are registered, because Register judges a target at once only when
  // there are links. An entity registered earlier waits for a later pass.
  _links = std::make_unique<Links>(std::move(links));
  for (CullingEntity* entity : entities) Register(entity);
  _cullingWorker.SetStartedCallback([this] { return Prepare(); });
  _cullingWorker.SetProcessCallback([this] { return Culling(); });
}

void CullingHandler::AddListeners() {
  if (core::SettingsProvider* settings = _links->settings) {
    _listening.Add(settings->OnQualityChanged, [this](int) { UpdateCameraSettings(); });
    _listening.Add(settings->OnShadowsStateChanged, [this](bool) { UpdateCameraSettings(); });
    _listening.Add(settings->OnPostprocessStateChanged, [this](bool) { UpdateCameraSettings(); });
  }
  _listening.Add(_links->dayPeriodChanged, this, &CullingHandler::OnDayPeriodChanged);
  _listening.Add(_links->teleported, this, &CullingHandler::OnTeleported);
}

void CullingHandler::Register(CullingEntity* entity) {
  if (!entity || !entity->settings) return;
  // A reference into the map: for a new entity it starts as null, and the assignment below fills
  // in the entry.
  CullingTarget*& target = _targetsMap[entity];
  if (!target) {
    target = _targets.emplace_back(_targetsPool.Get()).get();
    target->SetTarget(*entity);
  }
  if (_links) ProcessTransition(*target, _links->cameraPosition());
}

void CullingHandler::Unregister(const CullingEntity& entity) {
  // Takes the entry out but keeps the pointer to the target, which stays in _targets until Purge.
  auto known = _targetsMap.extract(&entity);
  if (!known) return;
  known.mapped()->Remove();
  _hasRemoved = true;
}

void CullingHandler::ProcessTransition(CullingTarget& target, Vec3 position) {
  CullingTransition transition = target.Evaluate(position);
  // Waking can't wait, or things would be missing near the player; switching off can, so it goes
  // through the queue.
  if (transition == CullingTransition::UnCull) target.UnCull();
  if (transition == CullingTransition::Cull) _pendingCulls.Add(target);
}

// An entity that never woke says nothing when it is destroyed.
bool CullingHandler::TryRemove(CullingTarget& target) {
  if (!target.IsRemoved() && target.IsDirty()) {
    std::erase_if(_targetsMap, [&](const auto& known) { return known.second == &target; });
    target.Remove();
    _hasRemoved = true;
  }
  return target.IsRemoved();
}

Routine CullingHandler::Prepare() {
  co_yield Wait::Frame();
  UpdateCameraSettings();
  co_yield ApplyPendingCulls();
}

// By index, here and below: what wakes up may register more.
Routine CullingHandler::Culling() {
  // One position serves the whole pass, though the pass may take several frames; ApplyPendingCulls
  // makes up for that by asking again.
  Vec3 position = _links->cameraPosition();
  for (size_t i = 0; i < _targets.size(); ++i) {
    // 1000 targets pause at 300, 600 and 900 and so take four frames.
    if (i > 0 && i % ChecksPerFrame == 0) co_yield Wait::Frame();
    if (!TryRemove(*_targets[i])) ProcessTransition(*_targets[i], position);
  }
  co_yield ApplyPendingCulls();
  // Comes last, when the pass is over and the queue is empty, because it shifts the indices in
  // _targets.
  Purge();
}

Routine CullingHandler::ApplyPendingCulls() {
  size_t applied = 0;
  Vec3 position = _links->cameraPosition();
  // A target may have come near again or been removed since it was queued. Those skipped don't
  // count towards the frame's limit.
  auto isDue = [&](const CullingTarget& target) {
    return !target.IsRemoved() && target.Evaluate(position) == CullingTransition::Cull;
  };
  for (size_t i = 0; i < _pendingCulls.Count(); ++i) {
    CullingTarget& target = _pendingCulls[i];
    if (!isDue(target)) continue;
    // 130 due targets are spread over three frames: 64, 64 and 2.
    if (applied == CullsPerFrame) {
      co_yield Wait::Frame();
      applied = 0;
      position = _links->cameraPosition();
      // Asked a second time, since the player may have moved and the target may have been removed
      // during the frame in between.
      if (!isDue(target)) continue;
    }
    target.Cull();
    ++applied;
  }
  _pendingCulls.Clear();
}

void CullingHandler::Purge() {
  if (!std::exchange(_hasRemoved, false)) return;
  // Keeps OnTeleported away while the list is being taken apart.
  _isCulling = true;
  // Moves the removed targets to the end and keeps the others in order; the result is the range of
  // the removed ones.
  auto removed = std::ranges::stable_partition(_targets, [](auto& target) { return !target->IsRemoved(); });
  // Ownership moves out before the erase, which would otherwise destroy targets meant for the
  // pool.
  std::vector idle(std::move_iterator(removed.begin()), std::move_iterator(removed.end()));
  _targets.erase(removed.begin(), removed.end());
  for (auto& target : idle) {
    // The queue holds plain pointers, and a pooled target may soon stand for another entity.
    _pendingCulls.Remove(*target);
    _targetsPool.Return(std::move(target));
  }
  _isCulling = false;
}

void CullingHandler::OnTeleported(Vec3 position) {
  if (_isCulling) return;
  // Looks at all targets in one go, without pauses, so that the surroundings are there on arrival.
  for (size_t i = 0; i < _targets.size(); ++i) {
    if (!_targets[i]->IsRemoved()) ProcessTransition(*_targets[i], position);
  }
}

void CullingHandler::OnDayPeriodChanged(core::DayPeriod period) {
  for (size_t i = 0; i < _targets.size(); ++i) {
    if (!TryRemove(*_targets[i])) _targets[i]->ChangeDayPeriod(period);
  }
}

void CullingHandler::UpdateCameraSettings() {
  const core::SettingsProvider* settings = _links->settings;
  if (!settings) return;
  auto level = size_t(settings->GetQualityLevel());
  // With multipliers 0.5 and 1, a distance of 100 m becomes 50 m at level 0; a level beyond the
  // list leaves it at 100 m.
  float multiplier =
      level < _data.qualityDistancesMultipliers.size() ? _data.qualityDistancesMultipliers[level] : 1;
  engine::LayerDistances distances{};
  for (const auto& [layer, distance] : _data.layerCullingDistances)
    distances[size_t(core::TagsLayers::LayerIndex(layer))] = distance * multiplier;
  for (auto& camera : _links->cameras) {
    if (!camera) continue;
    camera->layerDistances = distances;
    camera->hasShadows = settings->GetShadowsState();
    camera->hasEffects = settings->GetPostprocessState();
  }
}

// Tells the game how to make the handler, how to link it to the others once they exist, and which
// member holds it.
static const scene::SceneObject<CullingHandler> row(
    "CullingHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<CullingHandler>(game, *game.Data->autoCullingData);
    },
    [](scene::GamePlayHandler& game, CullingHandler& self) {
      auto cameras = scene::GameObjects::GetSceneObjects<engine::Camera>();
      // Distances are measured from the player, not from a camera, despite the name. The lambda
      // asks the player anew at each call, so the position is always current.
      self.Init({.cameraPosition = [player = game.PlayerHandler] { return player->GetPosition(); },
                 .teleported = game.PlayerHandler->OnPlayerTeleportedEvent,
                 .dayPeriodChanged = game.DayNightCycleHandler->OnDayPeriodChanged,
                 .settings = game.ProviderContainer->SettingsProvider,
                 .cameras = {cameras.begin(), cameras.end()}},
                scene::GameObjects::GetSceneObjects<CullingEntity>());
    },
    &scene::GamePlayHandler::CullingHandler);

}  // namespace world
