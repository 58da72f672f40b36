#pragma once
// The icons of one screen: each sprite is loaded once, shared by all images that show it, and given back with
// the scope. What arrives too late for an image or for the screen is dropped.
//
//   IconScope _icons{"ShopSkins"};
//   _icons.MarkOpened();                          // the log then tells how long the icons took
//   _icons.Bind(tile.icon, item->Icon());
//   _icons.Dispose();                             // when the screen closes; it may be used again afterwards

#include <functional>
#include <string>
#include <unordered_map>

#include "engine/async/task.h"
#include "engine/content/content.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace engine {
class Image;
}

namespace core {

class IconScope : public engine::Tracked {
 public:
  // For all scopes, as long as it lives: its sprites need no load.
  static void UseAtlases(AtlasProvider* provider);

  static constexpr float IndicatorDelay = 0.3f;    // seconds of loading before the indicator shows
  static constexpr size_t MinPruneThreshold = 64;  // images

  using OnLoaded = std::function<void(engine::Image&)>;

  explicit IconScope(std::string name = {}, engine::Ref<engine::Node> loadingIndicator = {});
  ~IconScope();

  // Shows the icon now or when it has loaded; until then, and without one, the image is off. Counts as one
  // use.
  void Bind(engine::Ref<engine::Image> image, const IconSource& icon, OnLoaded onLoaded = nullptr);
  // Null when there is none, when it failed, or when the scope or the token ended it. Counts as one use.
  engine::Task<const engine::Sprite*> Load(IconSource icon, engine::CancellationToken token = {});
  // What can be had without waiting, else null; counts nothing.
  const engine::Sprite* GetLoaded(const IconSource& icon) const;
  // Gives one use back.
  void Release(const IconSource& icon);

  int PendingCount() const { return _pending; }
  engine::Task<> WhenIdle(engine::CancellationToken token = {});
  void MarkOpened();
  void Dispose();

 private:
  using Handle = engine::ContentHandle<engine::Sprite>;
  struct Entry {
    engine::ContentHandle<engine::Sprite> Handle;
    int RefCount = 0;
  };

  static engine::Task<const engine::Sprite*> Await(engine::Ref<IconScope> self, std::string key,
                                                   Handle handle, engine::CancellationToken token);
  static engine::Task<> BindLoaded(engine::Ref<IconScope> self, engine::Ref<engine::Image> image, int version,
                                   IconSource icon, OnLoaded onLoaded);
  static engine::Task<> ShowIndicator(engine::Ref<IconScope> self, int request);
  static engine::Task<> Report(engine::Ref<IconScope> self, int request);

  void Fail(const std::string& key, const Handle& handle);
  bool IsCurrent(const std::string& key, const Handle& handle) const;
  void BeginPending();
  void EndPending();
  void HideIndicator();
  void Prune();

  std::string _name;
  engine::Ref<engine::Node> _loadingIndicator;
  std::unordered_map<std::string, Entry> _entries;
  std::unordered_map<engine::Ref<engine::Image>, int> _bindVersions;
  size_t _pruneThreshold = MinPruneThreshold;
  engine::CancellationSource _cts;
  int _pending = 0;
  // Whoever waits compares the number that it began with.
  int _generation = 0, _openRequest = 0, _indicatorRequest = 0;
};

}  // namespace core
