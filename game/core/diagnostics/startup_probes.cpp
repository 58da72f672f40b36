/*
 * Gathers measurements of the start in memory and logs them together in Dump. EarlyInit resets the
 * shared state and reads the flag files; after it Laps, Note, CountObjects and the content trace
 * add lines or load records. Dump stops the collecting, takes the trace off, then logs the pending
 * lines, a sum for each phase and provider, and the single loads. The resident table is the
 * exception: it goes to a file at once, with a line in the log.
 */
#include "game/core/diagnostics/startup_probes.h"

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <typeinfo>

#include "engine/app/application.h"
#include "engine/audio/clip.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/model.h"
#include "engine/render/texture.h"
#include "engine/scene/scene.h"
#include "game/core/diagnostics/quietly.h"
#include "game/core/diagnostics/startup_timeline.h"

namespace core {
namespace {

struct OpRecord {
  std::string name, provider, phase;
  double startMs = 0, endMs = -1;  // -1 while it is open
  int frame = 0, endFrame = -1;
};

struct State {
  std::vector<std::string> pending;
  std::vector<OpRecord> ops;
  // Positions stay valid when ops grows and moves its records; pointers to them would not.
  std::map<const void*, size_t> openOps;  // positions in ops
  bool countObjects = false, dumpResident = false, dumped = false;
};
State& TheState() {
  static auto* state = new State;
  return *state;
}

bool IsCollecting() { return StartupTimeline::Detailed() && !TheState().dumped; }

bool HasFlag(const char* name) {
  // With the error code, a lookup that fails counts as no flag instead of throwing.
  std::error_code error;
  return std::filesystem::exists(engine::TheApplication().DataFolder() + "/" + name, error);
}

std::string LoadingPriorityName() { return NameOf(engine::TheApplication().performance.loading); }

struct Loaded {  // one live object of the run
  int id;
  std::string type, name;
  size_t size;  // of its own memory, in bytes; not of what it points to
  std::string root, scene, info;
};
// All of them stand alone in memory that `new` has given.
size_t SizeOf(const void* object) { return malloc_usable_size(const_cast<void*>(object)); }
std::string InfoOf(const engine::Asset& asset) {
  auto* clip = dynamic_cast<const engine::AudioClip*>(&asset);
  return clip ? fmt::format("{:.1f}s", clip->Length()) : std::string();
}
// Lists nodes and components scene by scene, then assets, textures and models. Rows outside a
// scene leave the scene field empty, and CountObjects relies on that to tell them apart. Textures
// and models are listed by their uses, without an id, so they get 0.
std::vector<Loaded> AllLoaded() {
  std::vector<Loaded> all;
  for (auto& scene : engine::TheScenes().All()) {
    for (auto& root : scene->Roots()) {
      root->Visit([&](const engine::Node& node) {
        all.push_back({node.ObjectId(), "Node", node.name, SizeOf(&node), root->name, scene->Name(), ""});
        for (auto& owned : node.Components()) {
          const engine::Component& component = *owned;
          // The cast to void* gives the start of the whole object, the address that
          // malloc_usable_size needs; a base class pointer may lie inside it.
          all.push_back({component.ObjectId(), engine::TypeNameOf(typeid(component)), node.name,
                         SizeOf(dynamic_cast<const void*>(&component)), root->name, scene->Name(), ""});
        }
        return true;
      });
    }
  }
  for (engine::Asset* asset : engine::TheContent().Loaded()) {
    all.push_back({asset->ObjectId(), engine::TypeNameOf(typeid(*asset)), asset->Key(),
                   SizeOf(dynamic_cast<const void*>(asset)), "", "", InfoOf(*asset)});
  }
  for (const engine::Texture::Use& picture : engine::Texture::AllUses())
    all.push_back({0, "Texture", fmt::format("{}x{}", picture.width, picture.height), picture.bytes});
  for (const engine::Model::Use& model : engine::Model::AllUses())
    all.push_back(
        {0, "Model", fmt::format("{} triangles, {:.1f} m", model.triangles, model.radius), model.bytes});
  return all;
}

void WriteResident(const std::string& label) {
  auto start = std::chrono::steady_clock::now();
  try {
    constexpr double kMegabyte = 1 << 20;
    // The memory is read before the list is built, so that the list does not count in the figures.
    engine::MemoryUse use = engine::TheApplication().Memory();
    std::string path = engine::TheApplication().DataFolder() + "/startup_resident_" + label + ".tsv";
    std::vector<Loaded> all = AllLoaded();
    std::ofstream file(path, std::ios::binary);
    file << fmt::format("# label={} n={} alloc={:.1f} reserved={:.1f} heap={:.1f} gfx={:.1f} frame={}\n",
                        label, all.size(), double(use.allocated) / kMegabyte,
                        double(use.reserved) / kMegabyte, double(use.heap) / kMegabyte,
                        double(use.graphics) / kMegabyte, engine::TheClock().FrameCount());
    file << "id\ttype\tname\tsize\tcalc\troot\tscene\tinfo\n";
    // A tab or line break inside a name would shift the columns or split the row, so each becomes
    // a space.
    auto plain = [](std::string text) {
      for (char& c : text) c = c == '\t' || c == '\n' || c == '\r' ? ' ' : c;
      return text;
    };
    for (const Loaded& one : all) {
      file << fmt::format("{}\t{}\t{}\t{}\t0\t{}\t{}\t{}\n", one.id, one.type, plain(one.name), one.size,
                          plain(one.root), plain(one.scene), one.info);
    }
    // The stream does not throw by itself: a file that failed to open or to write shows up only
    // here.
    if (!file.flush()) throw engine::IoError(path + " cannot be written.");
    double costMs =
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    engine::log::Info("[StartupResident] label={} n={} costMs={:.1f} -> {}", label, all.size(), costMs, path);
  } catch (const std::exception& error) {
    engine::log::Warning("[StartupResident] failed {}", error.what());
  }
}

}  // namespace

StartupProbes::Laps::Laps(std::string scope)
    : _scope(std::move(scope)), _stopwatch(std::chrono::steady_clock::now()), _isActive(true) {
  // Room for 80 laps up front, so that growing the list does not add to the times until then.
  _items.reserve(80);
}
double StartupProbes::Laps::Now() const {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - _stopwatch).count();
}
void StartupProbes::Laps::Lap(std::string_view name) {
  if (!_isActive) return;
  double now = Now();
  // Stores the time since the previous lap: calls at 10 ms and 25 ms give 10 and 15.
  _items.emplace_back(name, now - std::exchange(_last, now));
}
// Sorts the laps slowest first and packs them into numbered lines. The total also covers the time
// after the last lap. The laps stay in the list, so a second call notes them again.
void StartupProbes::Laps::Flush() {
  if (!_isActive || !IsCollecting()) return;
  Quietly([&] {
    double total = Now();
    std::stable_sort(_items.begin(), _items.end(), [](auto& a, auto& b) { return a.second > b.second; });
    int part = 0;
    std::string line;
    for (auto& [name, ms] : _items) {
      if (line.empty()) {
        line = fmt::format("[StartupLaps] scope={} part={} total={:.1f} n={} |", _scope, part++, total,
                           _items.size());
      }
      line += fmt::format(" {}={:.1f}", name, ms);
      // A line ends after the lap that takes it past 700 characters; the emptied line makes the
      // next lap write a new header with the next part number.
      if (line.size() > 700) TheState().pending.push_back(std::exchange(line, {}));
    }
    if (!line.empty()) TheState().pending.push_back(line);
  });
}

