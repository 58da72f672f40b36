#include "game/testing/tours/tempers.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/races_storage.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/tours/tourist.h"

namespace game::test::tours {
namespace {

constexpr int kMissions = 13;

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
    kStand{"standing still", &Tourist::StandStill, 50};

// A new player, or one who has come some way and been given what the story gives.
void SomewhereInTheStory(engine::Rng& random) {
  if (random.Chance(0.3f)) return BeginAsNewPlayer();
  const int won = random.Range(random.Chance(0.5f) ? 0 : kMissions / 2, kMissions);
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
  if (random.Chance(0.3f)) save.items["items/money"] = 40, save.items["items/token"] = 1;
  save.Store();
  StoryPlayer::BeginAt(random.Chance(0.5f) ? kMissions : random.Range(0, kMissions));
}

// Mostly with every track open, and often one win away from a grand prize.
void HasRacedBefore(engine::Rng& random) {
  WellEquipped(random);
  if (random.Chance(0.25f)) return;
  state::Storage<minigames::RacesStorage> races(state::SaveMachine::RacesStorageKey);
  for (auto* meeting : engine::TheContent().Find<minigames::RacesSettings>("settings/races")->meetings) {
    for (const auto& entry : meeting->Tracks)
      races.GetData().GetOrCreateRecord(entry.Track->id).BestStars = random.Chance(0.7f) ? 3 : 1;
  }
  races.Save();
}

void Anybody(engine::Rng& random) { random.Chance(0.25f) ? BeginAsNewPlayer() : WellEquipped(random); }

const Errand* Draw(std::span<const Temper::Liking> likings, engine::Rng& random) {
  float left = 0;
  for (const Temper::Liking& liking : likings) left += liking.weight;
  left *= random.Value();
  for (const Temper::Liking& liking : likings) {
    if ((left -= liking.weight) <= 0) return liking.errand;
  }
  return likings.back().errand;
}

}  // namespace

const Errand& Temper::Choose(engine::Rng& random) const { return *Draw(likings, random); }

std::span<const Temper> Tempers() {
  static const Temper tempers[] = {
      {"story",
       SomewhereInTheStory,
       {{&kStory, 16}, {&kShoot, 1}, {&kJoyride, 1}, {&kSight, 1}, {&kStand, 1}, {&kRace, 0.3f}}},
      {"worker",
       WellEquipped,
       {{&kJob, 12},
        {&kStars, 1.5f},
        {&kPizzas, 3},
        {&kGarbage, 2},
        {&kShoot, 1.5f},
        {&kJoyride, 1},
        {&kSight, 1},
        {&kStand, 1}}},
      {"racer", HasRacedBefore, {{&kRace, 12}, {&kJoyride, 2}, {&kRare, 1}, {&kShoot, 1}, {&kJob, 0.5f}}},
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
        {&kStory, 1}}},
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

const Temper* FindTemper(std::string_view name) {
  auto found = std::ranges::find(Tempers(), name, &Temper::name);
  return found == Tempers().end() ? nullptr : &*found;
}

const Errand* ChooseDistraction(engine::Rng& random, Outings outings) {
  static constexpr Temper::Liking kDistractions[] = {
      {nullptr, 45}, {&kButtons, 15}, {&kKeys, 8}, {&kPhone, 8}, {&kFocus, 15}, {&kMenu, 5}, {&kRestart, 4}};
  const size_t left = size_t(Outings::Restarts) - size_t(outings);  // the last in the list
  return Draw(std::span(kDistractions).first(std::size(kDistractions) - left), random);
}

}  // namespace game::test::tours
