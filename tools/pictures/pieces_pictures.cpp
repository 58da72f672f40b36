// The pieces that the big windows are made of, and the street with all buttons of the features, as pictures. It names
// each control that a finger could not use.
//
//   pieces_pictures FOLDER [SHOW...] [--size WIDTH HEIGHT] [--keys] [--language ru]

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/screens/advert_room.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/live_texts.h"
#include "game/core/screens/pieces/pointing_finger.h"
#include "game/core/screens/pieces/road.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/page.h"
#include "game/core/screens/windows/talk_card.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/sbp_provider.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/items/gacha/skin_coin_rewards.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_states.h"
#include "game/testing/driver.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/screen_languages.h"
#include "game/testing/street_ready.h"
#include "game/ui/hud/game_play_screen.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/showpiece.h"
#include "game/ui/toasts/got_this.h"
#include "game/ui/widgets/balances.h"
#include "game/ui/widgets/fitters.h"
#include "game/ui/world/world_sign.h"

namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::PriceButtonView;
using core::Rarity;
using core::RewardState;
using core::WordIDs;
using engine::Node;
using engine::Place;
using make::Element;

// Brings the running game into one situation after another, takes a picture of each and adds up
// the faults found in the controls. main starts the game, waits for the street, makes one Studio
// and hands it to the chosen shows, which build pages or move the player and then call Shoot. The
// shows share that one game, so money, quests and places left behind by one are what the next
// finds. A Studio can only be made once the street is there, because its fields take the running
// GamePlayHandler at that moment.
struct Studio {
  engine::test::GameRun& run;
  std::string folder;
  bool usesKeys = false;
  int faults = 0;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  ui::PreviewProvider& preview = *game.ProviderContainer->PreviewProvider;

  // Takes the name without its folder: "smg" becomes "items/smg".
  state::ItemObject* Item(const std::string& name) {
    return engine::TheContent().Find<state::ItemObject>("items/" + name);
  }
  // Runs the game in steps of 0.05 s. The added 0.5 rounds to the nearest count of frames: 0.6 /
  // 0.05 can come out a hair under 12, and the cast alone would then make 11 of it.
  void Pass(double seconds) { run.engine.Frames(int(seconds / 0.05 + 0.5), 0.05); }
  // The wait comes before the picture, so windows and things that were only just asked for have
  // time to appear. The single frame after SavePicture runs before the caller can change or
  // destroy what is shown.
  void Shoot(const std::string& name, double after = 0.6) {
    // Fed anew for each picture, as the shows tap buttons in between; so the mouse is what the
    // game heard from last.
    if (usesKeys) engine::TheInput().Feed({.kind = engine::InputEvent::Kind::MouseMove, .delta = {1, 0}});
    Pass(after);
    engine::TheRenderer().SavePicture(folder + "/" + name + ".png");
    run.engine.Frames(1);
    faults += game::test::TellFaults(run, name);
  }
};

// Puts a title above a sample; x and y count from the left top corner of the page.
Element Group(const char* name, const Element& shown, float x, float y) {
  auto words = make::Text(name, "hud small").FontSize(32);
  return make::Column(16)
      .Across(engine::LayoutGroup::Align::Start)
      .At(Place::LeftTop, x, y)
      .With(words, shown);
}

// The lambda runs when there is a node to fill, after this call has returned, so it copies its
// arguments. The two texts are copied as pointers only: pass literals, as Pieces does.
Element Reward(const char* sprite, const char* amount, Rarity rarity, RewardState state) {
  return pieces::RewardCard("Reward", 176).Do([=](Node& node) {
    auto& card = node.Require<core::RewardCardView>();
    card.icon->SetSprite(sprite);
    card.Set({amount, rarity, state});
  });
}

// The sprite is kept as a string of its own, since Shop puts the name together on the spot.
Element Thing(const std::string& sprite, const char* note, Rarity rarity, core::ItemSign sign,
              bool isChosen = false) {
  return pieces::ShelfCard("Thing").Do([=](Node& node) {
    auto& card = node.Require<core::ItemCardView>();
    card.icon->SetSprite(sprite);
    card.SetRarity(rarity);
    card.SetNote(note);
    card.SetSign(sign);
    card.SetSelected(isChosen);
  });
}

