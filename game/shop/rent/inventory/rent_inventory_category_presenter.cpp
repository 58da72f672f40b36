/*
 * Builds one category of the inventory, fills it with what he owns and what he can have for an
 * advert, and acts on what is pressed. Create lays out named, empty grids; Populate then collects
 * the items and has Fill make a view for each, with its click handler and skin button. The
 * subclasses decide which items belong and what a press does. Presses on lent things go through a
 * rewarded advert, whose callback may run after the window has closed, so it holds what it needs
 * itself. Vehicle cooldowns live in a handler shared through the links.
 */
#include "game/shop/rent/inventory/rent_inventory_category_presenter.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/npc/units/car_unit.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace shop {

namespace make = engine::make;
namespace pieces = core::pieces;
using Align = engine::LayoutGroup::Align;

// --- when a vehicle can be called again ---

bool RentInventoryItemsCooldownHandler::TryGetIsActiveCooldown(const state::ItemObject* item,
                                                               float cooldown) {
  // Asking also clears up: an entry whose time is over is erased. Called at 100 with a cooldown of
  // 30, a vehicle is still waiting at 120, but at 130 the difference is no longer below 30 and the
  // entry goes. A vehicle without an entry is not waiting.
  auto called = _spawnTimers.find(item);
  if (called == _spawnTimers.end()) return false;
  if (engine::TheClock().Time() - called->second < cooldown) return true;
  _spawnTimers.erase(called);
  return false;
}
float RentInventoryItemsCooldownHandler::GetStartTime(const state::ItemObject* item) const {
  auto called = _spawnTimers.find(item);
  // 0 stands for no entry, whether never made or already erased, so ask TryGetIsActiveCooldown
  // before using this as a time.
  return called == _spawnTimers.end() ? 0 : called->second;
}
void RentInventoryItemsCooldownHandler::AddItem(const state::ItemObject* item) {
  // A later call overwrites the earlier time and so starts the wait afresh.
  _spawnTimers[item] = engine::TheClock().Time();
}

// --- skins ---

RentInventorySkinButtons::RentInventorySkinButtons(skins::ItemSkinsProvider* skins,
                                                   state::EventMachine& events)
    : _skins(skins), _events(events) {
  // Without a provider nothing is listened to, and Bind returns at once, so the methods behind it
  // can use _skins untested.
  if (!_skins) return;
  _skins->OnEquippedChangedEvent.Add(this, &RentInventorySkinButtons::Refresh);
  _skins->OnSeenChangedEvent.Add(this, &RentInventorySkinButtons::Refresh);
}
RentInventorySkinButtons::~RentInventorySkinButtons() = default;
bool RentInventorySkinButtons::NeedsRoom() const { return _skins && _skins->Enabled(); }

void RentInventorySkinButtons::Bind(RentInventoryItemView& view) {
  if (!_skins) return;
  // The view must already have its item, which is the key here. Binding the same item again puts
  // the newer view in place of the older.
  _views[&view.Item()] = view;
  Update(view);
  view.OnSkinsClicked.Add(this, &RentInventorySkinButtons::OnSkinsClicked);
}
void RentInventorySkinButtons::Update(RentInventoryItemView& view) const {
  const state::ItemObject* item = &view.Item();
  view.SetSkins(_skins->ShowsSkinButton(item), _skins->GetOwnedCount(item), _skins->GetTotalCount(item),
                _skins->HasUnseen(item));
}
void RentInventorySkinButtons::Refresh(state::ItemObject* item) {
  auto view = _views.find(item);
  // The event can name an item that has no view here, or one whose view is gone by now; both are
  // passed over.
  if (view == _views.end() || !view->second) return;
  Update(*view->second);
  view->second->RefreshIcon();
}
void RentInventorySkinButtons::OnSkinsClicked(state::ItemObject& item) {
  _events.FireButtonClick("skin_inventory_select");
  _skins->RequestPicker(&item, "inventory");
}

// --- what all kinds share ---

RentInventoryCategoryPresenter::RentInventoryCategoryPresenter(const RentInventoryLinks& links,
                                                               const RentInventoryCategoryConfig& category)
    : Links(links), _category(category) {}

