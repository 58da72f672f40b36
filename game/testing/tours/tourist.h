#pragma once
// The player of one scene of the city, with all the errands that he knows. He may be handed the game in any state, and
// be called away from an errand after any frame. One that does not come off just ends, or throws InvalidOperation.
//
// He does everything by touches and keys, but for one short cut: he may wake up near a goal that is far away.

#include "game/testing/story/follower.h"
#include "game/testing/tours/hands.h"

namespace game::test::tours {

class Tourist : public Follower {
 public:
  explicit Tourist(Hands& hands) : Follower(hands.run, hands.random.Next()), _hands(hands) {}

  // --- tourist.cpp ---
  void FindBack();  // through whatever screens, until he has control
  void FollowStory();
  void Roam();
  void SeeASight();
  void PressButtons();
  void PressKeys();
  void UsePhone();
  void LoseFocus();
  void InviteStrangers();  // the settings' extra citizens
  void GoToMenu();
  void Restart();

  // --- tourist_work.cpp ---
  void DriveForPay();
  bool HasAnOrder() const;  // of a passenger, the hospital or the police
  void FinishOrder();
  void CollectStars();
  void BakePizzas();
  void Recycle();
  void Race();

  // --- tourist_spending.cpp ---
  void OpenAWindow();  // shop, levels, pass, quests, upgrades, skins, or whoever calls
  void DressUp();
  void DreamOfACar();
  void PlayArcade();
  void LookAtOffers();

  // --- tourist_trades.cpp: the same trade again and again, for who is killed in its middle ---
  void BuyUpgrades();
  void EmptyTheBank();  // of his pet
  void SpinForSkins();
  void BuyInTheShop();
  void ClaimRewards();
  void BeatABoss();
  void BeatAGiant();

  // --- tourist_adventures.cpp ---
  void SeeToHisPet();
  void CatchARabbit();
  bool SeesARabbit() const;
  void FightAGang();
  void OpenABox();  // that a boss has left
  void SailToAnIsland();
  void StealAnEgg();

  // --- tourist_trouble.cpp ---
  void Shoot();
  void Joyride();
  void TakeSomethingRare();
  void RunFromThePolice();
  void StandStill();

 private:
  bool IsOnFoot() const;
  bool StepOut();  // of a race, a job and a vehicle
  bool GoTo(Vec3 goal, float reach);
  bool Take(engine::Node& vehicle);
  bool GoOnDriving();  // at work; false once he has given up
  void RaceMenu();
  void Deal();
  void CommandPet(const char* command);
  bool UseThingAt(Vec3 thing, float reach);

  Hands& _hands;
};

}  // namespace game::test::tours
