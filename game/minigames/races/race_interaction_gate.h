#pragma once
// Held while a race meeting is open, so that nothing else moves the player or brings him a vehicle. Whoever waits in
// between notes the generation first: it changes with every visit that begins or ends.

#include "engine/base/object.h"

namespace minigames {

class RaceInteractionGate : public engine::Tracked {
 public:
  // Holds the gate until it is disposed or dropped.
  class [[nodiscard]] Lease {
   public:
    explicit Lease(RaceInteractionGate& gate) : _gate(gate) { ++gate._owners, ++gate._generation; }
    Lease(const Lease&) = delete;
    Lease& operator=(const Lease&) = delete;
    ~Lease() { Dispose(); }

    void Dispose() {
      if (_gate) --_gate->_owners, ++_gate->_generation;
      _gate.Clear();
    }

   private:
    engine::Ref<RaceInteractionGate> _gate;
  };

  // What somebody keeps across a wait. Without a gate nothing ever disturbs him.
  class Watch {
   public:
    explicit Watch(engine::Ref<RaceInteractionGate> gate)
        : _gate(gate), _generation(gate ? gate->Generation() : 0) {}
    bool IsDisturbed() const { return _gate && (_gate->IsBlocked() || _gate->Generation() != _generation); }

   private:
    engine::Ref<RaceInteractionGate> _gate;
    int _generation;
  };

  Lease Acquire() { return Lease(*this); }
  bool IsBlocked() const { return _owners > 0; }
  int Generation() const { return _generation; }

 private:
  int _owners = 0, _generation = 0;
};

}  // namespace minigames
