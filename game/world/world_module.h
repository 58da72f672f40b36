#pragma once
// Loads the world around the camera, and ahead of the player where he is about to be put. A teleport goes:
// cover the screen, await Preload, place him, await CleanupWhileCovered, uncover.

#include <functional>
#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/scene/objects/updatable.h"

namespace engine {
class Node;
}
namespace core {
class ProviderContainer;
struct QualityProfile;
}  // namespace core
namespace player {
class PlayerHandler;
}
namespace state {
class PlayerMachine;
}

namespace world {

class CityView;
class WorldExplorer;
class WorldSettings;
class WorldTraverse;

// Has something of its own to bring up wherever the player is about to be.
class IPositionPreloader {
 public:
  virtual ~IPositionPreloader() = default;
  virtual engine::Task<> Preload(engine::Vec3 position) = 0;
};

class WorldModule : public engine::Tracked, public scene::IUpdatable {
 public:
  // Without a view there is nothing to load.
  explicit WorldModule(CityView* view = nullptr, const WorldSettings* settings = nullptr);
  ~WorldModule() override;
  void Init(player::PlayerHandler* playerHandler, state::PlayerMachine& playerMachine,
            core::ProviderContainer& services);
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;

  engine::Event<> OnPreloadStartedEvent, OnPreloadFinishedEvent;  // the second also after a failure
  void AddPreloader(engine::Ref<IPositionPreloader> preloader) { _preloaders.push_back(preloader); }
  // Done when the place can be seen and walked on.
  engine::Task<> Preload(engine::Vec3 position);
  // Waits for what is under way, then loads around the camera once more.
  virtual engine::Task<> Settle(engine::CancellationToken token);
  // Unloads far cells and frees memory while the screen stays covered. Never fails.
  engine::Task<> CleanupWhileCovered(engine::Vec3 position, std::function<bool()> isCovered);
  void CleanupInMenu(std::function<bool()> isMenuOpen);

  WorldTraverse& GetTraverse() const { return *_traverse; }
  const WorldExplorer& GetExplorer() const { return *_explorer; }

 private:
  engine::Task<> RunMenuCleanup(std::function<bool()> isMenuOpen);
  template <class Use>
  void ForEachSubscription(Use use);
  bool IsAdvertPaused() const;
  bool IsPausedMenuOpen() const;
  void ActivateCells();
  void SetMinimalSiblings();
  void OnPlayerTeleported(engine::Vec3 position) { Preload(position).Forget(); }
  template <class PauseType>
  void OnPlayerMenuOpened(PauseType type) {
    _playerMenuOpen = type != PauseType::None;
  }
  void OnPlayerMenuClosed() { _playerMenuOpen = false; }
  void OnAdaptiveQualityProfileChanged(const core::QualityProfile& profile);
  void OnFastModeEvent();
  void OnPerformantModeEvent();

  engine::Ref<CityView> _view;
  std::shared_ptr<WorldTraverse> _traverse;
  std::shared_ptr<WorldExplorer> _explorer;
  std::vector<engine::Ref<IPositionPreloader>> _preloaders;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<core::ProviderContainer> _services;
  engine::Ref<engine::Node> _camera;
  bool _playerMenuOpen = false, _stopped = false, _menuWasOpen = false, _menuCleanupRunning = false;
};

}  // namespace world
