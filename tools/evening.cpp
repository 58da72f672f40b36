// An evening of somebody who does everything, in the wrong order, and changes his mind in the middle of it:
//
//   evening [SEED [MINUTES]] [--tell] [--pictures FOLDER]
//
// He walks, shoots, steals what stands about, presses every button and key, travels and restarts the game. The evening
// ends at the first fault, with its time, his place and what he was doing. The same seed plays the same evening.

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <optional>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/npc/brain/npc_brain.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/saved_game.h"
#include "game/testing/walker.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/world/city/city.h"

namespace {

using engine::Key;
using engine::Vec2;
using engine::Vec3;
using scene::GameObjects;
using scene::GamePlayHandler;

constexpr double kFrame = engine::test::TestEngine::kFrame;
constexpr double kHelplessFor = 30;  // seconds without control or a button
constexpr float kBelowGround = 3;    // metres
constexpr Key kKeys[] = {Key::Space, Key::C, Key::E, Key::F, Key::G,      Key::R,    Key::Q,
                         Key::X,     Key::Z, Key::P, Key::M, Key::Escape, Key::Enter};
// One leaves the city, the other needs a picture.
constexpr std::string_view kLeftAlone[] = {"Quit", "Shutter"};

struct Fault {
  std::string what;
};

class Evening {
 public:
  Evening(uint64_t seed, bool tells, std::string pictures)
      : _run([&](engine::EngineOptions& options) {
          options.seed = seed;
          if (!pictures.empty()) options.draws = true, options.width = 960, options.height = 540;
        }),
        _random(seed * 2654435761u + 5),
        _tells(tells),
        _pictures(std::move(pictures)) {
    game::test::SavedGame::Armed().Store();
    Arrive();
  }

  void Play(double minutes) {
    const std::pair<const char*, void (Evening::*)()> errands[] = {
        {"roaming", &Evening::Roam},   {"shooting", &Evening::Shoot}, {"shooting", &Evening::Shoot},
        {"stealing", &Evening::Steal}, {"stealing", &Evening::Steal}, {"pressing", &Evening::Press},
        {"pressing", &Evening::Press}, {"typing", &Evening::Type},    {"travelling", &Evening::Travel}};
    while (_time < minutes * 60) {
      auto [name, errand] = errands[_random.Range(0, int(std::size(errands)))];
      if (_random.Chance(0.01f)) name = "restarting", errand = &Evening::Restart;
      _doing = name;
      if (_tells) fmt::print("{}\n", Where());
      if (_random.Chance(0.8f)) PutScreensAway();
      (this->*errand)();
      TakePicture(fmt::format("{:04.0f}_{}", _time, name));
      LetGo();
    }
  }

  std::string Where() const {
    return fmt::format("{:.0f} s, {} at {:.1f} {:.1f} {:.1f}, last pressed {}", _time, _doing, _at.x, _at.y,
                       _at.z, _pressed);
  }

  void TakePicture(const std::string& name) {
    if (_pictures.empty()) return;
    engine::TheRenderer().isCovered = false;
    engine::TheRenderer().SavePicture(_pictures + "/" + name + ".png");
    _run.engine.Frames(1);
    engine::TheRenderer().isCovered = true;
  }

 private:
  static player::PlayerHandler& Player() { return *GamePlayHandler::Instance->PlayerHandler; }
  static bool IsOnFoot() {
    return Player().IsWalker() && !Player().IsPaused() && engine::TheClock().TimeScale() > 0;
  }

  void Arrive() {
    engine::TheRenderer().isCovered = true;
    engine::TheApplication().opener = [](const std::string&) { return true; };
    _walker.emplace(_run);
    _lastInControl = _time;
  }

  // --- errands ---

  void Roam() {
    float yaw = _random.Range(0.0f, 360.0f);
    For(_random.Range(2.0f, 10.0f), [&] {
      _walker->LookAlong(yaw);
      _walker->Push({0, 1});
      Hold(_random.Chance(0.01f) ? "Jump" : nullptr);
    });
  }

