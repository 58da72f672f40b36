// The menus in the gameplay scene. They lie below one node, which the groups of screens switch.

#include "game/core/start/provider_container.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/pets/mind/pets_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/screens/game_screen.h"
#include "game/story/missions/missions_provider.h"
#include "game/ui/menus/counter_menus.h"
#include "game/ui/menus/mini_game_interaction_menu.h"
#include "game/ui/menus/pet_interaction_menu.h"
#include "game/ui/menus/small_menus.h"
#include "game/ui/menus/vacancies_interaction_menu.h"

namespace ui {
namespace {

using scene::GamePlayHandler;

const scene::ScenePart part("Menus", [](scene::SceneBuild& build) {
  auto add = [&menus = build.Add("Menus")](const char* name) -> engine::Node& {
    return engine::Node::Create(name, &menus);
  };
  SimpleInteractionMenu::Build(add("SimpleMenu"));
  ShopInteractionMenu::Build(add("ShopMenu"));
  PropertyInteractionMenu::Build(add("PropertyMenu"));
  VacanciesInteractionMenu::Build(add("JobBoard"));
  FoodShopInteractionMenu::Build(add("FoodMenu"));
  MiniGameInteractionMenu::Build(add("JobMenu"));
  EventActionInteractionMenu::Build(add("EventMenu"));
  OfferInteractionMenu::Build(add("OfferMenu"));
  PetInteractionMenu::Build(add("PetMenu"));
});

const scene::GameScreen<PetInteractionMenu> petMenu("PetMenu",
                                                    [](GamePlayHandler& game, PetInteractionMenu& self) {
                                                      if (game.PetsHandler)
                                                        self.Init(*game.PetsHandler, *game.EventMachine);
                                                    });

const scene::GameScreen<ShopInteractionMenu> shopMenu("ShopMenu", [](GamePlayHandler& game,
                                                                     ShopInteractionMenu& self) {
  self.Init(game.PaycheckHandler->OnDiscountAvailabilityChangedEvent);
});

const scene::GameScreen<VacanciesInteractionMenu> jobBoard("JobBoard", [](GamePlayHandler& game,
                                                                          VacanciesInteractionMenu& self) {
  auto lockedUntil = [&profile = *game.ProviderContainer->ProfileLevelingProvider](auto feature) {
    return profile.FeatureUnlocked(feature) ? 0 : profile.LevelOfReward(profile.GetFeatureReward(feature));
  };
  auto hasMissions = [&story = *game.ProviderContainer->MissionsProvider] {
    return story.GetActiveMissionsCount() > 0;
  };
  self.Init({*game.EventMachine, *game.MissionsHandler, game.MasteringHandler, lockedUntil, hasMissions});
});

}  // namespace
}  // namespace ui
