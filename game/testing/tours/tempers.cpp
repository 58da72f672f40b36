/*
 * Makes the players of an evening out of constant tables. The errands pair a member function of
 * Tourist with a patience. The functions that take an Rng write a starting save, and a temper
 * joins one of them to a weighted list of errands. Draw makes the weighted choice both for a
 * temper's next errand and for the distractions in between. The lists hold pointers to the
 * errands, and callers get spans and pointers into static arrays, so both have to last as long as
 * the program. All chance comes from the Rng passed in, so the order of the draws is part of what
 * a seed means.
 */
#include "game/testing/tours/tempers.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/time/registration_provider.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/races_storage.h"
#include "game/minigames/rampage/invasion_storage.h"
#include "game/pets/pets_storage.h"
#include "game/skins/items/item_skins_storage.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/tourist.h"

namespace game::test::tours {
namespace {

// As an argument of BeginAt this stands for a story that is over: 0 is nothing won, 12 leaves one
// mission, 13 leaves none.
constexpr int kMissions = 13;

// Roam, PressButtons and PressKeys loop without an end of their own, and UsePhone ends in
// PressButtons, so for these the patience is the real length of the errand. For others it has to
// leave room for the longest course: LoseFocus may wait 0.3 and then 8 seconds, which fits into
// its 10.
constexpr Errand kStory{"following the story", &Tourist::FollowStory, 150},
    kRoam{"roaming", &Tourist::Roam, 15}, kSight{"seeing a sight", &Tourist::SeeASight, 70},
    kButtons{"pressing buttons", &Tourist::PressButtons, 10}, kKeys{"pressing keys", &Tourist::PressKeys, 5},
    kPhone{"using the phone", &Tourist::UsePhone, 8}, kFocus{"losing the focus", &Tourist::LoseFocus, 10},
    kMenu{"going to the menu", &Tourist::GoToMenu, 20}, kRestart{"restarting", &Tourist::Restart, 10},
    kJob{"driving for pay", &Tourist::DriveForPay, 200},
    kStars{"collecting stars", &Tourist::CollectStars, 120}, kRace{"racing", &Tourist::Race, 220},
    kPizzas{"baking", &Tourist::BakePizzas, 150}, kGarbage{"recycling", &Tourist::Recycle, 90},
    kShoot{"shooting", &Tourist::Shoot, 40}, kJoyride{"joyriding", &Tourist::Joyride, 50},
    kRare{"taking something rare", &Tourist::TakeSomethingRare, 100},
    kFlee{"running from the police", &Tourist::RunFromThePolice, 70},
    kStand{"standing still", &Tourist::StandStill, 50},
    kWindow{"opening a window", &Tourist::OpenAWindow, 25}, kDress{"dressing up", &Tourist::DressUp, 50},
    kDream{"dreaming of a car", &Tourist::DreamOfACar, 60},
    kArcade{"playing arcade", &Tourist::PlayArcade, 80},
    kOffers{"looking at offers", &Tourist::LookAtOffers, 40},
    kPet{"seeing to his pet", &Tourist::SeeToHisPet, 60}, kGang{"fighting a gang", &Tourist::FightAGang, 240},
    kBox{"opening a box", &Tourist::OpenABox, 30}, kIsland{"on an island", &Tourist::SailToAnIsland, 300},
    kEgg{"stealing an egg", &Tourist::StealAnEgg, 150};

// Only the traders use these. Their dreamer takes kDream from the list above.
constexpr Errand kUpgrades{"buying upgrades", &Tourist::BuyUpgrades, 60},
    kBank{"emptying the bank", &Tourist::EmptyTheBank, 60},
    kSpins{"spinning for skins", &Tourist::SpinForSkins, 60},
    kShop{"buying in the shop", &Tourist::BuyInTheShop, 60},
    kClaims{"claiming rewards", &Tourist::ClaimRewards, 60},
    kBoss{"beating a boss", &Tourist::BeatABoss, 120}, kGiant{"beating a giant", &Tourist::BeatAGiant, 60};

// A new player, or one who has come some way and been given what the story gives.
void SomewhereInTheStory(engine::Rng& random) {
  if (random.Chance(0.3f)) return BeginAsNewPlayer();
  // Integer ranges leave out their upper end, so he has won 0 to 12 missions and one is left to
  // play. Half of the time the lower end is 13 / 2 = 6, which favours the later story: 0 to 5 wins
  // come up with 1/26 each, 6 to 12 with 1/26 + 1/14, about 11 in 100.
  const int won = random.Range(random.Chance(0.5f) ? 0 : kMissions / 2, kMissions);
  // BeforeMission counts missions from one and BeginAt below counts wins, so both name the same
  // point: with 6 wins, the save is the one before mission 7.
  SavedGame save = SavedGame::BeforeMission(won + 1);
  save.items["items/money"] = 2500;
  save.items["items/pistol"] = 1, save.items["items/ammo_light"] = 400;
  save.Store();
  StoryPlayer::BeginAt(won);
}

// With every weapon and some cars, rich or broke, and the story at any mission or behind him.
void WellEquipped(engine::Rng& random) {
  SavedGame save = SavedGame::Armed("items/pistol", 900);
  save.items.insert({{"items/pico", 1}, {"items/marlin", 1}, {"items/dragonfly", 1}, {"items/pelican", 1}});
  // Two draws: 35 in 100 get the dragon, 35 the dog, and 30 have no pet from here.
  if (random.Chance(0.7f)) save.items[random.Chance(0.5f) ? "items/pet_dragon" : "items/pet_dog"] = 1;
  // Being broke is assigned last, so it replaces whatever amounts the save had before.
  if (random.Chance(0.3f)) save.items["items/money"] = 40, save.items["items/token"] = 1;
  save.Store();
  // Half of these players have the story behind them. The others share 0 to 12 wins evenly, about
  // 4 in 100 for each.
  StoryPlayer::BeginAt(random.Chance(0.5f) ? kMissions : random.Range(0, kMissions));
}

// Mostly with every track open, and often one win away from a grand prize.
void HasRacedBefore(engine::Rng& random) {
  // Gives him his equipment and his place in the story. The racing records are a storage of their
  // own and come on top.
  WellEquipped(random);
  // One in four keeps no records from here, so first races are played too.
  if (random.Chance(0.25f)) return;
  state::Storage<minigames::RacesStorage> races(state::SaveMachine::RacesStorageKey);
  for (auto* meeting : engine::TheContent().Find<minigames::RacesSettings>("settings/races")->meetings) {
    // Each track is drawn by itself. In a meeting of four tracks, for instance, exactly one would
    // be short of three stars in 4 * 0.3 * 0.7^3, about 41 of 100 cases.
    for (const auto& entry : meeting->Tracks)
      races.GetData().GetOrCreateRecord(entry.Track->id).BestStars = random.Chance(0.7f) ? 3 : 1;
  }
  // The loop changes only the data held by this object; this call writes them out.
  races.Save();
}

// Of the game as it was before he could have a level, a pet, a pass or a skin.
void FromBefore(engine::Rng& random) {
  // The upper end is left out, so this gives 3 to 13 wins, and the story may be over.
  const int won = random.Range(3, kMissions + 1);
  SavedGame save = SavedGame::BeforeMission(won + 1);
  save.items["items/money"] = 4000, save.items["items/token"] = 500, save.items["items/comet"] = 1;
  save.Store();
  StoryPlayer::BeginAt(won);
  engine::Preferences& preferences = engine::ThePreferences();
  // Comes after Store and BeginAt, so that anything they put under these keys goes as well.
  for (const char* since : {"profile.leveling.storage", "gifts.storage"}) preferences.Delete(since);
  preferences.Set(core::RegistrationProvider::SessionsKey, int64_t(20));
}

// WellEquipped is called for the place in the story, since BeginAt is not called again here. The
// second save is built afresh from Armed and does not take over the items of the first.
void WithEverything(engine::Rng& random) {
  WellEquipped(random);
  SavedGame save = SavedGame::Armed("items/rifle", 2000);
  save.level = 30;
  // Vehicles and pets are taken from the content, so a new one is owned here without a change to
  // this function.
  for (const auto* item : engine::TheContent().FindAll<state::VehicleObject>()) save.items[item->Key()] = 1;
  for (const auto* item : engine::TheContent().FindAll<state::PetObject>()) save.items[item->Key()] = 1;
  save.Store();
}

// Tokens for every upgrade, cars to trade in, coins for spins, a full bank, and a giant who waits.
void ReadyToTrade(engine::Rng& random) {
  SavedGame save{
      .items = {{"items/money", 60'000}, {"items/token", 5000}, {"items/pet_dog", 1}, {"items/bat", 1}},
      .held = "items/bat"};
  for (const char* car : {"pico", "marlin", "bison"}) save.items["items/" + std::string(car)] = 1;
  save.Store();
  StoryPlayer::BeginAt(kMissions);
  // The type of the record also chooses the type of the storage, so a key must be passed with the
  // record that belongs to it. The whole record is replaced: fields not named in the calls below
  // get their defaults.
  auto store = [](const char* key, auto record) {
    state::Storage<decltype(record)> storage(key);
    storage.GetData() = std::move(record);
    storage.Save();
  };
  // The save names items by key but the pets' storage by number, so the number is looked up. The
  // dog must be in the content and also among the items above, or the storage would name a pet
  // that he does not own.
  const int dog = engine::TheContent().Find<state::ItemObject>("items/pet_dog")->id;
  // The ranges start at 1, so there is always something to collect: 1 to 89 tokens and 1 to 899
  // money.
  store("pets.storage", pets::PetsStorage{.currentPetId = dog,
                                          .isFirstPetReceived = true,
                                          .collectedTokens = random.Range(1, 90),
                                          .collectedMoney = random.Range(1, 900)});
  store("item_skins.storage", skins::ItemSkinsStorage{.coins = 20});
  store("invasion.storage", minigames::InvasionStorage{.health = 500, .isActive = true});
  engine::ThePreferences().Set(core::RegistrationProvider::SessionsKey, int64_t(5));
}

void Anybody(engine::Rng& random) { random.Chance(0.25f) ? BeginAsNewPlayer() : WellEquipped(random); }

// Picks an entry with a chance of its weight over the sum; the weights need not add up to
// anything. With the distractions' full list the sum is 100: a random value of 0.5 leaves 50, the
// first entry takes 45, and the second takes 15 and brings it below zero, so it is chosen. The
// list must not be empty. An entry may hold null, which is then the result.
const Errand* Draw(std::span<const Temper::Liking> likings, engine::Rng& random) {
  float left = 0;
  for (const Temper::Liking& liking : likings) left += liking.weight;
  left *= random.Value();
  for (const Temper::Liking& liking : likings) {
    if ((left -= liking.weight) <= 0) return liking.errand;
  }
  // Reached only if rounding in the subtractions leaves a little over; the last entry is then as
  // good as chosen.
  return likings.back().errand;
}

}  // namespace

// The lambda is there because BeginAsNewPlayer takes no Rng. Save() is a null pointer and gives
// the whole expression its type, so callers must test the result before they call it.
Save FindSave(std::string_view name) {
  return name == "new"    ? [](engine::Rng&) { BeginAsNewPlayer(); }
         : name == "old"  ? FromBefore
         : name == "rich" ? WithEverything
                          : Save();
}

// Dereferences what Draw returns, so likings must not be empty and must not hold a null errand,
// unlike the distractions' list.
const Errand& Temper::Choose(engine::Rng& random) const { return *Draw(likings, random); }

std::span<const Temper> Tempers() {
  // Weights count only within their own temper: the story's add up to 25.1, so following it is
  // chosen in 16 / 25.1, about 64 of 100 draws. The two flags after a list go by position,
  // single-minded and then diligent, and only the worker sets one here.
  static const Temper tempers[] = {{"story",
                                    SomewhereInTheStory,
                                    {{&kStory, 16},
                                     {&kShoot, 1},
                                     {&kJoyride, 1},
                                     {&kSight, 1},
                                     {&kStand, 1},
                                     {&kRace, 0.3f},
                                     {&kWindow, 3},
                                     {&kPet, 1},
                                     {&kGang, 0.5f},
                                     {&kDress, 0.3f}}},
                                   {"worker",
                                    WellEquipped,
                                    {{&kJob, 12},
                                     {&kStars, 1.5f},
                                     {&kPizzas, 3},
                                     {&kGarbage, 2},
                                     {&kShoot, 1.5f},
                                     {&kJoyride, 1},
                                     {&kSight, 4},
                                     {&kStand, 1},
                                     {&kWindow, 4},
                                     {&kPet, 1},
                                     {&kDream, 0.5f},
                                     {&kArcade, 0.5f},
                                     {&kDress, 0.3f},
                                     {&kGang, 1}},
                                    false,
                                    true},
                                   {"racer",
                                    HasRacedBefore,
                                    {{&kRace, 12},
                                     {&kJoyride, 2},
                                     {&kRare, 1},
                                     {&kShoot, 1},
                                     {&kJob, 0.5f},
                                     {&kWindow, 2},
                                     {&kDream, 2},
                                     {&kOffers, 1}}},
                                   {"troublemaker",
                                    WellEquipped,
                                    {{&kShoot, 6},
                                     {&kJoyride, 3},
                                     {&kRare, 4},
                                     {&kFlee, 3},
                                     {&kStand, 2},
                                     {&kSight, 2},
                                     {&kRoam, 1},
                                     {&kJob, 1},
                                     {&kStory, 1},
                                     {&kWindow, 2},
                                     {&kPet, 2},
                                     {&kGang, 4},
                                     {&kBox, 1},
                                     {&kIsland, 3},
                                     {&kEgg, 2}}},
                                   {"spender",
                                    Anybody,
                                    {{&kWindow, 10},
                                     {&kDress, 3},
                                     {&kDream, 3},
                                     {&kArcade, 3},
                                     {&kOffers, 3},
                                     {&kPet, 4},
                                     {&kGang, 2},
                                     {&kBox, 1},
                                     {&kIsland, 1},
                                     {&kEgg, 1},
                                     {&kJob, 1},
                                     {&kPhone, 3},
                                     {&kJoyride, 1}}},
                                   {"presser",
                                    Anybody,
                                    {{&kButtons, 10},
                                     {&kKeys, 4},
                                     {&kPhone, 3},
                                     {&kSight, 6},
                                     {&kRoam, 2},
                                     {&kJoyride, 2},
                                     {&kShoot, 1},
                                     {&kRare, 1},
                                     {&kStory, 1},
                                     {&kJob, 0.5f},
                                     {&kRace, 0.5f},
                                     {&kStars, 0.3f},
                                     {&kPizzas, 0.5f},
                                     {&kGarbage, 0.5f}}}};
  return tempers;
}

std::span<const Temper> Traders() {
  // With a single liking, Draw returns the same errand whatever the random value. The flag at the
  // end is isSingleMinded.
  static const Temper traders[] = {
      {"upgrader", ReadyToTrade, {{&kUpgrades, 1}}, true}, {"banker", ReadyToTrade, {{&kBank, 1}}, true},
      {"gambler", ReadyToTrade, {{&kSpins, 1}}, true},     {"shopper", ReadyToTrade, {{&kShop, 1}}, true},
      {"dreamer", ReadyToTrade, {{&kDream, 1}}, true},     {"claimer", ReadyToTrade, {{&kClaims, 1}}, true},
      {"avenger", ReadyToTrade, {{&kBoss, 1}}, true},      {"slayer", ReadyToTrade, {{&kGiant, 1}}, true}};
  return traders;
}

// Looks through the ordinary tempers first, so one of them would hide a trader of the same name.
// The pointer leads into a static array and stays valid.
const Temper* FindTemper(std::string_view name) {
  for (std::span<const Temper> all : {Tempers(), Traders()}) {
    if (auto found = std::ranges::find(all, name, &Temper::name); found != all.end()) return &*found;
  }
  return nullptr;
}

const Errand* ChooseDistraction(engine::Rng& random, Outings outings) {
  // The order matters: the menu and the restart must stay last, in the order of Outings, because
  // they are cut off from the end.
  static constexpr Temper::Liking kDistractions[] = {
      {nullptr, 45}, {&kButtons, 15}, {&kKeys, 8}, {&kPhone, 8}, {&kFocus, 15}, {&kMenu, 5}, {&kRestart, 4}};
  // With None, 2 entries go and neither menu nor restart can come; with Menu only the restart
  // goes. The rest is weighed anew, so "nothing" rises from 45 of 100 to 45 of 96 or 45 of 91.
  const size_t left = size_t(Outings::Restarts) - size_t(outings);  // the last in the list
  return Draw(std::span(kDistractions).first(std::size(kDistractions) - left), random);
}

}  // namespace game::test::tours
