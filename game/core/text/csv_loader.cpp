#include "game/core/text/csv_loader.h"

#include <optional>

#include "engine/async/task.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"

namespace core {
namespace {

constexpr const char* kTable = "words/LocalizationFile.json";

std::optional<engine::Task<std::shared_ptr<WordTable>>> preloadedJson;

std::optional<std::string> ReadTable() {
  try {
    return engine::TheContent().ReadText(kTable);
  } catch (const engine::IoError&) {
    return std::nullopt;
  }
}

std::shared_ptr<WordTable> Parse(const std::string& text) {
  auto table = std::make_shared<WordTable>();
  engine::Archive::Read(engine::Json::Parse(text), *table);
  return table;
}

}  // namespace

void Translation::Fields(engine::Archive& a) { a("language", language)("word", word); }
void WordRecord::Fields(engine::Archive& a) { a("ID", ID)("enumID", enumID)("translations", translations); }
void WordTable::Fields(engine::Archive& a) { a("allText", allText); }

void CSVLoader::PreloadJson() {
  std::optional<std::string> text = ReadTable();
  if (text) preloadedJson = engine::OnWorker([text = std::move(*text)] { return Parse(text); });
}

std::shared_ptr<WordTable> CSVLoader::LoadJson() {
  if (auto taken = std::exchange(preloadedJson, std::nullopt)) {
    try {
      if (auto table = taken->Wait()) return table;
    } catch (const std::exception&) {
      // Read it again below: the caller gets the error.
    }
  }
  std::optional<std::string> text = ReadTable();
  if (text) return Parse(*text);
  engine::log::Warning("[Content] {} cannot be read: words show as their identifiers.", kTable);
  return std::make_shared<WordTable>();
}

}  // namespace core
