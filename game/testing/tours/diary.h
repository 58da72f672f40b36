#pragma once
// What an evening has been like so far. Plain data: it lies in memory that two processes share, so that it is still
// there after a crash or a kill.

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace game::test::tours {

// The first are counted as the game announces them, the last as he does them.
ENGINE_ENUM(Deed, Missions, FailedMissions, Rides, Patients, Hunts, Pizzas, Collections, Recyclings, CarRaces,
            AirRaces, LeftRaces, Vehicles, Stunts, Victims, Chases, Escapes, Arrests, Deaths, Purchases,
            ChangesOfMind, Invitations, LostFocus, Menus, Restarts, ShortCuts);
using Deeds = std::array<int, size_t(Deed::ShortCuts) + 1>;
std::string Tell(const Deeds& deeds);  // "3 Rides, 1 Arrests"

ENGINE_ENUM(Situation, Elsewhere, Street, Job, Mission);

template <size_t Length>
class FixedText {
 public:
  void operator=(const std::string& text) { _letters[text.copy(_letters.data(), Length - 1)] = 0; }
  std::string Get() const { return _letters.data(); }

 private:
  std::array<char, Length> _letters{};
};

struct Belongings {
  int money = 0, tokens = 0;
  int things = 0;  // weapons, vehicles, homes, pets, clothes, cards
  int missionsWon = 0, experience = 0, stars = 0;
  int cartridges = 0;  // outside the magazines
  int level = 0;       // of his profile, and what he has learned since
  int skins = 0;       // of weapons and vehicles, and the coins for more
  int upgrades = 0;    // tokens, also his pet's, and those that he has spent on upgrades
  int marks = 0;       // skins, boxes and bosses, each alone: it changes with what the sums hide
  int prizes = 0;      // boxes of bosses and outfits out of them, less the bosses that he has beaten
  int wealth = 0;      // money, also his pet's and the credit for his dream, and what his things would bring
  int claims = 0;      // one number for how far his pass is and what has been claimed of it and of his quests
};

// What an hour has brought, without what he sold.
struct Income {
  int money = 0, tokens = 0, skinCoins = 0, experience = 0;
  int gifts = 0;  // of the money, what chests, presents and the day's gift held
  bool operator==(const Income&) const = default;
};

// What he had in each frame of the last two seconds, and after each trade of them.
class Ledger {
 public:
  void Write(const Belongings& now) {
    _frames[_written % _frames.size()] = now, ++_written;
    _goesOn = false;
  }
  // The game goes on without one who writes: it spins for skins by itself.
  void GoOn() { _goesOn = true; }
  const Belongings& Last() const { return _frames[(_written - 1) % _frames.size()]; }
  // What is wrong with these as the beginning of his next game; empty unless he had more all that time.
  std::string Loss(const Belongings& found) const;
  // The same for what trades leave as it is: has any paid twice, or not been paid for?
  std::string Surplus(const Belongings& found) const;
  // What nobody has ever had together, because a trade was written by half. Empty if there is nothing like that.
  std::string Mixture(const Belongings& found) const;

 private:
  std::span<const Belongings> Recent() const;

  std::array<Belongings, 100> _frames;
  size_t _written = 0;
  bool _goesOn = false;
};

struct Sizes {
  int nodes = 0, bodies = 0, listeners = 0, kilobytes = 0;
};

struct Diary {
  static constexpr int kFramesPerPrint = 500;

  int frames = 0;
  Situation situation = Situation::Elsewhere;
  engine::Vec3 place;
  FixedText<64> errand, pressed;
  FixedText<1000> fault;
  bool isOver = false;  // and not cut short by a crash
  Deeds deeds{};
  int trades = 0;         // frames in which something has changed hands
  int prizes = 0;         // bosses beaten and boxes opened
  int changesToLive = 0;  // within trades, until the game is killed in the middle of one; 0: it is not
  bool isKilled = false;  // so
  std::array<Income, 24> hours{};
  Ledger ledger;
  Sizes firstSizes, lastSizes;
  FixedText<1000> census;  // the last sizes in words, and where the most nodes are
  // Of all that has happened until then: two evenings that differ do so from their first unequal print on.
  std::array<uint64_t, 2048> prints{};

  void Count(Deed deed) { ++deeds[size_t(deed)]; }
  Income& ThisHour() { return hours[std::min(size_t(Seconds() / 3600), hours.size() - 1)]; }
  double Seconds() const;
  std::string Where() const;
};

}  // namespace game::test::tours
