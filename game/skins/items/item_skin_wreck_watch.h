#pragma once
// Tells when a vehicle that wears a pattern has burnt out, and when it has been repaired.

#include <functional>
#include <unordered_map>

#include "engine/scene/node.h"

namespace scene {
class ExplosionParameters;
class IDamage;
class IExplosionObserver;
}  // namespace scene

namespace skins {

class ItemSkinWreckWatch {
 public:
  using Callback = std::function<void(engine::Node&)>;
  ItemSkinWreckWatch(Callback onBurned, Callback onRepaired)
      : _onBurned(std::move(onBurned)), _onRepaired(std::move(onRepaired)) {}

  static scene::IDamage* FindDamage(const engine::Node& root);  // of a vehicle; null for anything else
  void Watch(engine::Node* root, scene::IDamage* damage);
  void Unwatch(const engine::Node* root) { _entries.erase(root); }
  void UnwatchAll() { _entries.clear(); }
  bool IsBurned(const engine::Node* root) const;

 private:
  struct Entry : engine::Tracked {  // its listening ends with it
    ItemSkinWreckWatch* watch = nullptr;
    engine::Ref<engine::Node> root;
    engine::Ref<scene::IDamage> damage;
    bool explodes = false, burned = false;
    void OnDead();
    void OnExploded(scene::ExplosionParameters*, engine::Node*);
    void OnReset();
    void Burn();
  };

  Callback _onBurned, _onRepaired;
  std::unordered_map<const engine::Node*, std::unique_ptr<Entry>> _entries;
};

}  // namespace skins
