/*
 * Shows a board of job cards and smaller place buttons, and turns a press on one into a call on
 * the current interaction, a shop or an event. Build lays out both grids, Init hands over the
 * links that the handlers read, and TrySetInteraction then takes an interaction and opens the
 * panel, so Init has to come before it. PassesLock lets a handler go on only if its feature is
 * unlocked. FitInto rearranges the same nodes for the room there is.
 */
#include "game/ui/menus/vacancies_interaction_menu.h"
#include "game/minigames/rampage/rampage_rewards_screen_data.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/profile/profile_leveling_feature_popup_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/rent/inventory/rent_inventory_provider.h"
#include "game/state/events/event_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/ui/widgets/leveling_widget.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using minigames::LevelType;
using world::IVacanciesInteraction;

constexpr float kCardWidth = 300, kCardHeight = 184, kWordsHeight = 104, kLevelMargins = 14, kGap = 8;
constexpr float kPlaceHeight = 100;
// Units: below the first the jobs stand in two rows, without pictures, below the second the other places too.
constexpr float kCompact = 960, kNarrow = 800;

make::Element Card(const char* name, WordIDs title, const char* picture, const char* color) {
  return pieces::ItemCard(name, kCardWidth, kCardHeight, kWordsHeight).Do([=](Node& node) {
    auto& card = node.Require<core::ItemCardView>();
    card.icon->SetSprite(picture);
    card.SetColor(engine::TheLook().ColorOf(color));
    card.title->GetNode().AddComponent<core::LocalisedText>(title);
  });
}

shop::UniteShopProvider& Shop() { return *core::ProviderContainer::Instance->UniteShopProvider; }

}  // namespace

// One row of the table in Build. `card` is the node's name as well, by which PassesLock finds the
// card again, and `navigate` is the call OnJob makes on the current interaction.
struct VacanciesInteractionMenu::Job {
  const char* card;
  WordIDs title;
  const char *picture, *color;
  LevelType levelType;
  Feature feature;
  void (IVacanciesInteraction::*navigate)();
  const char* clickTitle;
};

VacanciesInteractionMenu& VacanciesInteractionMenu::Build(Node& node) {
  // Static because each card's click handler keeps a reference to its row long after Build has
  // returned.
  static const Job kJobs[] = {
      {"Kitchen", WordIDs::job_kitchen, "items/pizza", "confirm", LevelType::Kitchen,
       Feature::ActivityKitchen, &IVacanciesInteraction::ShowKitchenNavigation, "job_kitchen"},
      {"Police", WordIDs::job_hunter, "items/police_car", "sea", LevelType::Hunter, Feature::ActivityHunter,
       &IVacanciesInteraction::ShowPoliceNavigation, "job_police"},
      {"Taxi", WordIDs::job_taxi, "items/taxi", "purple", LevelType::Taxi, Feature::ActivityTaxi,
       &IVacanciesInteraction::ShowTaxiNavigation, "job_taxi"},
      {"Ambulance", WordIDs::job_ambulance, "items/ambulance", "pink", LevelType::Ambulance,
       Feature::ActivityAmbulance, &IVacanciesInteraction::ShowAmbulanceNavigation, "job_ambulance"}};

  auto& self = node.AddComponent<VacanciesInteractionMenu>();
  auto cards = make::Grid(4, kCardWidth, kCardHeight, kGap).Named("Cards");
  auto places = make::Grid(4, kCardWidth, kPlaceHeight, kGap).Named("Places");
  int number = 0;
  auto numbered = [&number](const make::Element& card) {
    constexpr int kKeys = 8;  // the cards after them need a finger
    // The number moves on before the test, so the order of the calls decides the keys: the jobs
    // take Choice1 to Choice4, Missions, Clothes and Rampage 5 to 7, and Inventory 8. Progression
    // and the two shops are not passed through here and get no key.
    return ++number > kKeys ? card
                            : core::WithKey(card, "Choice" + std::to_string(number), engine::Place::LeftTop);
  };
  for (const Job& job : kJobs) cards.Add(numbered(self.JobCard(job)));
  // `then` is handed to OnClick as it is, so a place can name a method of the menu or bring its
  // own lambda.
  auto place = [](const char* name, WordIDs title, const char* picture, auto... then) {
    return make::IconButton(name, picture, "normal")
        .Do([](Node& node) {
          auto& icon = node.Find("Icon")->Require<engine::Box>();
          icon.SetPosition({0, 20});
          icon.SetSize({44, 44});
        })
        .With(make::Text("", "card title")
                  .Component<core::LocalisedText>(title)
                  .Edge(engine::Place::Bottom, 44, {0, 0, 0, 10})
                  .Align(engine::Place::Center)
                  .OneLine(18))
        .OnClick(then...);
  };
  using Self = VacanciesInteractionMenu;
  places.With(numbered(place("Missions", WordIDs::job_board_missions, "hud/flag", &self, &Self::OnMissions)));
  places.With(
      numbered(place("Clothes", WordIDs::job_board_wardrobe, "items/skin_punk", &self, &Self::OnClothes)));
  places.With(numbered(place("Rampage", WordIDs::job_board_rampage, "skull", &self, &Self::OnRampage)));
  places.With(
      place("Progression", WordIDs::progression_menu_title, "items/pet_dog", &self, &Self::OnProgression));
  places.With(numbered(place("Inventory", WordIDs::app_inventory, "key", &self, &Self::OnInventory)));
  places.With(place("CarShop", WordIDs::place_car_shop, "items/comet", &self,
                    [] { Shop().ShowVehicles("job_car_shop"); }),
              place("GunShop", WordIDs::job_board_gun_shop, "items/rifle", &self,
                    [] { Shop().ShowWeapons("job_gun_shop"); }));
  self.BuildPanel(make::Panel("Window", "window").Pad(24).Gap(kGap).With(cards, places));
  return self;
}

