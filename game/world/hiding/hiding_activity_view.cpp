#include "game/world/hiding/hiding_activity_view.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/player/finder/detector_views.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/world/hiding/force_field_view.h"
#include "game/world/hiding/hiding_activities_provider.h"

namespace world {

static HidingActivitiesProvider* Provider() {
  return core::ProviderContainer::Instance ? core::ProviderContainer::Instance->HidingActivitiesProvider
                                           : nullptr;
}

void HidingActivityView::OnCreated() {
  if (!requireManualActivation) Activate();
}

void HidingActivityView::Activate() {
  if (Provider()) Provider()->Register(*this);
}

// A vehicle goes back to its pool, and must not leave its field in the street.
void HidingActivityView::OnDisabled() {
  if (!requireManualActivation || !_isLocked) return;
  Unlock();
  Unregister();
  Initialized = false;
}

void HidingActivityView::OnDestroyed() {
  Unregister();
  RemoveForceField();
}

void HidingActivityView::Unregister() {
  if (Provider()) Provider()->Unregister(*this);
}

void HidingActivityView::Lock(const engine::Material* material, ForceFieldView* forceField) {
  RemoveForceField();
  _lockObject = forceField;
  _isLocked = true;
  if (forceField) LetFieldEnclose(*forceField);
  // A vehicle decides by itself when its body moves; held, it would save up its springs' forces and leap when freed.
  auto* body =
      GetNode().GetComponent<vehicles::IVehicle>() ? nullptr : GetNode().GetComponent<engine::RigidBody>();
  if (body && !body->IsKinematic()) {
    body->SetKinematic(true);
    _heldBody = body;
  }
  if (material && !original.empty()) {
    for (Original& part : original) {
      if (part.renderer) part.renderer->material = material;
    }
    OnMaterialsChangedEvent(GetNode());
  }
  SetHintsAllowed(false);
}

// Or a body that is not held would be pressed out of the solid field.
void HidingActivityView::LetFieldEnclose(const ForceFieldView& field) {
  _enclosedBody = GetNode().GetComponent<engine::RigidBody>();
  if (!_enclosedBody) return;
  _excludedBefore = _enclosedBody->ExcludedLayers();
  _enclosedBody->SetExcludedLayers(_excludedBefore | engine::LayerMask(1) << field.viewTransform->layer);
}

void HidingActivityView::Unlock() {
  RemoveForceField();
  _isLocked = false;
  if (_heldBody) _heldBody->SetKinematic(false);
  _heldBody.Clear();
  for (Original& part : original) {
    if (part.renderer) part.renderer->material = part.material;
  }
  if (!original.empty()) OnMaterialsChangedEvent(GetNode());
  SetHintsAllowed(true);
}

void HidingActivityView::SetLookTarget(engine::Node* target) {
  if (_lockObject) _lockObject->SetLookTarget(target);
}

void HidingActivityView::RemoveForceField() {
  if (_lockObject) _lockObject->GetNode().Destroy();
  _lockObject.Clear();
  if (_enclosedBody) _enclosedBody->SetExcludedLayers(_excludedBefore);
  _enclosedBody.Clear();
}

void HidingActivityView::SetHintsAllowed(bool allowed) {
  for (auto* hint : GetNode().GetBelow<player::Hint>(true)) hint->SetCanShow(allowed);
}

}  // namespace world