// The caller's function fills the button once its node exists, so one helper serves prices,
// adverts and owned things alike.
Element Price(float width, std::function<void(PriceButtonView&)> set) {
  return pieces::ActButton("Buy", width, 112).Do([set](Node& node) { set(node.Require<PriceButtonView>()); });
}

// Shows the pieces on two pages, since they do not fit on one. The first is destroyed before the
// second is built, so they do not lie over each other. The reward cards are prepared here at the
// top but belong to the second page.
void Pieces(Studio& s) {
  using enum core::ItemSign;
  // Keep ties these to parts of the page; they can be used only after Build.
  engine::Ref<core::TabBar> tabs;
  engine::Ref<core::RoadView> road;
  auto rewards = make::Row(28);
  for (RewardState state : {RewardState::Locked, RewardState::Next, RewardState::Ready, RewardState::Taken})
    rewards.Add(Reward("items/wasp", "", Rarity::Legendary, state));
  auto things = make::Row(20).With(Thing("items/crossbow", "3.000", Rarity::Rare, None),
                                   Thing("items/smg", "3.500", Rarity::Epic, New, true),
                                   Thing("items/pico", "Owned", Rarity::Common, Owned),
                                   Thing("items/skin_punk", "Worn", Rarity::Common, Worn),
                                   Thing("items/skin_gold", "From level 30", Rarity::Legendary, Locked));
  using Currency = PriceButtonView::Currency;
  // The first button is the one in a sale: 31500 instead of 45000, which is 30 % off.
  auto prices = make::Row(20).With(
      Price(440, [](auto& button) { button.SetPrice(31500, Currency::Money, 45000); }),
      Price(260, [](auto& button) { button.SetPrice(240, Currency::Tokens), button.SetAffordable(false); }),
      Price(260, [](auto& button) { button.SetAdverts(2, 5); }),
      Price(300, [](auto& button) { button.SetOwned(core::Ln::Get(WordIDs::button_put_on)); }));
  // The countdown is given a function that returns the same span each time, so it stands still:
  // 2,150,000 s are 24 days, 21 hours, 13 minutes and 20 seconds.
  auto small = make::Row(32).With(
      pieces::CountBar("Points", "trophy", "confirm", 300).Do([](Node& node) {
        node.Require<core::CountBarView>().Set(62, 175);
      }),
      pieces::Countdown("Left").Do([](Node& node) {
        node.GetFirstBelow<core::CountdownText>(true)->Count(
            [] { return core::TimeSpan::FromSeconds(2'150'000); });
      }),
      make::IconButton("Pointed", "gift", "primary").Do([](Node& node) { core::PointAt(node); }));
  // Stops count from 0 and their stones from 1: index 0 gets the text "1". The flag is true for
  // the indices 0 to 2, the stones 1 to 3.
  auto fill = [](core::RoadStop& stop) { stop.SetStone(std::to_string(stop.index + 1), stop.index < 3); };
  Node& screen = pieces::Page("Pieces", {.time = true})
                     .With(pieces::Sky(),
                           Group("Tabs: chosen, number, alert",
                                 pieces::Tabs("Tabs", {{"A", WordIDs::shop_cars, "car"},
                                                       {"B", WordIDs::shop_outfits, "skin"},
                                                       {"C", WordIDs::shop_money, "coin"}})
                                     .Keep(tabs),
                                 48, 36),
                           Group("Thing: price, new and chosen, owned, worn, locked", things, 48, 300),
                           Group("Price: in a sale, too dear, by adverts, owned", prices, 48, 594),
                           pieces::Road("Road", {.step = 228, .cardAbove = 0, .cardBelow = 0}, fill)
                               .Edge(Place::Bottom, 130, {0, 0, 0, 60})
                               .Keep(road))
                     .Build();
  // Tabs count from 0: the outfits are chosen, the cars get the number 2, the money gets the
  // alert. That puts one tab into each state that the title names.
  tabs->Select(1);
  tabs->SetCount(0, 2);
  tabs->SetAlert(2, true);
  // Two frames for the new page before the road is told what to show.
  s.Pass(0.1);
  road->Show(8, 3.4f);
  s.Shoot("pieces");
  screen.Destroy();
  Node& more = pieces::Page("More", {.time = true})
                   .With(pieces::Sky(), Group("Reward: locked, next, ready, taken", rewards, 48, 36),
                         Group("Points, time, a finger", small, 48, 300))
                   .Build();
  s.Shoot("pieces_more");
  more.Destroy();
}

