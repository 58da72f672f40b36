#pragma once
// Loads content by key and counts who uses it.
//
//   ContentHandle<SkinData> handle = TheContent().Load<SkinData>("skins/pirate");
//   SkinData* skin = co_await handle.Wait();      // throws ContentError when it failed
//   TheContent().Release(handle);                 // one Release for each load
//
// Loads end on the next frame at the earliest, callbacks run on the main thread. Keys name assets of the content
// files, object templates (ENGINE_TEMPLATE) and scenes (ENGINE_SCENE); "key#part" a sprite of an atlas.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/content/asset.h"
#include "engine/data/archive.h"
#include "engine/math/vec.h"

namespace engine {

class Node;
class Scene;
class Content;

// What an object is made of: a builder beside its feature.
class Template : public Asset {
 public:
  using Builder = std::function<void(Node&)>;
  Template() = default;
  explicit Template(Builder builder) : build(std::move(builder)) {}
  Builder build;
  void Fields(Archive&) override {}
};

// A scene that fills itself, reporting how far it is (0 to 1).
using SceneProgress = std::function<void(float)>;
using SceneBuilder = Task<> (*)(Scene& scene, SceneProgress progress);

// A scene that is loaded but sleeps until Activate.
class LoadedScene : public Tracked {
 public:
  Ref<Scene> scene;
  bool replaces = true;
  void Activate();
};

namespace detail {
struct ContentOperation {
  std::string key;
  bool done = false;
  float percent = 0;
  std::exception_ptr error;
  int users = 1;
  uint32_t version = 1;  // one more with each full release
  std::vector<Asset*> assets;
  Ref<Node> instance;
  std::unique_ptr<LoadedScene> scene;
  Task<> end;  // whoever loads holds its source: should the load be given up, those who wait for it end too
};
}  // namespace detail

// The untyped half of a handle.
class ContentHandleBase {
 public:
  bool IsValid() const { return _operation && _operation->version == _version; }
  bool IsDone() const { return IsValid() && _operation->done; }
  bool IsSucceeded() const { return IsDone() && !_operation->error; }
  bool IsFailed() const { return IsDone() && _operation->error; }
  std::exception_ptr Error() const { return IsValid() ? _operation->error : nullptr; }
  float Percent() const { return IsValid() ? _operation->percent : 0; }  // 0 to 1
  const std::string& Key() const { return _operation->key; }
  // Called at the end, also of a failure; at once when it is done.
  void OnCompleted(std::function<void()> callback) const;
  bool operator==(const ContentHandleBase&) const = default;

 protected:
  friend class Content;
  Task<> End() const;  // done, or the error
  std::shared_ptr<detail::ContentOperation> _operation;
  uint32_t _version = 0;
};

template <class T>
class ContentHandle : public ContentHandleBase {
 public:
  // Null until it has succeeded.
  T* Result() const {
    if (!IsSucceeded()) return nullptr;
    if constexpr (std::is_same_v<T, Node>) {
      return _operation->instance.Get();
    } else if constexpr (std::is_same_v<T, LoadedScene>) {
      return _operation->scene.get();
    } else {
      return _operation->assets.empty() ? nullptr : dynamic_cast<T*>(_operation->assets.front());
    }
  }
  std::vector<T*> Results() const {  // of LoadAll
    std::vector<T*> all;
    if (IsSucceeded()) {
      for (Asset* asset : _operation->assets) all.push_back(dynamic_cast<T*>(asset));
    }
    return all;
  }
  Task<T*> Wait() const { return WaitFor(*this); }

 private:
  static Task<T*> WaitFor(ContentHandle handle) {
    co_await handle.End();
    co_return handle.Result();
  }
};

struct Placement {
  Node* parent = nullptr;
  Pose pose;                  // in the world, or below the parent
  bool inWorldSpace = false;  // with a parent: the pose is the world's
};

class Content : public AssetFinder {
 public:
  explicit Content(std::string folder);
  ~Content() override;

  // Reads and indexes the content files. Loads wait for it by themselves.
  ContentHandleBase Initialize();

