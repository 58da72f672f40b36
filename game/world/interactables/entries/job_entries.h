#pragma once
// Entries that lead to work.

#include "engine/scene/component.h"
#include "game/world/interactables/entries/i_jobs.h"

namespace world {

class SkinCustomizationInteraction;

// The menu of one job. It begins when the player gets into the vehicle on the same node; an entry without a vehicle
// has an Interact of its own.
class MiniGameInteraction : public engine::Component, public IMiniGameInteraction {
 public:
  explicit MiniGameInteraction(IJobs& jobs, core::MiniGameType type = core::MiniGameType::Kitchen)
      : _jobs(&jobs), _miniGameType(type) {}

  void ManualInit(core::MiniGameType type) { _miniGameType = type; }

  // Where he begins such work soonest: at a vehicle that waits for a driver, often his own beside him, or else at its
  // usual place. The one that he is being led to stays until another is clearly nearer.
  static engine::Node& NearestStart(core::MiniGameType type, engine::Node& usual,
                                    const engine::Node* known = nullptr);
  static std::vector<engine::Node*> FreeVehiclesFor(core::MiniGameType type);
  // How the places of the city where they stand call them; empty for work without a vehicle.
  static std::string_view VehicleOf(core::MiniGameType type);

  std::string GetTitle() const override;
  bool IsOffered() const override;
  void Interact() override;
  const minigames::MiniGameServiceData& GetData() const override { return _jobs->GetServiceData(); }
  const minigames::MiniGameRemoteData& GetMiniGameConfig() const override {
    return _jobs->GetConfig(_miniGameType);
  }
  minigames::LevelModel GetCurrentLevel() const override { return _jobs->GetLevel(_miniGameType); }
  core::IconSource GetReward(int level) const override { return _jobs->GetReward(_miniGameType, level); }
  int GetCurrentLevelSumXp() const override { return _jobs->GetLevelSumXp(_miniGameType); }
  float GetCurrentLevelProgress() const override;
  core::IconSource GetIcon() const override;
  core::IconSource GetMascotImage() const override;
  void OnEnabled() override { _active.push_back(this); }
  void OnDisabled() override { std::erase(_active, this); }

 protected:
  void ReportClick() const;

  engine::Ref<IJobs> _jobs;
  core::MiniGameType _miniGameType;

 private:
  bool IsFreeVehicleFor(core::MiniGameType type) const;

  static inline std::vector<MiniGameInteraction*> _active;
};

// The job board: each job chosen on it becomes the map's destination.
class VacanciesInteraction : public engine::Component, public IVacanciesInteraction {
 public:
  engine::Ref<engine::Node> police, kitchen, ambulance, taxi;  // where the jobs begin
  engine::Ref<SkinCustomizationInteraction> wardrobe;

  void ShowPoliceNavigation() override { LeadTo(core::MiniGameType::Hunter); }
  void ShowAmbulanceNavigation() override { LeadTo(core::MiniGameType::Ambulance); }
  void ShowTaxiNavigation() override { LeadTo(core::MiniGameType::Taxi); }
  void ShowKitchenNavigation() override { LeadTo(core::MiniGameType::Kitchen); }
  void ShowWardrobe() override;
  void SetMarker(const engine::Node& target);
  engine::Node* GetTransformByType(core::MiniGameType type) const;  // null for what is no job of the board

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void LeadTo(core::MiniGameType job);
  void CheckConfig();
};

// The way into the collector's event.
class EventActionInteraction : public engine::Component, public IEventActionInteraction {
 public:
  std::string GetTitle() const override;
  std::string GetText() const override;
  std::string GetRecord() const override;
  bool IsEventActive() const override;
  core::TimeSpan GetRefreshTime() const override;
  void Interact() override;
};

}  // namespace world
