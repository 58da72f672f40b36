// Balance tables as comma-separated rows for a spreadsheet, and the switches for pictures without the display.

#include <fmt/core.h>

#include <algorithm>
#include <sstream>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "game/core/text/word_ids.h"
#include "game/debug/debug_tools.h"
#include "game/player/finder/detector_views.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/inventory/items.h"

namespace debug {
namespace {

using shop::ProductItemData;
using state::ItemObject;

// The first lot stands for the product. The result is null without lots and may also be null with
// one, so callers check it.
const state::PurchasableObject* MainEntry(const ProductItemData& product) {
  return product.lots.empty() ? nullptr : product.lots.front().mainItem;
}

// One row without its line end: id, name id, translated name, rarity and price, then the columns
// of the item's kind. A product with no main item gives just its key, so it still shows up in the
// table.
std::string Print(const ProductItemData& product) {
  const state::PurchasableObject* entry = MainEntry(product);
  if (!entry || !entry->item) return product.Key();
  const ItemObject& item = *entry->item;
  std::string row = fmt::format("{},{},{},{},{}", item.id, engine::NameOf(item.itemNameID),
                                item.GetNameTranslation(), engine::NameOf(item.rarity), entry->price);
  // The cast gives null for other kinds, so the row grows only by what the item has: three columns
  // for a weapon, two for a vehicle. A vehicle with speed 40 and health 500 ends in ",40,500".
  if (auto* weapon = dynamic_cast<const state::WeaponObject*>(&item))
    row +=
        fmt::format(",{},{:.2f},{}", weapon->maxMagazineSize, weapon->timeBetweenShots, weapon->weaponDamage);
  if (auto* vehicle = dynamic_cast<const state::VehicleObject*>(&item))
    row += fmt::format(",{},{}", vehicle->speed, vehicle->health);
  return row;
}

// Of the products named, in their order; of all when none is.
void PrintCsv(const Typed& typed) {
  // Splits at white space, so several spaces in a row make no empty names, and a blank text leaves
  // the list empty.
  std::istringstream names(typed.Text(0));
  std::vector<const ProductItemData*> products;
  for (std::string name; names >> name;) {
    products.push_back(engine::TheContent().Find<ProductItemData>(name));
    // An unknown name stops the whole command before anything is logged, so half a table can't be
    // taken for a full one.
    if (!products.back()) throw engine::InvalidOperation("There is no product \"" + name + "\".");
  }
  if (products.empty()) {
    for (const auto* product : engine::TheContent().FindAll<ProductItemData>()) products.push_back(product);
  }
  std::string table;
  // The rows are joined first and logged once, which keeps the log's own prefix out from between
  // them.
  for (const auto* product : products) table += Print(*product) + '\n';
  engine::log::Info("{}", table);
}

// Starts from the weapons and not from the products, so a weapon that nobody sells has its row
// too, with the price 0.
void PrintPowerCsv(const Typed&) {
  std::string table;
  const auto products = engine::TheContent().FindAll<ProductItemData>();
  for (const auto* weapon : engine::TheContent().FindAll<state::WeaponObject>()) {
    // Finds the first product whose main item is this very object. A weapon that is merely an
    // extra in some lot counts as not sold.
    const auto sells = std::ranges::find_if(products, [&](const ProductItemData* product) {
      const auto* entry = MainEntry(*product);
      return entry && entry->item == weapon;
    });
    // The end is checked before the product is read. MainEntry needs no check of its own here,
    // because the search accepts just products that have one.
    table += fmt::format("-,{},{},{},{},{},{},{},{:.2f},{:.2f}\n", weapon->Key(),
                         engine::NameOf(weapon->itemNameID), weapon->GetNameTranslation(),
                         engine::NameOf(weapon->rarity),
                         sells == products.end() ? 0 : MainEntry(**sells)->price, weapon->weaponDamage,
                         weapon->maxMagazineSize, weapon->reloadDuration, weapon->timeBetweenShots);
  }
  engine::log::Info("{}", table);
}

// Counts how often each amount of a consumable occurs in the gifts. Amounts of 5, 10 and 5 give
// "Value: 5, Count: 2" and then "Value: 10, Count: 1".
void PrintChests(const Typed&) {
  std::vector<std::pair<int, int>> amounts;  // and how often, in the order in which they were met
  for (const auto* gift : engine::TheContent().FindAll<shop::GiftDayItem>()) {
    for (const shop::DayContent& content : gift->Contents()) {
      // A content without an item fails the cast as well and is passed over.
      if (!dynamic_cast<const state::ConsumableObject*>(content.AsItem())) continue;
      // A plain search through the pairs keeps the order of meeting, which a sorted map would
      // lose.
      auto known = std::ranges::find(amounts, content.count, &std::pair<int, int>::first);
      known == amounts.end() ? void(amounts.emplace_back(content.count, 1)) : void(++known->second);
    }
  }
  for (auto [amount, count] : amounts) engine::log::Info("Value: {}, Count: {}", amount, count);
}

// --- the display's groups ---

struct Group {
  const char* name;
  // The part before the first slash is the name of a root of the scene, the rest is the path below
  // it. A path without a slash means the root itself.
  std::vector<std::string> paths;
};

// Built at the first call and kept until the program ends. The tools hold references to single
// groups, so this list must stay static and must not change.
const std::vector<Group>& Groups() {
  static const std::string safe = "GamePlayScreen/Display/Safe/", status = safe + "Status/";
  static const std::vector<Group> groups = {
      {"MiniGame", {"Jobs"}},
      {"Input", {"Hud", "VehicleScreen"}},
      {"Gameplay",
       {"GamePlayScreen/Damage", "GamePlayScreen/Skins", "GamePlayScreen/RentDisplay", safe + "Balances",
        safe + "Pause", safe + "Dock", safe + "SkinCoins", safe + "Vehicle", status + "Health",
        status + "Immortality", status + "Air", status + "Sight", status + "CardHint", "WantedScreen"}},
      {"MiniMap", {status + "Radar", "Map"}},
      {"Mission", {status + "Mission"}}};
  return groups;
}

// The game goes on switching them as it needs; they are only not to be seen.
void Show(engine::Node& node, bool shown) {
  // A node without a box is only a holder, so the search goes on in its children. On each branch
  // it stops at the first box and sets the group there.
  if (!node.GetComponent<engine::Box>()) {
    for (auto& child : node.Children()) Show(*child, shown);
    return;
  }
  auto* group = node.GetComponent<engine::CanvasGroup>();
  // The group is added at the first need and stays on the node afterwards.
  if (!group) group = &node.AddComponent<engine::CanvasGroup>();
  group->alpha = shown ? 1 : 0;
  // Alpha alone would leave an unseen button that still takes touches.
  group->blocksTouches = shown;
}

void Show(const Group& group, bool shown) {
  for (const std::string& path : group.paths) {
    // In "GamePlayScreen/Damage" the slash is at 14: the root is "GamePlayScreen" and the rest,
    // from 15 on, is "Damage". For "Jobs" find gives npos, and substr(0, npos) is the whole name.
    const size_t slash = path.find('/');
    for (auto& root : Game().GetNode().GetScene().Roots()) {
      // The loop goes on after a match, so several roots of one name are all switched. A path that
      // leads nowhere is passed over in silence.
      if (root->name != path.substr(0, slash)) continue;
      // npos is tested first because npos + 1 wraps round to 0, and the root would be searched for
      // its own name.
      if (auto* node = slash == path.npos ? root.get() : root->Find(path.substr(slash + 1)))
        Show(*node, shown);
    }
  }
}

}  // namespace

void AddPrinters(std::vector<Tool>& tools) {
  tools.push_back({"PrintCsv", {""}, PrintCsv});
  tools.push_back({"PrintPowerCsv", {}, PrintPowerCsv});
  tools.push_back({"PrintChests", {}, PrintChests});
  // Makes a Hide and a Show tool for the whole display and for each group, all the Hide ones
  // first.
  for (bool shown : {false, true}) {
    const std::string does = shown ? "Show" : "Hide";
    tools.push_back({"Ui" + does, {}, [shown](const Typed&) {
                       for (const Group& group : Groups()) {
                         // The mission's group is left to its own two tools. The name is a char
                         // pointer, and the string_view makes this a comparison of text and not of
                         // addresses.
                         if (group.name != std::string_view("Mission")) Show(group, shown);
                       }
                     }});
    // The group is captured by reference, which holds because Groups() returns a static list; a
    // local copy would be gone when the tool runs.
    for (const Group& group : Groups())
      tools.push_back({group.name + does, {}, [&group, shown](const Typed&) { Show(group, shown); }});
  }
  for (bool shown : {false, true}) {
    tools.push_back({shown ? "HintsShow" : "HintsHide", {}, [shown](const Typed&) {
                       // Hints are switched through the node's active flag, not through alpha as
                       // the display's groups are. They are looked up at each run, so hints made
                       // since then are included.
                       for (auto* hint : scene::GameObjects::GetSceneObjects<player::Hint>())
                         hint->GetNode().SetActive(shown);
                     }});
  }
}

}  // namespace debug
