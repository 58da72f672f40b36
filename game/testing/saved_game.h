#pragma once
// A save for a test to start from. Store it before the game's first frame:
//
//   GameRun game;
//   SavedGame::Armed("items/pistol").Store();
//   Walker walker(game);

#include <map>
#include <string>

namespace game::test {

// Every GameRun begins in the first session, but behind the intro and the welcome tutorial. Before its first frame:
void BeginAsNewPlayer();
// The same save for a run that is started by hand.
void BeginBehindWelcome();
void HadTodaysGift();  // its window would stand before the street

struct SavedGame {
  std::map<std::string, int> items;  // by their keys; what is left out is as a new player has it
  std::string held = "items/fists";
  int level = kEveryFeature;  // of the profile

  static constexpr int kEveryFeature = 11;  // opens all that waits for a level, and gives nothing yet

  static SavedGame Rich();
  static SavedGame BeforeMission(int number);  // about what the story has given him by then, its levels too
  // Rich, with every weapon and so many rounds of every kind.
  static SavedGame Armed(std::string held = "items/fists", int rounds = 300);
  void Store() const;
};

}  // namespace game::test