// A shop, as an example of a page.
void Shop(Studio& s) {
  // The edges that tabs, head, buying column and shelf cover. The stage and the SetTable calls
  // below get the same value, so the thing shown stays in the part left free; if the shelf grows,
  // the 400 has to grow with it.
  const engine::Padding taken{PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge, 400};
  auto shelf = make::Row(16).Pad({12, 20, 32, 0});
  const char* cars[] = {"pico", "wasp", "mule", "marlin", "bison", "comet", "dragonfly", "pelican"};
  for (std::string car : cars)
    shelf.Add(Thing("items/" + car, core::Number(45000).c_str(), core::RarityOf(s.Item(car)->rarity),
                    car == "pico" ? core::ItemSign::Owned : core::ItemSign::None, car == "comet"));
  // Both are filled while the page is built; only tabs is used afterwards.
  engine::Ref<engine::Button> close;
  engine::Ref<core::TabBar> tabs;
  Node& screen =
      pieces::Page("Shop", {.player = state::PlayerPauseType::Shop})
          .With(ui::PreviewPage::Stage(s.preview, taken),
                pieces::PageTabs(pieces::Tabs("Tabs",
                                              {{"Offers", WordIDs::shop_title, "gift"},
                                               {"Weapons", WordIDs::job_board_gun_shop, "pistol"},
                                               {"Cars", WordIDs::shop_cars, "car"},
                                               {"Outfits", WordIDs::shop_outfits, "skin"},
                                               {"Money", WordIDs::shop_money, "coin"}},
                                              true)
                                     .Keep(tabs)),
                make::Scroll("Shelf", shelf, true)
                    .Edge(Place::Bottom, PagePlan::kShelf + 24,
                          {PagePlan::kBesideTabs - 12, 0, 0, PagePlan::kEdge - 4}),
                pieces::Head(core::Ln::Get(WordIDs::shop_title), close,
                             ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens})),
                pieces::About("Comet", PagePlan::kAboveShelf)
                    .With(pieces::Stat("family/speed", "260", 0.9f), pieces::Stat("shield", "110", 0.4f),
                          pieces::ActButton("Buy").Do(
                              [](Node& node) { node.Require<PriceButtonView>().SetPrice(45000); })))
          .Build();
  // Index 2 is the tab of the cars, which fits the shelf.
  tabs->Select(2);
  // Only the thing on the stage and its table change from picture to picture; the panel goes on
  // telling of the Comet. The preview is not waited for, the time inside Shoot has to be enough
  // for it.
  for (const char* item : {"comet", "pistol", "pelican", "pet_dragon"}) {
    s.preview.TryShow(s.Item(item), {}, ui::PreviewViewType::Pedestal).Forget();
    ui::PreviewPage::SetTable(s.preview, core::RarityOf(s.Item(item)->rarity), taken);
    s.Shoot(std::string("shop_") + item);
  }
  // A skin goes to the preview by its content and in a list, as skins have a call of their own.
  // Its table is set to Epic by hand and not read from the item.
  auto* skin = dynamic_cast<state::SkinObject*>(s.Item("skin_astronaut"));
  s.preview.TryShowSkins({skin->content}, ui::PreviewViewType::Pedestal).Forget();
  ui::PreviewPage::SetTable(s.preview, Rarity::Epic, taken);
  s.Shoot("shop_skin");
  screen.Destroy();
  // The preview belongs to the game and not to the page, so it outlives the page and has to be
  // hidden by itself.
  s.preview.Hide();
}

