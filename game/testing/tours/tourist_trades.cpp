// Trades in quick succession. Who makes them is hardly ever on his way: he is killed for what he has just bought.

#include "game/core/start/provider_container.h"
#include "game/minigames/rampage/invasion/invasion_unit_controller.h"
#include "game/minigames/rampage/loot/rampage_loot_box.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/passes/sbp_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/gang_fight.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/world/city/city.h"

namespace game::test::tours {

using engine::Key;

// Nothing in the loop leaves it, so it goes on until something it calls throws or the run itself
// ends.
void Tourist::BuyUpgrades() {
  for (;;) {
    // To have control means that no window is open, so F5 is not struck again while one still
    // stands there.
    if (HasControl()) _hands.Strike(Key::F5);
    if (_hands.random.Chance(0.2f)) _hands.Tap(_hands.Any(std::array{"PetTab", "RobotTab", "VehicleTab"}));
    if (_hands.random.Chance(0.1f)) _hands.TapAny("Variant");
    // The order follows one purchase: ask, agree, dismiss the result. The wait comes after each
    // name, whether or not the tap landed, which gives the next button time to appear.
    for (const char* button : {"Upgrade", "Yes", "Great"}) {
      _hands.Tap(button);
      _hands.Wait(0.1f, 0.4f);
    }
    if (_hands.random.Chance(0.1f)) _hands.Tap("Close");  // the packs of tokens lie over it, or it is over
  }
}

// Another loop without an exit. At 0.2 seconds a round the pet gets at most five commands a
// second.
void Tourist::EmptyTheBank() {
  for (;;) {
    CommandPet("bank");
    _hands.run.Seconds(0.2);
  }
}

void Tourist::SpinForSkins() {
  for (;;) {
    // The strip's own close button is the sign that the window is open; without it F6 opens the
    // window anew.
    if (!Reaches("CloseStrip")) _hands.Strike(Key::F6);
    // "Next" stands twice to be drawn more often. After "CloseStrip" the next round finds no strip
    // and strikes F6 again.
    _hands.Tap(_hands.Any(std::array{"Next", "Equip", "Next", "CloseStrip"}));
    _hands.Wait(0.05f, 0.7f);
  }
}

void Tourist::BuyInTheShop() {
  for (;;) {
    if (HasControl()) _hands.Strike(Key::F1);
    _hands.Wait(0.1f, 0.3f);
    if (_hands.random.Chance(0.4f)) _hands.TapAny();
    for (const char* button : {"Buy", "Yes", "Great"}) {
      // Here a button that is missing costs no wait, unlike in BuyUpgrades.
      if (_hands.Tap(button)) _hands.Wait(0.05f, 0.3f);
    }
  }
}

// Of his pass, and of the day's quests, which he has done as if by a call.
void Tourist::ClaimRewards() {
  static constexpr std::string_view kRewards[] = {"Claim", "Claim", "Above", "Below"};
  // The provider is fetched once, but its trackers are asked for again in each round, so a changed
  // list of quests is noticed.
  const passes::DailyQuestsProvider& quests = core::ProviderContainer::Instance->SbpProvider->GetQuests();
  for (;;) {
    for (const passes::QuestPtr& quest : quests.GetTrackers()) {
      // The small chance spreads the skips over many rounds, with claims in between: after ten
      // rounds a quest is still unskipped with a chance of 0.9 to the tenth, about 35 percent.
      if (!quest->IsFinished() && _hands.random.Chance(0.1f)) quest->Skip();
    }
    if (HasControl()) _hands.Strike(_hands.random.Chance(0.5f) ? Key::F3 : Key::F4);
    if (_hands.random.Chance(0.3f)) _hands.Tap(_hands.Any(std::array{"Tabs/Rewards", "Tabs/Quests"}));
    _hands.TapAny(kRewards);
    _hands.Wait(0.05f, 0.3f);
    if (_hands.random.Chance(0.3f)) _hands.Tap("BuyLevels");
    for (const char* button : {"Levels1/Buy", "Yes", "Great"}) {
      if (_hands.Tap(button)) _hands.Wait(0.05f, 0.3f);
    }
    if (_hands.random.Chance(0.3f)) _hands.Tap("Close");
  }
}

void Tourist::BeatABoss() {
  // The fight is fought on foot; if he cannot get out, neither the fight nor the box takes place.
  if (!StepOut()) return;
  GangFight(_hands.run, *this).Win();
  _hands.run.Seconds(_hands.random.Range(0.0f, 3.0f));
  FindBack();
  OpenABox();
}

void Tourist::BeatAGiant() {
  auto& giant = *RunningGame()->Find<minigames::InvasionUnitController>();
  if (!giant.Unit()) {
    // He is put down 60 to the side of the place and a little above the ground, then given five
    // seconds there for the giant to appear.
    PutAt(City().Find("invasion_grumlo").position + Vec3(-60, 0.2f, 0), 90);
    _hands.run.Seconds(5);
  }
  // The unit is asked for again, since it may not have come even now, or may be dead already. The
  // blow is dealt in the player's name.
  if (giant.Unit() && !giant.Unit()->IsDead())
    giant.Unit()->Damage()->DoDamage(100'000, Player().GetAttacker(), false);
  _hands.run.Seconds(_hands.random.Range(0.0f, 3.0f));
  if (!HasControl()) FindBack();
  OpenABox();
}

}  // namespace game::test::tours
