/*
 * Plays through the meme cards and the collections book, from stored entries up to taps on the
 * screen. Most tests of the book start the game in its menu and drive the providers directly, then
 * compare money, tokens and progress before and after. Two others store a saved game, enter the
 * street and use the interface as a player would. Rewards are the common thread: a step, a card or
 * an entry pays once, even when the card is removed, the entry is damaged or the providers are
 * initialized again.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/minigames/rampage/rampage_settings.h"
#include "game/player/player_handler.h"
#include "game/profile/cards/memes_hint_controller.h"
#include "game/profile/cards/memes_screen.h"
#include "game/profile/collections/collections_screen_presenter.h"
#include "game/profile/collections_provider.h"
#include "game/profile/memes_provider.h"
#include "game/profile/profile_configs.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/memes_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/damage_trial.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/preview_showcase_view.h"
#include "game/world/city/city.h"
#include "game/world/interactables/entries/feature_entries.h"

namespace profile {
namespace {

using Type = CollectionsContentType;

// Read anew at each call, so the helpers below never hold a provider of an earlier game. It can be
// used only once a game has been started.
core::ProviderContainer& Registry() { return *core::ProviderContainer::Instance; }
MemesProvider& Cards() { return *Registry().MemesProvider; }
CollectionsProvider& Book() { return *Registry().CollectionsProvider; }
state::NonConsumableObject* Card(const char* name) {
  // Card("toast") finds items/card_toast. Tests compare the pointers, which relies on the content
  // giving the same object for the same key.
  return engine::TheContent().Find<state::MemeCardObject>(std::string("items/card_") + name);
}
const CollectionsContentItemData& EntryOf(const std::string& unitName) {
  // Dereferenced unchecked, so the unit must already have an entry in the book.
  return *Registry().SaveMachine->CollectionsStorage->GetData().FindUnit(unitName);
}

std::string TextOf(engine::test::GameRun& run, const char* element) {
  // Waits for the element first, as a screen may need some frames to appear.
  return run.WaitForElement(element, 3).Require<engine::Label>().Text();
}

// The engine is a member, so it is built before the constructor body starts the menu in it.
struct BookTest : testing::Test {
  BookTest() {
    core::StartInMenu();
    core::WaitForMenu(running);
  }
  engine::test::TestEngine running;
};

TEST(CardsTest, EachLiesAtOnePlace) {
  engine::Engine engine{{}};
  std::set<std::string> places;
  auto city = world::City::Make(engine::TheContent());
  for (const world::Place* place : city->FindAll(world::PlaceKind::MemeCard))
    EXPECT_TRUE(places.insert("items/" + place->what).second) << place->name;
  std::set<std::string> cards;
  for (auto* card : engine::TheContent().Find<MemesData>("settings/memes")->cards) cards.insert(card->Key());
  EXPECT_EQ(cards.size(), 36u);
  // Equality works both ways: no card without a place, and no place with an unknown card.
  EXPECT_EQ(places, cards);
}

TEST_F(BookTest, ACardPaysOnceAndTheNewestComesFirst) {
  state::EventMachine& events = *Registry().EventMachine;
  state::InventoryMachine& inventory = *Registry().InventoryMachine;
  const int money = inventory.Settings().GetMoneyAmount();
  // Picking a card changes two storages, the cards and the inventory that takes the reward, so
  // both are handed over.
  EXPECT_EQ(state::SplitBy({Registry().SaveMachine->MemesStorage, Registry().SaveMachine->InventoryStorage},
                           [&] { events.FireMemeCardPicked(Card("toast")); }),
            "");
  events.FireMemeCardPicked(Card("lost_sock"));
  // Two cards at 100 each.
  EXPECT_EQ(inventory.Settings().GetMoneyAmount(), money + 200);
  // Removing a card makes it uncollected but does not forget that it was paid for, so the second
  // pick below brings no money.
  Cards().RemoveCards({Card("toast")});
  EXPECT_FALSE(Cards().IsCollected(Card("toast")));
  events.FireMemeCardPicked(Card("toast"));
  EXPECT_EQ(inventory.Settings().GetMoneyAmount(), money + 200);

  const std::vector<MemeItemData> all = Cards().GetMemes();
  ASSERT_EQ(all.size(), 36u);
  // The toast was picked again after the sock, so it leads.
  EXPECT_EQ(all[0].Item, Card("toast"));
  EXPECT_EQ(all[1].Item, Card("lost_sock"));
  EXPECT_TRUE(all[1].Unlocked && !all[2].Unlocked);
  // Order counts from 1, so the last of the 36 has 36.
  EXPECT_EQ(all[35].Order, 36);
  // From 36 cards, the two collected ones are taken off as well.
  EXPECT_EQ(Cards().GetActiveCardsCount(), 32);  // without the two in guarded zones
}

TEST_F(BookTest, TwoEntriesAndThreeOfFiveRivalsPayThirteenTokensOnce) {
  state::InventoryMachine& inventory = *Registry().InventoryMachine;
  // Leaves nothing to claim, so the amount below comes only from what this test adds.
  Book().CollectAllItemRewards();  // what a new player has
  const int tokens = inventory.Settings().GetTokenAmount();
  const float before = Book().GetProgress();
  inventory.AddItem(engine::TheContent().Find<state::ItemObject>("items/marlin"), 1);
  Registry().EventMachine->FireMemeCardPicked(Card("sleepy_cat"));
  auto& gangster = *engine::TheContent().Find<core::UnitSettings>("units/gangster_bat");
  for (int i = 0; i < 3; ++i) Book().IncreaseUnitProgression(gangster);
  EXPECT_EQ(EntryOf("gangster_bat").progress, 3);
  EXPECT_EQ(EntryOf("gangster_bat").maxProgress, 5);
  // The three steps against the rival bring one token each, which leaves ten for the car and the
  // card together.
  EXPECT_EQ(Book().GetAllItemRewardsAmount(), 13);
  // Claiming marks the entries in one storage and adds tokens in the other, so both are watched
  // here too.
  EXPECT_EQ(
      state::SplitBy({Registry().SaveMachine->CollectionsStorage, Registry().SaveMachine->InventoryStorage},
                     [] { Book().CollectAllItemRewards(); }),
      "");
  EXPECT_EQ(inventory.Settings().GetTokenAmount(), tokens + 13);
  // Nothing is left, so claiming again would not pay a second time.
  EXPECT_EQ(Book().GetAllItemRewardsAmount(), 0);
  EXPECT_GT(Book().GetProgress(), before);
}

TEST_F(BookTest, WhoLooksLikeARivalCountsAsHim) {
  auto beat = [](const char* unit) {
    Book().IncreaseUnitProgression(*engine::TheContent().Find<core::UnitSettings>(unit));
  };
  const auto& gangs = *engine::TheContent().Find<minigames::RampageData>("settings/rampage_levels");
  // Adds up the progress of all people in the book, so a step is noticed whichever entry it lands
  // in.
  auto steps = [] {
    int all = 0;
    for (const CollectionsContentItemData& entry : Book().GetCompletionData())
      all += entry.type == CollectionsContentType::Npc ? entry.progress : 0;
    return all;
  };
  // A set, because the same unit may appear in several levels and should be tried once.
  std::set<const core::UnitSettings*> kinds;
  for (const minigames::RampageLevel& level : gangs.Levels)
    for (const minigames::RampageUnit& unit : level.units) kinds.insert(unit.unit);
  // Keeps the loop below from passing with hardly anything to try.
  EXPECT_GE(kinds.size(), 5u);
  for (const core::UnitSettings* kind : kinds) {
    const int before = steps();
    Book().IncreaseUnitProgression(*kind);
    // Exactly one more: a unit with no entry would add nothing, and one matching two entries would
    // add two.
    EXPECT_EQ(steps(), before + 1) << kind->Key();
  }
  beat("units/gangster");
  // The loop over the gangs has already given this entry one step, and the beat above gives the
  // second.
  EXPECT_EQ(EntryOf("gangster").progress, 2) << "with the one of the gangs";
  for (const CollectionsContentItemData& entry : Book().GetCompletionData()) {
    if (entry.type == CollectionsContentType::Npc)
      EXPECT_NE(Book().Catalogue().GetTitle(entry), "") << entry.unitName;
  }
}

TEST_F(BookTest, AnEntryOfTheOldFormPaysOnlyForNewSteps) {
  std::vector<CollectionsContentItemData>& items =
      Registry().SaveMachine->CollectionsStorage->GetData().Items;
  // A reference into the stored list, used only before Initialize, which may rearrange the list.
  auto& old = *std::ranges::find(items, "gangster_bat", &CollectionsContentItemData::unitName);
  old.progress = 2;
  old.collected = true;
  // With the reward cleared, only the collected flag tells that the two steps were paid for.
  old.reward = {};
  Book().Initialize();  // as at the next start
  const int before = Book().GetAllItemRewardsAmount();
  Book().IncreaseUnitProgression(*engine::TheContent().Find<core::UnitSettings>("units/gangster_bat"));
  // One step more pays one token, not three.
  EXPECT_EQ(Book().GetAllItemRewardsAmount(), before + 1);
}

// Whatever is damaged of the entry of a car that he has been paid for.
TEST_F(BookTest, ADamagedEntryStaysAndPaysNothingAgain) {
  state::Storage<CollectionsStorage>& storage = *Registry().SaveMachine->CollectionsStorage;
  auto* marlin = engine::TheContent().Find<state::ItemObject>("items/marlin");
  Registry().InventoryMachine->AddItem(marlin, 1);
  // The car is paid for here, so any amount above zero later on would be a second payment.
  Book().CollectAllItemRewards();
  const std::vector<CollectionsContentItemData>& book = storage.GetData().Items;
  // The index of the entry, taken from its address in the list, leads the damage to this entry
  // alone.
  const size_t all = book.size(), place = size_t(storage.GetData().FindItem(marlin->id) - book.data());
  state::DamageEachNumber(storage, ".Items[" + std::to_string(place) + "]", [&] {
    Book().Initialize();  // as at the next start
    EXPECT_EQ(Book().GetAllItemRewardsAmount(), 0);
    EXPECT_EQ(storage.GetData().Items.size(), all);
    // Looked up afresh, as Initialize may have moved the entry. A failed assertion leaves only
    // this lambda, so it also guards the next line from a null entry.
    ASSERT_TRUE(storage.GetData().FindItem(marlin->id));
    EXPECT_TRUE(storage.GetData().FindItem(marlin->id)->Unlocked());
  });
}

TEST_F(BookTest, ItClosesWithItsSceneAndOpensInTheNext) {
  int closed = 0;
  core::Subscriptions listening;
  listening.Add(Book().OnScreenCloseEvent, [&] { ++closed; });
  Book().ShowScreen();
  running.Seconds(0.2);
  core::SceneProvider& scenes = *Registry().SceneProvider;
  // The first scene must have finished loading before the menu is asked for again.
  ASSERT_TRUE(running.RunUntil([&] { return !scenes.IsLoading(); }));
  ASSERT_TRUE(scenes.LoadMainMenu());
  ASSERT_TRUE(running.RunUntil([&] { return !scenes.IsLoading(); }));
  // Once exactly: the change of scene has to close the book, and must not report it twice.
  EXPECT_EQ(closed, 1);
  Book().ShowScreen();
  running.Seconds(0.2);
  // The provider outlives the scene, so this shows that it builds a new screen and does not hold
  // on to the old one.
  EXPECT_TRUE(engine::TheUi().FindElement("Things"));
}

TEST(CollectionsTest, RenamedPeopleKeepTheBetterEntry) {
  auto person = [](const char* name, int progress) {
    return CollectionsContentItemData{
        .progress = progress, .maxProgress = 5, .type = Type::Npc, .unitName = name};
  };
  // Man_Mexican becomes Man_Poncho, who is there already, so the two merge and keep the 3 over the
  // 1. Girl_Hotty has no double and only takes the new name. Three entries become two.
  CollectionsStorage book{{person("Man_Poncho", 1), person("Man_Mexican", 3), person("Girl_Hotty", 2)}};
  EXPECT_TRUE(CollectionsUnitRenames::Apply(book));
  ASSERT_EQ(book.Items.size(), 2u);
  EXPECT_EQ(book.Items[0].unitName, "Man_Poncho");
  EXPECT_EQ(book.Items[0].progress, 3);
  EXPECT_EQ(book.Items[1].unitName, "Girl_Trendy");
  // The second run finds nothing to rename, so it can be repeated at every start.
  EXPECT_FALSE(CollectionsUnitRenames::Apply(book));
  const CollectionsContentItemData old{
      .progress = 1, .itemId = 5, .collected = true};  // from before the rewards
  EXPECT_TRUE(old.Valid());
  // Being marked as collected covers the one step, although no reward was noted for it.
  EXPECT_EQ(old.UnrewardedProgress(), 0);
}

// The way of the player: a card in the street, an advert for the next, the book in the phone.
TEST(CardsTest, OneInTheStreetIsShownAndAnAdvertCirclesAnother) {
  engine::test::GameRun run;
  // Stored before the street is awaited, so that the game starts from it.
  game::test::SavedGame{.items = {{"items/pico", 1}}}.Store();
  game::test::WaitForStreet(run);
  game::test::FakeAdverts adverts;
  auto& game = *scene::GamePlayHandler::Instance;
  world::MemeCardInteraction* lying = nullptr;
  for (auto* card : scene::GameObjects::GetSceneObjects<world::MemeCardInteraction>())
    if (&card->GetCard() == Card("rubber_duck")) lying = card;
  ASSERT_TRUE(lying);
  state::InventoryMachine& inventory = *game.InventoryMachine;
  const int money = inventory.GetMoneyAmount();
  lying->Interact();
  EXPECT_EQ(TextOf(run, "MemeCard/Counter"), "Cards: 1/36");
  EXPECT_EQ(inventory.GetMoneyAmount(), money + 100);
  EXPECT_EQ(Registry().ProfileLevelingProvider->GetExp(), 20);
  run.Tap("Close");
  run.Seconds(0.5);
  EXPECT_FALSE(lying->IsActive());
  // The object in the street follows the collection: it hides once its card is collected and comes
  // back when the card is removed.
  Cards().RemoveCards({Card("rubber_duck")});
  EXPECT_TRUE(lying->IsActive());
  lying->Interact();
  run.Tap("Close");
  run.Seconds(0.5);
  // The second pick of the same card adds nothing to the first 100.
  EXPECT_EQ(inventory.GetMoneyAmount(), money + 100);

  Book().ShowScreen();
  run.Seconds(0.5);
  run.Tap("CardList");
  run.Seconds(0.5);
  EXPECT_FALSE(Book().IsOpen());
  run.Tap("Hint");
  // The hint comes only after the advert has been watched to its end.
  adverts.Watch();
  run.Seconds(1.5);
  auto& hints = *game.Find<MemesHintController>();
  ASSERT_TRUE(hints.IsShown());
  auto away = [&](world::MemeCardInteraction* card) {
    const bool isLocked = std::ranges::count(Cards().GetLockedCards(), &card->GetCard()) > 0;
    const engine::Vec3 player = game.PlayerHandler->GetMovingTransform()->Position();
    // Collected cards get a distance beyond any real one, so the search for the nearest passes
    // over them.
    return isLocked ? engine::Vec3::Distance(card->GetNode().Position(), player) : 10000.0f;
  };
  const auto lie = scene::GameObjects::GetSceneObjects<world::MemeCardInteraction>();
  auto* nearest = *std::ranges::min_element(lie, {}, away);
  // The hint marks a circle around the card, not the card itself, so its centre may lie some way
  // off.
  EXPECT_LE(engine::Vec3::Distance(nearest->GetNode().Position(), hints.Target()), 16.1f);
  run.Seconds(62);
  EXPECT_TRUE(hints.IsShown()) << "he is still on his way";
  // Picking up the card it points to ends the hint; the minute that passed before did not.
  nearest->Interact();
  EXPECT_FALSE(hints.IsShown());
}

TEST(CardsTest, TheBookTurnsHisCarAndAnswersAtALockedOne) {
  engine::test::GameRun run;
  game::test::SavedGame{.items = {{"items/pico", 1}}}.Store();
  game::test::WaitForStreet(run);
  // Gives grumlo progress, so that the tap on him further down meets an entry that is no longer
  // locked.
  Book().IncreaseUnitProgression(*engine::TheContent().Find<core::UnitSettings>("units/grumlo"));
  Book().ShowScreen();
  run.Seconds(0.3);
  auto isMarked = [] { return engine::TheUi().FindElement("Vehicle/Alert") != nullptr; };
  EXPECT_TRUE(isMarked());
  run.Tap("Claim");
  run.Seconds(0.5);
  EXPECT_FALSE(engine::TheUi().FindElement("Claim"));
  // The mark on the tab goes together with the last reward to claim in it.
  EXPECT_FALSE(isMarked());
  // Entries of things are named by their item id on the screen, while those of people, like grumlo
  // below, go by their unit name.
  run.Tap(std::to_string(Card("toast")->id));
  run.WaitForElement("Book/Locked", 1);
  run.Seconds(3);
  run.Tap("Vehicle");
  run.Seconds(0.3);
  const auto id = [](const char* key) {
    return std::to_string(engine::TheContent().Find<state::ItemObject>(key)->id);
  };
  run.Tap(id("items/pico"));
  run.Seconds(1);
  run.WaitForElement("Use");
  const ui::PreviewShowcaseView& stage = *Registry().PreviewProvider->View();
  const float before = stage.Angles().y;
  run.Drag("Stage", {200, 0});
  run.Seconds(0.5);
  // Only the amount of the turn is checked, not its direction.
  EXPECT_GT(std::abs(stage.Angles().y - before), 5) << "it turns, though time stands still";
  // With no layers left, the street camera draws nothing while the preview covers it.
  EXPECT_EQ(scene::GamePlayHandler::Instance->PlayerHandler->GetCurrentCamera()->layers, 0u)
      << "nobody sees it";
  run.Tap("Close");
  run.Seconds(0.3);
  EXPECT_TRUE(Book().IsOpen());
  run.Tap("InvasionBoss");
  run.Seconds(0.3);
  run.Tap("grumlo");
  run.Seconds(1);
  auto escape = [&] {
    // Two frames follow each half of the key press, so the game sees it go down before it comes
    // up.
    for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
      engine::TheInput().Feed({.kind = kind, .key = engine::Key::Escape});
      run.engine.Frames(2);
    }
    run.Seconds(0.3);
  };
  // Each press closes only what lies on top: first the preview, then the titles, and the book
  // last.
  escape();
  EXPECT_TRUE(Book().IsOpen()) << "only the giant goes";
  run.Tap("Rank");
  run.WaitForElement("CloseTitles");
  escape();
  EXPECT_FALSE(engine::TheUi().FindElement("CloseTitles"));
  EXPECT_TRUE(Book().IsOpen());
  escape();
  EXPECT_FALSE(Book().IsOpen());
}

}  // namespace
}  // namespace profile