// It stays low, so that he sees where he stands.
void VacanciesInteractionMenu::FitInto(float room) {
  // The last term is the window's padding of 24 on either side, as set in Build; the two have to
  // change together.
  const float width = room - kBesideMission - 2 * 24;
  const bool isNarrow = width < kNarrow;
  // There they would make the others too small; the phone has them too.
  for (const char* place : {"CarShop", "GunShop", "Inventory"})
    GetNode().FindBelow(place)->SetActive(!isNarrow);
  // Shares the width out among the columns, with a gap between neighbours but none after the last.
  // At a width of 1000 four columns get (1000 + 8) / 4 - 8 = 244 each, and 4 * 244 + 3 * 8 is 1000
  // again. Four columns stop growing at kCardWidth, two may use the whole width. The result is the
  // cell's width.
  auto fit = [&](const char* grid, int columns, float height) {
    auto& group = GetNode().FindBelow(grid)->Require<engine::LayoutGroup>();
    group.columns = columns;
    const float widest = columns > 2 ? kCardWidth : width;
    group.cell = {std::min((width + kGap) / float(columns) - kGap, widest), height};
    group.Mark();
    return group.cell.x;
  };
  fit("Places", isNarrow ? 2 : 4, kPlaceHeight);
  const bool isCompact = width < kCompact;
  // At a width of 900 the cards stand in two columns of (900 + 8) / 2 - 8 = 446, which leaves 432
  // for the level widgets. The places keep four columns until the width falls below 800.
  const float words = fit("Cards", isCompact ? 2 : 4, isCompact ? 128 : kCardHeight) - kLevelMargins;
  for (auto* card : GetNode().GetBelow<core::ItemCardView>(true)) card->icon->GetNode().SetActive(!isCompact);
  for (LevelingWidget* widget : GetNode().GetBelow<LevelingWidget>(true)) {
    for (Node* part : {&widget->GetNode(), widget->GetNode().Find("Experience")}) {
      auto& box = part->Require<engine::Box>();
      box.SetSize({words, box.Size().y});
    }
  }
}

