// Does whoever spoils something in content/ hear of it?
//   content_faults                 what is wrong with the content as it is
//   content_faults names           every reference names nothing: which faults pass unseen?
//   content_faults prices [JSON]   every price is -5 or JSON, such as '"x"': the same
#include <fmt/core.h>

#include <algorithm>
#include <filesystem>
#include <functional>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;
using engine::TheContent;

// Added to a name so that it names nothing: pico becomes pico_gone. Walk tells a spoiled name from
// a spoiled price by this ending.
constexpr const char* kGone = "_gone";

struct Fault {
  std::string file, place, named;  // such as shop/entries.json, entries/pico.price, and what it names now
};

// With only unset, Walk spoils every value that spoil accepts; with it set, just the one at that
// file and place. FindUnseen takes its Spoiler by value, so each run starts with no faults.
struct Spoiler {
  std::function<bool(const std::string& name, Json& value)> spoil;  // true when it did
  const Fault* only = nullptr;
  std::string file;
  std::vector<Fault> faults;

  void Walk(const std::string& where, const std::string& name, Json& value) {
    if (value.IsMap()) {
      for (auto& [member, inner] : value.Members()) {
        // An end keeps the name of its range, as list items keep that of their list. In price:
        // {min: 1, max: 2} both numbers reach spoil as price, though their places end in
        // .price.min and .price.max.
        const bool isEnd = member == "min" || member == "max";  // of a range
        Walk(where + '.' + member, isEnd ? name : member, inner);
      }
    } else if (value.IsList()) {
      int i = 0;
      for (Json& item : value.Items()) Walk(where + '[' + std::to_string(i++) + ']', name, item);
    } else if ((!only || (only->file == file && only->place == where)) && spoil(name, value)) {
      // The value is already replaced here, so its text is the new name.
      faults.push_back({file, where, value.AsText().ends_with(kGone) ? value.AsText() : ""});
    }
  }

  // Needs a running engine, whose content it copies; only the copy is written to.
  void SpoilAll(const fs::path& folder) {
    fs::copy(TheContent().Folder(), folder, fs::copy_options::recursive);
    for (auto& each : fs::recursive_directory_iterator(folder)) {
      file = each.path().lexically_relative(folder).string();
      if (each.path().extension() != ".json" || (only && only->file != file)) continue;
      Json json = Json::Parse(engine::test::ReadFile(each.path()));
      if (!json.IsMap()) continue;
      for (auto& [type, assets] : json.Members()) {
        if (!assets.IsMap() || !engine::AssetTypes::Find(type)) continue;
        for (auto& [key, fields] : assets.Members()) Walk(key, "", fields);
      }
      engine::test::WriteFile(each.path(), json.Write(1));
    }
  }
};

// Those that nobody hears of.
std::vector<Fault> FindUnseen(Spoiler spoiler) {
  // Declared before the engines, so that the folder outlives the one that reads from it.
  const engine::test::TempFolder folder;
  {
    // This engine has the sound content, against which spoil looks names up. It must be gone
    // before the next one starts on the spoiled copy.
    const engine::test::TestEngine engine;
    spoiler.SpoilAll(folder / "content");
  }
  const engine::test::TestEngine engine(
      [&](engine::EngineOptions& options) { options.contentFolder = folder / "content"; });
  const std::vector<std::string> problems = TheContent().CheckAll();
  std::erase_if(spoiler.faults, [&](const Fault& fault) {
    return std::ranges::any_of(problems, [&](const std::string& problem) {
      // A complaint counts when it gives the exact place, or when it is about the same file and
      // mentions the spoiled name anywhere. A price has no such name, so only its place will do.
      return problem.starts_with(fault.file + ": " + fault.place + ": ") ||
             (!fault.named.empty() && problem.starts_with(fault.file) &&
              problem.find(fault.named) != std::string::npos);
    });
  });
  return spoiler.faults;
}

}  // namespace

int main(int count, char** arguments) {
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  const std::string what = count > 1 ? arguments[1] : "";
  if (what.empty()) {
    const engine::test::TestEngine engine;
    const std::vector<std::string> problems = TheContent().CheckAll();
    for (const std::string& problem : problems) fmt::print("{}\n", problem);
    return !problems.empty();
  }
  const Json price = Json::Parse(count > 2 ? arguments[2] : "-5");
  Spoiler spoiler;
  spoiler.spoil = [&](const std::string& name, Json& value) {
    if (what == "prices") {
      // Without its first letter, so that both price and fullPrice match.
      const bool isPrice = name.find("rice") != std::string::npos || name.find("Cost") != std::string::npos;
      if (!isPrice || !value.IsNumber()) return false;
      value = price;
      return true;
    }
    const std::string text = value.AsText();
    const bool isName = text.size() > 1 && text[0] != '#' && TheContent().HasContent(text) &&
                        !fs::is_directory(TheContent().Folder() + "/" + text);
    if (!isName) return false;
    value = Json(text + kGone);
    return true;
  };
  int unseen = 0;
  // One fault can hide another: an entry that is left out is looked at no further.
  for (const Fault& fault : FindUnseen(spoiler)) {
    // The first run spoiled everything at once; now this fault stands alone in fresh content, and
    // an empty result means that it was heard of after all.
    spoiler.only = &fault;
    if (FindUnseen(spoiler).empty()) continue;
    ++unseen;
    fmt::print("{}: {}\n", fault.file, fault.place);
  }
  fmt::print("{} pass unseen\n", unseen);
  return unseen > 0;
}
