#pragma once
// The map of one run with what stands on its slots. All of it goes with the field.

#include <map>

#include "game/minigames/jobs/collector/collector_map.h"

namespace minigames {

class CollectorActivityData;
struct CollectorRemoteConfig;

class CollectorField {
 public:
  static constexpr int MinFrontItems = 15;  // so many of the first collectibles lie ahead of the start

  CollectorField(const CollectorActivityData& activity, const CollectorRemoteConfig& rules,
                 const engine::Node& place);
  CollectorField(const CollectorField&) = delete;
  CollectorField& operator=(const CollectorField&) = delete;
  ~CollectorField();

  engine::Event<CollectorCollectible&> OnItemCollected;
  engine::Event<CollectorObstacle&> OnObstacleTouched;

  const engine::Node* Start() const;  // null on a map without one
  void LayOut();

  // Null when no slot is free.
  engine::Node* FindSlotAhead(const engine::Node& player) const;
  // The obstacles that are farthest from the player come with it.
  void PlaceCollectible(CollectorCollectible& item, engine::Node& slot, const engine::Node& player);
  void MoveObstacle(CollectorObstacle& obstacle, const engine::Node& player);
  void RemoveItemFromSlot(CollectorBaseItem& item);

 private:
  std::vector<engine::Node*> ShuffledFreeSlots() const;
  engine::Node* GetAvailableSlot(const engine::Node& viewer, float min, float max, bool preferFront) const;
  engine::Node* FindSlotBeside(const engine::Node& collectible) const;
  void SetItemToSlot(CollectorBaseItem& item, engine::Node* slot);  // hides it when there is none
  template <class Item>
  Item& Create(const std::string& templateKey, engine::Node& slot, engine::Event<Item&>& touched);

  const CollectorActivityData& _activity;
  const CollectorRemoteConfig& _rules;
  engine::Ref<CollectorMap> _map;
  std::vector<engine::Ref<CollectorObstacle>> _obstacles;
  std::map<const engine::Node*, bool> _busySlots;
  core::Subscriptions _listening;
};

}  // namespace minigames
