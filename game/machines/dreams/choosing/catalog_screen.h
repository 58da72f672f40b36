/*
 * Holds the cards and at most one candidate among them, and remembers whether its model is ready
 * and whether a tap brought it up. Initialize fills the cards and Release empties them. The
 * entries belong to the provider's settings, so the screen only points at them.
 */
#pragma once
// Here he chooses his next dream: each vehicle that he taps stands on the podium, and one question makes it his goal.

#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/inspection/dream_screen.h"
#include "game/machines/dreams/podium/dream_display_preview.h"

namespace machines {

class DreamMachineSelection;

class DreamMachineCatalogScreen : public DreamMachineScreen {
 public:
  DreamMachineCatalogScreen(DreamMachineProvider& provider, state::InventoryMachine& inventory,
                            const shop::ShopProvider& shop, DreamMachineSelection& selection,
                            std::unique_ptr<DreamMachineInspectionSession> session);
  // Safe to call with the screen closed: it then returns at once.
  void RefreshOwnership();

 private:
  using Entry = const DreamMachineVehicleEntry*;
  struct Card {
    Entry entry;
    engine::Ref<core::ItemCardView> view;
  };

  bool CanShow() const override;
  void Initialize() override;
  void Release() override;
  void Tick() override;
  void Preview(Entry entry, bool isTapped);
  void Load();
  void OnReady(const DreamMachineVehicleEntry& entry, const engine::Bounds& bounds);
  void OnFailed(const DreamMachineVehicleEntry& entry);
  void ReportPreview();
  void RefreshCards();
  void SetCandidate(const std::string& message, bool canSelect, bool canRetry);
  void Ask(bool again = false);
  void Confirm(int price);
  void CancelQuestion(const char* reason);
  bool Owns(Entry entry) const;
  int CandidateId() const;

  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  const shop::ShopProvider& _shop;
  DreamMachineSelection& _selection;
  DreamMachineDisplayPreview _display;
  std::vector<Card> _cards;
  // The second is the candidate whose preview has been reported, or null if the present one hasn't
  // been.
  Entry _candidate = nullptr, _reported = nullptr;
  // The first lets the question open; the second stays false for a vehicle that the screen chose
  // itself.
  bool _isReady = false, _isTapped = false;
};

}  // namespace machines
