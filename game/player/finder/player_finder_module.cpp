/*
 * Turns the player's distance to the registered views into calls on them. A view gets a detector,
 * kept in a list by type, which remembers or asks what the view was last told, so that repeated
 * passes don't restart anything. The worker calls Detection, which measures from the moving
 * transform: faces and money are judged one by one, while hints compete by score for
 * _selectedHint. That raw pointer refers into the hint list, so it has to be cleared before its
 * detector goes. Init must come before Detection and before adding money, as both dereference
 * _playerHandler.
 */
#include "game/player/finder/player_finder_module.h"

#include <algorithm>
#include <utility>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/player/player_detector_manager_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"

namespace player {

using engine::Node;
using engine::Vec3;

// The module's side of one view.
class IDetector : public engine::Tracked {
 public:
  explicit IDetector(DetectorView& view) : _view(view) {}
  virtual ~IDetector() = default;
  const DetectorView* GetView() const { return _view.Get(); }
  // Dereferences the view unchecked, so callers ask IsActive first, which is false once the view
  // is gone.
  Vec3 GetPosition() const { return _view->GetNode().Position(); }
  virtual bool IsActive() const { return _view && _view->GetNode().IsActive(); }
  virtual void PlayerDetected() = 0;
  virtual void PlayerMissed() = 0;

 protected:
  // The cast is unchecked; it holds because AddDetector picks the detector class from the type
  // passed with the view.
  template <class View>
  View& ViewAs() const {
    return static_cast<View&>(*_view);
  }
  engine::Ref<DetectorView> _view;
};

namespace {

class HintDetector : public IDetector {
 public:
  explicit HintDetector(DetectorView& view) : IDetector(view) { view.GetNode().SetActive(false); }
  // The hint's own node is off while it isn't selected, so asking it would keep it hidden for
  // good. The parent is asked instead, and a hint without a parent counts as active.
  bool IsActive() const override {
    if (!_view || !ViewAs<Hint>().CanShow()) return false;
    const Node* parent = _view->GetNode().Parent();
    return !parent || parent->IsActive();
  }
  void PlayerDetected() override {
    if (!std::exchange(_detected, true) || !_view->GetNode().IsActiveSelf()) ViewAs<Hint>().Show();
  }
  void PlayerMissed() override {
    _detected = false;
    if (_view) ViewAs<Hint>().Hide();
  }

 private:
  bool _detected = false;
};

// Asks the face itself, which forgets its blinking whenever its owner goes back to his pool.
class FaceBlinkingDetector : public IDetector {
 public:
  using IDetector::IDetector;
  void PlayerDetected() override {
    if (!ViewAs<FaceBlinking>().IsBlinking()) ViewAs<FaceBlinking>().StartBlinking();
  }
  void PlayerMissed() override {
    if (ViewAs<FaceBlinking>().IsBlinking()) ViewAs<FaceBlinking>().StopBlinking();
  }
};

class MoneyAutoPickDetector : public IDetector {
 public:
  MoneyAutoPickDetector(DetectorView& view, PlayerHandler& playerHandler)
      : IDetector(view), _playerHandler(playerHandler) {
    ViewAs<ItemAutoPick>().Init(playerHandler);
    // After a reset _detected is false again, so the next pass that finds him near calls TryPick
    // once more.
    ViewAs<ItemAutoPick>().OnResetEvent.Add(this, &MoneyAutoPickDetector::PlayerMissed);
  }
  bool IsActive() const override { return !_playerHandler.IsDriver() && IDetector::IsActive(); }
  void PlayerDetected() override {
    if (!std::exchange(_detected, true)) ViewAs<ItemAutoPick>().TryPick();
  }
  void PlayerMissed() override { _detected = false; }

