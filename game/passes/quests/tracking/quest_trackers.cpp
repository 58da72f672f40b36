// The deeds that daily quests count, one class for each kind of rule.

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/spawning/groups/scene_spawners.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_drawing.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/quests/tracking/event_action_handler.h"
#include "game/passes/quests/tracking/guided_tracker.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/profile/memes_provider.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/physics_handler.h"
#include "game/scene/markers/markers.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/coin_ammo_processor.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"
#include "game/vehicles/physics/stunt_data.h"
#include "game/wanted/pumpkin/pumpkin_handler.h"
#include "game/weapons/kit/item_manager.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "game/world/interactables/pickups/gift_pickups.h"

namespace passes {
namespace {

using core::Ln;
using map::NavigationHelper;
using map::TargetList;
using vehicles::StuntData;

// A stunt must total at least this much to count for QuestStuntCountTracker: 79 adds nothing, 80
// adds one. QuestStuntScoreTracker has no such floor.
constexpr int kMinStuntScore = 80;

// He holds it, and stands on his feet.
bool Holds(scene::GamePlayHandler& game, const state::ItemObject* weapon) {
  // Compares pointers, so it must be the very same ItemObject that the rule names. At the wheel
  // the answer is false, whatever is in his hands.
  return !game.PlayerHandler->IsDriver() && game.PlayerWalkingCamera->ItemManager()->GetWeapon() == weapon;
}

// --- money and tokens --------------------------------------------------------------------------------------------

template <class TRule>
class BalanceTracker : public GuidedTracker<TRule> {
 protected:
  // By how much the balance changes; coins that are shot and counted anew are no income.
  void OnBalance(state::ItemObject* item, std::function<void(int)> count) {
    // The base class depends on TRule, so its On and Game are found only through this->. The
    // handler copies item and count, since both are gone from the stack when the event fires.
    this->On(this->Game().InventoryMachine->State.OnChangedEvent,
             [item, count](state::InventorySlot& slot, int delta) {
               if (slot.Item == item && !state::CoinAmmoProcessor::IsSyncingMoney()) count(delta);
             });
  }
};

// Counts money earned, from a single source that Listen picks by the rule. The sources are tested
// in order: stunts, then picked up money, then one kind of job, and with none of these set, every
// gain in the balance.
class QuestCashTracker : public BalanceTracker<QuestCashRule> {
  void Earn(int amount) {
    // Zero and negative amounts are dropped, so spending money never takes progress back.
    if (amount > 0) Increment(amount);
  }
  void Listen() override {
    state::EventMachine& events = *Game().EventMachine;
    state::ItemObject* money = Game().InventoryMachine->GetMoneyItem();
    if (Rule().onStunt) {
      // The sum comes from the PaycheckHandler for this very stunt, so other income that arrives
      // at the same moment is not mixed in.
      On(Game().Find<vehicles::PlayerVehicleStuntsObserver>()->OnCompleteEvent,
         [this](const StuntData& stunt) { Earn(Game().PaycheckHandler->GetStuntPayment(stunt)); });
    } else if (Rule().onDrop) {
      On(events.OnItemPicked,
         [this, money](state::ItemObject* item, int amount) { Earn(item == money ? amount : 0); });
    } else if (Rule().HasMiniGameCondition()) {
      On(events.OnOrderComplete, [this](const minigames::OrderCompleteData& order) {
        // Price and bonus count together: an order of 200 with a bonus of 50 adds 250. Orders of
        // another job are passed over.
        if (order.MiniGameType == Rule().miniGame) Earn(order.Price + order.Bonus);
      });
    } else {
      OnBalance(money, [this](int delta) { Earn(delta); });
    }
  }
  int GetUpdateRate() const override { return 10; }
  bool HasTarget() const override { return Rule().HasMiniGameCondition() || Rule().onStunt; }
  void UserTargetActivated() override {
    // HasTarget allows just two cases, so without a job condition it is a stunt quest, and that
    // needs a vehicle.
    Rule().HasMiniGameCondition() ? LeadToJob(Rule().miniGame) : LeadToVehicle();
  }
};

class QuestSpendCashTracker : public BalanceTracker<QuestSpendCashRule> {
  void Listen() override {
    OnBalance(Game().InventoryMachine->GetMoneyItem(), [this](int delta) {
      // Spending arrives as a negative delta and is turned round: -300 adds 300. Income does not
      // lower what has been counted.
      if (delta < 0) Increment(-delta);
    });
  }
};

class QuestEarnTokenTracker : public BalanceTracker<QuestEarnTokenRule> {
  void Listen() override {
    OnBalance(Game().InventoryMachine->GetTokenItem(), [this](int delta) {
      // Only gains count, so tokens that are spent leave the progress as it was.
      if (delta > 0) Increment(delta);
    });
  }
};

// --- fights ------------------------------------------------------------------------------------------------------

class QuestKillerTracker : public GuidedTracker<QuestKillerRule> {
  void Listen() override {
    // Without a group in the rule _group stays empty. HasTargetContext and LeadToGang read that as
    // having no place to lead him to.
    if (Rule().HasGroup()) _group = Game().Find<npc::GangstersStaticSpawner>()->ActivateGroup(*Rule().group);
    On(Game().Find<scene::VictimsHandler>()->OnVictimDetectedEvent, [this](npc::IRoleVictim& victim) {
      if (Counts(victim)) Increment(1);
    });
  }
  // Every condition that the rule sets must hold, and one that it leaves unset is skipped. Weapon
  // and vehicle are judged by what he holds and whether he drives at the moment the victim is
  // reported.
  bool Counts(npc::IRoleVictim& victim) const {
    const QuestKillerRule& rule = Rule();
    if (rule.useUnitCategory &&
        !core::UnitCategoryExtensions::MatchesCategoryCondition(victim.GetUnitCategory(), rule.unitCategory))
      return false;
    if (rule.useUnitType && victim.GetUnitType() != rule.unitType) return false;
    player::PlayerHandler& player = *Game().PlayerHandler;
    // Victims of others, passers-by or rival gangs for instance, are reported by the same event
    // and end here.
    if (!player.IsRelatesToPlayer(victim.GetLastAttacker())) return false;
    const state::ItemObject* held = Game().PlayerWalkingCamera->ItemManager()->GetWeapon();
    if (rule.useVehicle && !player.IsDriver()) return false;
    // Weapon conditions count on foot only, while useVehicle above asks for a driver. A rule that
    // sets both can therefore never count a victim.
    if ((rule.HasWeaponCondition() || rule.HasWeaponCategoryCondition()) && player.IsDriver()) return false;
    // The extra weapons are equals of the main one: holding any one of them is enough.
    if (rule.HasWeaponCondition() && held != rule.weapon && std::ranges::count(rule.extraWeapons, held) == 0)
      return false;
    auto* weapon = dynamic_cast<const state::WeaponObject*>(held);
    return !rule.HasWeaponCategoryCondition() || !weapon || weapon->weaponCategory == rule.weaponCategory;
  }

