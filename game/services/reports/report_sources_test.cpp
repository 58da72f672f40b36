// Who raises events that nobody reports is not missed by any other test.

#include <gtest/gtest.h>

#include "game/adventures/adventure_handler.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/adventures/verity/verity_quest_handler.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/map/mini_map_module.h"
#include "game/map/navigation/navigator_module.h"
#include "game/minigames/jobs/dumpsters/dumpsters_system_controller.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/minigames/rampage/invasion/invasion_handler.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/pets/upgrades/progression_screen_handler.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/observers/player_lifetime_observer.h"
#include "game/player/observers/player_location_observer.h"
#include "game/player/player_handler.h"
#include "game/profile/awards/achievements_tracker.h"
#include "game/profile/memes_provider.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/reports/analytics_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/offers/sale/discount_offer_handler.h"
#include "game/shop/rent/police/rent_spawn_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/tutorial/tutorial_handler.h"
#include "game/testing/street_ready.h"
#include "game/wanted/pumpkin/pumpkin_handler.h"
#include "game/wanted/zones/zones_handler.h"
#include "game/weapons/hud/player_weapon_observer.h"
#include "game/weapons/picker/weapon_picker_hint_presenter.h"
#include "game/weapons/picker/weapon_picker_presenter.h"

namespace services {
namespace {

using Listeners = std::vector<std::pair<std::string, int>>;  // how many each event has

// Collects a labelled listener count for each event it is given. One counter is called for many
// sources, and the entries stay in the order of those calls.
struct Counter {
  template <class... Events>
  void operator()(const char* source, const Events&... events) {
    // The fold over the comma runs from left to right, so numbers follow the arguments: in the
    // "hub" call below OnShopOffer becomes "hub 3". To find the event behind a failure, count
    // along the call. Adding an event in the middle shifts the labels after it.
    int number = 0;
    (all.emplace_back(source + (" " + std::to_string(++number)), events.Count()), ...);
  }
  // Snapshots are compared by position, so two of them match up only if the same calls were made
  // in the same order.
  Listeners all;
};

// Sources that outlive the street.
Listeners OfTheWholeRun() {
  // Needs only the provider container, not the street, which is why the test can call it from the
  // menu before and after the journey.
  core::ProviderContainer& services = *core::ProviderContainer::Instance;
  state::EventMachine& hub = *services.EventMachine;
  Counter count;
  count("hub", hub.OnRaceAnalytics, hub.OnDailyQuestsShow, hub.OnShopOffer, hub.OnMissionWidgetClicked,
        hub.OnSubmissionWidgetClicked, hub.OnDailyDropClaimed, hub.OnBeforeSkinPutOn);
  count("cards", services.MemesProvider->OnMemeCardPickedEvent);
  auto& levels = *services.ProfileLevelingProvider;
  count("levels", levels.OnLeveledEvent, levels.OnExpChangedEvent);
  auto& dreams = services.DreamMachineProvider->Analytics;
  count("dreams", dreams.OnStageEvent, dreams.OnSoftTransactionEvent);
  return count.all;
}

// Takes the snapshot of a running street, with the sources of the whole run in front. The handlers
// it looks up are dereferenced without a check, so call it only once the street is fully built.
Listeners OfTheStreet() {
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  Counter count;
  // The jobs share four events by name, but the one that marks the start differs, so it is passed
  // in: OnEnterPickingEvent for the ambulance, OnEnterOrderEvent for the rest. It takes third
  // place, so "taxi 3" is the start of an order.
  auto job = [&](const char* name, auto& state, auto& started) {
    count(name, state.OnEnterStateEvent, state.OnExitStateEvent, started, state.OnCancelOrderEvent,
          state.OnCompleteOrderEvent);
  };
  minigames::MiniGameMachine& jobs = *game.MiniGameMachine;
  job("ambulance", jobs.AmbulanceState, jobs.AmbulanceState.OnEnterPickingEvent);
  job("taxi", jobs.TaxiState, jobs.TaxiState.OnEnterOrderEvent);
  job("hunter", jobs.HunterState, jobs.HunterState.OnEnterOrderEvent);
  job("kitchen", jobs.KitchenState, jobs.KitchenState.OnEnterOrderEvent);
  // Counted apart from the jobs above, since it has events for starting, finishing and collecting
  // in place of the order events.
  auto& collector = jobs.CollectorState;
  count("collector", collector.OnEnterStateEvent, collector.OnExitStateEvent,
        collector.OnStartCollectingEvent, collector.OnFinishCollectingEvent, collector.OnCollectEvent);
  // The loot event belongs to the handler and not to the state, yet it is counted among the
  // state's events as "rampage 4".
  auto& rampage = jobs.RampageState;
  count("rampage", rampage.OnEnterStateEvent, rampage.OnUnitDiedEvent, rampage.OnBossDiedEvent,
        game.Find<minigames::RampageHandler>()->OnLootPickedEvent, rampage.OnExitStateEvent);
  count("stars", game.Machine->WantedState.OnLevelUpdated);
  auto& pay = *game.PaycheckHandler;
  count("pay", pay.OnItemPurchased, pay.OnServicePayed, pay.OnSoftTransactionEvent,
        pay.OnHardTransactionEvent, pay.OnTokenTransactionEvent);
  auto& awards = *game.Find<profile::AchievementsTracker>();
  count("awards", awards.OnAchievementRegistered, awards.OnHighScoreRegistered);
  count("menus", game.UIManager->OnShowInteractableMenu);
  // The list's type is spelled out because the two addresses must both become pointers to the base
  // state. Both states are counted under one name, the hospital's pair first and the prison's
  // second.
  for (state::BaseState* state : std::initializer_list<state::BaseState*>{&game.PlayerMachine->HospitalState,
                                                                          &game.PlayerMachine->PrisonState})
    count("ward and cell", state->OnEnterStateEvent, state->OnExitStateEvent);
  auto& missions = *game.MissionsHandler;
  count("missions", missions.OnStartedEvent, missions.OnCompleteEvent, missions.OnUpdatedEvent,
        missions.OnFailedEvent);
  count("reload", game.Find<weapons::PlayerWeaponObserver>()->OnReloadShowEvent);
  count("rent", game.RentProvider->OnPremiumVehicleEnterEvent, game.RentProvider->OnPremiumWeaponPickedEvent);
  auto& police = *game.Find<shop::RentSpawnProvider>();
  count("offers to the wanted", police.OnOfferStartEvent, police.OnOfferStackEvent);
  count("kills", game.Find<player::PlayerLifetimeObserver>()->OnKillEvent);
  auto& map = *game.MiniMapModule;
  count("map", map.OnMapOpenedEvent, map.OnMapClosedEvent, map.OnMapIconClickedEvent,
        map.OnMapGroupInteractedEvent, map.OnMapActionClickedEvent, map.Navigator().OnTargetMet);
  count("sale", game.Find<shop::DiscountOfferHandler>()->OnAttractorSpawnedEvent);
  auto& gifts = *game.GiftsController;
  count("gifts", gifts.OnScreenShowEvent, gifts.OnScreenCloseEvent, gifts.OnItemClaimedEvent);
  auto& rewards = *game.MiniGameHandler;
  count("rewards", rewards.OnScreenOpenedEvent, rewards.OnScreenClosedEvent, rewards.OnLevelUpgradedEvent,
        rewards.OnRewardsMultipliedEvent);
  auto& player = *game.PlayerHandler;
  count("player", player.OnPlayerVehicleEnter, player.OnPlayerVehicleExitEvent, player.OnPlayerDeadEvent);
  count("place", game.Find<player::PlayerLocationObserver>()->OnLocateEvent);
  auto& dumpsters = *game.Find<minigames::DumpstersSystemController>();
  count("dumpsters", dumpsters.OnGarbageButtonClicked, dumpsters.OnGarbageRecycled);
  auto& lesson = *game.DumpsterTutorial;
  count("dumpsters' lesson", lesson.OnTutorialStartedEvent, lesson.OnTutorialContinueEvent,
        lesson.OnStepCompletedEvent, lesson.OnTutorialFinishedEvent, lesson.OnTutorialFailedEvent);
  auto& upgrades = *game.ProgressionScreenHandler;
  count("upgrades", upgrades.OnScreenOpenedEvent, upgrades.OnScreenClosedEvent,
        upgrades.OnProgressionTabSelectedEvent, upgrades.OnEarningTypeSelectedEvent,
        upgrades.OnEarningTypeContinueEvent, upgrades.OnStepUnlockedEvent, upgrades.OnConfirmationOpenedEvent,
        upgrades.OnConfirmationCanceledEvent, upgrades.OnConfirmationAcceptedEvent,
        upgrades.OnStepLockedClickEvent, upgrades.OnVariantLockedClickEvent);
  auto& arcade = *game.Find<machines::ArcadeScreenHandler>();
  count("arcade", arcade.OnScreenOpenedEvent, arcade.OnScreenClosedEvent, arcade.OnArcadeTypeClickedEvent,
        arcade.OnArcadeTypePlayClickedEvent, arcade.OnArcadeTypeCloseClickedEvent,
        arcade.OnArcadeTypeRetryClickedEvent, arcade.OnArcadeTypeGameOverEvent, arcade.OnBuySpinEvent,
        arcade.OnSpinPlayedEvent, arcade.OnSpinWinEvent);
  auto& giants = *game.Find<minigames::InvasionHandler>();
  count("giants", giants.OnInvasionPopUpShowEvent, giants.OnInvasionPopUpHiddenEvent,
        giants.OnInvasionUnitDeadEvent, giants.OnInvasionUnitFirstDamageEvent);
  auto& boxes = *game.Find<minigames::DroppedLootBoxHandler>();
  count("boxes", boxes.OnDroppedEvent, boxes.OnClaimedEvent, boxes.OnAutoGrantedEvent, boxes.OnLostEvent);
  auto& pumpkins = *game.PumpkinHandler;
  count("pumpkins", pumpkins.OnPumpkinUpdatedEvent, pumpkins.OnPumpkinFinishedEvent,
        pumpkins.OnPumpkinHeadExplodedEvent);
  count("lesson", game.TutorialHandler->OnEnemyKilledEvent);
  auto& verity = *game.Find<adventures::VerityQuestHandler>();
  count("verity", verity.OnGpsClickedEvent, verity.OnFollowerCapturedEvent, verity.OnBossFirstDamagedEvent,
        verity.OnBossKilledEvent);
  count("eggs", game.Find<adventures::PetEggsHandler>()->OnEggStageEvent);
  count("islands", game.Find<adventures::AdventureHandler>()->OnStepEvent);
  count("zones", game.Find<wanted::ZonesHandler>()->OnStepEvent);
  auto& picker = *game.Find<weapons::WeaponPickerPresenter>();
  count("weapon picker", picker.OnOpenedEvent, picker.OnListOpenedEvent, picker.OnSelectedEvent,
        picker.OnClosedEvent);
  count("picker's hint", game.Find<weapons::WeaponPickerHintPresenter>()->OnShownEvent);
  // Entries of the whole run come first. They are twelve (seven of the hub, one of the cards, two
  // each of levels and dreams), so "ambulance 1" stands at index 12.
  Listeners all = OfTheWholeRun();
  all.insert(all.end(), count.all.begin(), count.all.end());
  return all;
}

// Goes from the menu to the street and back. In the street a second handler must raise the count
// of each listed event and, once removed, leave the counts as they were; back in the menu the
// lasting sources must have as many listeners as before the journey.
TEST(ReportSourcesTest, EverySourceIsHeardInTheStreetAndLetGoWithIt) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  run.Seconds(1);
  core::SceneProvider& scenes = *core::ProviderContainer::Instance->SceneProvider;
  // Waits for the scene by name, then for the provider to stop loading, then a second more, so
  // that counts are not taken while listeners are still being added or removed.
  auto travel = [&](const char* scene, bool toTheStreet) {
    EXPECT_TRUE(toTheStreet ? scenes.LoadGameplay() : scenes.LoadMainMenu());
    run.WaitForScene(scene);
    run.WaitFor("the end of the journey", [&] { return !scenes.IsLoading(); });
    run.Seconds(1);
  };
  // Must be taken before the street is loaded, as it is the measure for what the street leaves
  // behind.
  const Listeners before = OfTheWholeRun();
  travel("Gameplay", true);
  game::test::WaitForStreet(run);
  {
    // The street may already have listeners of its own, so the second handler is measured against
    // this snapshot and not against zero.
    const Listeners one = OfTheStreet();
    // Lives only inside this block, so it is destroyed before the journey back takes the street
    // away.
    AnalyticsHandler another(*core::ProviderContainer::Instance->AnalyticsProvider);
    // Hands over the street first, since AddListeners subscribes to that street's sources.
    another.Init(*scene::GamePlayHandler::Instance);
    another.AddListeners();
    const Listeners two = OfTheStreet();
    // Both snapshots come from the same function, so index i is the same event in each. The count
    // need only grow, as one event may gain several listeners: from 1 to 2 or 3 passes, from 1 to
    // 1 fails and prints the label.
    for (size_t i = 0; i < one.size(); ++i) EXPECT_GT(two[i].second, one[i].second) << one[i].first;
    another.RemoveListeners();
    // Equality covers labels and counts, so a single subscription that RemoveListeners leaves
    // behind fails here.
    EXPECT_EQ(OfTheStreet(), one);
  }
  travel("MainMenu", false);
  // Catches a street listener still attached to a source that lives on: a count of 2 before and 3
  // now would mean one was not let go.
  EXPECT_EQ(OfTheWholeRun(), before);
}

}  // namespace
}  // namespace services
