#include "game/testing/tours/diary.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "engine/testing/test_engine.h"

namespace game::test::tours {

std::string Tell(const Deeds& deeds) {
  std::string text;
  for (size_t i = 0; i < deeds.size(); ++i) {
    if (deeds[i] > 0)
      text += fmt::format("{}{} {}", text.empty() ? "" : ", ", deeds[i], engine::NameOf(Deed(i)));
  }
  return text;
}

std::string Ledger::Loss(const Belongings& found) const {
  if (_written == 0) return "";
  const std::span recent(_frames.data(), std::min(_written, _frames.size()));
  for (const auto& [name, field] : {std::pair("money", &Belongings::money),
                                    {"tokens", &Belongings::tokens},
                                    {"things", &Belongings::things},
                                    {"missions won", &Belongings::missionsWon},
                                    {"experience", &Belongings::experience},
                                    {"stars", &Belongings::stars},
                                    {"cartridges", &Belongings::cartridges}}) {
    if (found.*field >= std::ranges::min(recent, {}, field).*field) continue;
    return fmt::format("{} {} in place of {}", found.*field, name, Last().*field);
  }
  return "";
}

double Diary::Seconds() const { return frames * engine::test::TestEngine::kFrame; }

std::string Diary::Where() const {
  return fmt::format("{:.1f} s, {} at {:.1f} {:.1f} {:.1f}, last pressed {}", Seconds(), errand.Get(),
                     place.x, place.y, place.z, pressed.Get());
}

}  // namespace game::test::tours
