#pragma once
// The dream machine in the city: it says what the podiums show, and does what he asks for at one of them.

#include <memory>

#include "engine/async/task.h"
#include "game/core/screens/subscriptions.h"
#include "game/machines/dreams/choosing/dream_machine_selection.h"
#include "game/machines/dreams/podium/dream_podiums.h"

namespace scene {
class GamePlayHandler;
}

namespace machines {

class DreamMachineHandler : public engine::Tracked {
 public:
  explicit DreamMachineHandler(DreamMachineProvider& provider);
  ~DreamMachineHandler();
  void Init(scene::GamePlayHandler& game);
  void AddListeners();
  void RemoveListeners();
  void Starting();
  void Dispose();

  bool IsStarted() const { return _started; }
  DreamMachinePodiumState GetState() const;

 private:
  struct Parts;
  void OnInventoryChanged(const state::ItemObject* item);
  void RefreshPodiums();
  static engine::Task<> RefreshNextFrame(engine::Ref<DreamMachineHandler> self);
  void RequestSelection(DreamMachinePodiumView& podium);

  DreamMachineProvider& _provider;
  std::unique_ptr<Parts> _parts;  // what needs the whole scene
  core::Subscriptions _listening;
  bool _started = false, _refreshes = false;
};

}  // namespace machines