std::string RentInventoryCategoryPresenter::RentPlacement(const state::ItemObject& item) const {
  // The item's key goes into the placement, so adverts are told apart by the thing they are shown
  // for.
  return services::AdvertsPlacements::RentInventoryPlacement(item.Key());
}

engine::Node& RentInventoryCategoryPresenter::Create(engine::Node& parent) {
  const bool arePets = _category.Type == RentInventoryType::Pets;
  if (!arePets)  // they have no skins
    _skinButtons = std::make_unique<RentInventorySkinButtons>(Links.skins, Links.events);
  // The height is settled here, once for both grids: every cell gets the room for a skin button if
  // skins are enabled, even where an item shows none.
  const float height =
      RentInventoryItemView::kHeight +
      (_skinButtons && _skinButtons->NeedsRoom() ? RentInventoryItemView::kSkinsHeight + 8 : 0);
  auto heading = [](const core::SpriteReference& icon, core::WordIDs word) {
    // The icon is copied into the lambda, which runs when there is a node to put it on and not
    // while heading is being called.
    auto picture = make::Picture("Icon", 44, 44).Do([icon](engine::Node& node) {
      node.Require<engine::Image>().SetSprite(icon);
    });
    return make::Row(16).Across(Align::Center).With(picture, pieces::Word(word, "heading").Grow());
  };
  auto grid = [height](const char* name) {
    return make::Grid(0, RentInventoryItemView::Width(), height, RentInventoryItemView::kGap).Named(name);
  };
  auto empty = [this](const char* name) {
    return pieces::Word(_category.ItemsEmptyTitle, "muted").Named(name);
  };
  auto first = heading(_category.Icon, _category.MyItemsTitle);
  if (_category.BuyButtonEnabled) {
    first.With(pieces::WordButton("Shop", _category.BuyButtonTitle, "normal", "cart").OnClick(this, [this] {
      OnBuyButtonClicked(_category.Type);
    }));
  }
  // These names are a contract with Fill, which looks up a grid by its part and the text for an
  // empty one by "Nothing" plus that part. Rename them together.
  auto panel = make::Column(20)
                   .Named(engine::NameOf(_category.Type))
                   .With(first, empty("NothingOwned"), grid("Owned"));
  // The extra line needs three things: the pets category, a function to ask, and an answer other
  // than kEmptyWord.
  const core::WordIDs more = arePets && Links.morePets ? Links.morePets() : core::kEmptyWord;
  if (more != core::kEmptyWord) panel.With(pieces::Word(more, "muted").Named("MorePets"));
  // Pets get no "Lent" part, and Populate stops before it for the same type. The two tests must
  // stay in step, or Fill would look for a grid that was not built.
  if (!arePets)
    panel.With(heading(_category.RentIcon, _category.RentItemsTitle), empty("NothingLent"), grid("Lent"));
  _view = panel.Build(parent);
  return *_view;
}

auto RentInventoryCategoryPresenter::GetMyItems() const -> Items {
  Items items;
  // Goes through every item in the settings rather than what he carries, so the result follows the
  // order of the settings.
  for (state::ItemObject* item : Links.inventory.Settings().allItems) {
    if (IsOfKind(*item) && Links.inventory.HasAnyItem(item)) items.push_back(item);
  }
  return items;
}
void RentInventoryCategoryPresenter::AddRentItems(const RentInventoryCategoryConfig& category,
                                                  const Items& mine, Items& items) const {
  auto add = [&](state::ItemObject* item) {
    // Keeps out null, other kinds, what he owns and what is already listed. An item named by both
    // a category and its subcategory therefore appears once. The mapper's answer for a unit is not
    // tested before it comes here.
    if (item && IsOfKind(*item) && !std::ranges::count(mine, item) && !std::ranges::count(items, item))
      items.push_back(item);
  };
  for (const core::UnitSettings* unit : category.UnitsSettings)
    add(Links.mapper.GetItemObjectByUnitSettings(unit));
  for (state::ItemObject* item : category.Items) add(item);
  // Subcategories add to the same list, at whatever depth, but are still judged by this
  // presenter's own IsOfKind. The chain of subcategories must come to an end.
  for (const RentInventoryCategoryConfig* more : category.Subcategories) {
    if (more) AddRentItems(*more, mine, items);
  }
}

