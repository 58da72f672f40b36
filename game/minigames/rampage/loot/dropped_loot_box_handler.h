#pragma once
// The boxes of fallen bosses lie where they fell, also in later sessions, until the player opens them. Whoever owns a
// fight drops them, and says what is in them.
//
//   boxes.RegisterOwner(*this);
//   if (!boxes.IsRewardPending(gift)) boxes.Drop(DroppedLootBoxSource::Invasion, index, place);

#include <map>
#include <set>
#include <string>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/minigames/rampage/dropped_loot_box_storage.h"
#include "game/state/storage/storage.h"

namespace engine {
class Node;
class Template;
}  // namespace engine
namespace shop {
class GiftPickupItem;
class GiftsController;
}  // namespace shop

namespace minigames {

class RampageLootBox;

// The same reward is asked for when it drops, when it comes back in a later session and when it is opened.
class IDroppedLootBoxOwner {
 public:
  virtual ~IDroppedLootBoxOwner() = default;
  virtual DroppedLootBoxSource Source() const = 0;
  virtual const engine::Template* LootBoxPrefab() const = 0;  // has a RampageLootBox; null: none
  virtual shop::GiftPickupItem* ResolveReward(int sourceIndex) const = 0;
  virtual shop::GiftPickupItem* ResolveFallbackReward(int sourceIndex) const = 0;  // when there is no other
  virtual void OnLootBoxInteracted(int sourceIndex) = 0;                           // he begins to open it
};

struct DroppedLootBoxEventData {
  DroppedLootBoxSource Source = DroppedLootBoxSource::Rampage;
  int SourceIndex = 0;
  int AgeSeconds = 0;
  bool IsRestored = false;  // it comes from an earlier session
  int PendingCount = 0;     // afterwards
};

class DroppedLootBoxHandler : public engine::Tracked {
 public:
  static constexpr size_t MaxPendingBoxes = 5;
  static constexpr float NavMeshSampleRadius = 2;  // m

  DroppedLootBoxHandler(state::Storage<DroppedLootBoxStorage>& storage, shop::GiftsController* gifts)
      : _storage(storage), _gifts(gifts) {}

  engine::Event<const DroppedLootBoxEventData&> OnDroppedEvent, OnClaimedEvent, OnAutoGrantedEvent,
      OnLostEvent;

  void RegisterOwner(IDroppedLootBoxOwner& owner) { _owners[owner.Source()] = &owner; }
  // With more than five, the oldest is given to him. Nothing drops for an index without a reward.
  void Drop(DroppedLootBoxSource source, int sourceIndex, engine::Vec3 position);
  bool IsRewardPending(const shop::GiftPickupItem* gift) const;

  void Starting();  // brings back those of earlier sessions
  void Dispose();

 private:
  using Entry = DroppedLootBoxEntry;

  std::vector<Entry>& Boxes() const;
  IDroppedLootBoxOwner* OwnerOf(const Entry& entry) const;
  const Entry* Find(const std::string& id) const;
  DroppedLootBoxEventData EventOf(const Entry& entry, bool isRestored, int pendingOffset) const;
  bool TrySpawn(const Entry& entry, bool isNew);
  void TrimToCapacity();
  void Release(const std::string& id);
  void OnBoxInteract(RampageLootBox& box);
  void OnBoxClaimed(RampageLootBox& box);

  state::Storage<DroppedLootBoxStorage>& _storage;
  shop::GiftsController* _gifts;  // may be null
  std::map<DroppedLootBoxSource, IDroppedLootBoxOwner*> _owners;
  std::map<std::string, engine::Ref<engine::Node>> _spawned;  // by id
  std::set<std::string> _restored;
};

}  // namespace minigames
