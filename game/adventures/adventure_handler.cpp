/*
 * Carries a biome's adventure from Start to Exit and keeps its gates, goal line, camp NPC and step
 * reports in line with it. Starting has to run before the first frame, as it builds the guides,
 * maps and streamers and subscribes to the events. Progress lies with the provider, and the stage
 * is worked out from it anew at each question. A completed task is recorded there first, then
 * StartNextTask picks the next task, the boss fight or, after a win, the roamers. Whatever may
 * alter the goal sets _goalDirty, and UpdateFrame then raises the line.
 */
#include "game/adventures/adventure_handler.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/boss/adventure_boss_fight.h"
#include "game/adventures/guide/adventure_goal_target.h"
#include "game/adventures/guide/adventure_guide.h"
#include "game/adventures/guide/adventure_map.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/adventures/tasks/adventure_camp_npc.h"
#include "game/adventures/tasks/escort_task.h"
#include "game/adventures/world/biome_environment_streamer.h"
#include "game/adventures/world/biome_gate.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/player_weapon_observer.h"

namespace adventures {

using core::CrashLogger;
using core::Ln;
using engine::Vec3;

namespace {

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](char c) { return char(std::tolower(c)); });
  return text;
}

// "ExitBattle" gives "exit_battle".
std::string SnakeCase(const std::string& name) {
  std::string text;
  for (size_t i = 0; i < name.size(); ++i) {
    // Only a capital after a small letter gets an underscore, so "HPLost" gives "hplost".
    if (i > 0 && std::isupper(name[i]) && std::islower(name[i - 1])) text += '_';
    text += name[i];
  }
  return Lower(text);
}

}  // namespace

// _links is declared first and therefore filled first. The other members read it and not the
// parameter, which has been moved from by then.
AdventureHandler::AdventureHandler(Links links, std::unique_ptr<AdventureBossFight> bossFight)
    : _links(std::move(links)),
      _config(*_links.provider.Config()),
      _bossFight(std::move(bossFight)),
      _corpses(_links.npcManager) {}

// Defined here, where the types the header only declares are complete; the unique_ptrs need that
// to delete them.
AdventureHandler::~AdventureHandler() = default;

// --- what there is ---

void AdventureHandler::Starting() {
  for (const auto& biome : _links.bindings.Biomes) {
    if (!biome->Settings) {
      CrashLogger::LogError("Biome '" + biome->GetNode().name + "' has no settings.");
      // Such a biome gets no guide, map or streamer, and the other loops over the bindings pass it
      // over as well.
      continue;
    }
    // An unlisted biome is only reported; it is set up like the others all the same.
    if (std::ranges::find(_config.Biomes, biome->Settings) == _config.Biomes.end()) {
      CrashLogger::LogError("Biome '" + biome->GetNode().name + "' is not listed in " + _config.Key() +
                            ": its egg stays locked.");
    }
    _guides.push_back(std::make_unique<AdventureGuide>(*biome, *this, _config, _links.npcManager));
    _guides.back()->Starting();
    _maps.push_back(std::make_unique<AdventureMap>(*biome, *this));
    _maps.back()->Starting();
    SetGates(*biome, false);
    // Gates that arrive with a loaded environment were not there for the call above, so the state
    // is applied again after loading, without animation.
    auto streamer = std::make_unique<BiomeEnvironmentStreamer>(
        *biome, [this](BiomeRoot& loaded) { SetGates(loaded, false); });
    if (streamer->HasEnvironment()) _streamers.push_back(std::move(streamer));
  }
  _listening.Add(_links.weaponObserver.WeaponShooted, [this](auto&) { EndProtection(); });
  _listening.Add(_links.provider.OnProgressChangedEvent, this, &AdventureHandler::OnProgressChanged);
  _listening.Add(_bossFight->OnWonEvent, this, &AdventureHandler::OnBossWon);
  _listening.Add(_bossFight->OnExitBattleEvent, this, &AdventureHandler::OnExitBattle);
  _listening.Add(_bossFight->OnAttemptStartedEvent, this, &AdventureHandler::OnAttemptStarted);
  _listening.Add(_bossFight->OnAttemptEndedEvent, [this](AttemptEnd end, int healthPercent) {
    // A win is reported by OnBossWon.
    if (end == AttemptEnd::Won) return;
    Report(AdventureStep::BossAttemptLost, {.reason = SnakeCase(engine::NameOf(end)),
                                            .attempt = _bossAttempts,
                                            .bossHealthPercent = healthPercent});
  });
  // Hears every change of the goal line, its own included, which _isRaisingGoal filters out. With
  // _shownGoal cleared, ShowGoal raises even a text that has not changed. Another feature's goal
  // stays until it is taken away or something here marks the goal dirty.
  _listening.Add(_links.eventMachine.OnTargetChanged, [this](story::ITargetItem* goal) {
    if (_isRaisingGoal || !_active) return;
    _shownGoal.clear();
    if (!goal) _goalDirty = true;  // a job or a quest that had the display's line is over
  });
  // Marking is enough: in the new language the text differs from _shownGoal, so ShowGoal raises it
  // again.
  _listening.Add(core::Localisation::Current().OnLanguageChanged, [this] { _goalDirty |= IsActive(); });
  _listening.Add(_links.petEggs.OnEggStageEvent, [this](PetEggStage, auto&) { _goalDirty |= IsActive(); });
  ValidateEggs();
}