void RentInventoryCategoryPresenter::Populate() {
  // Create must have run, for Fill searches _view. Fill only adds views, so a second call on the
  // same view would show the things twice.
  const Items mine = GetMyItems();
  // The pointer names the base method, but the call through it is virtual and lands in the
  // subclass.
  Fill("Owned", mine, &RentInventoryCategoryPresenter::OnClickedMyItem, true);
  if (_category.Type == RentInventoryType::Pets) return;
  Items lent;
  AddRentItems(_category, mine, lent);
  Fill("Lent", lent, &RentInventoryCategoryPresenter::OnClickedRentItem, false);
}

void RentInventoryCategoryPresenter::Fill(
    const char* part, Items items, void (RentInventoryCategoryPresenter::*onClicked)(RentInventoryItemView&),
    bool areHis) {
  // Rarest first, and equals keep their order: rarities 1, 3, 3, 2 become 3, 3, 2, 1 with the two
  // 3s as they were. The list is a copy, so the caller's stays unsorted.
  std::ranges::stable_sort(items, std::greater(), &state::ItemObject::rarity);
  engine::Node& grid = *_view->Find(part);
  // Either the grid or its text for an empty one is shown, never both.
  grid.SetActive(!items.empty());
  _view->Find(std::string("Nothing") + part)->SetActive(items.empty());
  for (state::ItemObject* item : items) {
    // Takes what follows the last slash: "cars/bus" gives "bus". Without a slash, rfind gives
    // npos, adding 1 wraps to 0, and the whole key is used.
    const std::string name = item->Key().substr(item->Key().rfind('/') + 1);
    auto& view = RentInventoryItemView::Make((areHis ? "Use " : "Rent ") + name)
                     .Build(grid)
                     .Require<RentInventoryItemView>();
    // Initialize comes first because both Bind and Prepare read the item from the view.
    view.Initialize(*item, Links.shop.GetRarityColor(item->rarity));
    view.OnClicked.Add(this, onClicked);
    if (_skinButtons) _skinButtons->Bind(view);
    if (areHis) Prepare(view);
  }
}

// --- vehicles ---

using Vehicles = RentInventoryVehiclesCategoryPresenter;

bool Vehicles::IsOfKind(const state::ItemObject& item) const {
  // The cast gives null for an item of another class, so the type is read only where there is one.
  auto* thing = dynamic_cast<const state::NonConsumableObject*>(&item);
  return thing && thing->nonConsumableType == state::NonConsumableType::Vehicle;
}
void Vehicles::Prepare(RentInventoryItemView& view) {
  // A wait that is still running is shown from its true start, so a newly opened window carries it
  // on instead of beginning again.
  if (Links.cooldowns.TryGetIsActiveCooldown(&view.Item(), Links.spawnCooldown))
    view.StartCooldown(Links.cooldowns.GetStartTime(&view.Item()), Links.spawnCooldown);
}
void Vehicles::OnClickedMyItem(RentInventoryItemView& view) {
  state::ItemObject& item = view.Item();
  // Asked again at the press, since the item may have gone or a wait may have begun after the view
  // was made.
  if (!Links.inventory.HasAnyItem(&item) || !Links.mapper.GetUnitSettingsByItemObject(&item) ||
      Links.cooldowns.TryGetIsActiveCooldown(&item, Links.spawnCooldown))
    return;
  // Nobody waits for the task: it goes on by itself after this handler returns.
  Call(this, Links, &item, false).Forget();
}
void Vehicles::OnClickedRentItem(RentInventoryItemView& view) {
  state::ItemObject& item = view.Item();
  const core::UnitSettings* unit = Links.mapper.GetUnitSettingsByItemObject(&item);
  if (!unit) return;
  // Room is tested before the advert, so that he does not watch one for a vehicle that cannot be
  // placed.
  if (!Links.spawner.CanSpawnVehicle(unit)) return Links.events.FireFailNotify(Links.noRoom);
  // The links are copied and the presenter is held by a Ref, because the window can close while
  // the advert is on.
  Links.adverts.ShowRewarded(RentPlacement(item), [self = engine::Ref(*this), links = Links, item = &item] {
    Call(self, links, item, true).Forget();
  });
}

