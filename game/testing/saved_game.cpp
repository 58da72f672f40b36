/*
 * Writes the saved data a test's game starts from into the preferences, each record archived and
 * encoded as Base64 under its own key. By default GameRun is handed a function that puts the
 * player behind the welcome; BeginAsNewPlayer takes those records away again, and SavedGame::Store
 * lays an inventory and a level over them. All of it has to happen before the game reads its
 * storages.
 */
#include "game/testing/saved_game.h"

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/engine.h"
#include "engine/testing/game_run.h"
#include "game/core/time/first_minutes.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/offers/game_start_offers_handler.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/items.h"
#include "game/story/scenarios/cinematic_data.h"
#include "game/story/tutorial/tutorial_storage.h"

namespace game::test {
namespace {

int IdOf(const std::string& key) {
  const auto* item = engine::TheContent().Find<state::ItemObject>(key);
  // Names the missing key, so a misspelt item shows itself here.
  if (!item) throw engine::KeyNotFound("There is no item \"" + key + "\".");
  return item->id;
}

constexpr const char *kTutorials = "tutorial.storage", *kCinematics = "cinematic.storage",
                     *kLevels = "profile.leveling.storage", *kGifts = "gifts.storage";

template <class Record>
void StoreRecord(const char* key, const Record& record) {
  engine::ThePreferences().Set(key, engine::EncodeBase64(engine::Archive::Write(record).Write()));
}

// The game itself opens what this level opens.
void StoreLevel(int level) {
  StoreRecord(kLevels, profile::ProfileLevelingStorage{.Level = level, .HandledOldPlayers = true});
}

// The constant exists for the assignment inside it, which runs as the program starts. The house
// adverts are closed only here, so a run that calls BeginBehindWelcome by hand doesn't get that.
[[maybe_unused]] const bool isUsual = (engine::test::GameRun::prepareData = [] {
  services::HouseAdverts::isOpen = false;
  BeginBehindWelcome();
});

}  // namespace

void BeginBehindWelcome() {
  shop::GameStartOffersHandler::isOpen = false;  // its window would stand before the street
  // The tutorial record stands for the whole save. The offers are closed before this test because
  // that switch lives in memory and is not saved.
  if (!engine::ThePreferences().GetText(kTutorials).empty()) return;  // a later start keeps what it finds
  StoreRecord(kTutorials, story::TutorialStorage{.CompletedTutorials = {"welcome"}});
  StoreRecord(kCinematics, story::CinematicData{.sawIntro = true});
  StoreLevel(SavedGame::kEveryFeature);
  engine::ThePreferences().Set(core::RegistrationProvider::PlayTimeMinutesKey, core::kFirstMinutes);
  HadTodaysGift();
}

void HadTodaysGift() {
  StoreRecord(kGifts, shop::GiftsStorage{.lastDay = 1, .lastReceivedTime = engine::TheClock().UnixSeconds()});
}

// Deletes the keys that BeginBehindWelcome writes; one added there must be added here too. The
// inventory stays as it is.
void BeginAsNewPlayer() {
  engine::ThePreferences().Delete(kTutorials);
  engine::ThePreferences().Delete(kCinematics);
  engine::ThePreferences().Delete(kLevels);
  engine::ThePreferences().Delete(kGifts);
  engine::ThePreferences().Delete(core::RegistrationProvider::PlayTimeMinutesKey);
}

SavedGame SavedGame::Rich() { return {.items = {{"items/money", 1'000'000}, {"items/token", 10'000}}}; }

// Before mission 6 he has 900 money, level 4, the bat, the pico and a pistol with 30 rounds. From
// 13 on the smg comes too, and 360 rounds replace the 30 rather than adding to them.
SavedGame SavedGame::BeforeMission(int number) {
  SavedGame save{.items = {{"items/bat", 1}, {"items/money", 150 * number}},
                 .held = "items/bat",
                 .level = 1 + number / 2};
  if (number > 1) save.items["items/pico"] = 1;
  if (number > 5) save.items["items/pistol"] = 1, save.items["items/ammo_light"] = 30;
  if (number > 12) save.items["items/smg"] = 1, save.items["items/ammo_light"] = 360;
  return save;
}

SavedGame SavedGame::Armed(std::string held, int rounds) {
  SavedGame save = Rich();
  save.held = std::move(held);
  const auto& settings = *engine::TheContent().Find<state::InventorySettings>("inventory/settings");
  for (const state::ItemObject* item : settings.allItems) {
    if (dynamic_cast<const state::WeaponObject*>(item)) save.items[item->Key()] = 1;
    // The coin ammunition is of the same type as the others and has to be left out by name.
    bool isAmmunition = dynamic_cast<const state::AmmunitionObject*>(item) && item != settings.CoinAmmoItem;
    if (isAmmunition) save.items[item->Key()] = rounds;
  }
  return save;
}

void SavedGame::Store() const {
  state::InventoryData data;
  // Starts from fresh inventory data, so an earlier inventory record is replaced, not added to. An
  // unknown key throws before anything is stored.
  for (const auto& [key, amount] : items) data.IncrementAmount(IdOf(key), amount);
  data.SetDefaultItem(IdOf(held));
  StoreRecord("inventory.storage", data);
  StoreLevel(level);
}

}  // namespace game::test