make::Element VacanciesInteractionMenu::JobCard(const Job& job) {
  return Card(job.card, job.title, job.picture, job.color)
      .OnClick(this, [this, &job] { OnJob(job); })
      .Do([&job](Node& node) {
        // The levels go into the title's own parent and stay hidden until Init is given mastery
        // data.
        Node& words = *node.Require<core::ItemCardView>().title->GetNode().Parent();
        LevelingWidget::Make(job.levelType, kCardWidth - kLevelMargins).Hidden().Build(words);
      });
}

void VacanciesInteractionMenu::Init(Links links) {
  // Links holds references and so cannot be assigned to; emplace builds it in place.
  _links.emplace(std::move(links));
  if (!_links->mastery) return;
  for (LevelingWidget* widget : GetNode().GetBelow<LevelingWidget>(true)) {
    widget->Init(*_links->mastery);
    widget->GetNode().SetActive(true);
  }
}

bool VacanciesInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  // Marks the board as taken and asks in one step whether it was already. OnDisabled clears the
  // mark, so another interaction is accepted only after the panel has been switched off.
  if (std::exchange(_visible, true)) return false;
  _interaction = interactable.GetInteractionComponent<IVacanciesInteraction>();
  GetNode().FindBelow("Missions")->SetActive(_links->hasMissions());
  Open();
  return true;
}

void VacanciesInteractionMenu::OnEnabled() {
  for (LevelingWidget* widget : GetNode().GetBelow<LevelingWidget>(true)) {
    widget->InitValues();
    widget->AddListeners();
  }
}

void VacanciesInteractionMenu::OnDisabled() {
  PanelMenu::OnDisabled();
  _visible = false;
  for (LevelingWidget* widget : GetNode().GetBelow<LevelingWidget>(true)) widget->RemoveListeners();
}

// A level of 0 lets the press through. With any other, say 5, the event gets the middle of the
// card on the screen, the 5 and the card's node, and the caller has to stop.
bool VacanciesInteractionMenu::PassesLock(Feature feature, const char* card) {
  int level = _links->lockedUntil(feature);
  if (level == 0) return true;
  Node& node = *GetNode().FindBelow(card);
  _links->eventMachine.FireProfileLevelingFeatureBlocked(
      {node.Require<engine::Box>().ScreenRect().Center(), level, node});
  return false;
}

void VacanciesInteractionMenu::OnJob(const Job& job) {
  if (!PassesLock(job.feature, job.card)) return;
  // Without an interaction the press is still reported and the board still closes.
  if (_interaction) (_interaction.Get()->*job.navigate)();
  _links->eventMachine.FireButtonClick(job.clickTitle);
  Close();
}

void VacanciesInteractionMenu::OnMissions() {
  _links->eventMachine.FireTargetChooseDefault();
  _links->missions.Starting(true);
  _links->eventMachine.FireButtonClick("job_missions");
  Close();
}

void VacanciesInteractionMenu::OnRampage() {
  if (!PassesLock(Feature::RampageMode, "Rampage")) return;
  minigames::RampageRewardsScreenData data;
  data.SetData("job_rampage", true);
  // Neither this handler nor OnClothes calls Close(), unlike the others that report a click.
  _links->eventMachine.FireRampageRewardsScreenShow(data);
  _links->eventMachine.FireButtonClick("job_rampage");
}

void VacanciesInteractionMenu::OnInventory() {
  auto* game = scene::GamePlayHandler::Instance;
  // Without a handler or a provider no screen is shown, but the press is reported and the board
  // closes all the same.
  if (game && game->RentInventoryProvider)
    game->RentInventoryProvider->ShowScreen(shop::RentInventoryType::Vehicles);
  _links->eventMachine.FireButtonClick("job_inventory");
  Close();
}

void VacanciesInteractionMenu::OnProgression() {
  if (!PassesLock(Feature::Progression, "Progression")) return;
  _links->eventMachine.FireProgressionScreenShown({"job_progression", core::ProgressionTypes::None});
  _links->eventMachine.FireButtonClick("job_progression");
  Close();
}

void VacanciesInteractionMenu::OnClothes() {
  if (_interaction) _interaction->ShowWardrobe();
  _links->eventMachine.FireButtonClick("job_clothes");
}

}  // namespace ui
