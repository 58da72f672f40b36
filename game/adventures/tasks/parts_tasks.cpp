#include "game/adventures/tasks/parts_tasks.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/world/adventure_interactable.h"
#include "game/adventures/world/biome_root.h"
#include "game/adventures/world/biome_station.h"
#include "game/core/assets/instantiate.h"
#include "game/core/text/ln.h"
#include "game/player/player_handler.h"
#include "game/scene/effects/effects_handler.h"

namespace adventures {

using engine::Vec3;

namespace {

template <class Spots, class Spot>
std::vector<engine::Ref<AdventureInteractable>> SpotsOf(const Spots& all, Spot spot) {
  std::vector<engine::Ref<AdventureInteractable>> spots;
  for (const auto& one : all) spots.push_back(one.*spot);
  return spots;
}

}  // namespace

// --- to find ---

CollectPartsTask::CollectPartsTask(const CollectPartsTaskSettings& settings,
                                   const AdventureTaskContext& context)
    : AdventureTask(settings, context), _settings(settings), _guards(context, false, false) {}

void CollectPartsTask::Start() {
  Stop();
  for (const PartSpawn& part : _settings.Parts) {
    if (!Context.Provider->IsPartFound(BiomeId(), part.id)) Place(part);
  }
  ShowProgress();
  _completePending = _lying.empty();
}

void CollectPartsTask::Place(const PartSpawn& part) {
  _guards.Spawn(part.guards);
  engine::Node& point = *Context.Biome->GetPoint(part.pointId);
  Lying lying{
      .part = &part,
      .pickup = AdventureInteractable::Create(point, core::Ln::Get(part.name), [this, &part] { Pick(part); }),
      .model = {}};
  if (part.model.IsValid()) {
    if (auto* model = engine::TheContent().Find<engine::Template>(part.model.key))
      lying.model = core::Instantiate(*model, {.parent = &point});
  }
  _lying.push_back(lying);
}

void CollectPartsTask::TakeAway(const Lying& lying) {
  if (lying.pickup) lying.pickup->GetNode().Destroy();
  if (lying.model) lying.model->Destroy();
}

void CollectPartsTask::Stop() {
  _completePending = false;
  _guards.Release();
  for (const Lying& lying : std::exchange(_lying, {})) TakeAway(lying);
  _highlighter.Reset();
}

void CollectPartsTask::ShowProgress() {
  int total = int(_settings.Parts.size());
  SetProgress(total - int(_lying.size()), total);
}

void CollectPartsTask::UpdateFrame() {
  if (std::exchange(_completePending, false)) return Complete();
  Vec3 player = Context.PlayerHandler->GetMovingTransform()->Position();
  for (const Lying& lying : _lying) _highlighter.Apply(lying.model.Get(), _settings.Highlight, player);
}

// His guards need not be beaten.
void CollectPartsTask::Pick(const PartSpawn& part) {
  auto lying = std::ranges::find(_lying, &part, &Lying::part);
  if (lying == _lying.end()) return;
  TakeAway(*lying);
  _lying.erase(lying);
  Context.Provider->AddFoundPart(BiomeId(), part.id);
  ShowProgress();
  if (_lying.empty()) Complete();
}

bool CollectPartsTask::TryGetNavigationTarget(Vec3 from, Vec3& target) {
  return TryGetNearest(SpotsOf(_lying, &Lying::pickup), from, target) ||
         AdventureTask::TryGetNavigationTarget(from, target);
}

// --- to build in ---

InstallPartsTask::InstallPartsTask(const InstallPartsTaskSettings& settings,
                                   const AdventureTaskContext& context)
    : AdventureTask(settings, context), _settings(settings) {}

void InstallPartsTask::Start() {
  Stop();
  _station = Context.Biome->GetNode().GetFirstBelow<BiomeStation>();
  for (const InstallSlot& slot : _settings.Slots) {
    engine::Node& point = *Context.Biome->GetPoint(slot.pointId);
    _open.push_back({&slot, AdventureInteractable::Create(point, core::Ln::Get(slot.action),
                                                          [this, &slot] { Install(slot); })});
  }
  SetProgress(0, int(_settings.Slots.size()));
}

void InstallPartsTask::Stop() {
  for (const Open& open : std::exchange(_open, {})) {
    if (open.spot) open.spot->GetNode().Destroy();
    if (_station) _highlighter.Clear(_station->GetView(open.slot->partId));
  }
  _highlighter.Reset();
  if (_station) _station->ResetInstalled();
}

void InstallPartsTask::UpdateFrame() {
  if (!_station) return;
  Vec3 player = Context.PlayerHandler->GetMovingTransform()->Position();
  for (const Open& open : _open)
    _highlighter.Apply(_station->GetView(open.slot->partId), _settings.Highlight, player);
}

void InstallPartsTask::Install(const InstallSlot& slot) {
  auto open = std::ranges::find(_open, &slot, &Open::slot);
  if (open == _open.end() || !Context.Provider->IsPartFound(BiomeId(), slot.partId)) return;
  open->spot->GetNode().Destroy();
  _open.erase(open);
  if (_settings.InstallSound != core::EffectName::None)
    Context.Effects->PlayEffect(_settings.InstallSound, Context.Biome->GetPoint(slot.pointId)->Position());
  if (_station) _station->SetInstalled(slot.partId);
  int total = int(_settings.Slots.size());
  SetProgress(total - int(_open.size()), total);
  if (_open.empty()) Complete();
}

bool InstallPartsTask::TryGetNavigationTarget(Vec3 from, Vec3& target) {
  return TryGetNearest(SpotsOf(_open, &Open::spot), from, target) ||
         AdventureTask::TryGetNavigationTarget(from, target);
}

}  // namespace adventures
