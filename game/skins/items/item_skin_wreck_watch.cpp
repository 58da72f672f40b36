#include "game/skins/items/item_skin_wreck_watch.h"

#include "game/scene/damage/explosion_observer.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace skins {

using engine::Node;

scene::IDamage* ItemSkinWreckWatch::FindDamage(const Node& root) {
  auto* vehicle = root.GetComponent<vehicles::IEnterableVehicle>();
  return vehicle ? vehicle->GetDamageSystem() : nullptr;
}

bool ItemSkinWreckWatch::IsBurned(const Node* root) const {
  auto found = _entries.find(root);
  return found != _entries.end() && found->second->burned;
}

void ItemSkinWreckWatch::Watch(Node* root, scene::IDamage* damage) {
  std::erase_if(_entries, [](const auto& entry) { return !entry.second->root; });
  if (!root || !damage || _entries.contains(root)) return;
  auto entry = std::make_unique<Entry>();
  entry->watch = this;
  entry->root = root;
  entry->damage = damage;
  damage->OnDead.Add(entry.get(), &Entry::OnDead);
  damage->OnReset.Add(entry.get(), &Entry::OnReset);
  auto* component = dynamic_cast<engine::Component*>(damage);
  if (auto* explosion =
          component ? component->GetNode().GetComponent<scene::IExplosionObserver>() : nullptr) {
    entry->explodes = true;
    explosion->OnExplodedEvent.Add(entry.get(), &Entry::OnExploded);
  }
  entry->burned = damage->IsDead();
  _entries.emplace(root, std::move(entry));
}

// One that explodes burns only then.
void ItemSkinWreckWatch::Entry::OnDead() {
  if (!explodes) Burn();
}
void ItemSkinWreckWatch::Entry::OnExploded(scene::ExplosionParameters*, Node*) {
  if (damage && damage->IsDead()) Burn();
}
void ItemSkinWreckWatch::Entry::Burn() {
  if (!std::exchange(burned, true) && root) watch->_onBurned(*root);
}
void ItemSkinWreckWatch::Entry::OnReset() {
  if (damage->IsDead()) return;
  if (std::exchange(burned, false) && root) watch->_onRepaired(*root);
}

}  // namespace skins
