/*
 * Joins the dream machine's provider, screens, purchase and podiums to the running game. Inventory
 * and provider events lead to RefreshPodiums, which has GetState work out one state and gives it
 * to the podiums. A request from a podium comes back to RequestSelection, which opens a screen,
 * asks about the price or tries again. Init must come before AddListeners, since it makes the
 * parts, and no podium is visible until Starting has run.
 */
#include "game/machines/dreams/dream_machine_handler.h"

#include "engine/scene/node.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/core/start/provider_container.h"
#include "game/machines/dreams/choosing/catalog_screen.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/machines/dreams/purchase/purchase_presenter.h"
#include "game/machines/dreams/purchase/result_screen.h"
#include "game/machines/dreams/trade_in/dream_machine_garages.h"
#include "game/machines/dreams/trade_in/trade_in_availability.h"
#include "game/machines/dreams/trade_in/trade_in_screen.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/garage/garage_handler.h"
#include "game/weapons/kit/item_manager.h"
#include "game/world/city/city.h"

namespace machines {

using Status = DreamMachineStatus;
using Action = DreamMachineAction;

// Members are built in the order of their declaration, not of the list in the constructor, and
// later ones take references to earlier ones: the sale needs the catalog, and the catalog asks the
// availability. Keep that order when adding one.
struct DreamMachineHandler::Parts {
  Parts(DreamMachineHandler& self, scene::GamePlayHandler& game, DreamMachineProvider& provider)
      : inventory(*game.InventoryMachine),
        interruptions{*game.PlayerMachine, *game.Machine, *game.ProviderContainer->SceneProvider,
                      *game.EventMachine},
        selection(provider, inventory),
        availability(Mapper(game), *game.PlayerHandler, *game.ManualSpawnerController,
                     *game.Find<vehicles::GarageHandler>()),
        catalog(provider, inventory, Mapper(game),
                [this](const state::ItemObject& vehicle) { return availability.IsAvailable(vehicle); }),
        sale({provider, inventory, catalog, Mapper(game), *game.Find<DreamMachineGarages>()}),
        choosing(provider, inventory, *game.ProviderContainer->ShopProvider, selection, MakeSession(game)),
        selling(provider, inventory, *game.ProviderContainer->ShopProvider, catalog, sale, MakeSession(game)),
        result(provider.Settings().resultTemplate, interruptions, inventory, Mapper(game),
               *game.ManualSpawnerController, *game.PlayerHandler),
        purchase(DreamMachinePurchase(provider, inventory), provider, inventory, result, *game.EventMachine,
                 [this] { return choosing.IsBusy() || selling.IsBusy(); }),
        podiums(
            provider, game.Bindings<DreamMachineBindings>(),
            [player = game.PlayerHandler] {
              const engine::Node* body = player->GetMovingTransform();
              // Without a body the player counts as standing at the origin.
              return body ? body->Position() : engine::Vec3();
            },
            [&self](DreamMachinePodiumView& podium) { self.RequestSelection(podium); }) {}

  static const state::InventoryMapperProvider& Mapper(scene::GamePlayHandler& game) {
    return *game.ProviderContainer->InventoryMapperProvider;
  }
  // Runs while the constructor is still building members, so it may use only the interruptions,
  // which are ready by then. Each of the two screens gets a session of its own.
  std::unique_ptr<DreamMachineInspectionSession> MakeSession(scene::GamePlayHandler& game) const {
    return std::make_unique<DreamMachineInspectionSession>(
        interruptions, *game.PlayerHandler, Mapper(game),
        scene::GameObjects::GetSceneObject<weapons::ItemManager>());
  }

