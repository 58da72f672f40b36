#pragma once
// The kinds of player: with what save each begins, and what he likes to do.

#include <span>
#include <string_view>
#include <vector>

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

  const Errand& Choose(engine::Rng& random) const;
};

std::span<const Temper> Tempers();
const Temper* FindTemper(std::string_view name);  // null for none

// What befalls every player between two errands, which is mostly in the middle of one. Null: nothing.
const Errand* ChooseDistraction(engine::Rng& random, bool mayLeaveCity);

}  // namespace game::test::tours
