#include "game/minigames/rampage/loot/dropped_loot_box_handler.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/nav/navigation.h"
#include "game/core/time/times.h"
#include "game/minigames/rampage/loot/rampage_loot_box.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace minigames {

using engine::Node;
using engine::Vec3;

namespace {

// A game may begin with the same random numbers as the last one.
std::string NewId() {
  std::string id = fmt::format("{:08x}", uint32_t(core::Times::UtcNowDateTimeSeconds()));
  for (int i = 0; i < 3; ++i) id += fmt::format("{:08x}", uint32_t(engine::TheRandom().Next()));
  return id;
}

shop::GiftPickupItem* RewardOf(const IDroppedLootBoxOwner& owner, int index) {
  shop::GiftPickupItem* reward = owner.ResolveReward(index);
  return reward ? reward : owner.ResolveFallbackReward(index);
}

// Where he can get at it.
Vec3 PlaceOf(Vec3 position) {
  engine::NavHit nearest;
  return engine::TheNavigation().FindNearest(position, DroppedLootBoxHandler::NavMeshSampleRadius, 0,
                                             engine::kAllAreas, &nearest)
             ? nearest.position
             : position;
}

}  // namespace

std::vector<DroppedLootBoxEntry>& DroppedLootBoxHandler::Boxes() const { return _storage.GetData().boxes; }

IDroppedLootBoxOwner* DroppedLootBoxHandler::OwnerOf(const Entry& entry) const {
  auto found = _owners.find(entry.source);
  return found == _owners.end() ? nullptr : found->second;
}

const DroppedLootBoxEntry* DroppedLootBoxHandler::Find(const std::string& id) const {
  auto found = std::ranges::find(Boxes(), id, &Entry::id);
  return id.empty() || found == Boxes().end() ? nullptr : &*found;
}

DroppedLootBoxEventData DroppedLootBoxHandler::EventOf(const Entry& entry, bool isRestored,
                                                       int pendingOffset) const {
  return {entry.source, entry.sourceIndex,
          int(std::max<int64_t>(0, core::Times::UtcNowDateTimeSeconds() - entry.createdAtUtc)), isRestored,
          std::max(0, int(Boxes().size()) + pendingOffset)};
}

bool DroppedLootBoxHandler::IsRewardPending(const shop::GiftPickupItem* gift) const {
  return gift && std::ranges::any_of(Boxes(), [&](const Entry& entry) {
           const IDroppedLootBoxOwner* owner = OwnerOf(entry);
           return owner && owner->ResolveReward(entry.sourceIndex) == gift;
         });
}

void DroppedLootBoxHandler::Drop(DroppedLootBoxSource source, int sourceIndex, Vec3 position) {
  if (!_owners.contains(source)) return;
  const state::Trade trade{&_storage};
  TrimToCapacity();
  const Entry entry{
      NewId(), source, sourceIndex, position.x, position.y, position.z, core::Times::UtcNowDateTimeSeconds()};
  if (!TrySpawn(entry, true)) return;
  Boxes().push_back(entry);
  OnDroppedEvent(EventOf(entry, false, 0));
}

void DroppedLootBoxHandler::TrimToCapacity() {
  while (Boxes().size() >= MaxPendingBoxes) {
    const Entry oldest = Boxes().front();
    const IDroppedLootBoxOwner* owner = OwnerOf(oldest);
    shop::GiftPickupItem* reward = owner ? RewardOf(*owner, oldest.sourceIndex) : nullptr;
    if (reward && _gifts) _gifts->PickupRampageLootBox(*reward);
    OnAutoGrantedEvent(EventOf(oldest, _restored.contains(oldest.id), -1));
    Release(oldest.id);
    if (!Boxes().empty() && Boxes().front().id == oldest.id) Boxes().erase(Boxes().begin());  // without an id
  }
}

bool DroppedLootBoxHandler::TrySpawn(const Entry& entry, bool isNew) {
  if (entry.id.empty()) return false;
  if (_spawned.contains(entry.id)) return true;
  const IDroppedLootBoxOwner* owner = OwnerOf(entry);
  const engine::Template* source = owner ? owner->LootBoxPrefab() : nullptr;
  if (!source) return false;
  if (!RewardOf(*owner, entry.sourceIndex)) {
    engine::log::Warning("[DroppedLootBox] No reward for {} index {}, dropping the entry.",
                         engine::NameOf(entry.source), entry.sourceIndex);
    return false;
  }
  Node& node = Node::Build("LootBox", nullptr, [&](Node& root) {
    root.SetPosition(PlaceOf({entry.x, entry.y, entry.z}));
    source->build(root);
  });
  auto& box = *node.GetFirstBelow<RampageLootBox>(true);
  box.Id = entry.id;
  box.OnInteract.Add(this, &DroppedLootBoxHandler::OnBoxInteract);
  box.OnClaimed.Add(this, &DroppedLootBoxHandler::OnBoxClaimed);
  if (isNew && box.enableFeedback) box.enableFeedback->PlayFeedbacks();
  _spawned.emplace(entry.id, node);
  return true;
}

void DroppedLootBoxHandler::OnBoxInteract(RampageLootBox& box) {
  const Entry* entry = Find(box.Id);
  IDroppedLootBoxOwner* owner = entry ? OwnerOf(*entry) : nullptr;
  if (!owner) return;
  box.pickupItem = RewardOf(*owner, entry->sourceIndex);
  owner->OnLootBoxInteracted(entry->sourceIndex);
}

void DroppedLootBoxHandler::OnBoxClaimed(RampageLootBox& box) {
  const std::string id = box.Id;
  const Entry* entry = Find(id);
  if (!entry) return Release(id);
  const DroppedLootBoxEventData data = EventOf(*entry, _restored.contains(id), -1);
  Release(id);
  OnClaimedEvent(data);
}

void DroppedLootBoxHandler::Release(const std::string& id) {
  if (id.empty()) return;
  _restored.erase(id);
  if (auto spawned = _spawned.extract(id); spawned && spawned.mapped()) spawned.mapped()->Destroy();
  if (std::erase_if(Boxes(), [&](const Entry& entry) { return entry.id == id; })) _storage.Flush();
}

void DroppedLootBoxHandler::Starting() {
  const state::Trade trade{&_storage};
  if (Boxes().size() > MaxPendingBoxes) {  // only a damaged save has more
    engine::log::Warning("[DroppedLootBox] Of {} boxes the last {} are kept.", Boxes().size(),
                         MaxPendingBoxes);
    Boxes().erase(Boxes().begin(), Boxes().end() - long(MaxPendingBoxes));
  }
  for (size_t i = Boxes().size(); i-- > 0;) {
    const Entry entry = Boxes()[i];
    if (TrySpawn(entry, false)) {
      _restored.insert(entry.id);
    } else {
      Boxes().erase(Boxes().begin() + long(i));
      OnLostEvent(EventOf(entry, true, 0));
    }
  }
}

void DroppedLootBoxHandler::Dispose() { _spawned.clear(); }

static const scene::SceneObject<DroppedLootBoxHandler> row("DroppedLootBoxHandler",
                                                           [](scene::GamePlayHandler& game) {
                                                             return std::make_unique<DroppedLootBoxHandler>(
                                                                 *game.SaveMachine->DroppedLootBoxStorage,
                                                                 game.GiftsController);
                                                           });

}  // namespace minigames
