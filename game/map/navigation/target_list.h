#pragma once
// The places to which a feature leads the player. It hands the list to the navigator and goes on changing it:
//
//   auto targets = std::make_shared<map::TargetList>("m3");
//   targets->AddTarget(&car, {.MarkerType = map::MapMarkerType::Target, .Line = true});
//   game.MiniMapModule->Navigator().Navigate(targets);
//   targets->Hide(&car);

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/map/navigation/target_options.h"
#include "game/scene/objects/game_objects.h"

namespace map {

class TargetList {
 public:
  using Filter = std::function<bool(const engine::Node&)>;
  using Options = std::shared_ptr<TargetOptions>;  // shared with whoever gave them
  struct Entry {
    engine::Ref<engine::Node> target;
    Options options;
  };

  // Without a filter it admits what is active.
  explicit TargetList(std::string id, Filter filter = nullptr);
  virtual ~TargetList() = default;
  // What the navigator holds while it leads nowhere.
  static const std::shared_ptr<TargetList>& Empty();

  std::string Id;
  bool Single = true;  // only the current target has a marker
  bool DisableNavigationOnReach = false;
  bool Visible = true;    // arrow and line show; written by the navigator
  bool GivesWay = false;  // it stays hidden while the player has a destination of his own
  bool IsKnown = false;   // the player has been led there before
  TargetOptions DefaultOptions;

  engine::Event<engine::Node*, TargetOptions&> OnTargetHide, OnTargetShow, OnTargetActivate, OnTargetRemoved;

  void SetFilter(Filter filter) { _filter = std::move(filter); }
  void SetEnabled(bool enabled) { _enabled = enabled; }
  bool IsSwitchedOn() const { return _enabled; }
  bool IsEnabled() const { return _enabled && _visibleCount > 0; }

  // One that is listed already is removed first. Without options it gets a copy of the default ones.
  void AddTarget(engine::Node* target, Options options = nullptr);
  void AddTarget(engine::Node* target, const TargetOptions& options) {
    AddTarget(target, std::make_shared<TargetOptions>(options));
  }
  void AddTargetRaw(engine::Node* target, Options options = nullptr);  // IsEnabled doesn't count it yet
  template <class T>
  void AddTargetsByComponent() {
    for (T* object : scene::GameObjects::GetSceneObjects<T>()) AddTargetRaw(&object->GetNode());
    Recount();
  }
  bool Remove(const engine::Node* target);  // IsEnabled still counts it
  void Release();

  // False when nothing has changed.
  bool Hide(const engine::Node* target) { return SetTargetVisible(target, false); }
  bool Show(const engine::Node* target) { return SetTargetVisible(target, true); }
  void ShowOnlyWithTag(const std::string& tag);
  void ShowOnly(const engine::Node* target, bool activate);
  // Has the navigator choose again.
  bool Activate(const engine::Node* target);

  // An empty entry when there is none.
  Entry GetExact(const engine::Node* target) const;
  // Of the visible ones. It drops, without an event, those that are gone or no longer pass the filter.
  virtual Entry GetNearest(engine::Vec3 position);
  // Another one would be chosen by now. Asked in each frame.
  virtual bool IsOutdated(engine::Vec3) { return false; }
  const std::vector<engine::Ref<engine::Node>>& GetRemoved() const {
    return _removed;
  }  // by the last GetNearest
  std::vector<engine::Ref<engine::Node>> GetTransforms() const;
  std::vector<Entry> GetVisibleTargets() const;

 private:
  bool SetTargetVisible(const engine::Node* target, bool visible);
  void Recount();

  std::vector<Entry> _targets;  // in the order in which they were added
  std::vector<engine::Ref<engine::Node>> _removed;
  Filter _filter;
  bool _enabled = true;
  int _visibleCount = 0;
};

}  // namespace map