// Things on their tables, as windows show them: at first, and turned to one side and to the other.
void Things(Studio& s) {
  constexpr int kColumns = 3;
  // Items and a unit stand in one list, which is why they are looked up as plain assets further
  // down.
  const char* things[] = {"items/pet_dragon", "items/pet_green_dino", "units/grumlo",
                          "items/ironpal",    "items/pelican",        "items/mule"};
  engine::Ref<ui::Showpiece> shown[std::size(things)];
  auto sheet = make::Layer("Things");
  // Fills the sheet row by row: i = 4 is column 1 of row 1 and lands at 680, 560. Three columns of
  // 640 make up the usual width of 1920.
  for (int i = 0; i < int(std::size(things)); ++i)
    sheet.Add(ui::Showpiece::InSky("Thing", shown[i])
                  .At(Place::LeftTop, 40 + 640 * float(i % kColumns), 40 + 520 * float(i / kColumns)));
  Node& screen = pieces::Page("Sheet", {.player = state::PlayerPauseType::Shop}).With(sheet).Build();
  // Only now, after Build, do the references point to showpieces.
  for (int i = 0; i < int(std::size(things)); ++i)
    shown[i]->Show(engine::TheContent().Find<engine::Asset>(things[i]), {});
  // The waits add up, so the pictures come about 1, 2.6 and 7.8 seconds after the things appeared.
  // They are tuned to how fast a showpiece turns: whoever changes that has to choose them anew, or
  // left and right no longer fit the names.
  s.Shoot("things", 1);
  s.Shoot("things_left", 1.6);
  s.Shoot("things_right", 5.2);
  screen.Destroy();
}

// Opens three windows in turn over the street: the gifts, a talk, a question. Each is closed
// before the next opens, so a picture holds one window.
void Windows(Studio& s) {
  ui::GotThis::Show({.gifts = {{.icon = s.Item("smg")->Icon(), .name = "SMG", .rarity = Rarity::Epic},
                               {.icon = s.Item("ammo_light")->Icon(), .amount = "60", .name = "Light rounds"},
                               {.sprite = "money", .amount = "450", .name = "Money"},
                               {.sprite = "token", .amount = "10", .name = "Tokens"}}});
  s.Shoot("got");
  s.run.Tap("Got/Great");
  core::TalkCard::Open(
      {.portrait = "hud/mascot_hunter",
       .name = "Ranger Rolf",
       .text = "A giant stands at the harbour and throws containers about! Will you come and help us?",
       .yes = "I'm coming!",
       .no = "Later",
       .holds = core::WindowNeeds{.player = state::PlayerPauseType::PetEggHint}});
  s.Shoot("talk");
  // Closed from here and not by a button, so neither of the two answers is given.
  core::TalkCard::Shown()->Close();
  core::YesNoDialog::Ask({.title = "Swap it?",
                          .text = "Your car brings 60 % of its price.",
                          .price = PriceButtonView::Text(24000, PriceButtonView::Currency::Money),
                          .picture = s.Item("comet")->Icon()});
  s.Shoot("question");
  s.run.Tap("Question/No");
}

// The screen of the upgrades on its four pages, and what grows at the Fair.
void Upgrades(Studio& s) {
  using core::ProgressionTypes;
  // Tokens and upgrades are given straight through the providers, before the screen opens, so its
  // pages have something to show.
  pets::ProgressionProvider& upgrades = *s.game.ProviderContainer->ProgressionProvider;
  s.game.InventoryMachine->ChangeTokenAmount(700);
  // The first entry spells out std::tuple because the list takes its type from it; the bare braces
  // after it are converted to that type. The number is how many upgrades are asked for: two, one
  // and two.
  for (auto [type, id, steps] : {std::tuple(ProgressionTypes::Robot, "ironpal", 2),
                                 {ProgressionTypes::Pet, "dog", 1},
                                 {ProgressionTypes::Vehicle, "buggy", 2}}) {
    for (int i = 0; i < steps; ++i) upgrades.UpdateProgression(type, id);
  }
  s.Pass(8);
  // The event opens the screen without a tap on the street. None names no kind of upgrade, and the
  // picture of the tokens is taken before any tab is tapped.
  s.game.EventMachine->FireProgressionScreenShown({"picture", ProgressionTypes::None});
  s.Shoot("upgrades_tokens");
  // The tab's name is also the end of the file's name, as in "upgrades_PetTab".
  for (const char* tab : {"PetTab", "RobotTab", "VehicleTab"}) {
    s.run.Tap(tab);
    s.Shoot(std::string("upgrades_") + tab, 1);
  }
  s.run.Tap("Progression/Upgrade");
  s.Shoot("upgrades_question");
  // With a No nothing is bought, and the page is as before for the packs of tokens.
  s.run.Tap("Question/No");
  s.run.Tap("BuyTokens");
  s.Shoot("upgrades_packs");
  // The inner window goes first, then the screen beneath it.
  s.run.Tap("TokenPacks/Close");
  s.run.Tap("Progression/Close");
  // This walker lives for this one line; it is only needed to put the player at the Fair.
  game::test::Walker(s.run).PutAt({331, 0.2f, -838}, 180);
  s.Pass(6);
  s.Shoot("upgrades_fair");
}