  std::string GetTitle() const override {
    const int target = GetProgress().GetTargetCount();
    // The category is tested first, so a rule with both conditions shows the category's name. The
    // text gets the target count first and the name second, and translations must keep to that
    // order.
    if (Rule().HasWeaponCategoryCondition())
      return Ln::Get(Rule().title, target, std::string(engine::NameOf(Rule().weaponCategory)));
    if (Rule().HasWeaponCondition())
      return Ln::Get(Rule().title, target, Rule().weapon->GetNameTranslation());
    return IQuestTracker::GetTitle();
  }
  core::IconSource GetExtraIcon() const override {
    // Rules without a weapon give an empty icon source.
    return Rule().weapon ? Rule().weapon->Icon() : core::IconSource();
  }

  bool HasTarget() const override {
    return Rule().HasWeaponCondition() || Rule().useVehicle || Rule().HasGroup();
  }
  bool HasTargetContext() const override {
    if (Rule().useVehicle) return true;
    // True while the wanted weapon is still missing from the inventory, or when a gang was woken
    // and has a known place.
    return (Rule().weapon && !Game().InventoryMachine->HasAnyItem(Rule().weapon)) || _group;
  }
  // Leads in stages. A vehicle comes first and the gang, if one was woken, after it. With a weapon
  // in the rule he is sent to fetch it, and to the gang once he has it.
  void UserTargetActivated() override {
    if (Rule().useVehicle) return _group ? LeadToVehicle([this] { LeadToGang(); }) : LeadToVehicle();
    if (!Rule().weapon) return LeadToGang();
    // Subscribes one inventory event to one way to lead. The inner handler copies lead, because
    // this helper and its arguments are gone by the time the event fires.
    auto on = [this](engine::Event<state::InventorySlot&>& event, void (QuestKillerTracker::*lead)()) {
      _guiding.Add(event, [this, lead](state::InventorySlot& slot) {
        // Slots of other items are ignored, and so are changes that come while this quest is not
        // the one leading him.
        if (slot.Item == Rule().weapon && IsLeading()) (this->*lead)();
      });
    };
    on(Game().InventoryMachine->State.OnCreatedEvent, &QuestKillerTracker::LeadToGang);
    // Losing the weapon on the way turns the route back to where one can be picked up.
    on(Game().InventoryMachine->State.OnRemovedEvent, &QuestKillerTracker::LeadToWeapon);
    // The events report only later changes, so the first stage is chosen from what he owns now.
    Game().InventoryMachine->HasAnyItem(Rule().weapon) ? LeadToGang() : LeadToWeapon();
  }
  void LeadToWeapon() { LeadTo(NavigationHelper::GetForPickupWeapon(GetRuleId(), Rule().weapon->id)); }
  void LeadToGang() {
    if (!_group) return ShowWay(false);  // they may be anywhere
    auto list = std::make_shared<TargetList>(GetRuleId());
    // The marker stands for the whole group with a radius of 30, not for single members.
    list->AddTarget(_group.Get(), map::TargetOptions{.MarkerType = map::MapMarkerType::Target, .Radius = 30});
    LeadTo(std::move(list));
  }

