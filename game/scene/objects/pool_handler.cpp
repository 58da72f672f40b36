#include "game/scene/objects/pool_handler.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/assets/instantiate.h"

namespace scene {

float PooledObject::GetLifeTime() const { return engine::TheClock().Time() - _spawnTime; }

void PooledObject::SetActive(bool active) {
  if (IsAlive()) _node->SetActive(active);
}

void PooledObject::Respawn() {
  ReleasedAt = std::numeric_limits<float>::infinity();
  _spawnTime = engine::TheClock().Time();
  _spawned = true;
  Show();
}

void PooledObject::Release() {
  if (_spawned) ReleasedAt = engine::TheClock().UnscaledTime();
  _spawned = false;
  Hide();
}

ObjectPool::ObjectPool(Wrap wrap) : _wrap(wrap) { RuntimePoolCleanup::Register(*this); }

const engine::Template& ObjectPool::TemplateOf(const std::string& key) {
  return engine::TheContent().Require<engine::Template>(key);
}

ObjectPool::Shelf& ObjectPool::ShelfOf(const engine::Template& source) {
  auto found = std::ranges::find(_shelves, &source, &Shelf::source);
  return found != _shelves.end() ? *found : _shelves.emplace_back(&source);
}

PooledObject* ObjectPool::FindInactive(Shelf& shelf) {
  for (size_t i = shelf.items.size(); i-- > 0;) {
    PooledObject& item = *shelf.items[i];
    if (!item.IsAlive()) {
      shelf.items.erase(shelf.items.begin() + long(i));
    } else if (!item.IsSpawned()) {
      return &item;
    }
  }
  return nullptr;
}

PooledObject& ObjectPool::Take(const engine::Template& source) {
  PooledObject* item = FindInactive(ShelfOf(source));
  if (!item) {
    // The new object may borrow from this pool as it wakes, so the shelf is looked up afterwards.
    auto made = _wrap(core::Instantiate(source, {.parent = _defaultParent.Get()}));
    item = ShelfOf(source).items.emplace_back(std::move(made)).get();
  }
  item->Respawn();
  return *item;
}

void ObjectPool::ReleaseAll() {
  std::vector<engine::Ref<PooledObject>> all;
  for (Shelf& shelf : _shelves) {
    for (auto& item : shelf.items) all.emplace_back(*item);
  }
  for (auto& item : all) {
    if (item) item->Release();
  }
}

void ObjectPool::DestroyAll() {
  for (Shelf& shelf : std::exchange(_shelves, {})) {
    for (auto& item : shelf.items) {
      if (item->IsAlive()) item->GetTransform().Destroy();
    }
  }
}

int ObjectPool::TrimUnused(float idleBefore) {
  int destroyed = 0;
  for (Shelf& shelf : _shelves) {
    std::erase_if(shelf.items, [&](const std::unique_ptr<PooledObject>& item) {
      if (!item->IsAlive()) return true;
      if (item->IsSpawned() || item->ReleasedAt > idleBefore || item->GetTransform().IsActiveSelf())
        return false;
      item->GetTransform().Destroy();
      ++destroyed;
      return true;
    });
  }
  return destroyed;
}

}  // namespace scene