// Prepares the pass through its provider and then taps through its windows. Each window is closed
// again before the next button of the page is tapped.
void Pass(Studio& s) {
  passes::SbpProvider& pass = *s.game.ProviderContainer->SbpProvider;
  const passes::SbpSeasonData& season = *pass.GetData().season;
  s.game.InventoryMachine->AddItem(s.Item("smg"), 1);
  pass.IncrementXp(560);
  // Asks for both rewards of the levels 0 and 1, the regular and the premium one, before the
  // screen opens. So ClaimAll later meets a pass where some have been dealt with already.
  for (int level = 0; level < 2; ++level) {
    for (auto* reward : {season.Level(level).regularReward, season.Level(level).premiumReward})
      pass.dataProvider.TryReceiveReward(season, level, reward);
  }
  s.Shoot("pass_street");
  pass.ShowRewards("picture");
  s.Shoot("pass_rewards", 1);
  s.run.Tap("Pass/TopReward");
  s.Shoot("pass_top", 1);
  s.run.Tap("Pass/ClaimAll");
  // More than one window of gifts can follow, so the loop below taps until none is open. Otherwise
  // one would still lie over the page when BuyLevels is tapped.
  s.Shoot("pass_got", 1);
  while (ui::GotThis::IsOpen()) s.run.Tap("Got/Great"), s.Pass(0.5);
  s.run.Tap("Pass/BuyLevels");
  s.Shoot("pass_levels", 1);
  s.run.Tap("LevelsShop/Close");
  s.run.Tap("Pass/Rules");
  s.Shoot("pass_rules", 1);
  s.run.Tap("HitRules/Close");
  // The list is a copy, but it holds pointers, so the calls below change the real quests. At least
  // six are needed, as index 5 is used. Numbers 3 and 5 are skipped and only 5 has its reward
  // received, which gives the page two different cases.
  auto quests = pass.GetQuests().GetTrackers();
  quests[3]->Skip();
  quests[5]->Skip();
  pass.GetQuests().SetTrackerRewardReceived(*quests[5]);
  s.run.Tap("Pass/Tabs/Quests");
  s.Shoot("pass_quests", 1);
  s.run.Tap("Pass/Quests/Skip");
  s.Shoot("pass_skip", 1);
  // Goes through the provider, as what the tap on Skip opened has not been closed.
  pass.CloseScreen();
}

// What the street and the phone tell of them.
void Quests(Studio& s) {
  passes::DailyQuestsProvider& quests = s.game.ProviderContainer->SbpProvider->GetQuests();
  s.run.WaitForElement("QuestMessage", 20);
  s.Shoot("quest_message", 1);
  // Lets the message go before the cards are called up.
  s.Pass(12);
  quests.CreateCheckupBundle(false);
  // Fetched after the new bundle is made, so these are its quests. The copy keeps their order:
  // today[0] is the same quest to the end of the show, whatever the provider does with its own
  // list.
  std::vector<passes::QuestPtr> today = quests.GetTrackers();
  // Three quests move on in the same moment, so their cards appear together.
  for (int i : {0, 1, 3}) today[size_t(i)]->TriggerIncrement();
  s.Shoot("quest_cards", 0.6);
  s.Pass(4);
  // A second step for the first quest, which the picture shows as done; today[1] gets its second
  // one below.
  today[0]->TriggerIncrement();
  s.Shoot("quest_done", 1);
  s.Pass(4);
  today[1]->TriggerIncrement();
  s.Shoot("quest_card_and_message", 1);
  // By now the quests differ: 0 has its reward, 1 has had two steps, 2 is skipped, 3 has had one.
  // The list then shows them side by side.
  quests.SetTrackerRewardReceived(*today[0]);
  today[2]->Skip();
  s.game.EventMachine->FireDailyQuestsShow("picture");
  s.Shoot("quest_list", 1);
  s.run.Tap("DailyQuests/Close");
}

