/*
 * Splits the work in three: the view owns the controls and knows no pet, the presenter ties one
 * view to one unit, and the handler turns the controller's events into calls on the presenter.
 * Data runs one way, from the unit to the controls.
 */
#pragma once
// The small panel over the pet: its name, how well and how full it is, and its mood.

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/care/pet_info_config.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
namespace ui {
class AnimatedSlider;
class CameraFacedSticker;
}  // namespace ui

namespace pets {

class PetBotUnit;
class PetController;

// All that InitData shows in one go. The maxima aren't in it and have to be set before.
struct PetInfoData {
  std::string Name;
  float Hp = 0, Satiety = 0;
  PetStatus Status = PetStatus::None;
};

class PetInfoView : public engine::Component {
 public:
  engine::Ref<engine::Label> petName;
  engine::Ref<ui::AnimatedSlider> hpSlider, satietySlider;
  engine::Ref<engine::Image> statusIcon;
  engine::Ref<ui::CameraFacedSticker> sticker;
  // Hiding switches this node and not the view's own, so the component stays active and can still
  // be updated.
  engine::Ref<engine::Node> sheet;  // all that is seen

  void Init(const PetStatusConfig* config) { _statusConfig = config; }
  void SetTarget(engine::Node* target);
  void SetMaxHp(float value);
  void SetMaxSatiety(float value);
  void InitData(const PetInfoData& data);  // at once
  void Enable(bool shown);
  void SetHp(float value);  // the bars run there
  void SetSatiety(float value);
  void SetStatus(PetStatus status);

 private:
  // Not owned. While it is null, no status has an icon.
  const PetStatusConfig* _statusConfig = nullptr;
};

// Can be used for one pet after another: Init takes a unit, Disable lets it go and keeps the panel
// for the next.
class PetInfoPresenter : public engine::Tracked {
 public:
  PetInfoPresenter(const PetInfoConfig& config, const state::InventoryMapperProvider& mapper)
      : _config(config), _inventoryMapper(mapper) {}
  ~PetInfoPresenter() { Dispose(); }

  void Init(PetBotUnit& unit, bool hasPrey);
  void UpdateHp();
  void UpdateSatiety();
  void SetStatus(PetStatus status);  // None changes nothing
  void SetHidden(bool hidden);
  void Disable();
  void Dispose();

 private:
  // Held by reference, so the config has to outlive the presenter.
  const PetInfoConfig& _config;
  const state::InventoryMapperProvider& _inventoryMapper;
  engine::Ref<PetInfoView> _view;
  // Set only between Init and Disable, and so tells whether the panel has a pet to show.
  engine::Ref<PetBotUnit> _unit;
};

// AddListeners has to be called before anything is shown, as the constructor subscribes to
// nothing.
class PetsInfoHandler : public engine::Tracked {
 public:
  PetsInfoHandler(PetController& petController, const PetInfoConfig* config,
                  const state::InventoryMapperProvider& mapper)
      : _petController(petController), _config(config), _inventoryMapper(mapper) {}
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void Dispose();

 private:
  void OnUnitSpawned(PetBotUnit& unit);
  void OnUnitRevived(PetBotUnit& unit);
  void OnUnitSatietyDecreased();

  PetController& _petController;
  const PetInfoConfig* _config;
  const state::InventoryMapperProvider& _inventoryMapper;
  // Empty until the first pet spawns, and again after Dispose.
  std::unique_ptr<PetInfoPresenter> _infoPresenter;
  core::Subscriptions _listening;
};

}  // namespace pets
