// Two thumbs in a hurry, which land beside what they mean, slip and slide off, on foot and in vehicles of all kinds:
//   hasty_thumbs [WIDTH HEIGHT [LANDINGS [SEED [plane]]]]
//
// For each of them it tells what was pressed that nobody meant, how often, and how the last time (as `thumbs` takes it).
// Whoever means one pedal and gets the next has only landed between them; a weapon, a way out or a window is a mistake.

#include <fmt/core.h>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/joystick.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace {

using engine::Node;
using engine::TheUi;
using engine::Vec2;
using engine::Vec3;

struct Situation {
  const char* name;
  const char* unit;  // none: on foot
  Vec3 place;
  std::vector<const char*> controls;  // that he means to press
  const char* beside = nullptr;       // a vehicle that he could get into
};

const std::vector<const char*> kOnFoot{"Fire",       "LeftFire",       "Aim",     "Reload", "Jump", "Crouch",
                                       "NextWeapon", "PreviousWeapon", "HeldIcon"};
const std::vector<const char*> kPedals{"Gas", "Reverse", "HandBrake", "Nitro", "Horn", "Camera"};
constexpr Vec3 kStreet(-100, 0.1f, -70), kSea(-400, -1, -120);

const Situation kSituations[] = {
    {"on foot", nullptr, kStreet, kOnFoot},
    {"in a fight", nullptr, kStreet, kOnFoot},
    {"beside a car", nullptr, kStreet, kOnFoot, "units/marlin"},
    {"swimming", nullptr, kSea, {"Jump"}},
    {"car", "units/marlin", kStreet, kPedals},
    {"motorbike", "units/scooter", kStreet, kPedals},
    {"boat", "units/gull", kSea, kPedals},
    {"helicopter", "units/army_helicopter", kStreet, {"Lift", "FirePrimary", "FireSecondary"}},
    {"robot", "units/ironpal", kStreet, {"Leap", "Stomp", "FirePrimary", "FireSecondary"}},
    {"plane", "units/pelican", kStreet, {"Throttle", "RudderLeft", "RudderRight"}}};

// Stands beside a button, and notes that it was pressed.
struct Witness : engine::Component {
  static inline std::vector<std::string> Pressed;
  void OnCreated() override {
    auto note = [this] { Pressed.push_back(GetNode().name); };
    if (auto* button = GetNode().GetComponent<engine::Button>()) button->OnClick.Add(this, note);
    if (auto* button = GetNode().GetComponent<engine::HoldButton>()) button->OnDown.Add(this, note);
    if (auto* lever = GetNode().GetComponent<engine::Slider>())
      lever->OnChanged.Add(this, [this, note](float) {
        if (TheUi().IsPressed(GetNode())) note();  // a landed plane's throttle moves by itself
      });
  }
};

Node* On(Vec2 pixels) {
  engine::Box* box = TheUi().BoxAt(pixels);
  for (Node* node = box ? &box->GetNode() : nullptr; node; node = node->Parent()) {
    if (node->GetComponent<engine::Selectable>() || node->GetComponent<engine::Joystick>()) return node;
  }
  return nullptr;
}

class Child {
 public:
  Child(int width, int height, uint64_t seed)
      : _run([&](engine::EngineOptions& options) {
          options.width = width, options.height = height, options.seed = seed;
        }),
        _random(seed) {
    game::test::SavedGame::Armed("items/pistol", 9000).Store();
    game::test::KeepStreetsEmpty();
    _walker.emplace(_run);
    _driver.emplace(_run, *_walker);
    _adverts.emplace();
    _walker->Player().AddProtection();
  }

  void Play(const Situation& situation, int landings) {
    _mistakes.clear();
    for (int i = 0; i < landings; ++i) {
      if (i % 50 == 0 || !IsThere(situation)) Begin(situation);
      if (IsFight(situation) && i % 8 == 0) _run.Tap("Fire");
      _other.IsDown() ? _other.Release() : HoldStick();
      Land(situation);
      CloseScreens();
    }
    _other.Release();
    fmt::print("{}: {} landings{}\n", situation.name, landings, _mistakes.empty() ? ", no mistake" : "");
    for (const auto& [what, mistake] : _mistakes)
      fmt::print("  {} x{}: {}\n", what, mistake.times, mistake.last);
    std::fflush(stdout);
  }

 private:
  struct Mistake {
    int times = 0;
    std::string last;
  };

  static bool IsOf(const Situation& situation, const std::string& button) {
    return std::ranges::find(situation.controls, button) != situation.controls.end();
  }
  static bool IsFight(const Situation& situation) { return situation.name == std::string_view("in a fight"); }
  bool IsThere(const Situation& situation) {
    if (situation.beside && !TheUi().FindElement("Enter")) return false;  // he has walked on
    return bool(_driver->Vehicle()) == bool(situation.unit) && (situation.unit || _walker->IsWalking());
  }

