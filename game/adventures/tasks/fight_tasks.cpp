/*
 * Two tasks that measure progress in beaten enemies. KillCountTask spawns its whole group at once
 * and completes when it is dead. WavesTask first sets up a switch; using it starts the first wave,
 * each beaten wave brings on the next, and after the last one the gate opens and the task
 * completes. Both compare the count with Current() each frame and report only changes.
 */
#include "game/adventures/tasks/fight_tasks.h"

#include "engine/scene/node.h"
#include "game/adventures/world/adventure_interactable.h"
#include "game/adventures/world/biome_gate.h"
#include "game/adventures/world/biome_root.h"
#include "game/adventures/world/biome_station.h"
#include "game/core/text/ln.h"
#include "game/scene/effects/effects_handler.h"

namespace adventures {

using engine::Vec3;

// --- so many to beat ---

KillCountTask::KillCountTask(const KillCountTaskSettings& settings, const AdventureTaskContext& context)
    : AdventureTask(settings, context), _settings(settings), _enemies(context, true, false) {}

void KillCountTask::Start() {
  _enemies.Release();
  _enemies.Spawn(_settings.Enemies);
  SetProgress(0, _enemies.Total());
}

void KillCountTask::UpdateFrame() {
  _enemies.UpdateArrows();
  if (_enemies.Dead() != Current()) SetProgress(_enemies.Dead(), _enemies.Total());
  if (_enemies.AllDead()) Complete();
}

bool KillCountTask::TryGetNavigationTarget(Vec3 from, Vec3& target) {
  const std::string& id = _settings.ApproachPointId;
  const engine::Node* approach = id.empty() ? nullptr : Context.Biome->GetPoint(id);
  // Off the island he is led to the approach point. Once on it, or without such a point, he is led
  // to the nearest living enemy, and _navigationLine is off.
  _navigationLine = approach && !Context.Biome->Contains(from);
  if (!_navigationLine) return _enemies.TryGetNearestAlive(from, target);
  target = approach->Position();
  return true;
}

// --- waves ---

WavesTask::WavesTask(const WavesTaskSettings& settings, const AdventureTaskContext& context)
    : AdventureTask(settings, context), _settings(settings), _enemies(context, true, true) {}

void WavesTask::Start() {
  // Clears the switch and enemies of an earlier run, so that Start also works as a restart.
  Stop();
  _wave = _killed = 0;
  _switch = AdventureInteractable::Create(*Context.Biome->GetPoint(_settings.StartPointId),
                                          core::Ln::Get(_settings.StartAction), [this] { StartWaves(); });
  SetProgress(0, TotalEnemies());
  SetGoal(_settings.StartAction);
}

void WavesTask::Stop() {
  _enemies.Release();
  if (_switch) _switch->GetNode().Destroy();
  _switch.Clear();
}

// Counted from the settings, because later waves are not spawned yet: waves of 3, 4 and 5 show 12
// from the start.
int WavesTask::TotalEnemies() const {
  int total = 0;
  for (const EnemyWave& wave : _settings.Waves) total += int(wave.enemies.size());
  return total;
}

void WavesTask::StartWaves() {
  // _wave is the number of waves started, so anything above 0 means that the switch has done its
  // work.
  if (_wave > 0) return;
  if (_settings.StartSound != core::EffectName::None)
    Context.Effects->PlayEffect(_settings.StartSound, _switch->GetNode().Position());
  if (auto* station = Context.Biome->GetNode().GetFirstBelow<BiomeStation>()) station->PullLever();
  _switch->GetNode().Destroy();
  _switch.Clear();
  SetGoal(_settings.Goal);
  StartWave();
}

// The old value is the index and the new one the count: the first call spawns wave 0 and leaves
// _wave at 1.
void WavesTask::StartWave() { _enemies.Spawn(_settings.Waves[size_t(_wave++)].enemies); }

void WavesTask::UpdateFrame() {
  if (_wave == 0 || IsCompleted()) return;
  _enemies.UpdateArrows();
  _enemies.UpdateStuck();
  // _killed holds the waves already beaten. With waves of 3 and 4, one dead in the second gives 3
  // + 1 = 4 of 7.
  if (int killed = _killed + _enemies.Dead(); killed != Current()) SetProgress(killed, TotalEnemies());
  if (!_enemies.AllDead()) return;
  // Added before Release, which gives up the group that the total is read from.
  _killed += _enemies.Total();
  _enemies.Release();
  size_t(_wave) < _settings.Waves.size() ? StartWave() : Open();
}

bool WavesTask::TryGetNavigationTarget(Vec3 from, Vec3& target) {
  const engine::Node* start = _wave == 0 ? Context.Biome->GetPoint(_settings.StartPointId) : nullptr;
  _navigationLine = start != nullptr;
  if (!start) return _enemies.TryGetNearestAlive(from, target);
  target = start->Position();
  return true;
}

void WavesTask::Open() {
  if (BiomeGate* gate = FindGate()) gate->SetOpen(true, true);
  Complete();
}

// Picks the gate whose door is nearest to the point, leaving out boss arenas; squared distances
// are enough to compare. Without a point the result is null, and Open then just completes the
// task.
BiomeGate* WavesTask::FindGate() const {
  const engine::Node* point = Context.Biome->GetPoint(_settings.GatePointId);
  BiomeGate* nearest = nullptr;
  float least = std::numeric_limits<float>::infinity();
  for (BiomeGate* gate : Context.Biome->GetNode().GetBelow<BiomeGate>(true)) {
    if (!point || gate->IsBossArena()) continue;
    float distance = (gate->DoorPosition() - point->Position()).SqrLength();
    if (distance < least) least = distance, nearest = gate;
  }
  return nearest;
}

}  // namespace adventures
