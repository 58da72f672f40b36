#pragma once
// What the debug panel offers. Each thing is one line of a page's table, so a new one is one line:
//
//   page.tools.push_back({"Add money", {"500"}, [](const Typed& typed) { Money().Add(typed.Whole(0)); }});
//
// This folder is built only with DEBUG_TOOLS (CMakePresets.json); nothing outside knows of it.

#include <functional>
#include <string>
#include <vector>

namespace core {
class ProviderContainer;
}
namespace scene {
class GamePlayHandler;
}

namespace debug {

// What stands in a tool's fields. Asking for a number where there is none, or none that the tool can bear, ends it.
class Typed {
 public:
  explicit Typed(std::vector<std::string> texts) : _texts(std::move(texts)) {}
  const std::string& Text(size_t index) const { return _texts.at(index); }
  float Number(size_t index, float least = 0, float most = 10'000) const;
  int Whole(size_t index, int least = 0, int most = 1'000'000) const;

 private:
  std::vector<std::string> _texts;
};

struct Tool {
  std::string name;
  std::vector<std::string> fields;  // what stands in them at first
  std::function<void(const Typed&)> run;
  bool isThere = true;                   // grey without what it needs
  std::function<std::string()> shown{};  // its first field shows this, read anew
};
struct Switch {
  std::string name;
  std::function<bool()> get;
  std::function<void(bool)> set;
};
struct Level {
  std::string name;
  float least = 0, most = 1;  // of the slider
  std::function<float()> get;
  std::function<void(float)> set;
  float divider = 1;  // the slider has whole numbers, so many times as large
};

struct Page {
  const char* name;
  std::vector<Switch> switches;
  std::vector<Level> levels;
  std::vector<Tool> tools;
  std::function<std::string()> text;  // figures, read anew
};

scene::GamePlayHandler& Game();
core::ProviderContainer& Services();
void Say(const std::string& message, float seconds = 2);  // on the panel

void ToNextLevel();  // of the starter pass, and to new quests

Page PlayerPage();
Page ProgressPage();
Page WorldPage();
Page FiguresPage();
Page TestersPage();
Page MarkersPage();

// The testers' tables.
void AddServiceTesters(std::vector<Tool>& tools);
void AddPrinters(std::vector<Tool>& tools);
void AddScreenTesters(std::vector<Tool>& tools);
void AddPeopleTesters(std::vector<Tool>& tools);
std::vector<Switch> DevelopmentSwitches();

}  // namespace debug
