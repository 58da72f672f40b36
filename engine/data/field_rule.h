#pragma once
// What a field may hold, said once in the list of fields (archive.h):
//
//   a("level", level, AtLeast(0))("share", share, Between(0, 1))    numbers; for a list or a range, each of its numbers
//   a("wins", wins, Count)                                          never negative, and with room to count on
//   a("skips", skips, UsedUp)                                       how much he has had; a damaged one is at its end
//   a("nextGift", nextGift, LongWait)                               the same for the time from or until which he waits
//   a("price", price, Price)                                        it has to be there, and is never negative
//   a("petId", petId, Needed)                                       without it the entry around it is left out
//   a("cover", cover, MayBeMissing)                                 a reference is needed unless it says this

#include <limits>

namespace engine {

struct FieldRule {
  enum class Presence : char { AsUsual, Needed, MayBeMissing };
  double low = -std::numeric_limits<double>::infinity();
  double high = std::numeric_limits<double>::infinity();
  Presence presence = Presence::AsUsual;
  bool isUsedUpWhenLost = false;  // while a record is repaired
};

constexpr FieldRule Between(double low, double high) { return {.low = low, .high = high}; }
constexpr FieldRule AtLeast(double low) { return {.low = low}; }
inline constexpr FieldRule Count = Between(0, 1e9);
inline constexpr FieldRule UsedUp{.low = 0, .high = 1e9, .isUsedUpWhenLost = true};
inline constexpr FieldRule LongWait{.low = 0, .high = 1e11, .isUsedUpWhenLost = true};  // Unix seconds
inline constexpr FieldRule Needed{.presence = FieldRule::Presence::Needed};
inline constexpr FieldRule MayBeMissing{.presence = FieldRule::Presence::MayBeMissing};
inline constexpr FieldRule Price{.low = 0, .presence = FieldRule::Presence::Needed};

}  // namespace engine
