#include "game/pets/upgrades/preview.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"
#include "game/pets/upgrades/step_preview.h"

namespace pets {

void Preview::Release() {
  ++_request;
  if (_loader) _loader->Release();
  _loader.reset();
  _source.clear();
}

engine::Task<> Preview::Update(int stepIndex, StepData step, bool highlightLastStep, bool activateParticles) {
  const engine::Ref self(this);
  const core::TemplateReference& source = step.PreviewStepData.Preview;
  if (!_transform || !source.IsValid()) co_return;
  if (!_loader || _source != source.Text()) {
    Release();
    _loader = std::make_unique<core::LocalAssetGOReferenceCreator>(source);
    _source = source.Text();
  }
  const int request = ++_request;
  engine::Task<engine::Node*> loading = _loader->InstantiateAsync({_transform.Get()});
  engine::Node* model = co_await loading;
  if (!self || self->_request != request || !model) co_return;
  if (self->_layer > 0) {
    for (auto* renderer : model->GetBelow<engine::MeshRenderer>(true))
      renderer->GetNode().layer = self->_layer;
  }
  self->_bounds = engine::WorldBoundsBelow(*model);
  if (auto* steps = model->GetComponent<IProgressionPreview>())
    steps->SetStep(stepIndex, highlightLastStep, activateParticles);
}

}  // namespace pets
