/*
 * Declares the trade-in screen and the state that its steps share: the cards on the shelf, the
 * selected offer, the quote under question and the cycle it was opened for. The collaborators are
 * held by reference and must outlive the screen.
 */
#pragma once
// Here he gives old vehicles for his dream, which turns on its podium meanwhile.

#include <optional>

#include "game/machines/dreams/inspection/dream_screen.h"
#include "game/machines/dreams/trade_in/trade_in_sale.h"

namespace machines {

class DreamMachineTradeInScreen : public DreamMachineScreen {
 public:
  DreamMachineTradeInScreen(DreamMachineProvider& provider, state::InventoryMachine& inventory,
                            const shop::ShopProvider& shop, const DreamMachineTradeInCatalog& catalog,
                            DreamMachineTradeInSale& sale,
                            std::unique_ptr<DreamMachineInspectionSession> session);

 private:
  // Pairs an offer with its view, so that Refresh can compare the shelf with new offers and Select
  // can mark the right card.
  struct Card {
    DreamMachineTradeInEntry entry;
    engine::Ref<core::ItemCardView> view;
  };

  bool CanShow() const override;
  void Initialize() override;
  void Release() override;
  void Tick() override;
  void Refresh();
  void Rebuild(const std::vector<DreamMachineTradeInEntry>& offers);
  void Select(const DreamMachineTradeInEntry& entry);
  void RequestSale();
  void Ask(const DreamMachineTradeInQuote& quote, bool again);
  void Confirm(const DreamMachineTradeInQuote& quote);
  void CancelQuestion(const char* reason);  // null: nobody is told
  void ReportCancel(const std::string& reason);

  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  const shop::ShopProvider& _shop;
  const DreamMachineTradeInCatalog& _catalog;
  DreamMachineTradeInSale& _sale;
  std::vector<Card> _cards;
  // Empty when nothing is offered; Rebuild keeps it by vehicle where it can.
  DreamMachineTradeInEntry _selected;
  std::string _cycle;  // at the opening
  // Id of the vehicle last reported as previewed, or -1 for none.
  int _reported = -1;
  float _nextRefresh = 0;                          // unscaled time
  std::optional<DreamMachineTradeInQuote> _shown;  // by the question
  // True only during the sale, to hold off Refresh.
  bool _submitting = false;
};

}  // namespace machines
