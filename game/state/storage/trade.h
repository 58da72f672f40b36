#pragma once
// A trade takes here and gives there: it buys, claims, hatches, trades in. While one runs no record reaches the
// preferences; when the last has ended all of them are committed at once. So whenever the game is killed, it comes
// back with all of a trade or with nothing of it.
//
//   state::Trade trade{&_inventoryStorage, &_rentStorage};      // the records that it changes
//   _inventory.SubtractItem(token, price);
//   trade.OnFailure([&] { _inventory.AddItem(token, price); });
//   _rent.Begin(vehicle);                                       // throws, say: the tokens come back
//   trade.Done();
//
// A trade ends in the frame in which it began: ask, load and show adverts before it.

#include <functional>
#include <initializer_list>
#include <vector>

namespace state {

class AnyStorage;

// From Hold to its LetGo nothing is written, whatever is asked for; the last to let go writes all of it at once. Whoever
// holds on into the next frame is told in the log, and the records are written.
class WriteHold {
 public:
  static int Hold();
  static void LetGo(int hold);
  static bool IsHeld();
};

class Trade {
 public:
  explicit Trade(std::initializer_list<AnyStorage*> changed = {});
  // Without Done what was taken is given back first, the last of it first.
  ~Trade();
  Trade(const Trade&) = delete;
  Trade& operator=(const Trade&) = delete;

  void OnFailure(std::function<void()> giveBack) { _undo.push_back(std::move(giveBack)); }
  void Done() { _undo.clear(); }

 private:
  std::vector<AnyStorage*> _changed;
  std::vector<std::function<void()>> _undo;
  int _hold;
};

}  // namespace state