void StartupProbes::EarlyInit() {
  // Also drops every note taken so far, so this has to come before the first of them.
  TheState() = {};
  if (!StartupTimeline::Detailed()) return;
  TheState().countObjects = HasFlag(ObjectCountFlag);
  TheState().dumpResident = HasFlag(ResidentFlag);
  engine::log::Debug("[StartupProbes] early bgPrio={} t={:.2f} objects={}", LoadingPriorityName(),
                     engine::TheClock().RealTime(), TheState().countObjects ? "True" : "False");
}

StartupProbes::Laps StartupProbes::BeginLaps(std::string scope) {
  return StartupTimeline::Detailed() ? Laps(std::move(scope)) : Laps();
}

void StartupProbes::Note(std::string line) {
  if (IsCollecting()) TheState().pending.push_back(std::move(line));
}

void StartupProbes::EnableOpTrace() {
  if (!IsCollecting() || engine::TheContent().trace) return;
  engine::TheContent().trace = [](const void* operation, const std::string& key, const std::string& kind,
                                  bool ended) {
    State& s = TheState();
    int frame = engine::TheClock().FrameCount();
    if (!ended) {
      // Taken before push_back, the size is the position that the new record will get.
      s.openOps[operation] = s.ops.size();
      s.ops.push_back({key, kind.empty() ? "?" : kind, StartupTimeline::LastMark(), StartupTimeline::NowMs(),
                       -1, frame, -1});
    } else if (auto open = s.openOps.find(operation); open != s.openOps.end()) {
      s.ops[open->second].endMs = StartupTimeline::NowMs();
      s.ops[open->second].endFrame = frame;
      s.openOps.erase(open);
    }
  };
}

