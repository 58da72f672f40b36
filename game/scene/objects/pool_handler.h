#pragma once
// Short-lived objects are borrowed, not made and destroyed each time.
//
//   PoolHandler<Bubble> _pool;
//   engine::Ref<PooledItem<Bubble>> item = _pool.Pool("ui/bubble");     // a template whose root carries a Bubble
//   item->GetItem().Show();
//   item->Release();                                                    // switched off, and free for the next

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace engine {
class Template;
}

namespace scene {

// One object of a pool, whatever it carries. The pool owns the record.
class PooledObject : public engine::Tracked {
 public:
  explicit PooledObject(engine::Node& node) : _node(node) {}
  virtual ~PooledObject() = default;

  // Unscaled seconds; infinite while it is handed out.
  float ReleasedAt = std::numeric_limits<float>::infinity();

  engine::Node& GetTransform() const { return *_node; }
  bool IsSpawned() const { return _spawned; }
  bool IsAlive() const { return _node && !_node->IsBeingDestroyed(); }
  bool IsActive() const { return _node && _node->IsActive(); }
  float GetLifeTime() const;  // seconds of game time since it was handed out

  // A hidden object is still handed out.
  void Show() { SetActive(true); }
  void Hide() { SetActive(false); }
  void Respawn();
  void Release();

 private:
  void SetActive(bool active);

  engine::Ref<engine::Node> _node;
  bool _spawned = false;
  float _spawnTime = 0;
};

template <class T>
class PooledItem : public PooledObject {
 public:
  explicit PooledItem(engine::Node& node) : PooledObject(node), _item(node.Require<T>()) {}
  T& GetItem() const { return *_item; }

 private:
  engine::Ref<T> _item;
};

// What all pools do alike.
class ObjectPool : public engine::Tracked, public IIdlePool {
 public:
  ObjectPool(const ObjectPool&) = delete;
  ObjectPool& operator=(const ObjectPool&) = delete;

  void SetDefaultParent(engine::Node* parent) { _defaultParent = parent; }
  void Release(PooledObject& item) { item.Release(); }
  void ReleaseAll();
  void DestroyAll();

  void ObserveIdle(float) override {}
  int TrimUnused(float idleBefore) override;

  // Throws ContentError.
  static const engine::Template& TemplateOf(const std::string& key);

 protected:
  using Wrap = std::unique_ptr<PooledObject> (*)(engine::Node&);
  explicit ObjectPool(Wrap wrap);
  PooledObject& Take(const engine::Template& source);

 private:
  struct Shelf {
    const engine::Template* source;
    std::vector<std::unique_ptr<PooledObject>> items;  // the oldest first
  };
  Shelf& ShelfOf(const engine::Template& source);
  static PooledObject* FindInactive(Shelf& shelf);

  Wrap _wrap;
  std::vector<Shelf> _shelves;
  engine::Ref<engine::Node> _defaultParent;
};

template <class T>
class PoolHandler : public ObjectPool {
 public:
  PoolHandler()
      : ObjectPool([](engine::Node& node) -> std::unique_ptr<PooledObject> {
          return std::make_unique<PooledItem<T>>(node);
        }) {}

  // The newest free object of the template, or a new one; switched on.
  PooledItem<T>& Pool(const engine::Template& source) { return static_cast<PooledItem<T>&>(Take(source)); }
  PooledItem<T>& Pool(const std::string& key) { return Pool(TemplateOf(key)); }
  PooledItem<T>& Pool(const core::TemplateReference& reference) { return Pool(reference.key); }
};

}  // namespace scene