 private:
  PlayerHandler& _playerHandler;
  bool _detected = false;
};

Vec3 Level(Vec3 way) { return Vec3(way.x, 0, way.z).Normalized(); }

}  // namespace

PlayerFinderModule::PlayerFinderModule(core::ICoroutineHandler& coroutines,
                                       const PlayerDetectorManagerData& data)
    : _data(data), _detection(&coroutines, data.detectionWorker) {}
// Defined here because unique_ptr needs the complete IDetector to delete it, and the header only
// declares it.
PlayerFinderModule::~PlayerFinderModule() = default;

void PlayerFinderModule::Init(PlayerHandler& playerHandler) {
  // Set before the views register, since a money detector takes the reference in AddDetector.
  _playerHandler = &playerHandler;
  _detection.SetProcessCallback([this] {
    Detection();
    return engine::Routine();
  });
  // Those that the scene was built with.
  for (DetectorView* view : scene::GameObjects::GetSceneObjects<DetectorView>()) view->Register(*this);
}

void PlayerFinderModule::RemoveListeners() {
  _detection.Stop();
  // Must precede emptying the lists, or the pointer would dangle and the hint would stay shown.
  if (_selectedHint) std::exchange(_selectedHint, nullptr)->PlayerMissed();
  _detectors = {};
  _playerHandler = nullptr;
}

void PlayerFinderModule::AddDetector(DetectorView& view, DetectorType type) {
  Detectors& list = _detectors[size_t(type)];
  switch (type) {
    case DetectorType::Hint:
      return list.push_back(std::make_unique<HintDetector>(view));
    case DetectorType::Face:
      return list.push_back(std::make_unique<FaceBlinkingDetector>(view));
    case DetectorType::Money:
      return list.push_back(std::make_unique<MoneyAutoPickDetector>(view, *_playerHandler));
  }
}

void PlayerFinderModule::RemoveDetector(const DetectorView& view, DetectorType type) {
  // A view that is being destroyed may no longer be known to its detector.
  std::erase_if(_detectors[size_t(type)], [&](const auto& detector) {
    if (detector->GetView() && detector->GetView() != &view) return false;
    if (detector.get() == _selectedHint) std::exchange(_selectedHint, nullptr)->PlayerMissed();
    return true;
  });
}

// The config's entry at the type's index wins, then the setting under the type's name, then the
// default. Negative distances become 0; an empty result makes Detection skip the type.
std::optional<float> PlayerFinderModule::DistanceOf(DetectorType type) const {
  const auto& configured = core::ConfigProvider::Config->DetectionConfig.detectors;
  if (size_t(type) < configured.size()) return std::max(0.0f, configured[size_t(type)].distance);
  auto found = _data.settings.find(engine::NameOf(type));
  const PlayerDetectionSettings* settings =
      found != _data.settings.end() ? found->second : _data.defaultSettings;
  if (!settings) return {};
  return std::max(0.0f, settings->distance);
}

void PlayerFinderModule::Detection() {
  const Node* viewer = _playerHandler->GetMovingTransform();
  if (!viewer) return;
  if (auto distance = DistanceOf(DetectorType::Hint)) DetectHints(*viewer, *distance * *distance);
  for (DetectorType type : {DetectorType::Face, DetectorType::Money}) {
    auto distance = DistanceOf(type);
    if (!distance) continue;
    for (auto& detector : _detectors[size_t(type)]) {
      if (!detector->IsActive()) continue;
      if ((detector->GetPosition() - viewer->Position()).SqrLength() > *distance * *distance) {
        detector->PlayerMissed();
      } else {
        detector->PlayerDetected();
      }
    }
  }
}

Vec3 PlayerFinderModule::ViewDirection(const Node& viewer) const {
  // Height is dropped, so looking straight up or down leaves no direction; then the viewer's
  // forward is tried, and last a fixed one.
  for (Vec3 way : {_playerHandler->GetDirection(), viewer.Forward()}) {
    if (Level(way) != Vec3()) return Level(way);
  }
  return Vec3::Forward();
}

std::optional<float> PlayerFinderModule::TryGetHintScore(const IDetector& hint, Vec3 viewer, Vec3 direction,
                                                         float maxDistSqr) const {
  if (!hint.IsActive()) return {};
  Vec3 offset = hint.GetPosition() - viewer;
  if (offset.SqrLength() > maxDistSqr) return {};
  // Squared share of the range, from 0 to 1: half the distance gives 0.25. A range of 0 would
  // divide by zero.
  float far = maxDistSqr > 0 ? offset.SqrLength() / maxDistSqr : 0;
  // 0 is straight ahead, 0.5 at right angles, 1 behind; a hint directly above or below has no
  // level direction and counts as ahead.
  float aside = Level(offset) != Vec3() ? engine::Clamp01((1 - Vec3::Dot(direction, Level(offset))) / 2) : 0;
  return aside * _data.HintDirectionWeight() + far * _data.HintDistanceWeight();
}

void PlayerFinderModule::DetectHints(const Node& viewer, float maxDistSqr) {
  Detectors& hints = _detectors[size_t(DetectorType::Hint)];
  Vec3 direction = ViewDirection(viewer);
  IDetector* best = nullptr;
  std::optional<float> bestScore, selectedScore;
  for (auto& hint : hints) {
    auto score = TryGetHintScore(*hint, viewer.Position(), direction, maxDistSqr);
    // Stays empty if the selected hint is inactive or out of range, and then the best replaces it
    // at once. Otherwise it has to be worse by more than the threshold: with 0.1 and a best of
    // 0.3, a selected 0.38 stays and 0.42 gives way.
    if (hint.get() == _selectedHint) selectedScore = score;
    // Equal scores keep the hint that comes earlier in the list.
    if (!score || (bestScore && *score >= *bestScore)) continue;
    best = hint.get();
    bestScore = score;
  }
  // Two neighbours must not flicker.
  if (!selectedScore || *selectedScore > *bestScore + _data.HintSwitchThreshold()) _selectedHint = best;
  // The others are hidden before the chosen one is shown, so a switch doesn't show two at once.
  for (auto& hint : hints) {
    if (hint.get() != _selectedHint) hint->PlayerMissed();
  }
  if (_selectedHint) _selectedHint->PlayerDetected();
}

static const scene::SceneObject<PlayerFinderModule> row(
    "PlayerFinderModule",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerFinderModule>(game, *game.Data->playerDetectorManagerData);
    },
    [](scene::GamePlayHandler& game, PlayerFinderModule& self) { self.Init(*game.PlayerHandler); },
    &scene::GamePlayHandler::PlayerFinderModule);

}  // namespace player
