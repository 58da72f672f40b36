#pragma once
// The podiums in the city: one at each of its places while there is something to dream of, with the dream's model for as
// long as he is near.

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/machines/dreams/podium/dream_podium_view.h"

namespace machines {

// The places, bound to the scene.
struct DreamMachineBindings {
  std::vector<engine::Ref<engine::Node>> positions;
};

class DreamMachinePodiumPresenter;

class DreamMachinePodiums : public engine::Tracked {
 public:
  using OnAction = std::function<void(DreamMachinePodiumView&)>;
  DreamMachinePodiums(DreamMachineProvider& provider, const DreamMachineBindings& places,
                      std::function<engine::Vec3()> observer, OnAction onAction);
  ~DreamMachinePodiums();
  void SetState(const DreamMachinePodiumState& state);
  void Retry(const DreamMachinePodiumView& podium);  // loads its model again
  void Dispose();

 private:
  struct Place;
  static engine::Task<> Spawn(engine::Ref<DreamMachinePodiums> self, std::shared_ptr<Place> place);
  void Release(Place& place);

  DreamMachineProvider& _provider;
  const std::function<engine::Vec3()> _observer;
  const OnAction _onAction;
  std::vector<std::shared_ptr<Place>> _places;
  DreamMachinePodiumState _state;
};

}  // namespace machines