  engine::Ref<engine::Node> _group;  // the gang that was woken for it
};

class QuestDestroyTracker : public GuidedTracker<QuestDestroyRule> {
  // A node without a TagsBinder never fits.
  bool Fits(const engine::Node& node) const {
    auto* tags = node.GetComponent<scene::TagsBinder>();
    return tags && tags->Contains(Rule().destructibleTag);
  }
  void Listen() override {
    On(Game().Find<scene::PhysicsHandler>()->OnGameObjectDestroyed,
       [this](engine::Node* actor, scene::IDestructible& destructible) { OnDestroyed(actor, destructible); });
  }
  void OnDestroyed(engine::Node* actor, scene::IDestructible& destructible) {
    // The event hands over only the interface. The cast reaches the component behind it, whose
    // node carries the tags, and a destructible that is no component is skipped.
    auto* thing = dynamic_cast<engine::Component*>(&destructible);
    if (!thing || !Fits(thing->GetNode())) return;
    // Comes before the checks of who did it: a fitting thing that somebody else destroyed is gone
    // as well, so the route has to move on even when nothing is counted.
    LeadToNext();
    player::PlayerHandler& player = *Game().PlayerHandler;
    if (!player.IsRelatesToPlayer(actor) || (Rule().useVehicle && !player.IsDriver())) return;
    // Holds is false at the wheel, so a rule that sets both a weapon and useVehicle counts
    // nothing.
    if (!Rule().weapon || Holds(Game(), Rule().weapon)) Increment(1);
  }