  template <class T>
  ContentHandle<T> Load(const std::string& key) {
    return As<ContentHandle<T>>(
        StartLoad({key}, [](Asset* asset) { return dynamic_cast<T*>(asset) != nullptr; }));
  }
  template <class T>
  ContentHandle<T> Load(const ContentReference<T>& reference) {
    return Load<T>(reference.Text());
  }
  template <class T>
  ContentHandle<T> LoadAll(const std::vector<std::string>& keys) {
    return As<ContentHandle<T>>(
        StartLoad(keys, [](Asset* asset) { return dynamic_cast<T*>(asset) != nullptr; }));
  }
  ContentHandle<Node> Instantiate(const std::string& key, const Placement& placement = {});
  // Replaces the others (or joins them) once it is activated.
  ContentHandle<LoadedScene> LoadScene(const std::string& key, bool replaces = true);

  // Gives back one use. A load still under way ends unseen.
  void Release(const ContentHandleBase& handle);
  // The same, and destroys the object.
  void ReleaseInstance(const ContentHandle<Node>& handle);
  Task<> UnloadUnused();

  // At once, for content that ships with the program; null when there is none.
  template <class T>
  T* Find(const std::string& key) {
    return dynamic_cast<T*>(FindAsset(key));
  }
  // The same for what the game can't do without: throws ContentError, which names the fault.
  template <class T>
  T& Require(const std::string& key) {
    T* found = Find<T>(key);
    if (!found) ThrowMissing(key);
    return *found;
  }
  template <class T>
  std::vector<T*> FindAll() {
    std::vector<T*> all;
    for (const std::string& key : AssetKeys()) {
      if (T* typed = Find<T>(key)) all.push_back(typed);
    }
    return all;
  }
  Asset* FindAsset(const std::string& key) override;
  bool HasContent(const std::string& key) override;
  std::string WhyMissing(const std::string& key) override;
  std::vector<std::string> AssetKeys();
  // The text of a file below the content folder; throws IoError.
  std::string ReadText(const std::string& path) const;
  const std::string& Folder() const { return _folder; }

  // Every mistake found so far, "file: asset.field: what"; CheckAll reads all there is first.
  std::vector<std::string> CheckAll();

  // What has been read so far.
  std::vector<Asset*> Loaded() const;
  // For diagnostics: told of each load as it begins and ends. The kind is a type of asset, "Scene" or empty.
  std::function<void(const void* operation, const std::string& key, const std::string& kind, bool ended)>
      trace;

  // For tests: loads of this key fail (no longer, with an empty message), or take so many frames.
  void FailLoadsOf(const std::string& key, std::string message);
  void DelayLoadsOf(const std::string& key, int frames);

  static void AddTemplate(const char* key, Template::Builder builder);
  static void AddScene(const char* key, SceneBuilder builder);

 private:
  struct Inside;
  [[noreturn]] void ThrowMissing(const std::string& key);
  template <class Handle>
  static Handle As(const ContentHandleBase& base) {
    Handle handle;
    static_cast<ContentHandleBase&>(handle) = base;
    return handle;
  }
  ContentHandleBase StartLoad(std::vector<std::string> keys, bool (*isRightType)(Asset*));
  ContentHandleBase NewOperation(std::string key);
  Task<> Run(std::shared_ptr<detail::ContentOperation> operation, std::function<Task<>()> work);
  void Index();
  static void DropScene(detail::ContentOperation& operation);
  void Trace(const detail::ContentOperation& operation, bool ended) const;

  std::string _folder;
  std::unique_ptr<Inside> _in;
};

// Both at namespace scope in a .cpp file, beside the builder function.
#define ENGINE_TEMPLATE(key, builder)                                                \
  [[maybe_unused]] static const bool ENGINE_JOIN(engineTemplate, __COUNTER__) = [] { \
    ::engine::Content::AddTemplate(key, builder);                                    \
    return true;                                                                     \
  }()
#define ENGINE_SCENE(key, builder)                                                \
  [[maybe_unused]] static const bool ENGINE_JOIN(engineScene, __COUNTER__) = [] { \
    ::engine::Content::AddScene(key, builder);                                    \
    return true;                                                                  \
  }()

}  // namespace engine
