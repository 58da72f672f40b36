/*
 * Joins the parts of the gang fight and decides their order: it loads the level, hands the glows
 * to the gangsters, and answers the events of the mini game's state with reinforcements, the call
 * of the boss, the reward and the exit. Init prepares the waiting in the glow, the state's events
 * lead through the fight, and OnExitMiniGame clears up and makes ready for the next round with the
 * same glows. The two static objects at the end put the places and the handler into the scene.
 */
#include "game/minigames/rampage/gangs/rampage_handler.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/coroutine_handler.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/gangs/rampage_trigger_view.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/skins/characters/skin_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"
#include "game/world/city/city.h"

namespace minigames {

using Self = RampageHandler;

// The two handlers need each other: the triggers take the gangsters by reference, and the
// gangsters ask for the trigger's id through a lambda, which must not be called before both are
// built.
Self::RampageHandler(const Links& links)
    : _links(links),
      _state(links.miniGames.RampageState),
      _levelHandler(links.settings, links.storage, links.skins),
      _gangstersHandler({links.coroutines, _levelHandler, links.settings, links.miniGames, links.player,
                         links.units, links.paths, [this] { return GetTriggerId(); }}),
      _triggersHandler({links.coroutines, links.bindings, links.settings, links.miniGames, _gangstersHandler,
                        links.player}),
      _levelUnlocker(links.coroutines) {
  links.boxes.RegisterOwner(*this);
}

bool Self::IsUnlocked() const { return _links.leveling.FeatureUnlocked(Feature); }

int Self::GetTriggerId() const {
  const RampageTriggerView* trigger = _triggersHandler.Trigger();
  return trigger ? trigger->Id() : -1;
}

const engine::Template* Self::LootBoxPrefab() const {
  return engine::TheContent().Find<engine::Template>(_links.settings.LootBoxPrefab.key);
}

// May run more than once. While the feature is locked the icons are only hidden, and the unlocking
// event in AddListeners calls this again; once it is unlocked and has triggers, a further call
// changes nothing.
void Self::Init() {
  if (!IsUnlocked() || !_triggersHandler.Triggers().empty()) {
    if (!IsUnlocked()) {
      _triggersHandler.Init();
      _triggersHandler.ShowIcons(false);
    }
    return;
  }
  _triggersHandler.Init();
  if (!InitLevel()) return;
  _triggersHandler.SpawnTriggers();
  _gangstersHandler.Init(_triggersHandler.Triggers());
  _levelUnlocker.Init(_triggersHandler.Triggers());
  _levelUnlocker.CheckLevel(_levelHandler.LevelUnlockTime());
  _triggersHandler.EnableCheckDistance();
}

// The result is kept, because AddListeners subscribes to nothing when there is no level to play.
bool Self::InitLevel() {
  _isInitLevelFailed = !_levelHandler.TryInitCurrentLevel();
  _triggersHandler.ShowIcons(!_isInitLevelFailed);
  if (!_isInitLevelFailed) _gangstersHandler.SetUnitsCount(_levelHandler.TotalUnitsCount());
  return !_isInitLevelFailed;
}

void Self::AddListeners() {
  if (_isInitLevelFailed) return;
  _listening.Add(_state.OnEnterStateEvent, this, &Self::OnEnterMiniGame);
  _listening.Add(_state.OnStartedEvent, [this](int) { OnStartMiniGame(); });
  _listening.Add(_state.OnUnitDamagedEvent, this, &Self::OnUnitDamaged);
  _listening.Add(_state.OnUnitDiedEvent,
                 [this](auto&) { _gangstersHandler.SpawnGangster(_triggersHandler.Trigger()); });
  _listening.Add(_state.OnBossDiedEvent, [this](int) { OnBossDied(); });
  _listening.Add(_state.OnProgressFilledEvent, this, &Self::OnProgressFilled);
  _listening.Add(_state.OnBattleEscapedEvent, this, &Self::StopEscapeCheck);
  _listening.Add(_state.OnPlayerDiedEvent, this, &Self::OnPlayerDied);
  _listening.Add(_state.OnExitStateEvent, this, &Self::OnExitMiniGame);
  if (_links.gifts) {
    _listening.Add(_links.gifts->OnLootPickedEvent, [this](const shop::GiftDayItem& item) {
      const bool wears = core::ConfigProvider::Config->RampageConfig.giftSkinWear;
      if (wears && _levelHandler.CheckIsRampageSkin(item)) OnLootPickedEvent();
    });
    _listening.Add(_links.gifts->OnRampageLootBoxPickedEvent, [this](auto&) { OnLootBoxCollectedEvent(); });
  }
  _listening.Add(_links.player.OnPlayerDeadEvent, [this] { _links.miniGames.RampagePlayerDied(); });
  _listening.Add(_links.leveling.OnFeatureUnlockedEvent,
                 [this](core::ProfileLevelingUnlockableFeature feature) {
                   if (feature == Feature) Init();
                 });
  // The second way to the boss: if everyone is gone before the damage reaches his threshold, no
  // further hit could call him.
  _listening.Add(_gangstersHandler.OnNobodyLeft, this, &Self::CallBoss);
  _listening.Add(_gangstersHandler.OnBossCame, [this] { OnBossCame(); });
  _triggersHandler.AddListeners();
}

void Self::Dispose() {
  StopEscapeCheck();
  _triggersHandler.Dispose();
  _gangstersHandler.Dispose();
}

// The handle is emptied, so the escape, the exit and Dispose may each call this.
void Self::StopEscapeCheck() { _links.coroutines.StopCoroutine(std::exchange(_checkDistanceJob, {})); }

// --- the fight ---

void Self::OnEnterMiniGame() {
  if (_links.game.WantedState.IsActive()) _links.game.Vanish(true);
  _triggersHandler.DisableTriggers();
  _triggersHandler.ShowIcons(false);
  // The fight's trigger must be chosen by now; with -1 for none, its own gangsters would go too.
  _gangstersHandler.ReleaseUnitsExceptTrigger(GetTriggerId());
  _checkDistanceJob = _links.coroutines.StartCoroutine(
      _gangstersHandler.CheckDistance(_links.settings.DistanceCheckIntervalExitBattle));
}

void Self::StartState() {
  OnRampageTitleHided();
  _links.miniGames.RampageStart(_levelHandler.GetCurrentProgress());
}

void Self::OnStartMiniGame() {
  if (const player::PlayerAITarget* target = _links.player.GetPlayerAiTarget())
    _gangstersHandler.AttackTargetAllGangsters(&target->GetNode());
  _gangstersHandler.SpawnUnitsOnStartMiniGame(_triggersHandler.Trigger());
}

// With a threshold of 300, a progress of 290 does nothing and 310 calls the boss; at 330 the call
// comes again, and CallBoss lets it pass.
void Self::OnUnitDamaged(int progress) {
  if (progress >= _levelHandler.BossTriggerHealths()) CallBoss();
}

// Two events may ask for him, but he is ordered once per fight; OnExitMiniGame lowers the flag.
void Self::CallBoss() {
  if (!std::exchange(_isBossSpawned, true)) _gangstersHandler.SpawnBoss(_triggersHandler.Trigger());
}

void Self::OnBossDied() {
  _gangstersHandler.ReleaseAllUnitsExceptBoss();
  _links.events.FireRampageBossDied();
}

// The level is won. It and what the boss leaves are written together.
void Self::OnProgressFilled() {
  // Read before RaiseLevel, so the reward is that of the level just won: for level 3 the prize is
  // gang_3.
  const int level = _levelHandler.CurrentLevelNumber;
  {
    state::Trade trade{&_links.storage, &_links.boxesStorage};
    _levelHandler.RaiseLevel();
    Reward(level);
  }
  _levelUnlocker.CheckLevel(_levelHandler.LevelUnlockTime());
  _gangstersHandler.ReleaseAllUnits();
  _links.miniGames.RampageExit();
}

// A level gives a box or money, not both: money if it has no gift or if that gift is already
// pending.
void Self::Reward(int level) {
  const shop::GiftPickupItem* gift = _levelHandler.GetGift(level);
  if (gift && !_links.boxes.IsRewardPending(gift))
    return _links.boxes.Drop(DroppedLootBoxSource::Rampage, level, GroundBelowBoss());
  _links.paycheck.AddBossPrize("gang_" + std::to_string(level), _levelHandler.GetMoneyTotal(level));
}

// He may have died on a roof or in the air, where no one can take it.
engine::Vec3 Self::GroundBelowBoss() const {
  // The ray starts a little above the boss, so that it can still hit the ground he lies on. If he
  // died 30 metres up, the ground below has to be found first, since FindGround reaches only 8
  // metres. If that refuses, as on a roof with no way up, the loot goes to the glow.
  constexpr float kHighest = 200, kReach = 8;  // metres
  engine::Vec3 boss = _gangstersHandler.BossPosition();
  engine::Hit below;
  if (engine::ThePhysics().Raycast(boss + engine::Vec3::Up(), -engine::Vec3::Up(), kHighest,
                                   engine::LayerMask(core::TagsLayers::GetGroundLayers()), &below))
    boss = below.point;
  if (const auto ground = _gangstersHandler.FindGround(boss, kReach)) return *ground;
  const RampageTriggerView* trigger = _triggersHandler.Trigger();
  return trigger ? trigger->GetNode().Position() : boss;
}

void Self::OnPlayerDied() {
  // Noted first, because OnExitMiniGame clears the level's data.
  _state.Data.Progress = _levelHandler.GetCurrentProgressInPercentages();
  _links.miniGames.RampageExit();
}

// The clearing comes before InitLevel, which sets the unit count that ClearData has reset. The
// gangsters get the glows once more, as the start of the fight dropped their subscriptions;
// SpawnTriggers is not repeated.
void Self::OnExitMiniGame() {
  StopEscapeCheck();
  _isBossSpawned = false;
  _gangstersHandler.ClearData();
  _levelHandler.ClearData();
  _triggersHandler.ClearData();
  if (!InitLevel()) return;
  _gangstersHandler.Init(_triggersHandler.Triggers());
  _triggersHandler.EnableCheckDistance();
}

// Each rampage place of the city becomes a node with a radar icon under one parent, which the
// handler gets through its bindings.
static const scene::ScenePart part("Rampage", [](scene::SceneBuild& build) {
  engine::Node& map = build.Add("Rampage places");
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::Rampage)) {
    engine::Node& node = engine::Node::Create(place->name, &map);
    node.SetPose(place->position, engine::Quat::Yaw(place->yaw));
    node.AddComponent<map::RadarPlace>(
        engine::TheContent().Find<map::RadarPlaceIconData>("map/icons/rampage"));
  }
  build.game.Bind(RampageBindings{map});
});

// Without settings, loot boxes, a player or paychecks there is no rampage in the scene. The loot
// box handler is looked up here, so it has to exist before this one. Init runs in a step of its
// own, after construction.
static const scene::SceneObject<RampageHandler> row(
    "RampageHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<RampageHandler> {
      const RampageSettings* settings = game.ProviderContainer->Data->RampageSettings;
      auto* boxes = game.Find<DroppedLootBoxHandler>();
      if (!settings || !boxes || !game.PlayerHandler || !game.PaycheckHandler) return nullptr;
      state::SaveMachine& save = *game.SaveMachine;
      return std::make_unique<RampageHandler>(RampageHandler::Links{
          game, *settings, *save.RampageStorage, *save.SkinStorage, game.Bindings<RampageBindings>(),
          *game.PlayerHandler, *game.MiniGameMachine, game.Find<npc::SpawnManager>()->Npc,
          *game.Find<npc::PathHandler>(), game.GiftsController, *game.EventMachine, *game.Machine,
          *game.PaycheckHandler, *game.ProviderContainer->ProfileLevelingProvider, *boxes,
          *save.DroppedLootBoxStorage});
    },
    [](scene::GamePlayHandler&, RampageHandler& self) { self.Init(); });

}  // namespace minigames
