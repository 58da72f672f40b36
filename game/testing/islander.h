#pragma once
// Plays an island's adventure by touches alone: talks to the guide, follows the goal line's arrow, fights, brings whoever he
// has freed, finds the parts, builds them in, pulls the lever, and beats the boss.
//
//   SavedGame::Armed("items/rifle").Store();
//   Islander islander(game, "mushroom");
//   EXPECT_EQ(islander.Play(1200), "") << "what kept him";

#include <string>

#include "game/testing/fighter.h"
#include "game/testing/story/wayfinder.h"

namespace adventures {
class AdventureHandler;
class BiomeRoot;
}  // namespace adventures

namespace game::test {

class Islander {
 public:
  Islander(engine::test::GameRun& game, const std::string& island);  // he stands before the guide

  void BeAPerson();  // who reads what he is told, looks round on his way, and aims as people do

  // Empty, or what he was doing when the time was up.
  std::string Play(double seconds);
  bool TalkToGuide();                 // and agrees
  bool TakeEgg(double seconds = 60);  // once the boss is beaten

  adventures::AdventureHandler& Adventures() const;
  adventures::BiomeRoot& Island() const { return *_island; }
  Shooter& Hands() { return _me; }
  int Falls() const { return _falls; }

 private:
  std::vector<npc::HumanBotUnit*> Enemies() const;
  std::optional<Fighter::Danger> BossRing() const;
  bool MustFight() const;
  void GoTo(Vec3 goal);
  bool UseWhatIsNear(Vec3 goal);

  engine::test::GameRun& _run;
  Shooter _me;
  Driver _driver;
  Wayfinder _way;
  Fighter _fighter;
  engine::Ref<adventures::BiomeRoot> _island;
  std::string _doing;
  bool _isAPerson = false;
  double _lookedRound = 0;
  bool _isOnHisWay = false;
  Vec3 _anchor;
  double _anchorTime = 0;
  int _falls = 0;
};

}  // namespace game::test
