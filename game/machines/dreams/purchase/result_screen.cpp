/*
 * Shows the window of a fulfilled dream and has the vehicle brought on request. Show takes the
 * pause, the protection and the listeners at once and loads the view afterwards, while Close gives
 * them all back and may come at any moment, even during the loading. _creator is both the sign of
 * being open and the mark of one particular opening: a load that finds another one there has come
 * too late and releases its view. Spawn recognises its opening by the view in the same way.
 */
#include "game/machines/dreams/purchase/result_screen.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/ui/make.h"
#include "game/core/assets/play_sound.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/ui/widgets/balances.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace machines {

using core::WordIDs;

void DreamMachineResultView::SetVehicle(const state::ItemObject& vehicle) {
  name->SetText(vehicle.GetNameTranslation());
  _icons.Bind(icon, vehicle.Icon());
}

DreamMachineResultScreen::DreamMachineResultScreen(core::TemplateReference view,
                                                   const DreamMachineInterruptions& interruptions,
                                                   state::InventoryMachine& inventory,
                                                   const state::InventoryMapperProvider& mapper,
                                                   vehicles::ManualSpawnerController& spawner,
                                                   player::PlayerHandler& player)
    : _reference(std::move(view)),
      _interruptions(interruptions),
      _inventory(inventory),
      _mapper(mapper),
      _spawner(spawner),
      _player(player) {}

void DreamMachineResultScreen::Show(const state::ItemObject& vehicle) {
  if (IsOpened()) return;
  // Set before ShowAsync starts, which compares its own creator with this one.
  _creator = std::make_shared<Creator>(_reference);
  _vehicle = &vehicle;
  _hold.Take({.player = state::PlayerPauseType::Shop});
  _player.AddProtection();
  // An interruption closes the window just as its button does, even before the view has arrived.
  _interruptions.Listen(_listening, [this] { Close(); });
  ShowAsync(this, _creator).Forget();
}

engine::Task<> DreamMachineResultScreen::ShowAsync(engine::Ref<DreamMachineResultScreen> self,
                                                   std::shared_ptr<Creator> creator) {
  std::exception_ptr error;
  try {
    DreamMachineResultView* view = co_await creator->InstantiateAsync();
    // The creators differ if the window was closed meanwhile, or closed and opened again for
    // another vehicle; then the view that arrived is not bound to anything.
    if (self && self->_creator == creator) {
      self->_view = view;
      view->SetVehicle(*self->_vehicle);
      core::PlaySound("interface/dream_bought");
      self->_listening.Add(view->doneButton->OnClick, self.Get(), &DreamMachineResultScreen::Close);
      self->_listening.Add(view->spawnButton->OnClick, self.Get(), &DreamMachineResultScreen::RequestSpawn);
    }
  } catch (...) {
    error = std::current_exception();
  }
  if (error) core::CrashLogger::LogException(error);
  // A window that could not be built must not leave him paused and protected, so the failure
  // closes it. A failure that belongs to an earlier opening leaves the present one alone.
  if (error && self && self->_creator == creator) self->Close();
  // Close has already called Release, but perhaps while the view was still loading; this call lets
  // go of what arrived after it.
  if (!self || self->_creator != creator) creator->Release();
}

void DreamMachineResultScreen::Close() {
  // Emptied first, so a repeated or nested call returns at once and the protection is removed
  // exactly once for each Show.
  std::shared_ptr<Creator> creator = std::exchange(_creator, nullptr);
  if (!creator) return;
  _player.RemoveProtection();
  _listening.Clear();
  _view.Clear();
  creator->Release();
  _hold.Release();
  // Raised last, when IsOpened is false and everything has been given back, so a listener may open
  // the window again.
  OnClosedEvent();
}

// --- having it brought -----------------------------------------------------------------------------------------------

void DreamMachineResultScreen::TellItFailed() {
  _interruptions.events.FireFailNotify(WordIDs::spawn_vehicle_error);
}

void DreamMachineResultScreen::RequestSpawn() {
  // The button is disabled while a vehicle is being brought, so a second press is ignored.
  if (!_view || !_view->spawnButton->IsEnabled()) return;
  core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(_vehicle);
  // Ownership is asked anew, as it may have changed since the window opened. A vehicle that is
  // already being spawned is refused as well.
  if (!unit || !_inventory.HasPersistentItem(_vehicle) || _spawner.IsSpawning(unit)) return TellItFailed();
  _view->spawnButton->SetEnabled(false);
  Spawn(this, unit, _view).Forget();
}

engine::Task<> DreamMachineResultScreen::Spawn(engine::Ref<DreamMachineResultScreen> self,
                                               core::UnitSettings* unit,
                                               engine::Ref<DreamMachineResultView> view) {
  // Holds only for the opening that asked for the vehicle: after Close _view is empty, and after
  // another Show it becomes a different view. The captured references stay valid across the wait,
  // because they point into the coroutine's own frame.
  auto isShown = [&] { return self && view && self->_view == view; };
  // Taken before the wait, since the spawner may still be needed to take the car back when the
  // screen is gone.
  engine::Ref<vehicles::ManualSpawnerController> spawner(self->_spawner);
  try {
    npc::CarUnit* car = co_await spawner->TrySpawnVehicle(unit);
    if (car && isShown()) {
      self->Close();
    } else if (car && spawner) {
      // He closed the window before the car came, so it goes back to the spawner.
      spawner->ReleaseVehicle(car);  // nobody waits for it any more
    }
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    if (isShown()) self->TellItFailed();
  }
  // After a success Close has cleared _view and this does nothing. It lets him try again after an
  // exception or when no car came.
  if (isShown()) view->spawnButton->SetEnabled(true);
}

// --- the view --------------------------------------------------------------------------------------------------------

namespace {

namespace make = engine::make;

// Keep stores the widgets in the view's fields, which SetVehicle and ShowAsync rely on. Name and
// picture start empty and are filled by SetVehicle, and the close button also answers to the menu
// key.
void BuildResult(engine::Node& node) {
  auto& view = node.AddComponent<DreamMachineResultView>();
  make::Screen("DreamMachineResult", core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .With(make::Shade(), ui::Balances({ui::BalanceOf::Money}).At(engine::Place::RightTop, 24, 24),
            make::Panel("Window")
                .Width(760)
                .Center()
                .Across(engine::LayoutGroup::Align::Center)
                .With(make::Title(core::Ln::Get(WordIDs::dream_machine_true)),
                      make::Picture("Vehicle", 360, 360).Keep(view.icon), make::Title("").Keep(view.name),
                      make::Row().With(
                          core::pieces::WordButton("Done", WordIDs::button_close)
                              .Component<core::PressedByKey>(std::string("Menu"))
                              .Keep(view.doneButton),
                          core::pieces::WordButton("Spawn", WordIDs::dream_machine_drive, "confirm")
                              .Keep(view.spawnButton))))
      .BuildOn(node);
}
ENGINE_TEMPLATE("DreamMachineResult", BuildResult);

}  // namespace
}  // namespace machines
