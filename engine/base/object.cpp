#include "engine/base/object.h"

#include <fmt/core.h>

#include <cstdio>
#include <cstdlib>
#include <thread>
#include <vector>

#include "engine/base/errors.h"

namespace engine {
namespace {

struct Slots {
  struct Slot {
    uint32_t generation = 1;
    int id = 0;  // until somebody asks
    bool ended = false;
  };
  std::vector<Slot> slots{1};  // number 0 is never given out
  std::vector<uint32_t> free;
  int lastId = 0;
  std::thread::id owner = std::this_thread::get_id();
};
// Never destroyed: statics that die late still ask.
Slots& TheSlots() {
  static auto* slots = new Slots;
  return *slots;
}

// The table has no lock. A worker that changes it spoils some other Ref much later, so it is stopped where it happens.
Slots& SlotsToChange() {
  Slots& all = TheSlots();
  if (all.owner != std::this_thread::get_id()) {
    std::fputs("A Tracked object was made or deleted on another thread than the main one.\n", stderr);
    std::abort();
  }
  return all;
}

}  // namespace

bool Life::IsAlive() const {
  if (generation == 0) return false;
  const auto& place = TheSlots().slots[slot];
  return place.generation == generation && !place.ended;
}

Tracked::Tracked() {
  Slots& all = SlotsToChange();
  if (all.free.empty()) {
    _slot = uint32_t(all.slots.size());
    all.slots.emplace_back();
  } else {
    _slot = all.free.back();
    all.free.pop_back();
  }
}

Tracked::~Tracked() {
  Slots& all = SlotsToChange();
  all.slots[_slot].ended = false;
  all.slots[_slot].id = 0;
  // A slot whose generations are used up is never given out again.
  if (++all.slots[_slot].generation != 0) all.free.push_back(_slot);
}

Life Tracked::Life() const { return {_slot, TheSlots().slots[_slot].generation}; }
void Tracked::EndLife() { TheSlots().slots[_slot].ended = true; }
// Counted as they are asked for, and play hangs on them: the pace of a car, the step of a person. So what only draws goes
// by Life, or a run with pictures would be another one than without.
int Tracked::ObjectId() const {
  if (const int known = TheSlots().slots[_slot].id) return known;
  Slots& all = SlotsToChange();
  return all.slots[_slot].id = ++all.lastId;
}

void ThrowDeadReference(const std::type_info& type, bool empty) {
  throw NullReference(
      fmt::format("{} {}.", TypeNameOf(type), empty ? "was never set" : "has been destroyed"));
}
void ThrowUntracked(const std::type_info& type) {
  throw ArgumentError("A Ref to this " + TypeNameOf(type) + " needs it to be a Tracked too.");
}

}  // namespace engine