// Compares the two configs both ways: reward eggs that no biome hands out, then biomes whose egg
// is unknown or not flagged. It only logs and changes nothing.
void AdventureHandler::ValidateEggs() const {
  const PetEggsConfig& eggs = _links.eggs.Config();
  for (const PetEggSettings& egg : eggs.Eggs()) {
    if (egg.adventureReward &&
        std::ranges::find(_config.Biomes, egg.pet, &BiomeSettings::Egg) == _config.Biomes.end()) {
      CrashLogger::LogError("Egg '" + egg.id + "' is an adventure reward, but no biome in " + _config.Key() +
                            " hands it out: it stays locked.");
    }
  }
  for (const BiomeSettings* biome : _config.Biomes) {
    if (!biome->Egg) continue;
    const PetEggSettings* last = nullptr;
    // There is no break on purpose of the result: if several eggs share the pet, the last one
    // listed is judged.
    for (const PetEggSettings& egg : eggs.Eggs()) {
      if (egg.pet == biome->Egg) last = &egg;
    }
    if (!last) {
      CrashLogger::LogError("Biome '" + biome->Id + "' hands out '" + biome->Egg->Key() +
                            "', which is not in " + eggs.Key() + ".");
    } else if (!last->adventureReward) {
      CrashLogger::LogError("Egg '" + last->id + "' is handed out by biome '" + biome->Id +
                            "' but is not flagged as an adventure reward: it is free from the start.");
    }
  }
}

// The subscriptions go first, so that nothing taken down below can call back into the handler.
void AdventureHandler::Dispose() {
  _listening.Clear();
  _taskListening.Clear();
  // Whoever walks for them goes back while there is still somebody to take him.
  _task.reset(), _pastTask.reset(), _campNpc.reset();
  for (auto& guide : _guides) guide->Dispose();
  _guides.clear();
  for (auto& streamer : _streamers) streamer->Unload();
  _streamers.clear();
}

engine::Task<> AdventureHandler::Preload(Vec3 position) {
  std::vector<engine::Task<>> loading;
  // Every load is asked for before the first is awaited, so those that begin at the call can run
  // side by side.
  for (auto& streamer : _streamers) loading.push_back(streamer->Preload(position));
  for (const engine::Task<>& one : loading) co_await one;
}

Vec3 AdventureHandler::PlayerPosition() const {
  return _links.playerHandler.GetMovingTransform()->Position();
}

// Goes by the order of the list, not by what was done last: with A, B and C and only B completed,
// it gives A, and after that C.
const AdventureTaskSettings* AdventureHandler::FindNextTask(const BiomeRoot& biome) const {
  for (const AdventureTaskSettings* task : biome.Settings->Tasks) {
    if (!_links.provider.IsTaskCompleted(biome.Settings->Id, task->Id)) return task;
  }
  return nullptr;
}

AdventureStage AdventureHandler::GetStage(const BiomeRoot& biome) const {
  // Asked before the tasks, so a beaten boss counts as won even if a task is still open. A biome
  // without tasks is at the boss from the start.
  if (_links.provider.IsBossDefeated(biome.Settings->Id)) return AdventureStage::Won;
  return FindNextTask(biome) ? AdventureStage::Tasks : AdventureStage::Boss;
}

bool AdventureHandler::IsStarted(const BiomeRoot& biome) const {
  return _links.provider.IsStarted(biome.Settings->Id);
}

const PetEggSettings* AdventureHandler::EggOf(const BiomeRoot& biome) const {
  return _links.eggs.Config().GetEgg(biome.Settings->Egg);
}

