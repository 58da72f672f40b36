#pragma once
// One square of the world whose content comes and goes: as an object, or as a scene of its own beside the others.

#include <functional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "game/world/streaming/world_grid.h"

namespace engine {
class MeshRenderer;
class Node;
class Scene;
}  // namespace engine

namespace world {

// Builds the content of any cell below its root, which sleeps until the task has ended.
using CellContent = std::function<engine::Task<>(const CellModel& cell, engine::Ref<engine::Node> root)>;

// Whoever starts a task of a cell keeps the cell alive until its end.
class WorldCell {
 public:
  WorldCell(CellModel model, bool isSceneMode, CellContent content)
      : Model(std::move(model)), _isSceneMode(isSceneMode), _content(std::move(content)) {}

  const CellModel Model;

  engine::Task<> Load();  // once: all who call it share one load
  void Activate();
  bool Unload();  // false when there was nothing to unload

  // It counts as wanted until this game time.
  void Touch(float time) { _lastTouchTime = std::max(_lastTouchTime, time); }
  float GetTouchTime() const { return _lastTouchTime; }
  float GetLoadFinishTime() const { return _loadFinishTime; }  // unscaled
  bool IsActive() const { return _isActive; }
  bool IsLoadStarted() const { return _isLoadStarted; }
  bool IsLoadFinished() const { return _isLoadFinished; }
  bool IsUnloadFinished() const { return _isUnloadFinished; }

  bool IsRenderingVisible() const { return _renderRoot.IsVisible(); }
  void SetRenderingVisible(bool visible) { _renderRoot.SetVisible(visible); }
  bool OwnsObject(const engine::Node& node) const;

 private:
  // Hides the cell's renderers, and shows again those that were switched on.
  class RenderRoot {
   public:
    void Initialize(const engine::Node& root);
    void SetVisible(bool visible);
    bool IsVisible() const { return _visible; }
    void Clear() { *this = {}; }

   private:
    std::vector<engine::Ref<engine::MeshRenderer>> _renderers;
    std::vector<bool> _rendererStates;
    bool _visible = true;
  };

  engine::Task<> LoadInternal();
  void DropContent();

  bool _isSceneMode;
  CellContent _content;
  RenderRoot _renderRoot;
  engine::Ref<engine::Node> _root;
  engine::Ref<engine::Scene> _scene;  // in scene mode
  bool _isLoadStarted = false, _isLoadFinished = false, _isUnloadFinished = false, _isActive = false;
  float _loadFinishTime = 0, _lastTouchTime = 0;
  engine::Task<> _loadTask;
};

}  // namespace world
