// A visit to the wardrobe, by touches.

#include <gmock/gmock.h>

#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/purchase.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"

namespace skins {
namespace {

using testing::Contains;
using testing::Not;

// Plays the game through taps. Begin has to come first, as it stores a saved game and waits until
// the street is up. Open, Try and Leave then work on that running game, and Look reads the skin
// parts from the player provider.
struct WardrobeTest : testing::Test {
  static scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
  static const std::vector<std::string>& Look() {
    return core::ProviderContainer::Instance->PlayerProvider->GetSkin();
  }
  void Begin(int money) {
    game::test::SavedGame{.items = {{"items/money", money}}}.Store();
    game::test::WaitForStreet(run);
  }
  void Open() {
    // The wardrobe is started by its event at the spot where the player stands, so no walk to it
    // is needed.
    Game().EventMachine->FireSkinCustomizationStart({{Game().PlayerHandler->GetGroundPosition(), {}}});
    run.WaitForElement("Wardrobe");
    run.Seconds(0.3);
  }
  void Leave() {
    run.Tap("Close");
    // Both must hold: the window is gone and the player is back in Exploration. Reading Look
    // earlier could catch him before the try-ons are settled.
    run.WaitFor("the street", [] {
      return !engine::TheUi().FindElement("Wardrobe") &&
             Game().PlayerMachine->GetCurrentState() == state::PlayerState::Exploration;
    });
  }
  // Tabs: faces, outfits, hair, hats, glasses, masks, tops, trousers.
  void Try(int tab, int thing) {
    // Tabs count from 1 in the order above, so Try(7, 4) taps Category7 and then Item4.
    run.Tap("Category" + std::to_string(tab));
    run.Tap("Item" + std::to_string(thing));
    run.Seconds(0.1);
  }

  engine::test::GameRun run;
};

TEST_F(WardrobeTest, HeLeavesInWhatIsHis) {
  Begin(500);
  Open();
  Try(7, 4);  // the hoodie
  const state::SaveMachine& records = *Game().SaveMachine;
  EXPECT_EQ(state::SplitBy({records.InventoryStorage, records.SkinStorage}, [&] { game::test::Buy(run); }),
            "");
  run.finger.Tap(engine::TheUi().ScreenSize() * engine::Vec2(0.86f, 0.7f));  // where the button was
  // The hoodie took 400 of the 500; the extra tap on the old place of the button took nothing
  // more.
  EXPECT_EQ(Game().InventoryMachine->GetMoneyAmount(), 100);
  Try(4, 6);  // the crown, unpaid
  Try(8, 1);  // his own shorts
  Leave();
  EXPECT_THAT(Look(), Contains("skins/hoodie/body"));
  EXPECT_THAT(Look(), Contains("skins/beach/legs"));
  EXPECT_THAT(Look(), Not(Contains("skins/crown/hat")));
}

TEST_F(WardrobeTest, TheShopOpensAtTheOutfitThatHeLookedAt) {
  Begin(2000);
  Open();
  Try(2, 4);  // the cook's
  run.Tap("ToShop");
  run.WaitForElement("skin_cook");
  game::test::Buy(run);
  run.Seconds(0.5);
  // The cook's outfit took 1200 of the 2000.
  EXPECT_EQ(Game().InventoryMachine->GetMoneyAmount(), 800);
}

TEST_F(WardrobeTest, AdvertsCountFromVisitToVisit) {
  Begin(0);
  // Waits for the advert to show before Watch is called on it, because the tap on the button needs
  // some frames to bring it up.
  auto watch = [&](game::test::FakeAdverts& adverts) {
    game::test::Buy(run);
    run.WaitFor("the advert", [&] { return adverts.showing.has_value(); });
    adverts.Watch();
    run.Seconds(0.1);
  };
  auto price = [&] { return run.WaitForElement("Buy").GetFirstBelow<engine::Label>()->Text(); };
  {
    // The block ends before the restart, so the first fake is destroyed before the second one is
    // made for the new run.
    game::test::FakeAdverts adverts;
    Open();
    Try(6, 5);  // the pig's snout
    watch(adverts);
    watch(adverts);
  }
  run.Restart();
  run.Tap("Play");
  game::test::WaitForStreet(run);
  game::test::FakeAdverts adverts;
  Open();
  Try(6, 5);
  // Both views from before the restart still count, so one more is needed.
  EXPECT_THAT(price(), testing::HasSubstr("2/3"));
  const state::SaveMachine& records = *Game().SaveMachine;
  // The third view completes the price. Begin(0) gave no money, so adverts alone pay for the
  // snout.
  EXPECT_EQ(state::SplitBy({records.InventoryStorage, records.SkinStorage}, [&] { watch(adverts); }), "");
  Leave();
  EXPECT_THAT(Look(), Contains("skins/pig/mask"));
}

}  // namespace
}  // namespace skins