bool AdventureHandler::IsEggWaiting(const BiomeRoot& biome) const {
  const PetEggSettings* egg = EggOf(biome);
  return egg && _links.eggs.IsInWorld(*egg);
}

BiomeRoot* AdventureHandler::FindBiome(Vec3 position) const {
  for (const auto& biome : _links.bindings.Biomes) {
    if (biome->Settings && biome->Contains(position)) return biome.Get();
  }
  return nullptr;
}

void AdventureHandler::SetGates(BiomeRoot& biome, bool animated) {
  // The stage decides for ordinary gates, which open once no task is left. Arena gates ignore it
  // and are shut only while an attempt runs.
  bool isOpen = GetStage(biome) != AdventureStage::Tasks;
  for (BiomeGate* gate : biome.GetNode().GetBelow<BiomeGate>(true))
    gate->SetOpen(gate->IsBossArena() ? !_bossFight->IsAttempt() : isOpen, animated);
}

void AdventureHandler::OnProgressChanged(const std::string& biomeId) {
  _goalDirty = true;
  for (const auto& biome : _links.bindings.Biomes) {
    if (biome->Settings && biome->Settings->Id == biomeId) SetGates(*biome, true);
  }
  if (_active && _active->Settings->Id == biomeId) SyncCampNpc();
}

// --- every frame ---

void AdventureHandler::UpdateFrame() {
  float now = engine::TheClock().Time();
  // The call that completed this task has returned by now, so it can be destroyed.
  _pastTask.reset();
  if (_protectionUntil > 0 && now >= _protectionUntil) EndProtection();
  for (auto& guide : _guides) guide->UpdateFrame();
  for (auto& map : _maps) map->UpdateFrame();
  for (auto& streamer : _streamers) streamer->Update(PlayerPosition(), now, _active == &streamer->Biome());
  if (!_active) return UpdateIdle();
  // Checked before the task and the boss get their frame, so neither runs on for a player who has
  // gone.
  if (HasLeft()) return Exit(AdventureExitReason::Border);
  if (_task) _task->UpdateFrame();
  if (_campNpc) _campNpc->UpdateFrame();
  _corpses.UpdateFrame();
  _bossFight->UpdateFrame();
  _roamers.UpdateFrame();
  // _active is asked again because the updates above may have ended the adventure.
  if (_goalDirty && _active) ShowGoal();
  UpdateNavigation();
}

void AdventureHandler::UpdateIdle() {
  if (_idleBiome) {
    // He comes in by crossing the border but is let go only 30 metres beyond it, so a walk along
    // the edge does not clear and restart the roamers again and again.
    if (_idleBiome->DistanceToBorder(PlayerPosition()) > IdleLeaveMargin) return StopIdling();
    _roamers.UpdateFrame();
    return _corpses.UpdateFrame();
  }
  // A dead or respawning player begins nothing at the place where he fell.
  if (IsRespawning() || _links.playerHandler.GetHealth() < 1) return;
  BiomeRoot* biome = FindBiome(PlayerPosition());
  if (!biome) return;
  // A won island goes on by itself when he enters. The others only get their roamers here and wait
  // for somebody to call Start.
  if (GetStage(*biome) == AdventureStage::Won) return Start(*biome);
  _idleBiome = biome;
  _roamers.Start(ContextOf(*biome));
}

void AdventureHandler::StopIdling() {
  if (!_idleBiome) return;
  _roamers.Stop();
  _corpses.ReleaseAll();
  _idleBiome.Clear();
}

// A dead one has left nothing.
bool AdventureHandler::HasLeft() {
  if (_active->Contains(PlayerPosition())) {
    _border.HasEntered = true;
    return false;
  }
  if (_links.playerHandler.GetHealth() <= 0) return false;
  float margin = _links.playerHandler.IsDriver() ? DriverLeaveBeforeEnterMargin : LeaveBeforeEnterMargin;
  // Once he has been inside, being outside is enough. Before that, if he began 25 metres away, he
  // has left beyond 25 + 40 = 65 metres on foot or 25 + 150 = 175 metres when driving.
  return _border.HasEntered || _active->DistanceToBorder(PlayerPosition()) > _border.StartDistance + margin;
}

AdventureTaskContext AdventureHandler::ContextOf(BiomeRoot& biome) {
  return {.Biome = &biome,
          .Provider = &_links.provider,
          .PlayerHandler = &_links.playerHandler,
          .NpcManager = &_links.npcManager,
          .Corpses = &_corpses,
          .Effects = &_links.effects};
}

