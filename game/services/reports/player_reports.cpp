// Missions, and what becomes of the player: stars, cell, ward, death, kills, awards, his weapons and what he is offered.

#include <algorithm>

#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/units/i_unit.h"
#include "game/passes/quests/tracking/sbp_dq_controller.h"
#include "game/player/health/player_health.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/observers/player_lifetime_observer.h"
#include "game/player/player_handler.h"
#include "game/profile/awards/achievements_tracker.h"
#include "game/profile/memes_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/payments/payment.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/reports/city_reports.h"
#include "game/services/reports/economy_reports.h"
#include "game/services/reports/milestone_reports.h"
#include "game/shop/offers/offer_event_data.h"
#include "game/shop/offers/offer_impression_storage.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/memes_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/tutorial/tutorial_handler.h"
#include "game/weapons/hud/player_weapon_observer.h"
#include "game/weapons/picker/weapon_picker_hint_presenter.h"
#include "game/weapons/picker/weapon_picker_presenter.h"
#include "game/weapons/picker/weapon_picker_view.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace services {
namespace {

// Enum values are reported by their names in the code, so renaming an enumerator changes the
// reported value.
template <class Enum>
std::string Name(Enum value) {
  return std::string(engine::NameOf(value));
}
// The cast to unsigned char matters: std::tolower has undefined behaviour for negative values,
// which a plain char can hold.
template <class Enum>
std::string LowerName(Enum value) {
  std::string name = Name(value);
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return name;
}

// Reports on the player's fortunes within one running game. AddListeners hooks the handlers to the
// signals of the game's parts, and the handlers read health, money, stars and the current mission
// when a signal fires, so an event shows the state of that moment. The constructor is inherited
// from CityReports.
class PlayerReports final : public CityReports {
 public:
  using CityReports::CityReports;

  void AddListeners() override {
    // Parts tested for null here may be absent in a given game, and their events are then left
    // out. The rest, such as PlayerHandler and UIManager, are dereferenced without a test and must
    // exist before this is called.
    if (_game.MissionsHandler) FollowMissions(*_game.MissionsHandler);
    FollowStates();
    FollowPayments();
    FollowWeapons();
    FollowOffers();
    Listen(_game.PlayerHandler->OnPlayerDeadEvent, &PlayerReports::OnPlayerDead);
    if (auto* kills = _game.Find<player::PlayerLifetimeObserver>())
      Listen(kills->OnKillEvent, &PlayerReports::OnKillDetected);
    // This signal already brings the template name, type and category, so it goes straight to
    // LogKillEvent, whereas the lifetime observer's kills are first unpacked by OnKillDetected.
    // Both end in the same "kill" event.
    if (_game.TutorialHandler)
      Listen(_game.TutorialHandler->OnEnemyKilledEvent, &PlayerReports::LogKillEvent);
    if (auto* awards = _game.Find<profile::AchievementsTracker>()) {
      Listen(awards->OnAchievementRegistered, [this](profile::Achievement achievement) {
        _provider.LogEvent("achievement", "achv_id", Name(achievement));
      });
      // The score is 64 bits wide and is passed on without narrowing.
      Listen(awards->OnHighScoreRegistered, [this](profile::Leaderboard board, int64_t score) {
        _provider.LogEvent("highscore", {{"brd_id", Name(board)}, {"score", score}});
      });
    }
    Listen(_game.UIManager->OnShowInteractableMenu, &PlayerReports::OnShowInteractableMenu);
  }

 private:
  // Read afresh at each call, so it gives the level known when the event is logged.
  int LastStars() const { return _game.Machine->WantedState.LastLevel(); }

  void FollowMissions(story::MissionsHandler& missions) {
    // The mission pointer is dereferenced at once and not kept, so it need only be valid during
    // the signal. The id is what ties start, update, failure and completion together.
    auto tell = [this](const char* name) {
      return [this, name](story::IMission* mission) { _provider.LogEvent(name, "msn_id", mission->GetID()); };
    };
    Listen(missions.OnStartedEvent, tell("mission_start"));
    Listen(missions.OnFailedEvent, tell("mission_fail"));
    // tell is copied into the lambda because the local one ends with this function. Every
    // completed mission is told as "mission_complete"; the milestone call that follows drops ids
    // outside its own short list, so the filter need not be repeated here.
    Listen(missions.OnCompleteEvent, [tell](story::IMission* mission) {
      tell("mission_complete")(mission);
      MilestoneReports::LogLifetimeMissionComplete(mission->GetID());
    });
    Listen(missions.OnUpdatedEvent, [this](story::IMission* mission, const std::string& stage) {
      _provider.LogEvent("mission_update", {{"msn_id", mission->GetID()}, {"msn_stage", stage}});
    });
  }