  void Shoot() {
    Strike(Key::X);
    engine::Ref<engine::Node> victim = Nearest<npc::NpcBrain>();
    For(_random.Range(3.0f, 12.0f), [&] {
      Vec3 way = victim ? victim->Position() - _at : Vec3::Forward();
      _walker->LookAlong(std::atan2(way.x, way.z) * engine::kRadToDeg);
      _walker->Push({0, way.Flat().Length() > 2 ? 1.0f : 0});
      Hold(way.Length() < 25 && std::fmod(_time, 0.5) < 0.4 ? "Fire" : nullptr);
    });
  }

  void Steal() {
    if (engine::Node* vehicle = Nearest<vehicles::VehicleEnterableView>(); vehicle && IsOnFoot()) {
      Vec3 beside = vehicle->Position() - vehicle->Rotation() * Vec3::Right() * 2.2f;
      if (Vec3::Distance(beside, _at) < 150) {
        _walker->PutAt(beside, vehicle->Rotation().Euler().y + 90);
        For(0.3);
        Strike(Key::F);
      }
    }
    for (int legs = _random.Range(2, 12); legs > 0 && Player().IsDriver(); --legs) {
      Key pedal = _random.Chance(0.85f) ? Key::W : Key::S;
      Key other =
          std::array{Key::A, Key::D, Key::LeftShift, Key::Up, Key::H, Key::H}[size_t(_random.Range(0, 6))];
      Send(pedal, true), Send(other, true);
      For(_random.Range(0.2f, 1.0f));
      Send(other, false);
      For(_random.Range(0.5f, 2.5f));
      Send(pedal, false);
    }
    if (_random.Chance(0.6f)) Strike(Key::F);
  }

  void Press() {
    for (int taps = _random.Range(1, 8); taps > 0; --taps) {
      std::vector<engine::Box*> buttons = Buttons();
      if (buttons.empty()) return For(1);
      Tap(*buttons[size_t(_random.Range(0, int(buttons.size())))]);
      For(_random.Range(0.0f, 1.0f));
    }
  }

  void Type() {
    for (int keys = _random.Range(1, 6); keys > 0; --keys)
      Strike(kKeys[_random.Range(0, int(std::size(kKeys)))]);
  }

  void Travel() {
    const auto& places = _walker->City().Plan().places;
    const world::Place& place = places[size_t(_random.Range(0, int(places.size())))];
    Vec2 near = Vec2(place.position.x, place.position.z) +
                Vec2(_random.Range(-4.0f, 4.0f), _random.Range(-4.0f, 4.0f));
    if (!IsOnFoot() || !_walker->City().IsFree(near, 0.6f)) return;
    _walker->PutAt({near.x, std::max(_walker->City().GroundHeight(near), place.position.y) + 0.3f, near.y},
                   place.yaw);
    For(2);
  }

  void Restart() {
    auto money = [] { return GamePlayHandler::Instance->InventoryMachine->GetMoneyAmount(); };
    int before = money();
    For(2);
    bool isSettled = money() == before;
    _run.Restart();
    Arrive();
    if (isSettled && money() != before)
      throw Fault{fmt::format("a restart made {} of his {} money", money(), before)};
  }

  // --- fingers ---

  template <class Unit>
  engine::Node* Nearest() const {
    std::vector<Unit*> units = GameObjects::GetSceneObjects<Unit>();
    std::erase_if(units, [](Unit* unit) { return !unit->IsActive(); });
    auto nearest = std::ranges::min_element(
        units, {}, [&](Unit* unit) { return Vec3::Distance(unit->GetNode().Position(), _at); });
    return nearest == units.end() ? nullptr : &(*nearest)->GetNode();
  }

  // Those that a finger reaches now.
  static std::vector<engine::Box*> Buttons() {
    std::vector<engine::Box*> boxes;
    for (engine::Button* button : GameObjects::GetSceneObjects<engine::Button>()) {
      auto* box = button->GetNode().GetComponent<engine::Box>();
      if (!box || !button->IsActive() || !button->IsInteractable() ||
          std::ranges::count(kLeftAlone, button->GetNode().name))
        continue;
      engine::Box* top = engine::TheUi().BoxAt(box->ScreenRect().Center());
      while (top && top != box) top = top->ParentBox();
      if (top) boxes.push_back(box);
    }
    return boxes;
  }

