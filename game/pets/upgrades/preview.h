#pragma once
// Shows the model of a variant at one of its steps below a node: on the screen's stage, or on a platform in the city.

#include "engine/async/task.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/pets/upgrades/progression_service_data.h"

namespace pets {

class Preview : public engine::Tracked {
 public:
  // A layer above 0 is put on all that is seen of the model.
  Preview(engine::Ref<engine::Node> parent, int layer) : _transform(parent), _layer(layer) {}
  ~Preview() { Release(); }

  // Ends when the model stands. Asked again meanwhile, only the latest step is shown.
  engine::Task<> Update(int stepIndex, StepData step, bool highlightLastStep, bool activateParticles);
  engine::Node* GetInstance() const { return _loader ? _loader->GetResource() : nullptr; }
  const engine::Bounds& GetBounds() const { return _bounds; }  // as the model arrived
  void Release();

 private:
  engine::Ref<engine::Node> _transform;
  int _layer;
  std::string _source;  // of the loader's model
  std::unique_ptr<core::LocalAssetGOReferenceCreator> _loader;
  engine::Bounds _bounds;
  int _request = 0;
};

}  // namespace pets
