/*
 * Shows on an island's machine which parts are built in. OnStarted looks up the island above it
 * and the first InstallPartsTaskSettings among its tasks, then listens for progress. Progress on
 * this island, SetInstalled and ResetInstalled all lead to Refresh, which hands each slot to
 * RefreshSlot, and that swaps a model only when the slot's state has changed. The lever runs on
 * its own and touches none of this.
 */
#include "game/adventures/world/biome_station.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/tasks/adventure_task_settings.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/assets/instantiate.h"
#include "game/core/start/provider_container.h"

namespace adventures {

using engine::Node;
using engine::Vec3;

void BiomeStation::OnStarted() {
  _biome = GetNode().GetInParents<BiomeRoot>();
  if (_biome && _biome->Settings) {
    for (const AdventureTaskSettings* task : _biome->Settings->Tasks) {
      if (!_settings) _settings = dynamic_cast<const InstallPartsTaskSettings*>(task);
    }
  }
  const core::ProviderContainer* services = core::ProviderContainer::Instance;
  // From here on a set _provider means that _biome and _settings are set too; Refresh tests only
  // _provider and relies on that.
  if (!_settings || !services || !services->AdventureProvider) return;
  _provider = services->AdventureProvider;
  _provider->OnProgressChangedEvent.Add(this, &BiomeStation::OnProgressChanged);
  // Parts reported through SetInstalled before the start are already in _installed and show up
  // now.
  Refresh();
}

void BiomeStation::OnProgressChanged(const std::string& biomeId) {
  if (biomeId == _biome->Settings->Id) Refresh();
}

void BiomeStation::Refresh() {
  if (!_provider) return;
  bool all = _provider->IsTaskCompleted(_biome->Settings->Id, _settings->Id);
  // Once the task is completed every slot counts as filled, even after ResetInstalled has emptied
  // _installed.
  for (const InstallSlot& slot : _settings->Slots) RefreshSlot(slot, all || _installed.contains(slot.partId));
}

void BiomeStation::RefreshSlot(const InstallSlot& slot, bool isInstalled) {
  auto [known, isNew] = _views.try_emplace(slot.partId);
  View& view = known->second;
  // A new View also says not installed, so without isNew an empty slot would never get its first
  // EmptySlotModel.
  if (!isNew && view.isInstalled == isInstalled) return;
  if (view.node) view.node->Destroy();
  // The state is noted even if the model or the point is missing, so the slot is not tried again
  // until its state changes.
  view = {.isInstalled = isInstalled, .node = {}};
  const auto& key = (isInstalled ? slot.model : _settings->EmptySlotModel).key;
  auto* model = key.empty() ? nullptr : engine::TheContent().Find<engine::Template>(key);
  Node* point = _biome->GetPoint(slot.pointId);
  if (model && point)
    view.node = core::Instantiate(*model, {.parent = point, .pose = {Vec3::Up() * socketHeight, {}}});
}

Node* BiomeStation::GetView(const std::string& partId) const {
  auto view = _views.find(partId);
  return view == _views.end() ? nullptr : view->second.node.Get();
}

void BiomeStation::SetInstalled(const std::string& partId) {
  _installed.insert(partId);
  Refresh();
}

void BiomeStation::ResetInstalled() {
  _installed.clear();
  Refresh();
}

// Down, and slowly back: he may have to pull it again.
void BiomeStation::PullLever() {
  // The lever is tested first, so a station without one never sets _isPulling. A pull during a
  // running one is dropped.
  if (!lever || std::exchange(_isPulling, true)) return;
  const Vec3 up, down(0, 0, leverAngle);
  engine::TweenLocalRotation(
      *lever, up, down, {.duration = pullDuration, .ease = engine::ease::Out, .onComplete = [this, up, down] {
                           // The way back takes three times as long: with 0.3 s down it is 0.9 s
                           // up, and the lever can be pulled again after 1.2 s.
                           engine::TweenLocalRotation(*lever, down, up,
                                                      {.duration = pullDuration * 3,
                                                       .ease = engine::ease::In,
                                                       .onComplete = [this] { _isPulling = false; }});
                         }});
}

}  // namespace adventures
