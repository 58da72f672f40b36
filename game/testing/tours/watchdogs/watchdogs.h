#pragma once
// What must hold all evening, whatever the player does. Each watchdog looks after every frame and throws a Fault.

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/object.h"
#include "game/testing/tours/diary.h"
#include "game/testing/tours/watchdogs/causes.h"

namespace engine {
class Box;
class Node;
}  // namespace engine
namespace world {
class CityView;
}

namespace game::test::tours {

struct Fault {
  std::string what;
};

class Watchdog : public engine::Tracked {
 public:
  explicit Watchdog(Diary& diary) : diary(diary) {}
  virtual ~Watchdog() = default;
  virtual void Look() = 0;

 protected:
  bool Every(double seconds) const;  // true in one frame of so many seconds: for what is dear to look at
  // Throws when this has been so at each look for so long. `since` is the caller's to keep.
  void Bear(bool isSo, std::optional<double>& since, double seconds, const std::string& what) const;

  Diary& diary;
};

// No error in the log, nor a flood of lines that hides the next one.
class LogWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  std::string _error, _latest;
  int _lines = 0;  // lately
  engine::log::Listener _listener{[this](engine::log::Level level, std::string_view text) {
    ++_lines, _latest = text;
    if (text.ends_with("Unable to save screenshot: nothing is drawn")) return;  // so he has no camera either
    if (level == engine::log::Level::Error && _error.empty()) _error = text;
  }};
};

// Every position is a number; the player is above the ground and within the world.
class PlaceWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  engine::Ref<world::CityView> _city;
};

// He has control, or a button that leads on, and that one does.
class ControlWatch : public Watchdog {
 public:
  static constexpr double kHelplessFor = 30, kScreensFor = 150;  // seconds
  using Watchdog::Watchdog;
  void Look() override;

 private:
  // Of a button that should have led on: it is still there, the screen says the same, and he has no control.
  struct Vain {
    engine::Ref<engine::Node> button;
    double since = 0;
    size_t texts = 0;
    int presses = 0;
  };
  void Follow(engine::Box& way);
  void OnPressed(engine::Node& button);

  std::optional<double> _helpless, _amongScreens;
  std::vector<engine::Ref<engine::Node>> _followed;
  std::vector<Vain> _vain;
};

// No pause, slow time, black screen, locked control, mark on the map or job outlives its cause.
class LeftoverWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  std::optional<double> _paused, _slow, _black, _marked, _employed;
  bool _isCovered = false;                                    // the world, when he last looked
  std::map<std::string_view, std::optional<double>> _locked;  // by what each lock says
};

// Whatever has come to show or to sound with something that he did goes when that is over.
class AftermathWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  struct Newcomer {
    engine::Ref<engine::Node> node;
    engine::Vec3 place;
    Causes causes;       // that went on when it came
    double leftFor = 0;  // seconds since none of them does any more
    bool isShown = false;
  };
  void LookForStrays(const Causes& causes);

  engine::Ref<engine::Tracked> _scene;
  std::unordered_map<const engine::Node*, Newcomer> _shown;
  bool _hasBegun = false;  // he has had control in this scene
};

// What his display has always shown on a quiet walk does not vanish for good.
class DisplayWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  engine::Ref<engine::Tracked> _scene;
  std::map<std::string, std::optional<double>> _pieces;  // by path: missing since
  int _quietLooks = 0;
};

// Money and tokens change only in trades and as the game announces. No trade makes money from nothing, and what he has
// had for two seconds is saved.
class PurseWatch : public Watchdog {
 public:
  using Watchdog::Watchdog;
  void Look() override;

 private:
  // Of one currency, in this frame.
  struct Flow {
    int held = 0;  // in the frame before
    int traded = 0, announced = 0;
    bool Explains(int now) const;
    void Check(int now, const char* what);
  };
  void Listen();
  void CheckGoods(const Belongings& now);
  void CheckSave() const;

  engine::Ref<engine::Tracked> _start, _scene;  // to which he listens
  Flow _money, _tokens;
  Belongings _before;       // what he had in the frame before
  bool _hasTraded = false;  // in this frame
  int _asked = 0;           // by the story, in the frame before
};

// Nodes, bodies, listeners and memory do not keep growing: neither within a scene nor from one to the next.
class GrowthWatch : public Watchdog {
 public:
  // Pools fill and districts differ, so it goes by the least that it has seen in each stretch of so many seconds.
  explicit GrowthWatch(Diary& diary, double stretch = 240) : Watchdog(diary), _stretch(stretch) {}
  using Counts = std::map<std::string, int>;  // of each thing alone: "objects called Coin"
  void Look() override;
  // Each of the last so many by this factor.
  static bool KeepsGrowing(const std::vector<int>& series, double rise, size_t rises = 5);

 private:
  static std::string Growth(const std::vector<Sizes>& series);
  static std::string SlowGrowth(const std::vector<Counts>& series, size_t rises);
  void CheckScene();
  void LookAtMenu();

  const double _stretch;
  engine::Ref<engine::Tracked> _program, _scene;
  int _looksAtMenu = 0;          // since he has come there
  std::vector<Counts> _returns;  // to the menu, since the start of the program
  double _arrival = 0;
  std::vector<Sizes> _stretches, _arrivals;
  std::vector<Counts> _details;   // of the stretches
  std::vector<int> _spareMemory;  // megabytes, in each look of this stretch
  bool _isSuspicious = false;     // in the last stretch
};

std::vector<std::unique_ptr<Watchdog>> AllWatchdogs(Diary& diary);

}  // namespace game::test::tours