  void FollowStates() {
    // The state is needed only for subscribing; the handlers copy the two name pointers, which
    // must therefore be literals or live as long as the listeners. Entering carries the star
    // level, leaving carries no value.
    auto follow = [this](state::BaseState& state, const char* enter, const char* exit) {
      Listen(state.OnEnterStateEvent,
             [this, enter] { _provider.LogEvent(enter, "wanted_level", int32_t(LastStars())); });
      Listen(state.OnExitStateEvent, [this, exit] { _provider.LogEvent(exit); });
    };
    follow(_game.PlayerMachine->PrisonState, "prison_enter", "prison_exit");
    follow(_game.PlayerMachine->HospitalState, "hospital_enter", "hospital_exit");
    // Uses the level the signal brings instead of LastStars(), so the report does not depend on
    // whether the stored level has been updated yet.
    Listen(_game.Machine->WantedState.OnLevelUpdated,
           [this](int level) { _provider.LogEvent("wanted", "wanted_level", int32_t(level)); });
  }

  void FollowPayments() {
    scene::PaycheckHandler& paycheck = *_game.PaycheckHandler;
    // A payment without a title is sent with None as its subtitle, so the parameter is never empty
    // for that reason. discount_state is 1 for the Discount payment type and 0 for any other.
    Listen(paycheck.OnServicePayed, [this](const scene::PaymentInfo& payment) {
      _provider.LogEvent("payment_service",
                         {{"title", Name(payment.PaymentService)},
                          {"subtitle", payment.PaymentTitle.empty() ? None : payment.PaymentTitle},
                          {"discount_state", int(payment.PaymentType == core::PaymentType::Discount)}});
    });
    // Here the discount comes as a flag from the signal, while service payments derive it from the
    // payment type.
    Listen(paycheck.OnItemPurchased, [this](const state::PurchasableObject& bought, bool withDiscount) {
      _provider.LogEvent("virtual_purchase",
                         {{"title", Name(bought.Title())}, {"discount_state", int(withDiscount)}});
    });
    // The three transaction signals carry just a title and an amount; the currency is fixed when
    // the handler is made. A soft payment thus reaches LogTransaction with Currency::Soft, along
    // with the inventory as it stands then.
    auto pay = [this](Currency currency) {
      return [this, currency](const std::string& title, int amount) {
        LogTransaction(_provider, *_game.InventoryMachine, title, amount, currency);
      };
    };
    Listen(paycheck.OnSoftTransactionEvent, pay(Currency::Soft));
    Listen(paycheck.OnHardTransactionEvent, pay(Currency::Hard));
    Listen(paycheck.OnTokenTransactionEvent, pay(Currency::Token));
  }

  void OnPlayerDead() {
    // The last attacker can be null, in which case the template is None. Otherwise the scene
    // node's name is sent, not the template name that kill events use.
    const engine::Node* attacker = _game.PlayerHandler->GetHealthManager()->LastAttacker();
    _provider.LogEvent("player_killed",
                       {{"unit_template", attacker ? attacker->name : None},
                        {"is_suicide", int(_game.PlayerHandler->IsRelatesToPlayer(attacker))},
                        {"wanted_level", LastStars()}});
  }

  void OnKillDetected(const player::PlayerKillEvent& kill) {
    // A victim may have no unit, and a unit may have no template. Each step is tested before the
    // next, and either gap ends in None for the template name, while type and category are still
    // taken from the victim itself.
    const npc::IUnit* unit = kill.Victim.GetUnit();
    const core::UnitSettings* settings = unit ? unit->Template() : nullptr;
    LogKillEvent(settings ? settings->TemplateName() : None, kill.Victim.GetUnitType(),
                 kill.Victim.GetUnitCategory());
  }

  // Shared by ordinary and tutorial kills, so a parameter added here appears in both. The
  // parameter list must stay in step with the tutorial signal, which is connected to this method
  // directly. Health is the player's, not the victim's.
  void LogKillEvent(const std::string& unitTemplate, core::UnitType type, core::UnitCategory category) {
    _provider.LogEvent("kill", {{"unit_template", unitTemplate},
                                {"unit_type", Name(type)},
                                {"unit_category", Name(category)},
                                {"health", _game.PlayerHandler->GetHealthManager()->Health()},
                                {"balance", _game.InventoryMachine->GetMoneyAmount()},
                                {"mini_game", GetCurrentMiniGame()},
                                {"msn_id", GetCurrentMissionId()},
                                {"count", _game.ProviderContainer->PlayerProvider->GetKillsCount()}});
  }

  // A vacancies menu is told as "job_view" even when its id is empty. Any other menu is told as
  // "menu_view", and one with an empty id is left out.
  void OnShowInteractableMenu(world::IMenuInteractable& menu) {
    const std::string id = menu.GetEventId();
    if (menu.GetMenuType() == core::MenuType::VacanciesInteraction) {
      _provider.LogEvent("job_view", "title", id);
    } else if (!id.empty()) {
      _provider.LogEvent("menu_view", "title", id);
    }
  }

