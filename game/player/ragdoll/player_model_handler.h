#pragma once
// Owns the figure that is thrown out of a vehicle in the player's place. It is seen only from then until it has
// come to rest, or until something else happens to the player.

#include <functional>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"

namespace engine {
class Collider;
}
namespace skins {
class SkinDresser;
}

namespace player {

class InputManager;
class PlayerModelView;

class PlayerModelHandler : public engine::Tracked, public scene::ILateUpdatable {
 public:
  using EndCallback = std::function<void(engine::Vec3 position, bool isFrontUp)>;

  explicit PlayerModelHandler(const PlayerManagerData& data) : _data(data) {}
  void Init(InputManager& inputManager, state::PlayerMachine& playerMachine);
  void Dispose();
  void LateUpdateFrame() override;

  PlayerModelView* GetView() const { return _modelView.Get(); }
  void EnableView();
  void DisableView();

  // `onRest` is not called when the player leaves the ragdoll state in another way.
  void RagdollEject(const engine::Pose& start, engine::Vec3 force,
                    std::vector<engine::Ref<engine::Collider>> vehicleColliders,
                    const skins::SkinDresser& skin, EndCallback onRest);
  void StopRagdollPresentation();

 private:
  void OnRagdollRevived(engine::Vec3 position, bool isFrontUp);
  void OnRagdollStateExited();

  const PlayerManagerData& _data;
  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<PlayerModelView> _modelView;
  EndCallback _ejectionEndCallback;
};

}  // namespace player
