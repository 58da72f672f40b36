#pragma once
// A few times a second, tells every DetectorView of the scene whether the player is near it.

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "game/core/base/forward.h"
#include "game/core/time/worker.h"
#include "game/player/finder/detector_views.h"

namespace player {

class IDetector;
class PlayerDetectorManagerData;

class PlayerFinderModule : public engine::Tracked {
 public:
  PlayerFinderModule(core::ICoroutineHandler& coroutines, const PlayerDetectorManagerData& data);
  ~PlayerFinderModule();
  void Init(PlayerHandler& playerHandler);
  void AddListeners() { _detection.Start(); }
  void RemoveListeners();

  bool IsReady() const { return _playerHandler != nullptr; }
  void AddDetector(DetectorView& view, DetectorType type);
  void RemoveDetector(const DetectorView& view, DetectorType type);

 private:
  using Detectors = std::vector<std::unique_ptr<IDetector>>;
  void Detection();
  std::optional<float> DistanceOf(DetectorType type) const;
  engine::Vec3 ViewDirection(const engine::Node& viewer) const;
  // The lower the better; none for one that is not to be shown.
  std::optional<float> TryGetHintScore(const IDetector& hint, engine::Vec3 viewer, engine::Vec3 direction,
                                       float maxDistSqr) const;
  void DetectHints(const engine::Node& viewer, float maxDistSqr);

  const PlayerDetectorManagerData& _data;
  core::Worker _detection;
  PlayerHandler* _playerHandler = nullptr;
  std::array<Detectors, 3> _detectors;  // by type, in the order in which they came
  IDetector* _selectedHint = nullptr;
};

}  // namespace player