// Switches on buttons that the game shows only at times, to see whether they all fit at once.
// Street calls it right before its pictures, as getting in or out can change the display again.
// The caller is the one button that differs: "Verity" on foot, "Invasion" at the wheel.
void ShowAllButtons(Studio& s, const char* caller) {
  Node& display = s.game.GetNode().GetScene().FindComponent<ui::GamePlayScreen>()->GetNode();
  for (const char* name : {"Shop", "ProfileLevel", "StarterPass", "Progression", "SkinCoins", caller})
    display.FindBelow(name)->SetActive(true);
  pieces::SetAlert(*display.FindBelow("Shop"), true, {0, 4});
  pieces::SetCount(*display.FindBelow("StarterPass"), 4, {0, 4});
  // The strip stands for an advert.
  engine::TheUi().FindElement("Display/Safe")->Require<ui::AdvertRoomKeeper>().SetEnabled(false);
  // The 56 is the height of the strip in AdvertStrip, and both must change together. The strip is
  // measured in units of the canvas and this number in pixels, hence the scale: at 0.5 it would be
  // 28. The keeper is switched off first, so that it does not interfere with the value.
  core::AdvertRoom::Pixels = 56 * engine::Canvas::Scale();
}

// Makes a screen of its own, so it stays while the display changes beneath it. The caller has to
// destroy it, as Street does at its end.
Node& AdvertStrip() {
  return make::Screen("Strip", core::CanvasOrder::kDisplay)
      .With(make::Picture("Advert", 480, 56).At(Place::Top).Tint("danger"))
      .Build();
}

// Pictures of the fullest display: on foot, chased, in four vehicles and in a taxi with a fare.
// The police are off while a calm picture is prepared, so that nothing disturbs it.
void Street(Studio& s) {
  game::test::Walker walker(s.run);
  game::test::Driver driver(s.run, walker);
  Node& strip = AdvertStrip();
  for (const char* item : {"smg", "ammo_light"}) s.game.InventoryMachine->AddItem(s.Item(item), 60);
  s.game.InventoryMachine->ChangeMoneyAmount(8000);
  s.game.InventoryMachine->ChangeTokenAmount(185);
  // Comes after the gun and its rounds are in the inventory, or there would be nothing to change
  // to.
  s.run.Tap("NextWeapon");
  s.game.Machine->SetPoliceEnabled(false);
  walker.PutAt({-140, 0.2f, 20}, 351);
  s.Pass(1);
  ShowAllButtons(s, "Verity");
  auto& sign =
      ui::WorldSign::Make(*s.game.GetNode().GetScene().Find("Player"), {.icon = "gift", .text = "2:30"});
  sign.SetProgress(0.7f);
  s.Shoot("foot");
  // The sign hangs on the player and would follow him into the later pictures.
  sign.GetNode().Destroy();
  // The order counts: police on, then wanted, then four levels more.
  s.game.Machine->SetPoliceEnabled(true);
  s.game.Machine->Wanted();
  s.game.Machine->IncrementWantedLevel(4);
  s.game.ProviderContainer->SkinCoinRewards->Grant(3, "picture");
  s.Shoot("foot_chased", 1.5);
  // The chase has to end before he walks to the vehicles and gets in.
  s.game.Machine->Vanish(false);
  s.game.Machine->SetPoliceEnabled(false);
  // The first three stand on the same spot one after the other, and each is destroyed before the
  // next is parked. The comet comes last, on the street and with the police behind it.
  for (const std::string unit : {"dragonfly", "pelican", "ironpal", "comet"}) {
    const bool isLast = unit == "comet";
    Node& vehicle =
        driver.Park("units/" + unit, isLast ? engine::Vec3(-112, 0.2f, 30) : engine::Vec3(-146, 0, -130), 0);
    s.Pass(1);
    driver.PutBeside(vehicle);
    // Nothing in main catches this, so the whole run stops, and the message tells where he stood.
    if (!driver.GetIn(vehicle)) throw engine::InvalidOperation(driver.Where());
    if (isLast) {
      s.game.Machine->SetPoliceEnabled(true);
      s.game.Machine->Wanted();
      s.game.Machine->IncrementWantedLevel(4);
    }
    s.Pass(1.5);
    ShowAllButtons(s, "Invasion");
    s.Shoot("wheel_" + unit);
    // Leaves the loop with him still in the comet; he gets out below, once the police have lost
    // him.
    if (isLast) break;
    driver.GetOut();
    vehicle.Destroy();
  }
  // The fullest that it gets: a fare, and the police behind him.
  s.game.Machine->Vanish(false);
  driver.GetOut();
  game::test::JobShift shift(s.run);
  shift.Take("units/taxi");
  // The fare's card must be there before the chase begins, since the picture shall hold both. The
  // police need no switching on here, the comet's round has left them on.
  s.run.WaitForElement("OrderCard");
  s.game.Machine->Wanted();
  s.game.Machine->IncrementWantedLevel(4);
  s.Pass(1.5);
  ShowAllButtons(s, "Invasion");
  s.Shoot("wheel_taxi");
  strip.Destroy();
}

