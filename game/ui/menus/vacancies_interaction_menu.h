#pragma once
// The job board: a card for each thing there is to do in the city.

#include <functional>
#include <optional>

#include "game/core/base/enums.h"
#include "game/ui/menus/panel_menu.h"
#include "game/world/interactables/menu_entries.h"

namespace story {
class MissionsHandler;
}

namespace ui {

class VacanciesInteractionMenu : public PanelMenu {
 public:
  using Feature = core::ProfileLevelingUnlockableFeature;
  struct Links {
    state::EventMachine& eventMachine;
    story::MissionsHandler& missions;
    minigames::IMasteryLevels* mastery;       // none: the jobs show no levels
    std::function<int(Feature)> lockedUntil;  // the profile's level that unlocks it; 0 when it is unlocked
    std::function<bool()> hasMissions;        // whether the story goes on
  };

  static VacanciesInteractionMenu& Build(engine::Node& node);
  void Init(Links links);
  world::MenuType GetMenuType() const override { return world::MenuType::VacanciesInteraction; }
  // False while it is open: it keeps the first board.
  bool TrySetInteraction(world::IMenuInteractable& interactable) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void FitInto(float room) override;
  struct Job;
  engine::make::Element JobCard(const Job& job);
  void OnJob(const Job& job);
  void OnMissions();
  void OnClothes();
  void OnRampage();
  void OnInventory();
  void OnProgression();
  bool PassesLock(Feature feature, const char* card);

  std::optional<Links> _links;
  engine::Ref<world::IVacanciesInteraction> _interaction;
  bool _visible = false;
};

}  // namespace ui
