#pragma once
// Puts a vehicle's model on a podium: no longer than it has room for, on its wheels and in the middle.

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/state/player_record/inventory_mapper_data.h"

namespace machines {

struct DreamMachineVehicleEntry;

class DreamMachineDisplayPreview : public engine::Tracked {
 public:
  static constexpr float MaxSide = 6;  // metres

  explicit DreamMachineDisplayPreview(const DreamMachineProvider& provider) : _provider(provider) {}
  ~DreamMachineDisplayPreview() { Dispose(); }
  void Show(const DreamMachineVehicleEntry& entry, engine::Node* anchor);  // in place of the one before
  void Dispose();                                                          // takes it away

  std::vector<engine::Bounds> RendererBounds;
  engine::Event<const DreamMachineVehicleEntry&, const engine::Bounds&> OnReadyEvent;
  engine::Event<const DreamMachineVehicleEntry&> OnFailedEvent;

 private:
  static engine::Task<> Load(engine::Ref<DreamMachineDisplayPreview> self,
                             const DreamMachineVehicleEntry* entry, const state::PreviewData* data,
                             engine::Ref<engine::Node> anchor, int number);
  bool TryPlace(engine::Node& model, const engine::Node& anchor);
  static void Release(state::ModelLoader& loader);

  const DreamMachineProvider& _provider;
  state::ModelLoader _loader;
  int _number = 0;  // of the latest request
};

}  // namespace machines