// The names are the words of the command line. Shows run in the order of this table, whatever
// order they are given in. As they share one game, a show can look different alone than after the
// others: the tokens given in Upgrades, for one, come before those given in Street.
const std::pair<std::string, void (*)(Studio&)> kShows[] = {
    {"pieces", Pieces},     {"shop", Shop}, {"things", Things}, {"windows", Windows},
    {"upgrades", Upgrades}, {"pass", Pass}, {"quests", Quests}, {"street", Street}};

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.empty())
    return std::puts("pieces_pictures FOLDER [SHOW...] [--size WIDTH HEIGHT] [--keys] [--language ru]"), 2;
  // Starts behind the folder, so a folder named "shop" does not choose the show of that name.
  // Needs at least one word, which is checked above.
  auto has = [&](const std::string& word) {
    return std::find(words.begin() + 1, words.end(), word) != words.end();
  };
  std::filesystem::create_directories(words[0]);
  engine::test::GameRun run([&](engine::EngineOptions& options) {
    options.draws = true;
    options.quality = 1;
    options.width = 1920, options.height = 1080;
    // Two words must follow: with "--size 1280 720" at the end the distance is 3. With one number
    // it is 2, without the option 0, and the size stays 1920 by 1080.
    if (auto size = std::ranges::find(words, "--size"); words.end() - size > 2)
      options.width = std::stoi(size[1]), options.height = std::stoi(size[2]);
  });
  engine::TheRenderer().skipsFrames = true;
  game::test::WaitForStreet(run);
  Studio studio{run, words[0], has("--keys")};
  studio.game.DayNightCycleHandler->SetDayPercent(scene::DayNightCycleHandler::HoursToPercent(5));
  studio.Pass(1);
  // Set before the first show, since the pages fetch their words while they are built.
  if (auto language = std::ranges::find(words, "--language"); words.end() - language > 1)
    studio.game.ProviderContainer->SettingsProvider->SetLanguage(language[1]);
  // Without the name of a show all of them run: "--keys" alone plays the whole table, "shop
  // --keys" only the shop.
  const bool all = std::ranges::none_of(kShows, [&](auto& show) { return has(show.first); });
  for (auto& [name, play] : kShows) {
    if (all || has(name)) play(studio);
  }
  // Gives 1 as soon as one picture had a fault, so a script can tell; a missing folder gives 2.
  return studio.faults > 0;
}
