#include "game/core/text/ln.h"

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "game/core/text/localisation.h"

namespace core {

std::string Ln::Get(WordIDs word) { return Localisation::Current().GetWord(word); }
std::string Ln::Get(const std::string& key) { return Localisation::Current().GetWord(key); }

std::string Ln::Fill(const std::string& text, std::initializer_list<FormatValue> values) {
  try {
    return Format(text, values, "N0");
  } catch (const engine::FormatError& error) {
    engine::log::Warning("[Words] {}", error.what());
    return text;
  }
}

}  // namespace core
