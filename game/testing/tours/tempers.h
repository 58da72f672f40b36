#pragma once
// The kinds of player: with what save each begins, and what he likes to do.

#include <span>
#include <string_view>
#include <vector>

#include "engine/data/enum.h"

namespace engine {
class Rng;
}

namespace game::test::tours {

class Tourist;

struct Errand {
  std::string_view name;
  void (Tourist::*run)();
  float patience;  // seconds after which he changes his mind at the latest
};

struct Temper {
  struct Liking {
    const Errand* errand;
    float weight;
  };
  std::string_view name;
  void (*prepareSave)(engine::Rng& random);
  std::vector<Liking> likings;
  bool isSingleMinded = false;  // nothing comes between two errands
  bool isDiligent = false;      // sees to an order that he has taken before he turns to anything else

  const Errand& Choose(engine::Rng& random) const;
};

// What a player begins with instead of his temper's save: "new", "old" (from before there were levels, pets and a shop)
// or "rich". Null for any other name.
using Save = void (*)(engine::Rng& random);
Save FindSave(std::string_view name);

std::span<const Temper> Tempers();
// Each makes one kind of trade as often as he can.
std::span<const Temper> Traders();
const Temper* FindTemper(std::string_view name);  // of both; null for none

// How far he goes from the city all evening. What leaks within a scene shows only to those who stay, and what leaks from
// one to the next only to those who never restart the game.
ENGINE_ENUM(Outings, None, Menu, Restarts);

// What befalls every player between two errands, which is mostly in the middle of one. Null: nothing.
const Errand* ChooseDistraction(engine::Rng& random, Outings outings);

}  // namespace game::test::tours
