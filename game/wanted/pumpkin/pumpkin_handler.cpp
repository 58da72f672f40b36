/*
 * Counts pumpkin hits per person and turns first hits into saved progress of the event. TryPumpkin
 * is the way in: it finds the unit, raises its stack in _stacks, shows or enlarges the skin, tells
 * listeners, and at five calls Explode. A stack ends in DropStack, either through the burst or
 * through the unit's release event. The first hit of a stack also adds to the stored progress,
 * which drives the stand's bar and its cover. Init has to run before Starting or any hit, since
 * both use the pointers that it sets.
 */
#include "game/wanted/pumpkin/pumpkin_handler.h"

#include "game/core/assets/instantiate.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/pool_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/wanted/pumpkin/pumpkin_handler_data.h"
#include "game/wanted/pumpkin/pumpkin_storage.h"

namespace wanted {

using engine::Node;
using engine::Vec3;
using npc::HumanBotUnit;

namespace {

constexpr float kScalePerStack = 0.3f;
constexpr float kAnimationDuration = 0.4f;    // s
// The head sits 1.2 m above the skin's origin, so scaling by 1 + g would lift it by 1.2 * g; the
// skin is lowered by as much.
constexpr float kSkinOffsetYByScale = -1.2f;  // m; keeps the growing head on its shoulders

}  // namespace

PumpkinHandler::PumpkinHandler(npc::UnitManager<HumanBotUnit>& humans, const PumpkinHandlerData& data,
                               state::Storage<PumpkinStorage>& storage, PumpkinBindings bindings)
    : _humans(humans), _data(data), _storage(storage), _bindings(bindings) {}

void PumpkinHandler::Init(state::InventoryMachine& inventory, scene::DamageHandler& damage,
                          scene::EffectsHandler& effects) {
  _inventory = &inventory;
  _damage = &damage;
  _effects = &effects;
}

// Shows the saved state on the stand. It may be called again at any time, as it only reads the
// storage and the inventory.
void PumpkinHandler::Starting() {
  OnPumpkinRefreshState();
  _bindings.Stand->ShowProgress(GetPumpkinEventProgress(), MaxProgress);
}

int PumpkinHandler::GetPumpkinEventProgress() const { return _storage.GetData().Progress; }

// --- heads ---

void PumpkinHandler::TryPumpkin(npc::UnitData& person, Node* attacker) {
  if (!person.Settings() || person.Settings()->unitCategory != core::UnitCategory::Human) return;
  HumanBotUnit* unit = _humans.GetInstanceById(person.GetNode().ObjectId());
  // A unit whose release is locked gets no pumpkin, and one without a head has nothing to hang it
  // on.
  if (!unit || unit->IsReleaseLocked() || !unit->Head()) return;

  // A missing entry is created with Value 0, so the first hit makes it 1.
  StackData& stack = _stacks[unit->ID()];
  // The count is copied because Explode erases the entry, after which the reference to the stack
  // is dead.
  const int count = ++stack.Value;
  if (count == 1) {
    ApplyPumpkinView(stack, *unit->Head());
    // Subscribed once per stack, so that a pooled unit does not come back with its old pumpkin.
    unit->OnReleaseEvent.Add(this, &PumpkinHandler::DropStack);
    OnPumpkinEventAddProgress();
  } else {
    Grow(stack);
  }
  // Raised before the burst, so listeners hear of the fifth pumpkin too.
  OnPumpkinUpdatedEvent(person, count);
  if (count >= StacksToExplode) Explode(*unit, attacker);
}

void PumpkinHandler::ApplyPumpkinView(StackData& stack, Node& head) const {
  try {
    stack.SkinObj = core::Instantiate(scene::ObjectPool::TemplateOf(_data.pumpkinSkin.contentRef.key),
                                      {.parent = &head, .pose = {_data.pumpkinSkin.offset, {}}});
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());  // it still counts, and still bursts
  }
}

// It swells to twice its growth and settles.
void PumpkinHandler::Grow(StackData& stack) const {
  Node* skin = stack.SkinObj.Get();
  if (!skin) return;
  // The second pumpkin gives 0.3, so the scale runs from 1.6 to 1.3; the fourth gives 0.9 and
  // settles at 1.9, with the skin 1.08 m lower.
  const float growth = float(stack.Value - 1) * kScalePerStack;
  auto show = [skin, offset = _data.pumpkinSkin.offset](float grown) {
    skin->SetLocalScale(Vec3::One() * (1 + grown));
    skin->SetLocalPosition(offset + Vec3::Up() * (grown * kSkinOffsetYByScale));
  };
  // A hit within 0.4 s of the last would otherwise leave two tweens setting the same scale.
  stack.Growing.Stop();
  stack.Growing = engine::TheTweens().Float(
      skin, 2 * growth, growth, show, {.duration = kAnimationDuration, .ease = engine::ease::InOutBack});
}

void PumpkinHandler::Explode(HumanBotUnit& unit, Node* attacker) {
  // The stack goes first: should the damage release the unit, DropStack is no longer subscribed
  // and nothing is dropped twice.
  DropStack(unit);
  _effects->PlayEffect(_data.pumpkinDestructionEffect, unit.Head()->Position());
  _damage->TryDamageByPumpkinDetonation(unit.Position(), attacker);
  OnPumpkinHeadExplodedEvent();
}

void PumpkinHandler::DropStack(HumanBotUnit& unit) {
  // The unit outlives its stack, and its next first pumpkin subscribes again.
  unit.OnReleaseEvent.Remove(this, &PumpkinHandler::DropStack);
  // Yields an empty handle if the unit has no stack, and then nothing happens.
  auto stack = _stacks.extract(unit.ID());
  if (stack && stack.mapped().SkinObj) stack.mapped().SkinObj->Destroy();
}

// --- the event ---

void PumpkinHandler::OnPumpkinEventAddProgress() {
  PumpkinStorage& saved = _storage.GetData();
  // Once completed, new heads still grow and burst but no longer count, so the finish is announced
  // once.
  if (saved.Completed) return;
  _bindings.Stand->ShowProgress(++saved.Progress, MaxProgress);
  if (saved.Progress >= MaxProgress) {
    // Must be set before the refresh, which reads it to swap the cover for the chests.
    saved.Completed = true;
    OnPumpkinRefreshState();
    OnPumpkinFinishedEvent();
  }
  _storage.Flush();
}

void PumpkinHandler::OnPumpkinRefreshState() const {
  PumpkinStand& stand = *_bindings.Stand;
  const bool isCompleted = _storage.GetData().Completed;
  stand.RewardCover->SetActive(!isCompleted);
  stand.RewardContainer->SetActive(isCompleted);
  auto isTaken = [this](const state::ItemObject* reward) { return _inventory->HasPersistentItem(reward); };
  // The stand disappears once every reward is owned; an empty list of rewards counts as owned too.
  if (std::ranges::all_of(_data.rewards, isTaken)) stand.GetNode().SetActive(false);
}

static const scene::SceneObject<PumpkinHandler> row(
    "PumpkinHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PumpkinHandler>(
          game.Find<npc::SpawnManager>()->Npc, *game.Data->pumpkinHandlerData,
          *game.SaveMachine->PumpkinStorage, game.Bindings<PumpkinBindings>());
    },
    [](scene::GamePlayHandler& game, PumpkinHandler& self) {
      self.Init(*game.InventoryMachine, *game.DamageHandler, *game.EffectsHandler);
    },
    &scene::GamePlayHandler::PumpkinHandler);

}  // namespace wanted
