/*
 * Turns the choices of a simulated player into finger and key events and lets time pass by running
 * frames. Taps by name look first whether the button is on top at its center. Taps, swipes and
 * strikes note themselves in diary.pressed before they act, so the diary names the last input if
 * the game ends during it. Taps and swipes use the same finger that Hold rests, and lift it first.
 */
#include "game/testing/tours/hands.h"

#include "engine/ui/box.h"
#include "engine/ui/ui.h"
#include "game/testing/tours/sight.h"

namespace game::test::tours {

using engine::Vec2;

void Hands::For(double seconds, const std::function<void()>& beforeEachFrame) {
  for (double end = diary.Seconds() + seconds; diary.Seconds() < end; run.engine.Frames(1)) beforeEachFrame();
}

void Hands::Tap(engine::Box& button) {
  diary.pressed = button.GetNode().name;
  _finger.Lift();
  _finger.Tap(button.ScreenRect().Center());
}

bool Hands::Tap(std::string_view button) {
  if (!Reaches(button)) return false;
  Tap(engine::TheUi().FindElement(button)->Require<engine::Box>());
  return true;
}

bool Hands::TapAny(std::span<const std::string_view> namesBeginning) {
  std::vector<engine::Box*> buttons = Buttons();
  // An empty beginning fits each name, so the default argument leaves all buttons but the two
  // below.
  std::erase_if(buttons, [&](engine::Box* button) {
    const std::string& name = button->GetNode().name;
    const bool isMeant =
        std::ranges::any_of(namesBeginning, [&](auto beginning) { return name.starts_with(beginning); });
    // Leaving the city is an errand of its own, and a photograph needs frames that are drawn.
    return !isMeant || name == "Quit" || name == "Shutter";
  });
  // Any must not get an empty list, as it would then index an element that does not exist.
  if (!buttons.empty()) Tap(*Any(buttons));
  return !buttons.empty();
}

bool Hands::TapWayOn() {
  std::vector<engine::Box*> ways = WaysOn();
  if (!ways.empty()) Tap(*Any(ways));
  return !ways.empty();
}

void Hands::Hold(const char* button) {
  engine::Node* node = button ? engine::TheUi().FindElement(button) : nullptr;
  // A name that no node bears lifts the finger just as null does.
  node ? _finger.Rest(node->Require<engine::Box>().ScreenRect().Center()) : _finger.Lift();
}

void Hands::Swipe() {
  const Vec2 screen = engine::TheUi().ScreenSize();
  diary.pressed = "a swipe";
  _finger.Lift();
  _finger.Press(Vec2(screen.x * random.Value(), screen.y * random.Value()));
  _finger.Slide(random.InsideCircle() * (screen.y / 2), random.Range(0.05f, 0.6f));
  _finger.Release();
}

void Hands::Strike(engine::Key key) {
  using Kind = engine::InputEvent::Kind;
  diary.pressed = "the key " + engine::NameOf(key);
  engine::TheInput().Feed({.kind = Kind::KeyDown, .key = key});
  run.Seconds(0.1);
  engine::TheInput().Feed({.kind = Kind::KeyUp, .key = key});
  run.engine.Frames(1);
}

void Hands::LetGoOfEverything() {
  _finger.Lift();
  run.finger.Lift();
  engine::TheInput().Clear();
}

}  // namespace game::test::tours