  // The picker, the hint and the weapon observer are looked up separately, so a game that lacks
  // one still reports on the others.
  void FollowWeapons() {
    if (auto* picker = _game.Find<weapons::WeaponPickerPresenter>()) {
      // The two numbers come from the signal: 12 weapons in 4 categories give count 12 and
      // categories 4.
      Listen(picker->OnOpenedEvent, [this](int weapons, int categories) {
        _provider.LogEvent("weapon_picker_open", {{"count", weapons}, {"categories", categories}});
      });
      Listen(picker->OnListOpenedEvent, [this](core::WeaponCategory category) {
        _provider.LogEvent("weapon_picker_list", "category", LowerName(category));
      });
      // The placement tells which view the choice was made in: "list" when fromList is true,
      // otherwise "categories". The close event below uses the same two words for its screen, so
      // the two can be compared.
      Listen(picker->OnSelectedEvent,
             [this](state::ItemObject& item, core::WeaponCategory category, bool fromList) {
               _provider.LogEvent("weapon_picker_select", {{"category", LowerName(category)},
                                                           {"id", item.Key()},
                                                           {"placement", fromList ? "list" : "categories"}});
             });
      Listen(picker->OnClosedEvent, [this](weapons::WeaponPickerCloseReason reason, bool inList) {
        _provider.LogEvent("weapon_picker_close",
                           {{"reason", LowerName(reason)}, {"screen", inList ? "list" : "categories"}});
      });
    }
    if (auto* hint = _game.Find<weapons::WeaponPickerHintPresenter>()) {
      // The conditional yields a char pointer, which is turned into a std::string before it is
      // passed as the value.
      Listen(hint->OnShownEvent, [this](bool byChest) {
        _provider.LogEvent("weapon_picker_hint_shown", "reason",
                           std::string(byChest ? "fun_guns_chest" : "time"));
      });
    }
    if (auto* observer = _game.Find<weapons::PlayerWeaponObserver>()) {
      // The title is the advert placement built from the ammo, not the ammo's own name, so it
      // matches the placement text used for that reload advert.
      Listen(observer->OnReloadShowEvent, [this](const state::PurchasableObject& ammo) {
        _provider.LogEvent("reload_show", "title", AdvertsPlacements::AmmoReloadPlacement(ammo));
      });
    }
  }

  // These references are to objects the game holds, and the handlers below keep using them or
  // reach them through _game, so the game's parts must outlive the listeners.
  void FollowOffers() {
    core::ProviderContainer& services = *_game.ProviderContainer;
    state::EventMachine& events = *_game.EventMachine;
    Listen(events.OnDailyDropClaimed, [this](const std::string& reward, int count) {
      _provider.LogEvent("daily_drop", {{"reward", reward}, {"amount", count}});
    });
    // The count is the size of the stored card list at the time the signal arrives. It therefore
    // depends on whether the picked card is saved before or after the signal is raised.
    Listen(services.MemesProvider->OnMemeCardPickedEvent,
           [this, &services](state::NonConsumableObject* card) {
             const auto& cards = services.SaveMachine->MemesStorage->GetData();
             _provider.LogEvent("meme_picked",
                                {{"title", Name(card->itemNameID)}, {"count", int(cards.list.size())}});
           });
    // The controller is chosen anew each time the quests are shown: DailyQuestsController if there
    // is one, otherwise SbpDqController. The second is dereferenced without a test, so one of the
    // two must exist by then.
    Listen(events.OnDailyQuestsShow, [this](const std::string& caller) {
      const passes::DailyQuestsController& controller =
          _game.DailyQuestsController ? *_game.DailyQuestsController : *_game.SbpDqController;
      const passes::DailyQuestsProvider& quests = controller.Quests();
      _provider.LogEvent("daily_quest_show", {{"caller", caller},
                                              {"num", quests.GetQuestsCompleteCount()},
                                              {"total", quests.GetQuestsTotalCount()}});
    });
    // Impressions are looked up by product in the saved storage when the offer event arrives; the
    // other values come with the event.
    Listen(events.OnShopOffer, [this](const shop::OfferEventData& offer) {
      _provider.LogEvent("shop_offer", {{"title", offer.Product},
                                        {"impressions", _game.SaveMachine->OfferImpressionStorage->GetData()
                                                            .GetImpressionsData(offer.Product)
                                                            .impressions},
                                        {"action", offer.Action},
                                        {"placement", offer.Placement}});
    });
    // Renting is optional, and without a provider neither signal is followed.
    if (shop::RentProvider* rent = _game.RentProvider) {
      // Vehicles and weapons share one handler and one event name, so only the placement can tell
      // them apart. With 2 enters out of 5 the event carries num 2 and total 5.
      auto tell = [this](const shop::RentPremiumEvent& event) {
        _provider.LogEvent(
            "rent_premium",
            {{"placement", event.Placement}, {"num", event.CurrentEnters}, {"total", event.TotalEnters}});
      };
      Listen(rent->OnPremiumVehicleEnterEvent, tell);
      Listen(rent->OnPremiumWeaponPickedEvent, tell);
    }
  }
};

}  // namespace

// Callers get the base type, since the class is local to this file. The listeners are not
// connected until AddListeners is called on the result.
std::unique_ptr<EventFamily> MakePlayerReports(AnalyticsProvider& provider, scene::GamePlayHandler& game) {
  return std::make_unique<PlayerReports>(provider, game);
}

}  // namespace services