  state::InventoryMachine& inventory;
  const DreamMachineInterruptions interruptions;
  DreamMachineSelection selection;
  const DreamMachineTradeInAvailability availability;
  const DreamMachineTradeInCatalog catalog;
  DreamMachineTradeInSale sale;
  DreamMachineCatalogScreen choosing;
  DreamMachineTradeInScreen selling;
  DreamMachineResultScreen result;
  DreamMachinePurchasePresenter purchase;
  DreamMachinePodiums podiums;
};

DreamMachineHandler::DreamMachineHandler(DreamMachineProvider& provider) : _provider(provider) {}
// Defined here because Parts is complete only in this file, and the owning pointer needs the whole
// type to delete it.
DreamMachineHandler::~DreamMachineHandler() = default;
void DreamMachineHandler::Init(scene::GamePlayHandler& game) {
  _parts = std::make_unique<Parts>(*this, game, _provider);
}

void DreamMachineHandler::AddListeners() {
  state::InventoryState& news = _parts->inventory.State;
  // Takes and ignores further arguments, so that one lambda fits events that pass different ones.
  auto onSlot = [this](state::InventorySlot& slot, auto&&...) { OnInventoryChanged(slot.Item); };
  _listening.Add(_provider.OnChangedEvent, this, &DreamMachineHandler::RefreshPodiums);
  _listening.Add(news.OnCreatedEvent, onSlot);
  _listening.Add(news.OnLoadedEvent, onSlot);
  _listening.Add(news.OnRemovedEvent, onSlot);
  _listening.Add(news.OnChangedEvent, onSlot);
  // RefreshPodiums does nothing while the purchase holds the podium, so the refreshes skipped
  // meanwhile are made up for here.
  _listening.Add(_parts->purchase.OnReleasedEvent, this, &DreamMachineHandler::RefreshPodiums);
  _parts->purchase.AddListeners();
}
void DreamMachineHandler::RemoveListeners() {
  // Cleared first, so that whatever the closing screens set off no longer reaches this handler.
  _listening.Clear();
  _parts->purchase.RemoveListeners();
  _parts->choosing.Close();
  _parts->selling.Close();
}
void DreamMachineHandler::Dispose() {
  RemoveListeners();
  _started = false;
  _parts->podiums.Dispose();
}

void DreamMachineHandler::Starting() {
  if (_started) return;
  // Must be set before the refresh, because GetState keeps the podiums hidden without it.
  _started = true;
  _parts->purchase.Starting();
  RefreshPodiums();
}

// Money is shown at once; vehicles come and go by the dozen when a save is loaded.
void DreamMachineHandler::OnInventoryChanged(const state::ItemObject* item) {
  if (item == _parts->inventory.GetMoneyItem()) return RefreshPodiums();
  // One waiting refresh covers all the vehicles that change before the next frame; other items
  // don't matter to the podiums.
  if (_refreshes || !dynamic_cast<const state::VehicleObject*>(item)) return;
  _refreshes = true;
  RefreshNextFrame(this).Forget();
}
engine::Task<> DreamMachineHandler::RefreshNextFrame(engine::Ref<DreamMachineHandler> self) {
  co_await engine::NextFrame();
  // The handler may have been destroyed during the wait.
  if (!self) co_return;
  // Lowered before the refresh, so that a vehicle that changes during it can ask for another.
  self->_refreshes = false;
  self->RefreshPodiums();
}

// --- what the podiums show -------------------------------------------------------------------------------------------

DreamMachinePodiumState DreamMachineHandler::GetState() const {
  const Status status = _provider.Status();
  const DreamMachineCycle dream = _provider.GetState().ActiveCycle;
  DreamMachinePodiumState state;
  // While a dream can be chosen, the podium shows only if a vehicle is left to choose; once all is
  // exhausted it is hidden.
  state.Visible = _started && status != Status::Exhausted &&
                  (status != Status::Available || _provider.HasAvailableVehicles(_parts->inventory));
  state.Action = status == Status::Available ? Action::Select : Action::None;
  state.HasTarget = dream.HasTarget();
  state.FixedPrice = dream.FixedSoftPrice;
  if (!state.HasTarget || status != Status::Active) return state;
  state.Entry = _provider.TryGetDream(dream.VehicleItemId);
  const auto progress = DreamMachineEconomy::TryGetProgress(
      dream.FixedSoftPrice, _parts->inventory.GetMoneyAmount(), dream.TradeInCredit);
  // Without a known vehicle or sensible amounts the action stays None, and a request does nothing.
  if (!state.Entry || !progress) return state;
  state.Progress = *progress;
  // Owning the vehicle comes first, so he isn't offered to buy it again. Otherwise money decides:
  // with a price of 1000 and a credit of 200, a balance of 800 gives Purchase and 799 gives
  // TradeIn.
  state.Action = _parts->inventory.HasPersistentItem(state.Entry->vehicle) ? Action::Retry
                 : progress->CanPurchase()                                 ? Action::Purchase
                                                                           : Action::TradeIn;
  return state;
}

void DreamMachineHandler::RefreshPodiums() {
  // Init may not have run yet, and a purchase in progress must keep the podium as it is.
  if (!_parts || _parts->purchase.HoldsPodium()) return;
  if (_provider.Status() == Status::Available) _parts->choosing.RefreshOwnership();
  const DreamMachinePodiumState state = GetState();
  // A screen can't stay open over a podium that is no longer shown.
  if (!state.Visible) {
    _parts->choosing.Close();
    _parts->selling.Close();
  }
  _parts->podiums.SetState(state);
  // Reported only after the start, as before it the podium is hidden simply because nothing has
  // begun.
  if (!state.Visible && _started) _provider.ReportHiddenStation();
}

// --- what he asks for ------------------------------------------------------------------------------------------------

void DreamMachineHandler::RequestSelection(DreamMachinePodiumView& podium) {
  Parts& p = *_parts;
  // One thing at a time: a request is dropped while either screen is busy or the purchase holds
  // the podium.
  if (!_started || p.choosing.IsBusy() || p.selling.IsBusy() || p.purchase.HoldsPodium()) return;
  switch (podium.Action()) {
    case Action::Select:
      p.choosing.Open(podium);
      break;
    case Action::TradeIn:
      p.selling.Open(podium);
      break;
    case Action::Purchase:
      // The price is worked out afresh from the present state, with the trade-in credit already
      // taken off.
      core::AskIfDear(GetState().Progress.PurchasePrice, core::PriceButtonView::Currency::Money,
                      [self = engine::Ref(this)] {
                        // The answer can come later, when the handler or its parts are gone.
                        if (self && self->_parts) self->_parts->purchase.Buy();
                      });
      break;
    case Action::Retry:  // he has it already, or its model could not be loaded
      // If he got the vehicle elsewhere, the purchase settles that; otherwise the podium tries
      // again.
      p.purchase.HasExternalAcquisition() ? p.purchase.Recover(true) : p.podiums.Retry(podium);
      break;
    case Action::None:
      break;
  }
}

// --- in the scene ----------------------------------------------------------------------------------------------------

static const scene::ScenePart places("DreamPodiums", [](scene::SceneBuild& build) {
  engine::Node& parent = build.Add("DreamPodiums");
  DreamMachineBindings bindings;
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::DreamPodium)) {
    engine::Node& node = engine::Node::Create(place->name, &parent);
    node.SetPose(place->position, engine::Quat::Yaw(place->yaw));
    // One node for each podium place of the city, with its position and yaw.
    bindings.positions.push_back(node);
  }
  // Parts reads these bindings when it builds the podiums, so they must be bound before Init runs.
  build.game.Bind(std::move(bindings));
});

// Made in two steps: the handler exists first, and Init then builds the parts, which refer back to
// it.
static const scene::SceneObject<DreamMachineHandler> row(
    "DreamMachineHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<DreamMachineHandler>(*game.ProviderContainer->DreamMachineProvider);
    },
    [](scene::GamePlayHandler& game, DreamMachineHandler& self) { self.Init(game); },
    &scene::GamePlayHandler::DreamMachineHandler);

}  // namespace machines
