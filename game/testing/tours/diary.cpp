/*
 * Puts the diary into words and judges whether what a player finds at his next start fits what he
 * had before. Loss, Surplus and Mixture compare the found belongings with the records that Recent
 * returns, and give an empty text when nothing is wrong or nothing has been written yet. The two
 * tables of members say which amounts they look at.
 */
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

namespace {

struct Entry {
  const char* name;
  int Belongings::* amount;
  // Surplus tests just the entries marked so; Loss tests them all.
  bool isLeftByTrades = false;
};
constexpr Entry kEntries[] = {{"money", &Belongings::money},
                              {"tokens", &Belongings::tokens},
                              {"things", &Belongings::things},
                              {"missions won", &Belongings::missionsWon},
                              {"experience", &Belongings::experience},
                              {"stars", &Belongings::stars},
                              {"cartridges", &Belongings::cartridges},
                              {"of his profile's experience", &Belongings::level},
                              {"skins and skin coins", &Belongings::skins, true},
                              {"tokens and upgrades", &Belongings::upgrades, true},
                              {"boxes and outfits of bosses", &Belongings::prizes, true},
                              {"money and things", &Belongings::wealth, true}};
// What trades change.
constexpr Entry kTraded[] = {
    {"money", &Belongings::money},       {"tokens", &Belongings::tokens},
    {"things", &Belongings::things},     {"skins and skin coins", &Belongings::skins},
    {"upgrades", &Belongings::upgrades}, {"prizes", &Belongings::prizes},
    {"marks", &Belongings::marks},       {"worth", &Belongings::wealth},
    {"claims", &Belongings::claims}};

}  // namespace

std::span<const Belongings> Ledger::Recent() const {
  // After 30 records these are the first 30, after 250 all 100. Once the ring is full they aren't
  // in order of time, which the tests don't need.
  return std::span(_frames).first(std::min(_written, _frames.size()));
}

std::string Ledger::Loss(const Belongings& found) const {
  const std::span recent = Recent();
  for (const Entry& entry : kEntries) {
    // With 50, 80 and then 70 on record, 50 passes, as it is no less than the lowest, and 49 gives
    // "49 money in place of 70".
    if (recent.empty() || found.*entry.amount >= std::ranges::min(recent, {}, entry.amount).*entry.amount)
      continue;
    return fmt::format("{} {} in place of {}", found.*entry.amount, entry.name, Last().*entry.amount);
  }
  return "";
}

std::string Ledger::Surplus(const Belongings& found) const {
  const std::span recent = Recent();
  for (const Entry& entry : kEntries) {
    // The mirror of Loss: with the same three records 80 passes and 81 doesn't.
    if (!entry.isLeftByTrades || recent.empty() ||
        found.*entry.amount <= std::ranges::max(recent, {}, entry.amount).*entry.amount)
      continue;
    return fmt::format("{} {} in place of {}", found.*entry.amount, entry.name, Last().*entry.amount);
  }
  return "";
}

std::string Ledger::Mixture(const Belongings& found) const {
  const std::span recent = Recent();
  // All the amounts must come from one record. After 100 money with 1 thing and 60 money with 2
  // things, finding 100 money with 2 things is within the bounds of each amount, yet matches
  // neither record.
  auto isAsFound = [&](const Belongings& once) {
    return std::ranges::all_of(kTraded,
                               [&](const Entry& entry) { return once.*entry.amount == found.*entry.amount; });
  };
  if (_goesOn || recent.empty() || std::ranges::any_of(recent, isAsFound)) return "";
  std::string text;
  for (const Entry& entry : kTraded) {
    text += fmt::format("{}{} {}", text.empty() ? "" : ", ", found.*entry.amount, entry.name);
    // The comparison is with the newest record, which needn't be the nearest match.
    if (const int last = Last().*entry.amount; last != found.*entry.amount)
      text += fmt::format(" (and not {})", last);
  }
  return text;
}

// Counted in frames, so it doesn't depend on how long they take to run.
double Diary::Seconds() const { return frames * engine::test::TestEngine::kFrame; }

std::string Diary::Where() const {
  return fmt::format("{:.1f} s, {} at {:.1f} {:.1f} {:.1f}, last pressed {}", Seconds(), errand.Get(),
                     place.x, place.y, place.z, pressed.Get());
}

}  // namespace game::test::tours
