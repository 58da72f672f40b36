#pragma once
// Things that come to life when the player is near. Each makes itself known to the scene's PlayerFinderModule.

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace scene {
class Face;
}
namespace ui {
class AbstractRunnable;
}
namespace world {
class PickupItem;
}

namespace player {

class PlayerFinderModule;
class PlayerHandler;

ENGINE_ENUM(DetectorType, Hint, Face, Money);

class DetectorView : public engine::Component {
 public:
  virtual DetectorType GetDetectorType() const = 0;
  void Register(PlayerFinderModule& finder);  // once only, however often it is asked

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  engine::Ref<PlayerFinderModule> _finder;
};

// A marker beside something to use. Of all hints only the best placed one has its node switched on.
class Hint : public DetectorView {
 public:
  engine::Ref<ui::AbstractRunnable> universalAnimation;  // may be none

  DetectorType GetDetectorType() const override { return DetectorType::Hint; }
  bool CanShow() const { return _canShow; }
  void SetCanShow(bool value);
  void Show();
  void Hide();

 private:
  bool _canShow = true;
};

// Only faces that are near enough to be made out blink.
class FaceBlinking : public DetectorView {
 public:
  explicit FaceBlinking(scene::Face& face, bool autostart = true);

  DetectorType GetDetectorType() const override { return DetectorType::Face; }
  void StartBlinking();
  void StopBlinking();
  bool IsBlinking() const { return _isBlinking; }

  void OnEnabled() override;
  void OnDisabled() override { _isBlinking = false; }

 private:
  engine::Ref<scene::Face> _face;
  bool _autostart, _isBlinking = false;
};

// Money that has lain for a moment flies into the hands of a player on foot.
class ItemAutoPick : public DetectorView {
 public:
  static constexpr float MovingSpeed = 20;                                // m/s
  static constexpr float PickupDistance = 0.5f, ForwardOffset = 1.2f;     // metres
  static constexpr float PickingDelayMin = 1.8f, PickingDelayMax = 2.2f;  // seconds since it appeared
  static constexpr float PickStartingDelayMin = 0.2f, PickStartingDelayMax = 0.6f;  // since he came near

  explicit ItemAutoPick(world::PickupItem& pickup);
  engine::Event<> OnResetEvent;

  DetectorType GetDetectorType() const override { return DetectorType::Money; }
  void Init(PlayerHandler& playerHandler);
  void TryPick();

  void OnEnabled() override;
  void OnDisabled() override { EndAttempt(); }

 private:
  engine::Routine Picking();
  void EndAttempt();

  engine::Ref<world::PickupItem> _pickup;
  engine::Ref<PlayerHandler> _playerHandler;
  bool _isTrying = false;
  float _pickingStart = 0, _pickingDelay = 0;
  engine::RoutineHandle _pickingRoutine;
};

}  // namespace player