// The window may be gone before the vehicle is there.
engine::Task<> Vehicles::Call(engine::Ref<Vehicles> self, RentInventoryLinks links, state::ItemObject* item,
                              bool isRent) {
  // Held as a Ref from before the wait, so that afterwards it can be seen whether the player is
  // still there.
  engine::Ref<state::PlayerMachine> player = links.playerMachine;
  core::UnitSettings* unit = links.mapper.GetUnitSettingsByItemObject(item);
  engine::Task<npc::CarUnit*> coming =
      isRent ? links.rent.SendVehicle(unit) : links.spawner.TrySpawnVehicle(unit);
  npc::CarUnit* car = co_await coming;
  // Without a car nothing has been used up: no cooldown starts and no event is sent.
  if (!player || !car) co_return;
  // The wait counts from the arrival of the car, not from the press, and only for his own
  // vehicles.
  if (!isRent) links.cooldowns.AddItem(item);
  player->TryEnterVehicle(car->EnterableVehicle());
  // With the window gone he still gets into the car; only this notice is left out.
  if (self) self->OnItemReceived();
  if (!isRent) links.events.FireMyItemInInventorySelected(item);
}

// --- weapons ---

using Weapons = RentInventoryWeaponsCategoryPresenter;

bool Weapons::IsOfKind(const state::ItemObject& item) const {
  auto* weapon = dynamic_cast<const state::WeaponObject*>(&item);
  // The class alone is not enough: a WeaponObject may have another equipment type and is then not
  // listed.
  return weapon && weapon->equipmentType == state::EquipmentType::Weapon;
}
void Weapons::OnClickedMyItem(RentInventoryItemView& view) {
  state::ItemObject& item = view.Item();
  // His own weapon is simply brought out, with no advert and no wait.
  Links.inventory.ShowItem(&item);
  OnItemReceived();
  Links.events.FireMyItemInInventorySelected(&item);
}
void Weapons::OnClickedRentItem(RentInventoryItemView& view) {
  // The cast needs no test, since only items that passed IsOfKind get into the list. A magazine of
  // 30 gives 30 rounds; one of 1 gives the provider's fixed number instead.
  auto* weapon = dynamic_cast<state::WeaponObject*>(&view.Item());
  // What is loaded shot by shot would come with a single one.
  const int rounds =
      weapon->maxMagazineSize > 1 ? weapon->maxMagazineSize : RentProvider::RentAmmoForSingleMagazineWeapon;
  Links.adverts.ShowRewarded(RentPlacement(*weapon),
                             [self = engine::Ref(*this), weapon, rounds, rent = engine::Ref(Links.rent)] {
                               // The provider and the presenter are tested apart, so the weapon is
                               // given even if the window has closed meanwhile.
                               if (rent) rent->RentWeapon(*weapon, rounds, true);
                               if (self) self->OnItemReceived();
                             });
}

// --- pets ---

using Pets = RentInventoryPetsCategoryPresenter;

bool Pets::IsOfKind(const state::ItemObject& item) const {
  auto* thing = dynamic_cast<const state::NonConsumableObject*>(&item);
  // Pets share their class with vehicles, and only this type tells them apart.
  return thing && thing->nonConsumableType == state::NonConsumableType::Pet;
}
void Pets::Prepare(RentInventoryItemView& view) {
  // With no function for the current pet, the border is switched off for every one of them.
  view.EnableBorder(Links.currentPetId && Links.currentPetId() == view.Item().id);
  if (Links.petTrouble) view.SetRemark(core::Ln::Get(Links.petTrouble(view.Item())));
}
void Pets::OnClickedMyItem(RentInventoryItemView& view) {
  state::ItemObject& item = view.Item();
  // Nothing is done to the pet here; what follows is up to those who listen to the two events.
  OnItemReceived();
  Links.events.FireMyItemInInventorySelected(&item);
}

}  // namespace shop