void StartupProbes::CountObjects(const std::string& label) {
  if (!IsCollecting()) return;
  if (TheState().dumpResident) WriteResident(label);
  if (!TheState().countObjects) return;
  Quietly([&] {
    auto start = std::chrono::steady_clock::now();
    std::vector<Loaded> all = AllLoaded();
    auto nodes = std::count_if(all.begin(), all.end(), [](const Loaded& one) { return one.type == "Node"; });
    auto assets = std::count_if(all.begin(), all.end(), [](const Loaded& one) { return one.scene.empty(); });
    double costMs =
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    // Components are what remains: 100 rows with 20 outside scenes and 30 nodes leave 50. Textures
    // and models count as assets.
    Note(fmt::format(
        "[StartupObjects] label={} assets={} nodes={} components={} all={} costMs={:.1f} bgPrio={}", label,
        assets, nodes, int64_t(all.size()) - assets - nodes, all.size(), costMs, LoadingPriorityName()));
  });
}

void StartupProbes::Dump() {
  State& s = TheState();
  if (!IsCollecting()) return;
  // Set before the lines are written, so that Note adds nothing to pending during the loop. The
  // trace does not look at this flag and is taken off separately.
  s.dumped = true;
  Quietly([&] {
    engine::TheContent().trace = nullptr;
    for (const std::string& line : s.pending) engine::log::Debug("{}", line);

    struct Sum {
      int count = 0;
      double ms = 0, first = 0, last = 0;
    };
    std::map<std::string, Sum> sums;
    std::string text;
    auto write = [&] {
      if (!text.empty()) engine::log::Debug("[StartupOps] {}", std::exchange(text, {}));
    };
    for (const OpRecord& op : s.ops) {
      // A load that is still open counts with no length.
      double end = op.endMs < 0 ? op.startMs : op.endMs;
      Sum& sum = sums[op.phase + "/" + op.provider];
      // The first load sets the bounds; a minimum taken with the initial 0 would stay 0.
      sum.first = sum.count ? std::min(sum.first, op.startMs) : op.startMs;
      sum.last = sum.count ? std::max(sum.last, end) : end;
      // Lengths add up even where loads overlap: 0 to 10 ms and 5 to 15 ms give 20, while first
      // and last span 15.
      sum.ms += end - op.startMs;
      ++sum.count;
    }
    for (auto& [key, sum] : sums) {
      engine::log::Debug("[StartupBundleSum] key={} n={} sumMs={:.1f} firstMs={:.1f} lastMs={:.1f} kb=0", key,
                         sum.count, sum.ms, sum.first, sum.last);
    }
    for (const OpRecord& op : s.ops) {
      text +=
          fmt::format("{},{},{:.1f},{},{},{},0,{};", op.phase, op.provider, op.startMs,
                      op.endMs < 0 ? "-1" : fmt::format("{:.1f}", op.endMs), op.frame, op.endFrame, op.name);
      if (text.size() > 800) write();
    }
    write();
  });
  // Outside Quietly, so the records go even when logging throws.
  s.pending.clear();
  s.ops.clear();
  s.openOps.clear();
}

}  // namespace core
