/*
 * Keeps a panel over the pet in step with what happens to it. PetsInfoHandler hears the events of
 * the PetController and hands them to a PetInfoPresenter, which reads the unit and sets the
 * controls of a PetInfoView. The presenter is made at the first spawn, and its panel is built once
 * and used again for later pets. Releasing a pet only hides the panel, while Dispose destroys it.
 */
#include "game/pets/care/pets_info_handler.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/mind/pet_controller.h"
#include "game/pets/pets_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace pets {

using engine::Node;

// --- the panel ---

void PetInfoView::SetTarget(Node* target) {
  if (sticker) sticker->SetTarget(target);
}
void PetInfoView::SetMaxHp(float value) { hpSlider->Slider().SetRange(0, value); }
void PetInfoView::SetMaxSatiety(float value) { satietySlider->Slider().SetRange(0, value); }
void PetInfoView::SetHp(float value) { hpSlider->SetValue(value); }
void PetInfoView::SetSatiety(float value) { satietySlider->SetValue(value); }
void PetInfoView::Enable(bool shown) { sheet->SetActive(shown); }

// Sets the bars with InitValue, not with SetValue as later updates do, so a new pet's panel
// doesn't run from the values of the one before.
void PetInfoView::InitData(const PetInfoData& data) {
  petName->SetText(data.Name);
  hpSlider->InitValue(data.Hp);
  satietySlider->InitValue(data.Satiety);
  SetStatus(data.Status);
}

void PetInfoView::SetStatus(PetStatus status) {
  const auto found =
      _statusConfig ? _statusConfig->Items.find(status) : decltype(_statusConfig->Items.end()){};
  // The iterator is looked at only when there is a config, since without one it belongs to no map.
  const bool hasIcon = _statusConfig && found != _statusConfig->Items.end() && found->second.IsValid();
  // A status without a valid icon hides the picture, so the icon of the previous status doesn't
  // stay on show.
  statusIcon->GetNode().SetActive(hasIcon);
  if (hasIcon) statusIcon->SetSprite(found->second);
}

namespace {

using namespace engine::make;

// The Keep calls fill the view's references while the sheet is built. The view uses its sliders,
// name, icon and sheet without checking them, so each has to be kept here.
void BuildPetInfo(Node& node) {
  auto& view = node.AddComponent<PetInfoView>();
  auto& sticker = node.AddComponent<ui::CameraFacedSticker>();
  sticker.offset = 0;  // the pet says where
  sticker.shrinksWithin = 6;
  view.sticker = sticker;
  auto bar = [](const char* name, const char* color, engine::Ref<ui::AnimatedSlider>& slider) {
    return Bar(name, color).Height(12).Component<ui::AnimatedSlider>().Keep(slider);
  };
  ui::FacingSheet("Sheet", 300, 92, 0.0042f)
      .Keep(view.sheet)
      .With(Panel("Plate", "hud")
                .Fill()
                .Pad(10)
                .Gap(6)
                .With(Row(10).With(Picture("Mood", 40, 40).Keep(view.statusIcon),
                                   Text("", "hud small").FontSize(30).OneLine(20).Grow().Keep(view.petName)),
                      bar("Health", "confirm", view.hpSlider), bar("Satiety", "accent", view.satietySlider)))
      .Build(node);
}

ENGINE_TEMPLATE("pets/info_panel", BuildPetInfo);

}  // namespace

// --- whose it is ---

void PetInfoPresenter::Init(PetBotUnit& unit, bool hasPrey) {
  _unit = unit;
  // Only the first pet gets here with no view. The panel has no parent node and so lasts beyond
  // the pet it was built for.
  if (!_view) {
    Node& node = Node::Build("Pet's panel", nullptr,
                             engine::TheContent().Require<engine::Template>("pets/info_panel").build);
    node.SetPosition(unit.Position());
    _view = node.Require<PetInfoView>();
    _view->Init(_config.StatusConfig);
  }
  _view->SetTarget(unit.View()->InfoViewPoint.Get());
  // The ranges are set before InitData, so that the new values land on this pet's scale and not on
  // that of the last one.
  _view->SetMaxHp(float(unit.MaxHp()));
  _view->SetMaxSatiety(unit.MaxSatiety);
  const state::ItemObject* item = _inventoryMapper.GetItemObjectByUnitSettings(unit.Template());
  // The first match wins. A pet with no health is Died even when its satiety is 0 as well, and a
  // hungry one shows Hungry even while it has prey.
  const PetStatus status = unit.Hp() < 1       ? PetStatus::Died
                           : unit.Satiety <= 0 ? PetStatus::Hungry
                           : hasPrey           ? PetStatus::WithPrey
                                               : PetStatus::Happy;
  // A unit without an item in the inventory gets an empty name.
  _view->InitData({item ? core::Ln::Get(item->itemNameID) : "", float(unit.Hp()), unit.Satiety, status});
  _view->Enable(true);
}

// After Disable there is no unit, so a late event leaves the hidden panel as it is.
void PetInfoPresenter::UpdateHp() {
  if (_unit && _view) _view->SetHp(float(_unit->Hp()));
}

