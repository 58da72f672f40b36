#include "game/minigames/jobs/collector/collector_field.h"

#include "game/core/assets/instantiate.h"
#include "game/core/base/sorting.h"
#include "game/minigames/jobs/collector/collector_activity_data.h"
#include "game/minigames/jobs/collector_manager_data.h"
#include "game/scene/objects/pool_handler.h"

namespace minigames {

using engine::Node;
using engine::Vec3;
using scene::ObjectPool;

CollectorField::CollectorField(const CollectorActivityData& activity, const CollectorRemoteConfig& rules,
                               const Node& place)
    : _activity(activity),
      _rules(rules),
      _map(core::Instantiate<CollectorMap>(ObjectPool::TemplateOf(activity.mapTemplate),
                                           {.pose = {place.Position(), place.Rotation()}})) {}

CollectorField::~CollectorField() {
  _listening.Clear();
  if (_map) _map->GetNode().Destroy();
}

const Node* CollectorField::Start() const {
  return _map->playerSpawns.empty() ? nullptr : _map->playerSpawns.front().Get();
}

template <class Item>
Item& CollectorField::Create(const std::string& templateKey, Node& slot, engine::Event<Item&>& touched) {
  Item& item = core::Instantiate<Item>(ObjectPool::TemplateOf(templateKey));
  item.GetNode().SetParent(&_map->GetNode());
  _listening.Add(item.OnCollectedEvent, [&touched](Item& self) { touched(self); });
  SetItemToSlot(item, &slot);
  return item;
}

void CollectorField::LayOut() {
  for (int i = 0; i < _rules.collectiblesParallelCount; ++i) {
    std::vector<Node*> free = ShuffledFreeSlots();
    if (free.empty()) return;
    Node& slot = i < MinFrontItems ? *FindSlotAhead(*Start()) : *free.front();
    Create(_activity.collectibleTemplate, slot, OnItemCollected);
    for (int j = 0; j < _rules.obstaclesPerCollectibleCount; ++j)
      if (Node* beside = FindSlotBeside(slot))
        _obstacles.emplace_back(Create(_activity.obstacleTemplate, *beside, OnObstacleTouched));
  }
}

// --- slots ---

std::vector<Node*> CollectorField::ShuffledFreeSlots() const {
  std::vector<Node*> free;
  for (const engine::Ref<Node>& slot : _map->collectiblesSpawns) {
    auto known = _busySlots.find(slot.Get());
    if (known == _busySlots.end() || !known->second) free.push_back(slot.Get());
  }
  core::Sorting::Shuffle(free);
  return free;
}

// Of shuffled slots, the first of a kind is one drawn by chance.
Node* CollectorField::GetAvailableSlot(const Node& viewer, float min, float max, bool preferFront) const {
  constexpr float kAhead = 0.2f;  // the cosine of the widest angle
  std::vector<Node*> free = ShuffledFreeSlots();
  Node* behind = nullptr;
  for (Node* slot : free) {
    Vec3 way = slot->Position() - viewer.Position();
    float distance = Vec3::Distance(slot->Position(), viewer.Position());
    if (distance < min || distance > max) continue;
    if (!preferFront || Vec3::Dot(viewer.Rotation().Forward(), way) > kAhead * distance) return slot;
    if (!behind) behind = slot;
  }
  return behind || free.empty() ? behind : free.front();
}

Node* CollectorField::FindSlotAhead(const Node& player) const {
  return GetAvailableSlot(player, _rules.distanceToPlayerMin, _rules.distanceToPlayerMax, true);
}

Node* CollectorField::FindSlotBeside(const Node& collectible) const {
  return GetAvailableSlot(collectible, _rules.obstacleMinRadius, _rules.obstacleMaxRadius, false);
}

void CollectorField::SetItemToSlot(CollectorBaseItem& item, Node* slot) {
  RemoveItemFromSlot(item);
  if (!slot) return;
  item.GetNode().SetPosition(slot->Position());
  item.GetNode().SetRotation(slot->Rotation());
  item.GetNode().SetActive(true);
  item.SetSlot(slot);
  _busySlots[slot] = true;
}

void CollectorField::RemoveItemFromSlot(CollectorBaseItem& item) {
  if (!item.GetSlot()) return;
  _busySlots[item.GetSlot()] = false;
  item.SetSlot(nullptr);
  item.GetNode().SetActive(false);
}

// --- moving on ---

void CollectorField::PlaceCollectible(CollectorCollectible& item, Node& slot, const Node& player) {
  SetItemToSlot(item, &slot);
  auto away = [&](auto& obstacle) {
    return Vec3::Distance(obstacle->GetNode().Position(), player.Position());
  };
  for (int i = 0; i < _rules.obstaclesPerCollectibleCount && !_obstacles.empty(); ++i) {
    Node* beside = FindSlotBeside(slot);
    if (!beside) return;
    SetItemToSlot(**std::ranges::max_element(_obstacles, {}, away), beside);
  }
}

void CollectorField::MoveObstacle(CollectorObstacle& obstacle, const Node& player) {
  SetItemToSlot(obstacle,
                GetAvailableSlot(player, _rules.distanceToPlayerMin, _rules.distanceToPlayerMax, false));
}

}  // namespace minigames