  void Tap(engine::Box& button) {
    _pressed = button.GetNode().name;
    _finger.Rest(button.ScreenRect().Center());
    For(2 * kFrame);
    _finger.Lift();
    For(kFrame);
  }

  void PutScreensAway() {
    constexpr std::string_view kWaysOn[] = {"Close", "CloseMap", "CloseCamera", "PhoneOff",
                                            "Pay",   "Escape",   "No",          "Continue"};
    for (int i = 0; i < 3; ++i) {
      std::vector<engine::Box*> buttons = Buttons();
      auto way = std::ranges::find_if(
          buttons, [&](engine::Box* box) { return std::ranges::count(kWaysOn, box->GetNode().name) > 0; });
      if (way == buttons.end()) return;
      Tap(**way);
      For(0.4);
    }
  }

  void Hold(const char* element) {
    engine::Node* node = element ? engine::TheUi().FindElement(element) : nullptr;
    node ? _finger.Rest(node->Require<engine::Box>().ScreenRect().Center()) : _finger.Lift();
  }

  static void Send(Key key, bool isDown) {
    using Kind = engine::InputEvent::Kind;
    engine::TheInput().Feed({.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = key});
  }

  void Strike(Key key) {
    _pressed = fmt::format("key {}", engine::NameOf(key));
    Send(key, true);
    For(0.1);
    Send(key, false);
    For(_random.Range(0.1f, 0.8f));
  }

  void LetGo() {
    _walker->LetGo();
    _finger.Lift();
    For(kFrame);
  }

  // --- time, and what must hold in every frame ---

  void For(double seconds, const std::function<void()>& act = nullptr) {
    for (double end = _time + seconds - kFrame / 2; _time < end; _time += kFrame) {
      if (act) act();
      _run.engine.Frames(1);
      Check();
    }
  }

  void Check() {
    if (!_error.empty()) throw Fault{"the log says: " + _error};
    _at = Player().GetPosition();
    if (!std::isfinite(_at.x + _at.y + _at.z)) throw Fault{"his place is no number"};
    if (Player().IsExplorer() && engine::TheClock().TimeScale() > 0) {
      _lastInControl = _time;
      if (_at.y < _walker->City().GroundHeight({_at.x, _at.z}) - kBelowGround)
        throw Fault{"he is under the ground"};
    } else if (_time - _lastInControl > kHelplessFor) {
      if (Buttons().empty()) throw Fault{"he has neither control nor a button"};
      _lastInControl = _time;
    }
  }

  std::string _error;
  engine::log::Listener _listener{[this](engine::log::Level level, std::string_view text) {
    if (level == engine::log::Level::Error && _error.empty()) _error = text;
  }};
  engine::test::GameRun _run;
  engine::test::Finger _finger{_run.engine, 21};
  std::optional<game::test::Walker> _walker;
  engine::Rng _random;
  const bool _tells;
  const std::string _pictures;
  double _time = 0, _lastInControl = 0;
  Vec3 _at;
  std::string _doing, _pressed = "nothing";
};

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  auto number = [&](size_t index, double otherwise) {
    return index < words.size() && std::isdigit(words[index][0]) ? std::stod(words[index]) : otherwise;
  };
  auto folder = std::ranges::find(words, "--pictures");
  std::string pictures = folder != words.end() && ++folder != words.end() ? *folder : "";
  if (!pictures.empty()) std::filesystem::create_directories(pictures);
  engine::log::SetConsoleLevel(engine::log::Level::Error);

  auto seed = uint64_t(number(0, 1));
  Evening evening(seed, std::ranges::count(words, "--tell") > 0, pictures);
  std::string fault;
  try {
    evening.Play(number(1, 10));
  } catch (const Fault& found) {
    fault = found.what;
  } catch (const std::exception& error) {
    fault = error.what();
  }
  fmt::print("evening {}: {} ({})\n", seed, fault.empty() ? "no fault" : fault, evening.Where());
  if (!fault.empty()) evening.TakePicture("fault");
  return !fault.empty();
}
