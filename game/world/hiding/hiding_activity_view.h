#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/world/hiding/hiding_activities_config.h"

namespace engine {
class Material;
class MeshRenderer;
class RigidBody;
}  // namespace engine

namespace world {

class ForceFieldView;

// On a place whose feature a profile level unlocks. The scene's HidingActivitiesHandler decides what becomes of it.
class HidingActivityView : public engine::Component {
 public:
  static inline engine::Event<engine::Node&> OnMaterialsChangedEvent;  // skins put themselves back on

  // With `requireManualActivation` it waits for Activate, and is free again when it is switched off: a vehicle is
  // such a place only where it has been parked.
  explicit HidingActivityView(Feature feature, bool requireManualActivation = false)
      : feature(feature), requireManualActivation(requireManualActivation) {}

  struct Original {
    engine::Ref<engine::MeshRenderer> renderer;
    const engine::Material* material = nullptr;
  };

  const Feature feature;
  const bool requireManualActivation;
  std::vector<Original> original;          // what takes the locked material
  bool ignoreForceField = false;           // it is hidden instead
  ForceFieldsSettings ForceFieldSettings;  // of the type None: those of its feature
  bool Initialized = false;                // the handler has decided

  void Activate();
  // Either may be none. Its body, unless it is a vehicle's, stands still until Unlock.
  void Lock(const engine::Material* material, ForceFieldView* forceField);
  void Unlock();
  void SetLookTarget(engine::Node* target);

  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void Unregister();
  void LetFieldEnclose(const ForceFieldView& field);
  void RemoveForceField();
  void SetHintsAllowed(bool allowed);

  engine::Ref<ForceFieldView> _lockObject;
  engine::Ref<engine::RigidBody> _heldBody, _enclosedBody;
  engine::LayerMask _excludedBefore = 0;
  bool _isLocked = false;
};

}  // namespace world
