/*
 * Carries out the errands of getting about, seeing things, fidgeting and leaving, mostly through
 * the buttons and keys that _hands presses. GoTo brings him to a place and relies on StepOut to
 * free him from races, jobs and cars, while FindBack works through screens until he has control.
 * What an errand finds is checked again after each step, since a tap may miss and the scene may
 * have changed. Several errands loop for ever and end only when he is called away.
 */
#include "game/testing/tours/tourist.h"

#include "engine/app/application.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/testing/tours/sight.h"
#include "game/world/city/city.h"

namespace game::test::tours {
namespace {

using engine::Key;
using world::PlaceKind;

constexpr float kWalkingDistance = 60;  // metres
constexpr float kTakesShortCut = 0.8f;  // of the longer ways
constexpr Key kKeys[] = {Key::Space,  Key::C,      Key::E,      Key::F,      Key::G,      Key::R,
                         Key::Q,      Key::H,      Key::T,      Key::X,      Key::Z,      Key::P,
                         Key::M,      Key::Escape, Key::Enter,  Key::F1,     Key::F2,     Key::F3,
                         Key::F4,     Key::F5,     Key::F6,     Key::F7,     Key::F8,     Key::N,
                         Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6};
constexpr PlaceKind kThingsToUse[] = {
    PlaceKind::SaveTrigger, PlaceKind::HomeForSale, PlaceKind::Bed,         PlaceKind::GarageTrigger,
    PlaceKind::ShopCounter, PlaceKind::FoodStand,   PlaceKind::Healing,     PlaceKind::GiftChest,
    PlaceKind::WeaponStand, PlaceKind::Pickup,      PlaceKind::Door,        PlaceKind::Lift,
    PlaceKind::JobBoard,    PlaceKind::LookOut,     PlaceKind::Dumpster,    PlaceKind::Wardrobe,
    PlaceKind::Arcade,      PlaceKind::DreamPodium, PlaceKind::OfferPodium, PlaceKind::Constructor,
    PlaceKind::PetShop,     PlaceKind::MemeCard,    PlaceKind::VerityStart};

}  // namespace

// --- getting about ---

bool Tourist::IsOnFoot() const {
  return HasControl() && Player().IsExplorer() && Player().IsWalker() &&
         !RunningGame()->UIGameHandler->IsFaded();
}

// An open phone counts as a screen even if he has control. There is no limit on the tries, so the
// caller's patience is the only other way out.
void Tourist::FindBack() {
  while (!HasControl() || Reaches("PhoneOff")) {
    _hands.TapWayOn();
    _hands.Wait(0.2f, 0.8f);
  }
  _hands.run.Seconds(0.5);
}

bool Tourist::StepOut() {
  const minigames::MiniGameMachine& jobs = *RunningGame()->MiniGameMachine;
  if (jobs.RacesState.IsActive() || jobs.CollectorState.IsActive()) {
    // In the order in which the screens can follow each other: leaving comes before its
    // confirmation. Tap tells whether it hit, so buttons that are not there cost no waiting.
    for (const char* button :
         {"LeaveRace", "ConfirmLeave", "CloseRaces", "LeaveCollector", "ContinueCollector"}) {
      if (_hands.Tap(button)) _hands.Wait(0.5f, 2);
    }
    FindBack();
  }
  if (driver.Vehicle()) LeaveCar();
  // The state is asked again, because the taps above may not have got him out.
  return IsOnFoot() && !jobs.RacesState.IsActive() && !jobs.CollectorState.IsActive();
}

// Distances are measured on the flat, so a goal above or below him counts as reached. True means
// that he is within reach and also on foot, out of any race or job.
bool Tourist::GoTo(Vec3 goal, float reach) {
  auto left = [&] { return (goal - driver.Position()).Flat().Length(); };
  // The tutorial keeps him in its park.
  if (!Step().empty()) return false;
  if (left() > kWalkingDistance && _hands.random.Chance(kTakesShortCut)) {
    if (!StepOut()) return false;
    for (int tries = 0; tries < 20; ++tries) {
      // The circle grows by a metre with each try: for a reach of 1.8 it goes from 5.8 to 24.8
      // metres. If all twenty spots are built over, wet or out of bounds, he sets out from where
      // he is.
      Vec2 near = Vec2(goal.x, goal.z) + _hands.random.InsideCircle() * float(reach + 4 + tries);
      if (!City().IsFree(near, 0.6f) || City().IsWater(near) || !City().Bounds().Contains(near)) continue;
      _hands.diary.Count(Deed::ShortCuts);
      PutAt({near.x, City().GroundHeight(near) + 0.1f, near.y}, _hands.random.Range(0.0f, 360.0f));
      _hands.run.Seconds(1);
      break;
    }
  }
  while (left() > reach && IsWalking() && way.TimesStuck() < 8) {
    if (AnswerScreen()) continue;
    if (IsPaused()) FindBack();
    // The last 20 metres are walked. Being stuck more than 4 times also gets him out of the car,
    // which leaves some tries on foot before 8 end the attempt.
    if (driver.Vehicle() && (left() < 20 || way.TimesStuck() > 4)) {
      LeaveCar();
    } else if (driver.Vehicle() || left() < 2 * kWalkingDistance || !GetACar()) {
      // Below 120 metres he walks. Beyond that he first tries to get a car, and walks only if that
      // fails; with a car, the next round drives.
      WalkOrDrive(way.WayTo(goal));
    }
  }
  way.LetGo();
  return left() <= reach && StepOut();
}

// Until it is over, or keeps him waiting.
void Tourist::FollowStory() {
  constexpr double kPatience = 20;  // seconds
  const Diary& diary = _hands.diary;
  // The clock starts again whenever there is a goal or a tutorial step, so this ends 20 seconds
  // after the last one was seen.
  for (double hadGoal = diary.Seconds(); diary.Seconds() < hadGoal + kPatience;) {
    if (IsPaused() && !Reaches("Continue")) FindBack();
    Act();
    if (!Goal().empty() || !Step().empty()) hadGoal = diary.Seconds();
  }
}

void Tourist::Roam() {
  for (;;) {
    const float yaw = _hands.random.Range(0.0f, 360.0f);
    if (_hands.random.Chance(0.1f)) _hands.Tap("Crouch");
    _hands.For(_hands.random.Range(2.0f, 8.0f), [&] {
      LookAlong(yaw);
      Push({0, 1});
      _hands.Hold(_hands.random.Chance(0.01f) ? "Jump" : nullptr);
    });
  }
}

// He goes to some place, looks about, and tries whatever it offers.
void Tourist::SeeASight() {
  std::vector<const world::Place*> places = City().FindAll(_hands.Any(kThingsToUse));
  const auto& all = City().Plan().places;
  // Three in ten go to any place of the plan, also one with nothing to use, and so do all if
  // nothing usable was found.
  const Vec3 sight = places.empty() || _hands.random.Chance(0.3f)
                         ? all[size_t(_hands.random.Range(0, int(all.size())))].position
                         : _hands.Any(places)->position;
  if (!City().Bounds().Contains({sight.x, sight.z}) || !GoTo(sight, 1.8f)) return;
  for (int tries = 0; tries < 4; ++tries) {
    // Aims at a new point around a metre above the sight each time, as a button may appear only
    // from some angles.
    AimAt(sight + Vec3::Up() + _hands.random.InsideSphere(), 0.7);
    for (const char* button :
         {"Interact", "Use", "OpenMenu", "Buy", "Save", "Tour", "Go", "Start", "Take", "Confirm"}) {
      if (_hands.random.Chance(0.8f) && _hands.Tap(button)) _hands.Wait(0.1f, 2);
    }
  }
}

// --- fidgeting ---

void Tourist::PressButtons() {
  for (;;) {
    // Swipes also when there is nothing to tap, so he never just waits.
    if (_hands.random.Chance(0.15f) || !_hands.TapAny()) _hands.Swipe();
    _hands.Wait(0, 0.8f);
  }
}

void Tourist::PressKeys() {
  for (;;) {
    _hands.Strike(_hands.Any(kKeys));
    _hands.Wait(0, 0.8f);
  }
}

void Tourist::UsePhone() {
  _hands.Tap("Phone");
  _hands.Wait(0.2f, 1);
  _hands.TapAny("App");
  _hands.Wait(0.2f, 1);
  _hands.TapAny("Call");
  PressButtons();
}

// On a desktop the game runs on behind another window. A phone puts it to sleep, and its next frame is long.
void Tourist::LoseFocus() {
  engine::Application& application = engine::TheApplication();
  _hands.diary.Count(Deed::LostFocus);
  // Walking and a held button come first, so that the focus is lost in the middle of a press.
  Push({0, 1});
  _hands.Hold(driver.Vehicle() ? "Gas" : "Fire");
  _hands.Wait(0, 0.3f);
  application.SetFocused(false);
  if (_hands.random.Chance(0.5f)) return _hands.Wait(0, 8);
  // No frame runs between sleeping and waking; what the game notices is the one long frame below,
  // of 0.1 to 20 seconds.
  application.SetPaused(true);
  application.SetPaused(false);
  application.SetFocused(true);
  _hands.run.engine.Frames(1, _hands.random.Range(0.1f, 20.0f));
}

void Tourist::InviteStrangers() {
  for (const char* button : {"Pause", "GameTab", "Bots/Next", "Settings/Close"}) {
    if (_hands.Tap(button)) _hands.run.Seconds(0.5);
  }
  // Asks the setting and not the taps, as these may have missed or switched it off.
  if (RunningGame()->ProviderContainer->SettingsProvider->GetBotsState())
    _hands.diary.Count(Deed::Invitations);
}

void Tourist::GoToMenu() {
  if (!_hands.Tap("Pause")) _hands.Strike(Key::Escape);
  _hands.Wait(0.3f, 1);
  if (!Reaches("Settings/Quit")) return;
  _hands.diary.Count(Deed::Menus);
  _hands.Tap("Settings/Quit");
  _hands.run.Seconds(5);
}

// The evening starts a game again that has ended.
void Tourist::Restart() {
  engine::TheApplication().Quit();
  _hands.run.engine.Frames(1);
}

}  // namespace game::test::tours
