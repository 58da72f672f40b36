/*
 * Loads a vehicle's model, fits it onto an anchor and reports success or failure through events.
 * Show drops the previous model and starts Load, which waits for the model and lets TryPlace scale
 * and centre it. _number ties the two together: a load whose number is no longer the latest cleans
 * up after itself and raises no event.
 */
#include "game/machines/dreams/podium/dream_display_preview.h"

#include <algorithm>
#include <utility>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"
#include "game/machines/dreams/dream_machine_provider.h"

namespace machines {

void DreamMachineDisplayPreview::Release(state::ModelLoader& loader) {
  if (!loader) return;
  if (engine::Node* model = loader->GetResource()) model->SetActive(false);
  loader->Release();
  loader.reset();
}

void DreamMachineDisplayPreview::Dispose() {
  // Makes loads still under way stale: if B is shown while A loads, A comes back with the older
  // number and is released.
  ++_number;
  RendererBounds.clear();
  Release(_loader);
}

void DreamMachineDisplayPreview::Show(const DreamMachineVehicleEntry& entry, engine::Node* anchor) {
  Dispose();
  if (!anchor) return;
  if (const state::PreviewData* data = _provider.TryGetPreview(entry)) {
    // The load keeps a pointer to the entry, which must outlive it.
    Load(this, &entry, data, anchor, _number).Forget();
  } else {
    OnFailedEvent(entry);
  }
}

engine::Task<> DreamMachineDisplayPreview::Load(engine::Ref<DreamMachineDisplayPreview> self,
                                                const DreamMachineVehicleEntry* entry,
                                                const state::PreviewData* data,
                                                engine::Ref<engine::Node> anchor, int number) {
  // The model is made below an inactive node, so it is not seen before it has its place.
  engine::Ref<engine::Node> holder = engine::Node::Create("Dream model preparation", anchor.Get());
  holder->SetActive(false);
  state::ModelLoader loader;
  engine::Node* model = nullptr;
  try {
    model = co_await data->InstantiateModelAsync(holder.Get(), loader);
  } catch (const std::exception& error) {
    engine::log::Warning("Dream model could not be loaded: {}", error.what());
  }
  bool shows = false;
  if (self && self->_number == number && anchor && model) {
    model->SetParent(anchor.Get(), false);
    model->SetActive(true);
    shows = self->TryPlace(*model, *anchor);
    if (shows) self->_loader = std::move(loader);
  }
  if (!shows) Release(loader);
  // By now a model that is shown hangs below the anchor; destroyed earlier, the holder would take
  // it along.
  if (holder) holder->Destroy();
  if (!self || self->_number != number || !anchor) co_return;
  // Raised last, when the loader is stored and the holder gone, so a listener may call Show or
  // Dispose at once.
  shows ? self->OnReadyEvent(*entry, engine::WorldBoundsBelow(*model)) : self->OnFailedEvent(*entry);
}

bool DreamMachineDisplayPreview::TryPlace(engine::Node& model, const engine::Node& anchor) {
  model.SetLocalPose({}, {});
  model.SetLocalScale(engine::Vec3::One());
  engine::Bounds bounds = engine::WorldBoundsBelow(model);
  if (bounds.IsEmpty()) return false;
  const float side = std::max({bounds.Size().x, bounds.Size().z, 0.01f});
  // Only shrinks: a length of 8 metres gives a scale of 0.75, while one of 4 stays at 1.
  model.SetLocalScale(engine::Vec3::One() * std::min(MaxSide / side, 1.0f));
  // Measured again, since scaling about an origin that is off centre also moves the middle.
  bounds = engine::WorldBoundsBelow(model);
  const engine::Vec3 middle = bounds.Center(), goal = anchor.Position();
  model.SetPosition(model.Position() +
                    engine::Vec3(goal.x - middle.x, goal.y - bounds.min.y, goal.z - middle.z));
  // Collected after the last move, because these are world bounds and would otherwise be out of
  // date.
  for (const engine::MeshRenderer* renderer : model.GetBelow<engine::MeshRenderer>()) {
    if (engine::Bounds part = engine::WorldBounds(*renderer); !part.IsEmpty()) RendererBounds.push_back(part);
  }
  return true;
}

}  // namespace machines
