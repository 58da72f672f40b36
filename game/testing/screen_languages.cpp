/*
 * Puts the labels on the screen into one supported language after another, audits the screen each
 * time and returns the faults at places where English has none. Translator looks for a text as a
 * whole first, then as a filled template, then piece by piece. AuditLanguages collects the labels
 * once; for each language it swaps their texts, lets a frame pass for the layout, audits and puts
 * the English back. The screen must therefore show English when it starts.
 */
#include "game/testing/screen_languages.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <optional>
#include <set>

#include "engine/scene/node.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "game/core/text/csv_loader.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/screen_audit.h"

namespace game::test {
namespace {

using core::SupportedLanguages;

// Falls back to the first translation when the language is missing, so a record needs at least
// one. The reference points into the record.
const std::string& In(const core::WordRecord& record, SupportedLanguages language) {
  for (const core::Translation& translation : record.translations) {
    if (translation.language == language) return translation.word;
  }
  return record.translations.front().word;
}

// "Level {0}" is "Level " and "", with {0} between them.
struct Template {
  const core::WordRecord* record;
  std::vector<std::string> parts;
  std::vector<std::string> places;  // "{0}", as they come
  size_t length = 0;                // of the parts

  // There is always one part more than there are places, and a part may be empty: "Level {0} of
  // {1}" gives "Level ", " of " and "", with a length of 10. A brace that is never closed stays in
  // the last part as plain text.
  Template(const core::WordRecord& of, const std::string& text) : record(&of) {
    size_t from = 0;
    for (size_t open; (open = text.find('{', from)) != std::string::npos;) {
      const size_t close = text.find('}', open);
      if (close == std::string::npos) break;
      parts.push_back(text.substr(from, open - from));
      places.push_back(text.substr(open, close - open + 1));
      from = close + 1;
    }
    parts.push_back(text.substr(from));
    for (const std::string& part : parts) length += part.size();
  }

  // What stands in its places.
  std::optional<std::vector<std::string>> Match(const std::string& text) const {
    // The length test keeps start and end from sharing letters: "aba" must not match "ab{0}ba",
    // whose parts need 4.
    if (text.size() < length || !text.starts_with(parts.front()) || !text.ends_with(parts.back())) return {};
    std::vector<std::string> values;
    size_t at = parts.front().size();
    for (size_t i = 1; i < parts.size(); ++i) {
      const bool isLast = i + 1 == parts.size();
      // Middle parts are taken where they first occur, the last one at the very end of the text. A
      // middle part may reach into that end, which next < at catches.
      const size_t next = isLast ? text.size() - parts.back().size() : text.find(parts[i], at);
      if (next == std::string::npos || next < at) return {};
      values.push_back(text.substr(at, next - at));
      at = next + parts[i].size();
    }
    return values;
  }
};

class Translator {
 public:
  Translator() : _table(core::CSVLoader::LoadJson()) {
    for (const core::WordRecord& record : _table->allText) {
      const std::string& english = In(record, SupportedLanguages::English);
      if (english.empty() || record.ID.starts_with("language_")) continue;
      _words.emplace(english, &record);
      // A template with no more than two bytes of its own, such as "{0}/{1}", would match too many
      // texts.
      if (Template made(record, english); !made.places.empty() && made.length > 2)
        _templates.push_back(std::move(made));
    }
    // Fill takes the first match, so the template with the most text of its own has to come first.
    std::ranges::sort(_templates, std::greater(), &Template::length);
  }

  // Of several words that are alike in English the shortest one: what it finds is a fault whichever it is.
  std::string To(SupportedLanguages language, const std::string& text) const {
    auto [word, end] = _words.equal_range(text);
    if (word != end) {
      std::string shortest = In(*word->second, language);
      while (++word != end) shortest = std::min(shortest, In(*word->second, language), Shorter);
      return shortest;
    }
    if (const std::string filled = Fill(language, text); !filled.empty()) return filled;
    // Cuts at the first separator found and translates both sides anew. A piece that nothing
    // knows, such as the 12 in "Ammo: 12", stays as it is.
    for (const char* between : {"\n", " · ", ": "}) {
      const size_t at = text.find(between);
      if (at != std::string::npos)
        return To(language, text.substr(0, at)) + between +
               To(language, text.substr(at + std::string_view(between).size()));
    }
    return text;
  }

 private:
  std::string Fill(SupportedLanguages language, const std::string& text) const {
    for (const Template& known : _templates) {
      const auto values = known.Match(text);
      if (!values) continue;
      std::string filled = In(*known.record, language);
      for (size_t i = 0; i < values->size(); ++i) {
        // Places are looked up by name because a translation may order them differently; the value
        // of one that it lacks is dropped.
        if (const size_t place = filled.find(known.places[i]); place != std::string::npos)
          filled.replace(place, known.places[i].size(), To(language, (*values)[i]));
      }
      return filled;
    }
    return {};
  }

  static bool Shorter(const std::string& one, const std::string& other) { return one.size() < other.size(); }
  // Keeps the records alive that the pointers in _words and _templates lead to.
  std::shared_ptr<core::WordTable> _table;
  std::multimap<std::string, const core::WordRecord*> _words;
  std::vector<Template> _templates;
};

// Texts differ between languages: only the place of a fault tells whether it is known.
std::string PlaceOf(const std::string& fault) { return fault.substr(0, fault.find(' ')); }

}  // namespace

std::vector<std::string> AuditLanguages(engine::test::GameRun& run) {
  constexpr double kMoment = 0.001;  // s; enough for a layout
  static const Translator translator;
  std::set<std::string> known;
  for (const std::string& fault : AuditScreen()) known.insert(PlaceOf(fault));
  std::vector<std::pair<engine::Ref<engine::Label>, std::string>> texts;
  for (auto* label : scene::GameObjects::GetSceneObjects<engine::Label>()) {
    if (!label->Text().empty()) texts.emplace_back(label, label->Text());
  }
  std::vector<std::string> faults;
  for (const auto& [number, name] : NamesOf(SupportedLanguages()).All()) {
    const auto language = SupportedLanguages(number);
    if (language == SupportedLanguages::English) continue;
    std::vector<std::pair<engine::Ref<engine::Label>, std::string>> changed;
    for (auto& [label, english] : texts) {
      if (!label || label->Text() != english) continue;  // it counts, or it has gone
      label->SetText(translator.To(language, english));
      changed.emplace_back(label, english);
    }
    run.engine.Frames(1, kMoment);
    for (const std::string& fault : AuditScreen()) {
      if (!known.contains(PlaceOf(fault))) faults.push_back("[" + name + "] " + fault);
    }
    for (auto& [label, english] : changed) {
      // A label whose text has changed in the meantime keeps the new one.
      if (label && label->Text() == translator.To(language, english)) label->SetText(english);
    }
  }
  run.engine.Frames(1, kMoment);
  return faults;
}

int TellFaults(engine::test::GameRun& run, const std::string& screen) {
  std::vector<std::string> faults = AuditScreen();
  std::ranges::copy(AuditLanguages(run), std::back_inserter(faults));
  for (const std::string& fault : faults) fmt::print("{}: {}\n", screen, fault);
  std::fflush(stdout);
  return int(faults.size());
}

}  // namespace game::test