  std::string GetTitle() const override {
    return Rule().weapon ? Ln::Get(Rule().title, Rule().weapon->GetNameTranslation())
                         : IQuestTracker::GetTitle();
  }
  bool HasTarget() const override { return true; }
  void LeadToThings() { LeadTo(NavigationHelper::GetForProps(GetRuleId(), Rule().destructibleTag)); }
  // A vehicle comes first if the rule wants one, then a weapon that he lacks, and otherwise the
  // way goes straight to the things.
  void UserTargetActivated() override {
    state::ItemObject* weapon = Rule().weapon;
    state::InventoryMachine& inventory = *Game().InventoryMachine;
    if (Rule().useVehicle) {
      LeadToVehicle([this] { LeadToThings(); });
    } else if (weapon && !inventory.HasAnyItem(weapon)) {
      auto toWeapon = [this, weapon] {
        LeadTo(NavigationHelper::GetForPickupWeapon(GetRuleId(), weapon->id));
      };
      _guiding.Add(inventory.State.OnCreatedEvent, [this, weapon](state::InventorySlot& slot) {
        if (slot.Item == weapon && IsLeading()) LeadToThings();
      });
      // Takes its own copy of toWeapon, since the local one ends with this method while the
      // handler lives on.
      _guiding.Add(inventory.State.OnRemovedEvent, [this, toWeapon, weapon](state::InventorySlot& slot) {
        if (slot.Item == weapon && IsLeading()) toWeapon();
      });
      toWeapon();
    } else {
      LeadToThings();
    }
  }
};

class QuestPumpkinTracker : public GuidedTracker<QuestPumpkinRule> {
  void Listen() override {
    On(Game().PumpkinHandler->OnPumpkinUpdatedEvent, [this](npc::UnitData&, int level) {
      // Levels up to 1 count, and an update to level 2 or higher adds nothing.
      if (level <= 1) Increment(1);  // his first one
    });
  }
};

// --- the police --------------------------------------------------------------------------------------------------

class QuestGetStateTracker : public GuidedTracker<QuestGetStateRule> {
  void Listen() override {
    state::GameMachine& game = *Game().Machine;
    // The two states are of different classes, so one is cast to the base to give both branches a
    // common type. Any value other than Arrested means the killed state.
    state::BaseState& state = Rule().gameState == QuestGameState::Arrested
                                  ? static_cast<state::BaseState&>(game.ArrestedState)
                                  : game.KilledState;
    // Counts when the state is left, not when it begins, so the progress moves once he is back in
    // play.
    On(state.OnExitStateEvent, [this] { Increment(1); });
  }
};

template <class TRule>
class StarsTracker : public GuidedTracker<TRule> {
  std::string GetTitle() const override {
    // The target count goes into the text first and the stars second, for both quests built on
    // this class.
    return Ln::Get(this->Rule().title, this->GetProgress().GetTargetCount(), this->Rule().stars);
  }
};

class QuestWantedAchieveStarsTracker : public StarsTracker<QuestWantedAchieveStarsRule> {
  void Listen() override {
    On(Game().Machine->WantedState.OnLevelUpdated, [this](int level) {
      // Needs the exact level: with stars at 3, an update to 2 or to 4 adds nothing.
      if (level == Rule().stars) Increment(1);
    });
  }
};

class QuestWantedStarsTracker : public StarsTracker<QuestWantedStarsRule> {
  void Listen() override {
    On(Game().EventMachine->OnWantedStateVanished, [this](bool forced, int) {
      // A chase that was ended by force never counts. Stars below 1 accept any chase. Otherwise
      // the last level decides, so with stars at 3 a chase that ended at 2 is passed over and one
      // at 4 counts.
      if (!forced && (Rule().stars < 1 || Game().Machine->WantedState.LastLevel() >= Rule().stars))
        Increment(1);
    });
  }
};

// --- on the way --------------------------------------------------------------------------------------------------

class QuestDistanceTracker : public GuidedTracker<QuestDistanceRule> {
  void Listen() override {
    // Moves the starting point along with a teleport, so the jump itself is not measured as
    // distance travelled.
    On(Game().PlayerHandler->OnPlayerTeleportedEvent, [this](engine::Vec3 place) { _last = place; });
    // Without this the first measurement would start at the default value of _last rather than
    // where he stands.
    _last = Game().PlayerHandler->GetMovingTransform()->Position();
    Every(10, [this] {
      state::GameMachine& game = *Game().Machine;
      if (!game.ExplorationState.IsActive() && !game.WantedState.IsActive()) return;
      const engine::Vec3 here = Game().PlayerHandler->GetMovingTransform()->Position();
      // The exchange stores the new place and yields the old one, so each step is measured from
      // the end of the one before.
      Increment(int(engine::Vec3::Distance(std::exchange(_last, here), here)));
    });
  }
  int GetUpdateRate() const override { return 200; }
  engine::Vec3 _last;
};

class QuestPositionTracker : public GuidedTracker<QuestPositionRule> {
  void Listen() override {
    Every(3, [this] {
      // Adds one at every check he spends above the height, so the progress measures time up
      // there, not climbs. The fraction is cut off first: with a height of 50, 50.9 becomes 50 and
      // fails, while 51 counts. A height of 0 or less counts nothing.
      if (Rule().height > 0 && int(Game().PlayerHandler->GetMovingTransform()->Position().y) > Rule().height)
        Increment(1);
    });
  }
  std::string GetTitle() const override { return Ln::Get(Rule().title, Rule().height); }
};

class QuestStuntCountTracker : public GuidedTracker<QuestStuntCountRule> {
  void Listen() override {
    On(Game().Find<vehicles::PlayerVehicleStuntsObserver>()->OnCompleteEvent, [this](const StuntData& stunt) {
      // Stunts count only while ExplorationState is active, so those done during a chase or a job
      // that replaces that state are left out.
      if (Game().Machine->ExplorationState.IsActive() && stunt.GetTotalScore() >= kMinStuntScore)
        Increment(1);
    });
  }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override { LeadToVehicle(); }
};

class QuestStuntScoreTracker : public GuidedTracker<QuestStuntScoreRule> {
  void Listen() override {
    On(Game().Find<vehicles::PlayerVehicleStuntsObserver>()->OnCompleteEvent, [this](const StuntData& stunt) {
      // Adds the whole score: stunts of 30 and 120 bring the progress to 150.
      if (Game().Machine->ExplorationState.IsActive()) Increment(stunt.GetTotalScore());
    });
  }
  int GetUpdateRate() const override { return 100; }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override { LeadToVehicle(); }
};

class QuestHealthUpTracker : public GuidedTracker<QuestHealthUpRule> {
  static constexpr int64_t LeaveDelay = 5;  // seconds; prison and hospital send him away in good health
  void Listen() override {
    state::PlayerMachine& player = *Game().PlayerMachine;
    // Takes its argument as auto, so one handler serves both events even if they pass different
    // types.
    auto left = [this](auto) { _lastLeaveTime = engine::TheClock().UnixSeconds(); };
    On(player.HospitalState.OnLeaveEvent, left);
    On(player.PrisonState.OnLeaveEvent, left);
    On(Game().PlayerHandler->GetHealthManager()->OnHeal, [this] {
      // Strictly more than the delay: a heal 5 seconds after leaving is ignored, one after 6
      // counts. The starting value of 0 lies so far back that heals count at once if he has not
      // left either place.
      if (engine::TheClock().UnixSeconds() - _lastLeaveTime > LeaveDelay) Increment(1);
    });
  }
  int64_t _lastLeaveTime = 0;
};

// --- work --------------------------------------------------------------------------------------------------------

class QuestMiniGameOrderTracker : public GuidedTracker<QuestMiniGameOrderRule> {
  void Listen() override {
    On(Game().EventMachine->OnOrderComplete, [this](const minigames::OrderCompleteData& order) {
      // Any in the rule accepts orders of every job.
      if (Rule().miniGame == core::MiniGameType::Any || Rule().miniGame == order.MiniGameType) Increment(1);
    });
  }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override { LeadToJob(Rule().miniGame); }
};

class QuestPlayTimeTracker : public GuidedTracker<QuestPlayTimeRule> {
  void Listen() override {
    // The clock starts when listening does, so time before that is not counted.
    _last = engine::TheClock().TimeExact();
    Every(20, [this] {
      const double now = engine::TheClock().TimeExact();
      const double passed = now - std::exchange(_last, now);
      const state::BaseState* job = Game().MiniGameMachine->GetState(Rule().GetMiniGameType());
      // The exchange runs on every check, even when the conditions below fail. Time spent outside
      // the wanted activity is thus dropped and not added later in one lump.
      const bool isWanted =
          Rule().gameState != GameActivity::Wanted || Game().Machine->WantedState.IsActive();
      // A null job means that no job's state has to be active, and a rule that does not ask for
      // Wanted passes the first test by itself.
      if (isWanted && (!job || job->IsActive())) _seconds += passed;
      const int minutes = int(_seconds / 60);
      // Keeps the rest for the next check: 130 seconds count as 2 minutes and leave 10.
      _seconds -= minutes * 60;
      if (minutes > 0) Increment(minutes);
    });
  }
  int GetUpdateRate() const override { return Rule().gameState == GameActivity::Any ? 5 : 2; }
  core::IconSource GetExtraIcon() const override { return Rule().iconExtra; }
  bool HasTarget() const override { return Rule().GetMiniGameType() != core::MiniGameType::None; }
  void UserTargetActivated() override { LeadToJob(Rule().GetMiniGameType()); }