// --- its course ---

void AdventureHandler::Start(BiomeRoot& biome) {
  if (_active == &biome) return;
  if (_active) Exit(AdventureExitReason::Switch);
  StopIdling();
  _active = biome;
  _bossAttempts = 0;
  const AdventureTaskSettings* next = FindNextTask(biome);
  // Has to follow the setting of _active, as Report drops any step without one.
  Report(AdventureStep::Started, {.taskId = next ? next->Id : ""});
  _border = {.StartDistance = biome.DistanceToBorder(PlayerPosition())};
  // The task, the boss fight, the roamers and the camp NPC started below all take this context, so
  // it must be filled by then.
  _context = ContextOf(biome);
  StartNavigation(biome);
  OnStartedEvent(biome);
  StartNextTask();
  // Brings back the NPC of an escort completed before this start.
  SyncCampNpc();
  if (GetStage(biome) == AdventureStage::Boss) QuickMessage(biome.Settings->Boss.gateOpenLine);
}

void AdventureHandler::Exit(AdventureExitReason reason) {
  if (!_active) return;
  // Reported first, while both are still there: Report needs _active, and StopTask takes away the
  // task whose id is sent.
  Report(AdventureStep::Exited,
         {.taskId = _task ? _task->Settings().Id : "", .reason = Lower(engine::NameOf(reason))});
  StopTask();
  _campNpc.reset();
  _bossFight->Stop();
  _roamers.Stop();
  _corpses.ReleaseAll();
  // Listeners of OnExitedEvent already find the handler inactive, so the biome is handed to them
  // through this reference.
  engine::Ref<BiomeRoot> left = std::exchange(_active, {});
  _context = {};
  StopNavigation();
  HideGoal();
  _links.petEggs.PointGpsToBase();
  OnExitedEvent(*left);
}

void AdventureHandler::StopTask() {
  // Unsubscribed before Stop, so that nothing the task raises while it stops is taken for progress
  // or completion.
  _taskListening.Clear();
  if (!_task) return;
  _task->Stop();
  // Kept until the next frame: if the task's own completion event led here, destroying it now
  // would remove an object whose code is still running.
  _pastTask = std::move(_task);
}

void AdventureHandler::StartNextTask() {
  StopTask();
  const AdventureTaskSettings* next = FindNextTask(*_active);
  if (next) {
    _task = _factory.Create(*next, _context);
    // Subscribed before Start, so a task that moves on or completes at once is still heard.
    _taskListening.Add(_task->OnProgressEvent, this, &AdventureHandler::OnTaskProgress);
    _taskListening.Add(_task->OnCompletedEvent, this, &AdventureHandler::OnTaskCompleted);
    _task->Start();
  } else if (GetStage(*_active) == AdventureStage::Boss) {
    _bossFight->Start(_context);
  } else {
    _roamers.Start(_context);
  }
  _goalDirty = true;
  OnTaskChangedEvent(_task.get());
  if (next) Report(AdventureStep::TaskStarted, {.taskId = next->Id});
}

void AdventureHandler::OnTaskProgress() {
  _goalDirty = true;
  if (_task) OnTaskProgressEvent(*_task);
}

void AdventureHandler::OnTaskCompleted() {
  const AdventureTaskSettings& settings = _task->Settings();
  // The freed NPC is handed over before the completion is recorded. Should that raise the progress
  // event, SyncCampNpc finds _campNpc filled and spawns no second one.
  if (auto* escort = dynamic_cast<EscortTask*>(_task.get())) {
    _campNpc = std::make_unique<AdventureCampNpc>(escort->EscortSettings(), _context);
    _campNpc->Adopt(escort->TakeNpc());
  }
  _links.provider.CompleteTask(_active->Settings->Id, settings.Id);
  Report(AdventureStep::TaskCompleted, {.taskId = settings.Id});
  if (auto* line = dynamic_cast<const IAdventureDoneLine*>(&settings)) QuickMessage(line->DoneLine);
  StartNextTask();
}

void AdventureHandler::RestartTask() {
  if (!_task) return _bossFight->Restart();
  // The same object starts over, so the subscriptions made in StartNextTask still hold.
  _task->Stop();
  _task->Start();
}

