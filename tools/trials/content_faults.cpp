// Does whoever spoils something in content/ hear of it?
//   content_faults          what is wrong with the content as it is
//   content_faults names    every reference names nothing: which faults pass unseen?
//   content_faults prices   every price is negative: the same
#include <fmt/core.h>

#include <filesystem>
#include <set>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"

namespace {

using engine::Json;

struct Spoiler {
  std::function<bool(const std::string& name, Json& value)> spoil;  // true when it did
  std::string file, named;
  std::vector<std::pair<std::string, std::string>> places;  // where it stands, and what it says now

  void Walk(const std::string& where, const std::string& name, Json& value) {
    if (value.IsMap()) {
      for (auto& [member, inner] : value.Members()) Walk(where + '.' + member, member, inner);
    } else if (value.IsList()) {
      int i = 0;
      for (Json& item : value.Items()) Walk(where + '[' + std::to_string(i++) + ']', name, item);
    } else if (spoil(name, value)) {
      places.emplace_back(file + ": " + where + ": ", named);
    }
  }
};

}  // namespace

int main(int count, char** arguments) {
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  const std::string what = count > 1 ? arguments[1] : "";
  namespace fs = std::filesystem;
  engine::test::TempFolder folder;
  std::vector<std::pair<std::string, std::string>> places;
  {
    engine::test::TestEngine engine;
    engine::Content& content = engine::TheContent();
    if (what.empty()) {
      for (const std::string& problem : content.CheckAll()) fmt::print("{}\n", problem);
      return 0;
    }
    Spoiler spoiler;
    spoiler.spoil = [&](const std::string& name, Json& value) {
      if (what == "prices") {
        const bool isPrice = name.find("rice") != std::string::npos || name.find("Cost") != std::string::npos;
        if (!isPrice || !value.IsNumber()) return false;
        value = Json(-5);
        return true;
      }
      if (!value.IsText() || value.AsText().size() < 2 || value.AsText()[0] == '#' ||
          !content.HasContent(value.AsText()))
        return false;
      value = Json(value.AsText() + "_gone");
      spoiler.named = value.AsText();
      return true;
    };
    fs::copy(content.Folder(), folder / "content", fs::copy_options::recursive);
    for (auto& each : fs::recursive_directory_iterator(folder / "content")) {
      if (each.path().extension() != ".json") continue;
      spoiler.file = each.path().lexically_relative(folder / "content").string();
      Json json = Json::Parse(engine::test::ReadFile(each.path()));
      if (!json.IsMap()) continue;
      for (auto& [type, assets] : json.Members()) {
        if (!assets.IsMap() || !engine::AssetTypes::Find(type)) continue;
        for (auto& [key, fields] : assets.Members()) spoiler.Walk(key, "", fields);
      }
      engine::test::WriteFile(each.path(), json.Write(1));
    }
    places = spoiler.places;
  }
  engine::test::TestEngine engine(
      [&](engine::EngineOptions& options) { options.contentFolder = folder / "content"; });
  const auto problems = engine::TheContent().CheckAll();
  int unseen = 0;
  for (const auto& [place, named] : places) {
    const std::string file = place.substr(0, place.find(':'));
    auto tells = [&](const std::string& problem) {
      return problem.starts_with(place) ||
             (!named.empty() && problem.starts_with(file) && problem.find(named) != std::string::npos);
    };
    if (std::ranges::any_of(problems, tells)) continue;
    ++unseen;
    fmt::print("{}\n", place);
  }
  fmt::print("{} of {} pass unseen\n", unseen, places.size());
  return 0;
}