  double _last = 0, _seconds = 0;  // not counted yet
};

class QuestMissionCountTracker : public GuidedTracker<QuestMissionCountRule> {
  void Listen() override {
    On(Game().MissionsHandler->OnCompleteEvent, [this](story::IMission*) { Increment(1); });
  }
  bool HasTarget() const override { return true; }  // the mission itself leads him
  // There is something to lead to only while a mission is current.
  bool HasTargetContext() const override { return Game().MissionsHandler->GetCurrentMission(); }
};

// A round of the collector. What it earned is this quest's pay.
class QuestEventActionTracker : public GuidedTracker<QuestEventActionRule> {
  void Listen() override {
    // A quest already finished when listening begins does not start the handler again.
    if (!IsFinished()) Game().EventActionHandler->Starting();
    minigames::CollectorState& round = Game().MiniGameMachine->CollectorState;
    On(round.OnFinishCollectingEvent, [this](const minigames::CollectorFinishData& finish) {
      // Returning here leaves _hasRun false, so the exit that follows adds nothing and the reward
      // keeps its old value.
      if (finish.IsLeave) return;  // only a whole round counts
      // The pay is written when the round finishes, before the exit handler counts it, so it is in
      // place by the time Increment can finish the quest.
      reward.xp = finish.PlayerRewardXp;
      reward.money = finish.PlayerRewardMoney;
      _hasRun = true;
    });
    On(round.OnEnterStateEvent, [this] {
      // Clears what an earlier round may have left, so each count needs a finish of its own.
      _hasRun = false;
      // The navigator is off for the length of the round, and the exit handler turns it on again
      // however the round ended.
      Navigator().Disable();
    });
    On(round.OnExitStateEvent, [this] {
      Navigator().Enable();
      if (std::exchange(_hasRun, false)) Increment(1);  // leaving before it began counts nothing
      // Must follow Increment, which may be what finishes the quest.
      if (IsFinished()) Game().EventActionHandler->Dispose();
    });
  }
  void StopTracking() override {
    Game().EventActionHandler->Dispose();
    GuidedTracker::StopTracking();
  }
  // Until a whole round has set the pay it is unknown, and any amount below 1 shows as question
  // marks.
  static std::string Text(int reward) { return reward < 1 ? "???" : core::Number(reward); }
  std::string GetRewardXpText() const override { return Text(reward.xp); }
  std::string GetRewardMoneyText() const override { return Text(reward.money); }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override {
    auto list = std::make_shared<TargetList>(GetRuleId());
    list->AddTarget(Game().EventActionHandler->attractor.Get(),
                    map::TargetOptions{.Highlight = false, .Line = true, .DisableNavigationOnReach = true});
    LeadTo(std::move(list));
  }
  bool _hasRun = false;
};

// --- things to find, and the rest --------------------------------------------------------------------------------

class QuestLootBoxTracker : public GuidedTracker<QuestLootBoxRule> {
  void Listen() override {
    On(Game().GiftsController->OnLootPickedEvent, [this](const shop::GiftDayItem&) {
      Increment(1);
      LeadToNext();
    });
  }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override {
    // Chests that he has already had are filtered out, so the way leads only to those still to be
    // opened.
    LeadTo(NavigationHelper::GetForAnyComponent<world::InteractiveGiftPickup>(
        GetRuleId(), [](const auto& chest) { return !chest.WasHad(); }));
  }
};

class QuestMemeTracker : public GuidedTracker<QuestMemeRule> {
  void Listen() override {
    On(Game().ProviderContainer->MemesProvider->OnMemeCardPickedEvent, [this](auto*) {
      Increment(1);
      // The card just picked up may be the one he was led to, so a new target is sought.
      LeadToNext();
    });
  }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override {
    LeadTo(NavigationHelper::GetForAnyComponent<world::MemeCardInteraction>(GetRuleId()));
  }
};

class QuestWatchAdTracker : public GuidedTracker<QuestWatchAdRule> {
  void Listen() override {
    On(Game().ProviderContainer->AdvertsProvider->OnRewardedCompleteEvent, [this](auto&&...) {
      Increment(1);
      LeadToNext();
    });
  }
  bool HasTarget() const override { return true; }
  void UserTargetActivated() override { LeadTo(NavigationHelper::GetForAnyPickup(GetRuleId())); }
};

class QuestEnterGameTracker : public GuidedTracker<QuestEnterGameRule> {
  // Being tracked is the deed itself: it counts as soon as listening begins, with no event to wait
  // for.
  void Listen() override { Increment(1); }
  std::string GetTitle() const override { return Ln::Get(Rule().title); }
};

// All the other quests of the day. Their set counts it.
class QuestBundleMasterTracker : public GuidedTracker<QuestMasterRule> {
  void Listen() override {}
};

}  // namespace

// Files a maker for each class under the type of its rule, taken from the class's RuleType. Every
// call of a maker gives a new tracker, so quests share no state through the factory.
template <class... Trackers>
void QuestTrackerFactory::Register() {
  (_creators.emplace(typeid(typename Trackers::RuleType), [] { return std::make_shared<Trackers>(); }), ...);
}

// A new tracker class must be added to this list, or CreateQuestTracker throws for its rule.
QuestTrackerFactory::QuestTrackerFactory() {
  Register<QuestBundleMasterTracker, QuestCashTracker, QuestDestroyTracker, QuestDistanceTracker,
           QuestEarnTokenTracker, QuestEnterGameTracker, QuestEventActionTracker, QuestGetStateTracker,
           QuestHealthUpTracker, QuestKillerTracker, QuestLootBoxTracker, QuestMemeTracker,
           QuestMiniGameOrderTracker, QuestMissionCountTracker, QuestPlayTimeTracker, QuestPositionTracker,
           QuestPumpkinTracker, QuestSpendCashTracker, QuestStuntCountTracker, QuestStuntScoreTracker,
           QuestWantedAchieveStarsTracker, QuestWantedStarsTracker, QuestWatchAdTracker>();
}

QuestPtr QuestTrackerFactory::CreateQuestTracker(const BaseQuestRule& rule) const {
  // Looks up the rule's actual class, not BaseQuestRule. The match is exact: a class derived from
  // a listed rule needs an entry of its own.
  auto creator = _creators.find(typeid(rule));
  if (creator == _creators.end())
    throw engine::InvalidOperation("Factory method is not found for the rule " + rule.Key() + ".");
  QuestPtr quest = creator->second();
  // The makers take no arguments, so the rule is set here, before anyone can call a method that
  // reads Rule().
  quest->SetRule(rule);
  return quest;
}

}  // namespace passes
