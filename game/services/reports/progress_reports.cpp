// The upgrades' screen, clothes and the profile's levels.

#include <fmt/core.h>

#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/pets/upgrades/progression_screen_handler.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/pets/upgrades/variant_entry.h"
#include "game/profile/leveling/exp_change_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/reports/city_reports.h"
#include "game/skins/characters/i_skin_data.h"
#include "game/state/events/event_machine.h"

namespace services {
namespace {

// Copies the engine's name for the value into a string of its own, so a report's parameters hold
// text and not a number.
template <class Enum>
std::string Name(Enum value) {
  return std::string(engine::NameOf(value));
}

// Turns the events of the upgrades' screen, of skins and of the profile's level into analytics
// calls. AddListeners sets up the subscriptions; the handlers keep no state between events.
class ProgressReports final : public CityReports {
 public:
  using CityReports::CityReports;

  void AddListeners() override {
    // The screen's handler may be absent; then its events go unfollowed while skins and levels are
    // still reported.
    if (_game.ProgressionScreenHandler) FollowUpgrades(*_game.ProgressionScreenHandler);
    Listen(_game.EventMachine->OnBeforeSkinPutOn, [this](skins::ISkinData* skin, bool firstTime) {
      _provider.LogEvent("skin_put_on", {{"type", Name(skin->ElementType())},
                                         {"id", skin->ID()},
                                         {"first_time", firstTime ? "True" : "False"}});
    });
    // The level handler below holds this by reference, so the provider has to outlive the
    // subscription.
    profile::ProfileLevelingProvider& levels = *_game.ProviderContainer->ProfileLevelingProvider;
    // The event brings no arguments, so level and title are read from the provider at the moment
    // it is raised.
    Listen(levels.OnLeveledEvent, [this, &levels] {
      _provider.LogEvent("profile_level", {{"level", levels.GetLevel()}, {"title", RewardTitle(levels)}});
    });
    Listen(levels.OnExpChangedEvent, [this](const profile::ExpChangeData& change) {
      _provider.LogEvent("transaction_profile_level_xp",
                         {{"placement", change.Placement}, {"amount", double(change.Amount)}});
    });
  }

 private:
  // Builds the reward's title, with the count added only above one: a title "Coins" with a count
  // of 3 gives "Coins x3", with a count of 1 just "Coins".
  static std::string RewardTitle(const profile::ProfileLevelingProvider& levels) {
    const auto reward = levels.GetCurrentReward();
    // Keeps an absent reward from being dereferenced; without a reward or its state the title
    // falls back to the word with ID 0.
    const auto state = reward ? levels.GetRewardItemStateData(*reward) : std::nullopt;
    const std::string title = core::Ln::Get(state ? state->Title : core::WordIDs(0));
    return state && state->Count > 1 ? fmt::format("{} x{}", title, state->Count) : title;
  }

  void FollowUpgrades(pets::ProgressionScreenHandler& screen) {
    using Data = pets::ProgressionScreenData;
    using Variant = pets::ProgressionVariant;
    Listen(screen.OnScreenOpenedEvent, [this](const Data& data) {
      _provider.LogEvent("progression_open",
                         {{"placement", data.PlacementId}, {"title", Name(data.ProgressionType)}});
    });
    // Only a close made by the user and not marked silent is logged, so opens and closes need not
    // pair up in the reports.
    Listen(screen.OnScreenClosedEvent, [this](const Data& data, bool isUserAction, bool isSilent) {
      if (isUserAction && !isSilent)
        _provider.LogEvent("progression_close",
                           {{"title", Name(data.ProgressionType)}, {"placement", data.PlacementId}});
    });
    Listen(screen.OnProgressionTabSelectedEvent,
           [this](const pets::ProgressionData* tree, const std::string& placement) {
             // A null tree stands for the tab that belongs to no progression and is sent as "hub".
             _provider.LogEvent("progression_tab_select",
                                {{"title", tree ? Name(tree->Type) : "hub"}, {"placement", placement}});
           });
    // Makes one handler per event name. The lambda keeps the bare pointer, so pass literals, which
    // live as long as the program.
    auto earning = [this](const char* name) {
      return [this, name](pets::EarningType type) { _provider.LogEvent(name, {{"title", Name(type)}}); };
    };
    Listen(screen.OnEarningTypeSelectedEvent, earning("progression_instruction_open"));
    Listen(screen.OnEarningTypeContinueEvent, earning("progression_instruction_continue"));
    Listen(screen.OnStepUnlockedEvent, [this](const pets::VariantEntry& entry) {
      _provider.LogEvent("progression_unlock", {{"title", entry.Variant->ID}, {"step", entry.StepUnlocked}});
    });
    // The same pattern for events that carry a variant and a step number; the number goes out as
    // it came, with no shift.
    auto step = [this](const char* name) {
      return [this, name](const Variant& variant, int number) {
        _provider.LogEvent(name, {{"title", variant.ID}, {"step", number}});
      };
    };
    Listen(screen.OnConfirmationOpenedEvent, step("progression_confirm_open"));
    Listen(screen.OnConfirmationCanceledEvent, step("progression_confirm_cancel"));
    Listen(screen.OnConfirmationAcceptedEvent, step("progression_confirm_accept"));
    Listen(screen.OnStepLockedClickEvent, step("progression_locked_step_click"));
    Listen(screen.OnVariantLockedClickEvent, [this](const Variant& variant) {
      _provider.LogEvent("progression_locked_variant_click", {{"title", variant.ID}});
    });
    auto packs = [this](const char* name) {
      return [this, name](const pets::PurchaseData& from) {
        // A purchase may be opened outside a variant. Then title and step are left out altogether,
        // and the return keeps the null from being read below.
        if (!from.Variant) return _provider.LogEvent(name, {{"placement", from.Placement}});
        _provider.LogEvent(
            name, {{"title", from.Variant->ID}, {"step", from.StepIndex}, {"placement", from.Placement}});
      };
    };
    Listen(screen.OnPurchaseOpenedEvent, packs("progression_purchase_open"));
    Listen(screen.OnPurchaseClosedEvent, packs("progression_purchase_close"));
  }
};

}  // namespace

std::unique_ptr<EventFamily> MakeProgressReports(AnalyticsProvider& provider, scene::GamePlayHandler& game) {
  return std::make_unique<ProgressReports>(provider, game);
}

}  // namespace services
