// The parts of lessons about rents and offers.

#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/rent/offers/rent_offer_screen.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/story/tutorial/parts/branches.h"
#include "game/story/tutorial/parts/tutorial_action.h"
#include "game/story/tutorial/parts/tutorial_tracker.h"

namespace story {
using core::ProviderContainer;
using engine::Archive;
using engine::Task;
using scene::GamePlayHandler;
using shop::OfferItemStatus;
namespace {

class TutorialAction_OfferShow : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("product", _product)("ignorePopupsState", _ignorePopupsState);
  }

 private:
  void AtStart(const TutorialStepData*) override {
    ProviderContainer::Instance->ShopProvider->ShowSingleOffer(_product, /*placement=*/{},
                                                               /*stopTime=*/true, _ignorePopupsState);
  }

  shop::ProductItemData* _product = nullptr;
  bool _ignorePopupsState = true;
};

class TutorialAction_RentWeapon : public TutorialAction {
 public:
  engine::Event<bool /*success*/> OnRentHandledEvent;

  Task<> HandleStepStart(const TutorialStepData*) override {
    FireStart();
    auto handle = [self = engine::Ref(*this)](bool success) {
      if (!self) return;
      self->OnRentHandledEvent(success);
      self->_handled = true;
    };
    GamePlayHandler::Instance->RentProvider->TryRentWeapon(
        *engine::Ref(_weapon), _ammo, [handle](auto&) { handle(true); }, [handle] { handle(false); },
        /*skipAd=*/false, /*manualCancellation=*/false, {});
    return Until([this] { return !_wait || _handled; });
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("weapon", _weapon)("ammo", _ammo)("wait", _wait);
  }

 private:
  state::ItemObject* _weapon = nullptr;
  int _ammo = 0;
  bool _wait = true, _handled = false;
};

class RentWeaponAction_TDP : public TrackerDataProvider<bool> {
 public:
  void OnEnabled() override {
    if (auto* action = _action.From(*this))
      action->OnRentHandledEvent.Add(this, &RentWeaponAction_TDP::SetValue);
  }
  void OnDisabled() override {
    if (auto* action = _action.From(*this))
      action->OnRentHandledEvent.Remove(this, &RentWeaponAction_TDP::SetValue);
  }
  void Fields(Archive& a) override { a("action", _action); }

 private:
  Named<TutorialAction_RentWeapon> _action;
};

class WeaponRentStatement : public BranchTreeStatement {
 public:
  bool State() const override { return _provider->Value(); }
  void Fields(Archive& a) override { a("provider", _provider); }
  void MakeInnerParts() override { _provider.MakeBelow(GetNode()); }

 private:
  Part<TrackerDataProvider<bool>> _provider;
};

// Brings up the offer to keep a rented thing.
class TutorialAction_ProlongateRent : public TutorialAction {
 public:
  bool IsDone() const { return _done; }
  OfferItemStatus Status() const { return _status; }

  Task<> HandleStepStart(const TutorialStepData*) override {
    FireStart();
    GamePlayHandler& game = *GamePlayHandler::Instance;
    if (game.InventoryMachine->HasPersistentItem(_item)) {
      OnOutcome(nullptr, OfferItemStatus::Purchased);
    } else if (shop::RentBase* rent = game.RentProvider->IsRentingProduct(_item)) {
      game.RentProvider->OnOfferItemHandledEvent.Add(this, &TutorialAction_ProlongateRent::OnOutcome);
      game.RentProvider->NotifyRentOffer(*rent);
    }
    return Until([this] { return !_wait || _done; });
  }
  Task<> HandleStepEnd() override {
    FireEnd();
    StopListening();
    return Done();
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("item", _item)("wait", _wait);
  }

 private:
  void StopListening() {
    GamePlayHandler::Instance->RentProvider->OnOfferItemHandledEvent.Remove(
        this, &TutorialAction_ProlongateRent::OnOutcome);
  }
  void OnOutcome(shop::ProductItemData*, OfferItemStatus status) {
    StopListening();
    _done = true;
    _status = status;
  }

  state::ItemObject* _item = nullptr;
  bool _wait = false, _done = false;
  OfferItemStatus _status{};
};

class RentOfferStatement : public BranchTreeStatement {
 public:
  bool State() const override {
    const auto* action = _rentAction.From(*this);
    return action && action->Status() == _trueStatus;
  }
  void Fields(Archive& a) override { a("trueStatus", _trueStatus)("rentAction", _rentAction); }

 private:
  OfferItemStatus _trueStatus = OfferItemStatus::Prolongated;
  Named<TutorialAction_ProlongateRent> _rentAction;
};

class RentOfferDoneIgnitor : public BranchTreeIgnitor {
 public:
  bool Fire() const override {
    const auto* action = _rentAction.From(*this);
    return action && action->IsDone();
  }
  void Fields(Archive& a) override { a("rentAction", _rentAction); }

 private:
  Named<TutorialAction_ProlongateRent> _rentAction;
};

class WaitTillOfferAndRentClosedTracker : public TutorialTracker {
  void Tick() override {
    auto* offer = GamePlayHandler::Instance->UIGameHandler->Get<shop::RentOfferScreen>();
    const bool isOfferOpen = offer && offer->IsOpen();
    if (!isOfferOpen && !ProviderContainer::Instance->TimeScaleProvider->Paused()) Complete();
  }
};

class WaitTillProfileLevelingClosedTracker : public TutorialTracker {
  void Tick() override {
    if (!ProviderContainer::Instance->ProfileLevelingProvider->IsRewardsOpened()) Complete();
  }
};

const PartKind<TutorialAction_OfferShow> offerShow("OfferShow");
const PartKind<TutorialAction_RentWeapon> rentWeapon("RentWeapon");
const PartKind<RentWeaponAction_TDP> rentOutcome("RentWeaponAction_TDP");
const PartKind<WeaponRentStatement> hasRented("WeaponRentStatement");
const PartKind<TutorialAction_ProlongateRent> prolongate("ProlongateRent");
const PartKind<RentOfferStatement> offerOutcome("RentOfferStatement");
const PartKind<RentOfferDoneIgnitor> offerDone("RentOfferDoneIgnitor");
const PartKind<WaitTillOfferAndRentClosedTracker> offersClosed("WaitTillOfferAndRentClosedTracker");
const PartKind<WaitTillProfileLevelingClosedTracker> levelsClosed("WaitTillProfileLevelingClosedTracker");

}  // namespace
}  // namespace story
