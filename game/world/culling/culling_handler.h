#pragma once
// Switches off what is far from the camera, a limited number in a frame, and brings back at once what comes near.
// It also gives the scene's cameras their distances, shadows and light effects from the settings.

#include <functional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/time/worker.h"
#include "game/world/culling/culling_target.h"

namespace engine {
class Camera;
}

namespace world {

class AutoCullingManagerData;

// Targets in the order in which they came, each once.
class CullQueue {
 public:
  void Add(CullingTarget& target);
  void Remove(CullingTarget& target);
  size_t Count() const { return _targets.size(); }
  CullingTarget& operator[](size_t index) const { return *_targets[index]; }
  void Clear();

 private:
  std::vector<CullingTarget*> _targets;
  std::unordered_set<CullingTarget*> _entries;
};

class CullingHandler : public engine::Tracked {
 public:
  static constexpr size_t ChecksPerFrame = 300, CullsPerFrame = 64;

  struct Links {
    std::function<engine::Vec3()> cameraPosition;
    engine::Event<engine::Vec3>& teleported;
    engine::Event<core::DayPeriod>& dayPeriodChanged;
    core::SettingsProvider* settings = nullptr;  // none: the cameras are left alone
    std::vector<engine::Ref<engine::Camera>> cameras{};
  };

  CullingHandler(core::ICoroutineHandler& coroutines, const AutoCullingManagerData& data);
  void Init(Links links, const std::vector<CullingEntity*>& entities);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void Starting() { _cullingWorker.Start(); }

  void Register(CullingEntity* entity);  // one that is known is only looked at again
  void Unregister(const CullingEntity& entity);

 private:
  engine::Routine Prepare();
  engine::Routine Culling();
  engine::Routine ApplyPendingCulls();
  void ProcessTransition(CullingTarget& target, engine::Vec3 position);
  bool TryRemove(CullingTarget& target);
  void Purge();
  void OnTeleported(engine::Vec3 position);
  void OnDayPeriodChanged(core::DayPeriod period);
  void UpdateCameraSettings();

  const AutoCullingManagerData& _data;
  core::Worker _cullingWorker;
  std::unique_ptr<Links> _links;
  core::Subscriptions _listening;
  CullingTargetPool _targetsPool;
  std::vector<std::unique_ptr<CullingTarget>> _targets;  // the removed ones too, until the end of a cycle
  std::unordered_map<engine::Ref<const CullingEntity>, CullingTarget*> _targetsMap;
  CullQueue _pendingCulls;
  bool _hasRemoved = false, _isCulling = false;
};

}  // namespace world