  void Begin(const Situation& situation) {
    _other.Release();
    CloseScreens();
    if (_driver->Vehicle()) _walker->Player().ForceExitVehicle(state::VehicleExitReason::PlayerInput);
    _walker->GetOut();
    _walker->PutAt(situation.place, 0);
    if (_vehicle) _vehicle->Destroy();
    _run.Seconds(0.5);
    if (situation.unit) {
      _vehicle = _driver->Park(situation.unit, situation.place + Vec3(0, 0, 10), 90);
      _run.Seconds(0.5);
      _driver->PutBeside(*_vehicle);
      if (!_driver->GetIn(*_vehicle)) fmt::print("{}: {}\n", situation.name, _driver->Where());
    }
    if (situation.beside) {
      _vehicle = _driver->Park(situation.beside, situation.place + Vec3(0, 0, 10), 90);
      _run.Seconds(0.5);
      _driver->PutBeside(*_vehicle);
    }
    auto& police = *scene::GamePlayHandler::Instance->Machine;
    police.SetPoliceEnabled(false), police.SetPoliceEnabled(true);
    if (IsFight(situation)) police.Wanted();
    _run.Seconds(1);
  }

  Node* Stick() const {
    for (const char* name : {"Move", "Steer", "Fly", "Walk"}) {
      if (Node* stick = TheUi().FindElement(name)) return stick;
    }
    return nullptr;
  }
  void HoldStick() {
    if (Node* stick = Stick()) _other.Press(stick->Require<engine::Joystick>().base->ScreenRect().Center());
  }

  Vec2 In(engine::Rect area) {
    return {_random.Range(area.x, area.Right()), _random.Range(area.y, area.Top())};
  }
  Vec2 Way(float most) {
    const float angle = _random.Range(0.0f, 2 * engine::kPi);
    return Vec2(std::cos(angle), std::sin(angle)) * most;
  }

  // He presses, looks round or walks.
  void Land(const Situation& situation) {
    const float millimetre = engine::Millimetre();
    const Vec2 screen = TheUi().ScreenSize();
    std::string meant;
    Vec2 at;
    float slip = _random.Range(4.0f, 20.0f);
    const int wish = _random.Range(0, 3);
    if (wish == 0) {
      meant = situation.controls[size_t(_random.Range(0, int(situation.controls.size())))];
      Node* control = TheUi().FindElement(meant);
      if (!control) return;
      const engine::Rect area = control->Require<engine::Box>().ScreenRect();  // more often in its middle
      at = (In(area) + In(area)) / 2 + Way(_random.Range(0.0f, 2 * millimetre));
      slip = _random.Range(0.0f, 4.0f);
    } else if (Node* stick = Stick(); wish == 1 && stick && !_other.IsDown()) {
      meant = "to walk";
      at = In(stick->Require<engine::Joystick>().base->ScreenRect()) + Way(3 * millimetre);
    } else {
      meant = "to look";
      at = In({screen.x / 2, 0, screen.x / 2, screen.y});
    }
    at = {engine::Clamp(at.x, 2.0f, screen.x - 2), engine::Clamp(at.y, 2.0f, screen.y - 2)};
    Node* on = On(at);
    // On what fires at once, or on a lever, he means that.
    const bool isHeld = on && !on->GetComponent<engine::Button>() && !on->GetComponent<engine::Joystick>() &&
                        !on->GetComponent<engine::YieldsToSlides>();
    if (wish != 0 && isHeld) return;
    Node* pressed = TheUi().PressedBy(at);
    if (pressed && !pressed->GetComponent<Witness>()) pressed->AddComponent<Witness>();
    Witness::Pressed.clear();

    const Vec2 way = Way(slip * millimetre);
    const int frames = int(_random.Range(0.05f, 0.5f) / engine::test::TestEngine::kFrame);
    _finger.Press(at);
    for (int i = 1; i <= frames; ++i) {
      const float share = float(i) / float(frames);
      _finger.Rest(at + way * (share * share * (3 - 2 * share)));  // a thumb starts and stops softly
      _run.engine.Frames(1);
    }
    _finger.Release();
    _run.Seconds(0.1);
    for (const std::string& button : std::exchange(Witness::Pressed, {})) {
      const bool isWeapon = button.find("Fire") != std::string::npos || button == "Stomp";
      if (button == "HeldIcon") TypeEscape();  // closes its list
      if (button == meant || (wish == 0 && !isWeapon && IsOf(situation, button))) continue;
      Mistake& mistake = _mistakes[fmt::format("{} for {}", button, meant)];
      ++mistake.times;
      mistake.last = fmt::format("down 2 {:.0f} {:.0f}; by 2 {:.0f} {:.0f}, {} frames", at.x, screen.y - at.y,
                                 way.x, -way.y, frames);
    }
  }

  void CloseScreens() {
    if (_adverts->showing) _adverts->BreakOff();
    for (int i = 0; i < 5 && (core::IsGameCovered() || engine::TheClock().TimeScale() == 0); ++i) {
      TypeEscape();
    }
  }
  void TypeEscape() {
    for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
      engine::TheInput().Feed({.kind = kind, .key = engine::Key::Escape});
      _run.engine.Frames(2);
    }
    _run.Seconds(0.5);
  }

  engine::test::GameRun _run;
  engine::Rng _random;
  std::optional<game::test::Walker> _walker;
  std::optional<game::test::Driver> _driver;
  std::optional<game::test::FakeAdverts> _adverts;
  engine::test::Finger _finger{_run.engine, 7}, _other{_run.engine, 8};
  engine::Ref<Node> _vehicle;
  std::map<std::string, Mistake> _mistakes;
};

}  // namespace

int main(int count, char** words) {
  auto number = [&](int index, int otherwise) { return index < count ? std::atoi(words[index]) : otherwise; };
  Child child(number(1, 2400), number(2, 1080), uint64_t(number(4, 1)));
  for (const Situation& situation : kSituations) {
    if (count <= 5 || situation.name == std::string_view(words[5])) child.Play(situation, number(3, 500));
  }
}