// Whoever was freed last stands at his camp.
void AdventureHandler::SyncCampNpc() {
  const EscortTaskSettings* last = nullptr;
  for (const AdventureTaskSettings* task : _active->Settings->Tasks) {
    auto* escort = dynamic_cast<const EscortTaskSettings*>(task);
    // Later entries replace earlier ones: with escorts as tasks 2 and 5, both completed, the one
    // of task 5 is taken.
    if (escort && _links.provider.IsTaskCompleted(_active->Settings->Id, task->Id)) last = escort;
  }
  if (!last) return _campNpc.reset();
  // One who is already there stays, whether he was adopted from his escort or spawned earlier.
  if (_campNpc) return;
  _campNpc = std::make_unique<AdventureCampNpc>(*last, _context);
  _campNpc->Spawn();
}

// --- the boss ---

void AdventureHandler::OnExitBattle() {
  // He is moved out before the fight is set up again. Without an exit point he stays where he is,
  // and the fight restarts all the same.
  if (const engine::Node* outside = _active->GetPoint(BiomePoints::ArenaExit)) TeleportTo(*outside);
  _bossFight->Restart();
}

void AdventureHandler::OnBossWon() {
  QuickMessage(_active->Settings->Boss.defeatedLine);
  _goalDirty = true;
  // StartNextTask does not run after a win, so the roamers of the won island are started here.
  _roamers.Start(_context);
  OnBossDefeatedEvent(*_active);
  Report(AdventureStep::BossWon, {.attempt = _bossAttempts});
}

void AdventureHandler::OnAttemptStarted() {
  // Counted up before it is sent, so the first attempt is 1, and its loss or win is reported under
  // the same number.
  Report(AdventureStep::BossAttemptStarted, {.attempt = ++_bossAttempts});
}

// --- what is seen and told ---

std::string AdventureHandler::CurrentGoalText() const {
  if (_task) return _task->GoalText();
  if (!_active) return {};
  const BiomeBossSettings& boss = _active->Settings->Boss;
  if (GetStage(*_active) != AdventureStage::Won) return Ln::Get(boss.goal);
  const PetEggView* egg = IsEggWaiting(*_active) ? _links.petEggs.FindEgg(*EggOf(*_active)) : nullptr;
  // An egg that is still in the world but has been taken up no longer counts. The text is then
  // empty, and ShowGoal hides the line.
  const bool isStillThere = IsEggWaiting(*_active) && !(egg && egg->WasTaken());
  return !EggOf(*_active) || isStillThere ? Ln::Get(boss.takeEggGoal) : std::string();
}

void AdventureHandler::ShowGoal() {
  _goalDirty = false;
  std::string text = CurrentGoalText();
  if (text.empty()) return HideGoal();
  // Many things mark the goal dirty without altering its text; this keeps them from raising it
  // again.
  if (text == _shownGoal) return;
  _shownGoal = text;
  AdventureGoalTarget goal(_active->Settings->Id, text);
  RaiseGoal(&goal);
  OnGoalChangedEvent(text);
}

void AdventureHandler::HideGoal() {
  _goalDirty = false;
  // Empty means the line is not ours at present, so another feature's goal is not wiped out.
  if (std::exchange(_shownGoal, {}).empty()) return;
  RaiseGoal(nullptr);
}

void AdventureHandler::RaiseGoal(story::ITargetItem* goal) {
  _isRaisingGoal = true;
  _links.eventMachine.FireTargetChanged(goal);
  _isRaisingGoal = false;
}

void AdventureHandler::QuickMessage(core::WordIDs word) const {
  if (word != core::kEmptyWord) _links.eventMachine.FireQuickMessage(Ln::Get(word));
}

void AdventureHandler::Report(AdventureStep step, const Step& details) {
  if (!_active || OnStepEvent.IsEmpty()) return;
  const auto& tasks = _active->Settings->Tasks;
  // The number counts from 1 in the order of the list, so the third task sends 3. A step without a
  // task, or with an id not in the list, sends 0.
  auto task = std::ranges::find(tasks, details.taskId, &AdventureTaskSettings::Id);
  bool hasNumber = !details.taskId.empty() && task != tasks.end();
  OnStepEvent({.Step = step,
               .BiomeId = _active->Settings->Id,
               .Stage = GetStage(*_active),
               .TaskId = details.taskId,
               .TaskNumber = hasNumber ? int(task - tasks.begin()) + 1 : 0,
               .Reason = details.reason,
               .Attempt = details.attempt,
               .BossHealthPercent = details.bossHealthPercent});
}

}  // namespace adventures