void PetInfoPresenter::UpdateSatiety() {
  if (_unit && _view) _view->SetSatiety(_unit->Satiety);
}

void PetInfoPresenter::SetStatus(PetStatus status) {
  // The status is written even without a unit, as only the view is needed for it.
  if (!_view || status == PetStatus::None) return;
  // The bars are emptied together with the icon, so the panel agrees with its status even if the
  // events for health or satiety come later or not at all.
  if (status == PetStatus::Died) _view->SetHp(0);
  if (status == PetStatus::Died || status == PetStatus::Hungry) _view->SetSatiety(0);
  _view->SetStatus(status);
}

void PetInfoPresenter::SetHidden(bool hidden) {
  // Asks for the unit as well, so that a ride that ends after the pet was released doesn't bring
  // back an empty panel.
  if (_view && _unit) _view->Enable(!hidden);
}

void PetInfoPresenter::Disable() {
  _unit.Clear();
  if (!_view) return;
  _view->Enable(false);
  // The view outlives the pet, so it has to let go of the node it was following.
  _view->SetTarget(nullptr);
}

// Also called by the destructor. Both references are cleared, so a second call finds nothing to
// do.
void PetInfoPresenter::Dispose() {
  _unit.Clear();
  if (_view) _view->GetNode().Destroy();
  _view.Clear();
}

// --- what it hears ---

void PetsInfoHandler::AddListeners() {
  // Wraps a step on the panel into a listener that looks for the presenter when the event comes.
  // Listening starts before the first spawn, when there is no presenter yet.
  auto show = [this](auto what) {
    return [this, what] {
      if (_infoPresenter) what(*_infoPresenter);
    };
  };
  PetController& pet = _petController;
  _listening.Add(pet.OnSpawnedEvent, this, &PetsInfoHandler::OnUnitSpawned);
  _listening.Add(pet.OnUnitReleasedEvent, show([](PetInfoPresenter& panel) { panel.Disable(); }));
  _listening.Add(pet.OnUnitDamagedEvent, show([](PetInfoPresenter& panel) { panel.UpdateHp(); }));
  _listening.Add(pet.OnHpUpdatedEvent, show([](PetInfoPresenter& panel) { panel.UpdateHp(); }));
  _listening.Add(pet.OnUnitDeadEvent,
                 show([](PetInfoPresenter& panel) { panel.SetStatus(PetStatus::Died); }));
  _listening.Add(pet.OnUnitRevivedEvent, this, &PetsInfoHandler::OnUnitRevived);
  _listening.Add(pet.OnUnitSatietyDecreasedEvent, this, &PetsInfoHandler::OnUnitSatietyDecreased);
  _listening.Add(pet.OnUnitSatietyResetEvent, show([](PetInfoPresenter& panel) { panel.UpdateSatiety(); }));
  _listening.Add(pet.OnStateChangedEvent,
                 show([&pet](PetInfoPresenter& panel) { panel.SetStatus(pet.Status()); }));
  // The panel is hidden for as long as the player rides.
  _listening.Add(pet.OnRideStateChangedEvent, [this](bool rides) {
    if (_infoPresenter) _infoPresenter->SetHidden(rides);
  });
}

void PetsInfoHandler::OnUnitSpawned(PetBotUnit& unit) {
  // The presenter holds the config by reference, so without one it isn't made and all other events
  // pass without effect.
  if (!_config) return;
  if (!_infoPresenter) _infoPresenter = std::make_unique<PetInfoPresenter>(*_config, _inventoryMapper);
  _infoPresenter->Init(unit, _petController.HasPrey());
}

void PetsInfoHandler::OnUnitRevived(PetBotUnit&) {
  if (!_infoPresenter) return;
  // Death has set both bars to 0, so they are filled again from the unit. The status goes last,
  // because Hungry empties the satiety bar once more.
  _infoPresenter->UpdateHp();
  _infoPresenter->UpdateSatiety();
  _infoPresenter->SetStatus(_petController.Status());
}

void PetsInfoHandler::OnUnitSatietyDecreased() {
  if (!_infoPresenter) return;
  const PetBotUnit* unit = _petController.Unit();
  // Only the fall to 0 changes the mood here. Above that, just the bar moves.
  if (unit && unit->Satiety <= 0) _infoPresenter->SetStatus(PetStatus::Hungry);
  _infoPresenter->UpdateSatiety();
}

void PetsInfoHandler::Dispose() {
  // Listening ends first, so no event can arrive while the presenter and its panel are being taken
  // down.
  RemoveListeners();
  _infoPresenter.reset();
}

// Makes the handler known to the scene. The PetController is used without a check, so it has to be
// found by the time this runs, while a null InfoConfig is allowed and means no panel.
static const scene::SceneObject<PetsInfoHandler> row("PetsInfoHandler", [](scene::GamePlayHandler& game) {
  const core::ProviderContainer& services = *game.ProviderContainer;
  return std::make_unique<PetsInfoHandler>(*game.Find<PetController>(),
                                           services.Data->PetsSettings->InfoConfig,
                                           *services.InventoryMapperProvider);
});

}  // namespace pets
