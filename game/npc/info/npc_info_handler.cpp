#include "game/npc/info/npc_info_handler.h"

#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/ui/widgets/animated_slider.h"

namespace npc {

using core::UnitCategory;
using core::UnitType;

namespace {

bool IsA(const HumanBotUnit& unit, UnitCategory category, UnitType type) {
  return unit.Template()->UnitCategory() == category && unit.Template()->UnitType() == type;
}

bool IsSpecialUnit(const HumanBotUnit& unit) { return IsA(unit, UnitCategory::Creature, UnitType::Kaiju); }

bool IsNpcValid(const HumanBotUnit& unit) {
  return (IsSpecialUnit(unit) || IsA(unit, UnitCategory::Human, UnitType::Civilian)) &&
         !unit.IsReleaseLocked();
}

}  // namespace

// --- one panel ---

NpcInfoPresenter::NpcInfoPresenter(scene::PooledItem<NpcInfoView>& item, const NpcInfoData& data,
                                   scene::IDamage& damage)
    : _item(item), _damage(damage) {
  damage.OnDamaged.Add(this, &NpcInfoPresenter::OnUpdateHealth);
  damage.OnDead.Add(this, &NpcInfoPresenter::OnUpdateHealth);
  damage.OnReset.Add(this, &NpcInfoPresenter::OnResetHealth);
  NpcInfoView& view = item.GetItem();
  view.nicknameText->SetText(data.PlayerName);
  if (view.countrySprite) {
    view.countrySprite->SetSprite(data.CountryIcon);
    view.countrySprite->GetNode().SetActive(data.CountryIcon);  // a giant has no flag
  }
  OnResetHealth();
}

void NpcInfoPresenter::Dispose() {
  if (!_item || !_item->IsAlive()) return;
  _item->Release();
  _item->GetTransform().SetParent(nullptr);  // or it would be destroyed with him
}

void NpcInfoPresenter::OnResetHealth() {
  _item->GetItem().healthSlider->InitValue(_damage->GetHealthPercent());
}
void NpcInfoPresenter::OnUpdateHealth() {
  _item->GetItem().healthSlider->SetValue(_damage->GetHealthPercent());
}

// --- who has one ---

void NpcInfoHandler::Init(UnitManager<HumanBotUnit>& units, const NpcRemoteConfig& config,
                          engine::Event<>& onConfigUpdated) {
  _units = &units, _config = &config, _onConfigUpdated = &onConfigUpdated;
}

void NpcInfoHandler::AddListeners() {
  _units->OnSpawnedEvent.Add(this, &NpcInfoHandler::OnUnitSpawned);
  _units->OnReleasedEvent.Add(this, &NpcInfoHandler::UnregisterUnit);
  _onConfigUpdated->Add(this, &NpcInfoHandler::OnRemoteConfigUpdated);
}

void NpcInfoHandler::RemoveListeners() {
  _units->OnSpawnedEvent.Remove(this, &NpcInfoHandler::OnUnitSpawned);
  _units->OnReleasedEvent.Remove(this, &NpcInfoHandler::UnregisterUnit);
  _onConfigUpdated->Remove(this, &NpcInfoHandler::OnRemoteConfigUpdated);
}

bool NpcInfoHandler::IsNpcInfoVisible(const HumanBotUnit& unit) const {
  return IsSpecialUnit(unit) ||
         (unit.HasSkinConfiguration() ? _config->showHeadInfoAdvanced : _config->showHeadInfoStandard);
}

void NpcInfoHandler::OnUnitSpawned(HumanBotUnit& unit) {
  if (!IsNpcInfoVisible(unit) || !IsNpcValid(unit) || _unitsPresenters.contains(unit.ID())) return;
  std::unique_ptr<NpcInfoPresenter> presenter = CreatePresenter(unit);
  if (!presenter) return;
  _unitsPresenters[unit.ID()] = std::move(presenter);
  unit.OnReleaseLockStateChangedEvent.Add(this, &NpcInfoHandler::OnUnitReleaseLockStateChanged);
}

std::unique_ptr<NpcInfoPresenter> NpcInfoHandler::CreatePresenter(HumanBotUnit& unit) {
  static const INpcInfoOverrider asUsual;
  const INpcInfoOverrider* found = unit.Model()->GetFirstBelow<INpcInfoOverrider>(true);
  const INpcInfoOverrider& overrider = found ? *found : asUsual;
  if (overrider.DisableInfoView()) return nullptr;
  auto& item = _pool.Pool(overrider.Template().IsValid() ? overrider.Template()
                                                         : _provider.GetData().infoViewTemplate);
  engine::Node* parent = overrider.InfoParent();
  item.GetTransform().SetParent(parent ? parent : unit.Model(), false);
  item.GetTransform().SetLocalPosition({0, parent ? 0 : HumanBotOffset, 0});
  return std::make_unique<NpcInfoPresenter>(
      item, overrider.NpcInfoData().value_or(_provider.GetNpcInfoData()), *unit.Damage());
}

void NpcInfoHandler::UnregisterUnit(HumanBotUnit& unit) {
  auto entry = _unitsPresenters.extract(unit.ID());
  if (!entry) return;
  unit.OnReleaseLockStateChangedEvent.Remove(this, &NpcInfoHandler::OnUnitReleaseLockStateChanged);
  entry.mapped()->Dispose();
}

void NpcInfoHandler::OnUnitReleaseLockStateChanged(HumanBotUnit& unit) {
  if (unit.IsReleaseLocked()) UnregisterUnit(unit);
}

void NpcInfoHandler::OnRemoteConfigUpdated() {
  for (HumanBotUnit* unit : _units->Spawned())
    IsNpcInfoVisible(*unit) ? OnUnitSpawned(*unit) : UnregisterUnit(*unit);
}

static const scene::SceneObject<NpcInfoHandler> row(
    "NpcInfoHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<NpcInfoHandler>(*game.ProviderContainer->NpcInfoProvider);
    },
    [](scene::GamePlayHandler& game, NpcInfoHandler& self) {
      self.Init(game.Find<SpawnManager>()->Npc, core::ConfigProvider::Config->AdvancedNpcConfig,
                game.ProviderContainer->ConfigProvider->OnConfigUpdatedEvent);
    });

}  // namespace npc
