#pragma once
// Gang fights. Six places in the city glow; whoever steps into one, or hurts one of those who stand there, fights the
// gang of the present level and at last its boss, who leaves an outfit or money. Then the glows rest.

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/rampage/gangs/rampage_gangsters_handler.h"
#include "game/minigames/rampage/gangs/rampage_level_handler.h"
#include "game/minigames/rampage/gangs/rampage_level_unlocker.h"
#include "game/minigames/rampage/gangs/rampage_triggers_handler.h"
#include "game/minigames/rampage/loot/dropped_loot_box_handler.h"
#include "game/scene/objects/updatable.h"

namespace profile {
class ProfileLevelingProvider;
}
namespace scene {
class PaycheckHandler;
}
namespace shop {
class GiftsController;
}

namespace minigames {

class RampageHandler : public engine::Tracked, public scene::IUpdatable, public IDroppedLootBoxOwner {
 public:
  static constexpr auto Feature = core::ProfileLevelingUnlockableFeature::RampageMode;

  struct Links {
    core::ICoroutineHandler& coroutines;
    const RampageSettings& settings;
    state::Storage<RampageStorage>& storage;
    const state::Storage<skins::SkinStorage>& skins;
    const RampageBindings& bindings;
    player::PlayerHandler& player;
    MiniGameMachine& miniGames;
    npc::UnitManager<npc::HumanBotUnit>& units;
    const npc::PathHandler& paths;
    shop::GiftsController* gifts;
    state::EventMachine& events;
    state::GameMachine& game;
    scene::PaycheckHandler& paycheck;
    profile::ProfileLevelingProvider& leveling;
    DroppedLootBoxHandler& boxes;
    state::Storage<DroppedLootBoxStorage>& boxesStorage;
  };
  explicit RampageHandler(const Links& links);

  engine::Event<> OnLootPickedEvent, OnLootBoxCollectedEvent, OnRampageTitleHided, OnBossCame;

  bool IsUnlocked() const;
  bool CanBePlayed() const {
    return IsUnlocked() && !_isInitLevelFailed && !_triggersHandler.Triggers().empty();
  }
  void Init();
  void AddListeners();
  void RemoveListeners() { _listening.Clear(), _triggersHandler.RemoveListeners(); }
  void UpdateFrame() override { _gangstersHandler.UpdateFrame(); }
  void StartState();  // the title has gone
  void Dispose();

  RampageLevelHandler& LevelHandler() { return _levelHandler; }
  const RampageEnterData& EnterData() { return _levelHandler.GetEnterData(); }
  std::string GetCurrentLevelNumber() const { return std::to_string(_levelHandler.CurrentLevelNumber); }
  int GetTriggerId() const;

  DroppedLootBoxSource Source() const override { return DroppedLootBoxSource::Rampage; }
  const engine::Template* LootBoxPrefab() const override;
  shop::GiftPickupItem* ResolveReward(int level) const override { return _levelHandler.GetGift(level); }
  shop::GiftPickupItem* ResolveFallbackReward(int level) const override {
    return _levelHandler.GetFallbackMoneyGift(level);
  }
  void OnLootBoxInteracted(int) override {}

 private:
  bool InitLevel();
  void OnEnterMiniGame();
  void OnStartMiniGame();
  void OnUnitDamaged(int progress);
  void CallBoss();
  void OnBossDied();
  void OnProgressFilled();
  void Reward(int level);
  engine::Vec3 GroundBelowBoss() const;
  void OnPlayerDied();
  void OnExitMiniGame();
  void StopEscapeCheck();

  const Links _links;
  RampageState& _state;
  RampageLevelHandler _levelHandler;
  RampageGangstersHandler _gangstersHandler;
  RampageTriggersHandler _triggersHandler;
  RampageLevelUnlocker _levelUnlocker;
  core::Subscriptions _listening;
  bool _isBossSpawned = false, _isInitLevelFailed = false;
  engine::RoutineHandle _checkDistanceJob;
};

}  // namespace minigames
