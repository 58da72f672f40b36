/*
 * Keeps the look of one wardrobe visit as a list of piece ids, and decides what each card shows,
 * what a tap tries on and what a purchase changes. Init takes the look from the player record,
 * shows it in the preview and hands the screen a set of handlers, through which the cards call
 * back. A tap restores the current look, attaches the chosen pieces and, if they are owned, reads
 * the figure back into `_currentSkin`. A purchase adds the piece to the provider first and then
 * takes the same path as a tap on an owned piece.
 */
#include "game/skins/wardrobe/skin_customizer.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/start/provider_container.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/skins/characters/skin_acquisition_source_text_provider.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/wardrobe/skin_customizer_screen.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/preview_showcase_view.h"

namespace skins {

using core::CurrencyType;
using SourceText = SkinAcquisitionSourceTextProvider;

namespace {

// What a piece or an outfit consists of.
std::vector<const ISkinData*> PiecesOf(const engine::Asset& content) {
  // Content has to be an outfit or a piece: for anything else the list holds one null pointer, and
  // the callers use its entries unchecked.
  if (auto* kit = dynamic_cast<const SkinKit*>(&content)) return {kit->elements.begin(), kit->elements.end()};
  return {dynamic_cast<const ISkinData*>(&content)};
}
bool IsKit(const engine::Asset& content) { return dynamic_cast<const SkinKit*>(&content); }

// As soon as he has left the wardrobe, which may end with an advert.
engine::Routine OpenShop(scene::GamePlayHandler& game, const state::SkinObject* outfit) {
  constexpr float kPatience = 40;  // s
  const double until = engine::TheClock().UnscaledTime() + kPatience;
  shop::UniteShopProvider& shop = *game.ProviderContainer->UniteShopProvider;
  // Tries again each frame until the shop has a screen or 40 s of unscaled time have gone by. The
  // wait comes first in the loop, so the wardrobe gets at least one frame to close, and the shop
  // is not asked for while exploration is paused or covered.
  while (!shop.HasScreen() && engine::TheClock().UnscaledTime() < until) {
    co_yield engine::Wait::Frame();
    const state::ExplorationState& exploration = game.PlayerMachine->ExplorationState;
    if (exploration.IsActive() && !exploration.IsPause() && !core::IsGameCovered())
      shop.ShowClothes("wardrobe", outfit);
  }
}

void Play(const char* sound) { engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(sound)); }

}  // namespace

void SkinCustomizer::Init(scene::GamePlayHandler& game, std::function<void()> onComplete) {
  _game = game;
  _provider = game.ProviderContainer->SkinProvider;
  _preview = game.ProviderContainer->PreviewProvider;
  // The screen and the shop keep a pointer to this member instead of a copy, so it is filled
  // before the screen's Init and must stay in place as long as they do.
  _handlers = {.OnCloseShop = std::move(onComplete),
               .OnSelectCategory = [this](CategoryView&) { RestoreSkinToCurrent(); },
               .OnPutOnItem = [this](ItemView& item) { OnPutOnItem(item); },
               .OnUpdateItem = [this](ItemView& item) { OnUpdateItem(item); },
               .OnBuyItem = [this](ItemView& item) { OnBuyItem(item); },
               .OnGoToShop =
                   [this](const engine::Asset& content) {
                     // The routine runs on the game and not on this component, which is destroyed
                     // when the wardrobe closes, while the routine is still waiting for that.
                     _game->StartCoroutine(OpenShop(*_game, ItemOf(content)));
                     _handlers.OnCloseShop();
                   }};

  _currentSkin = _provider->FilterSkin(game.ProviderContainer->PlayerProvider->GetSkin());
  ui::PreviewSkinProvider::Skins look;
  for (const std::string& id : _currentSkin) look.push_back(_provider->GetSkinsProvider().GetOne(id)->Data());
  _screen = GetNode().AddComponent<SkinCustomizerScreen>();
  const engine::Task<bool> shown = _preview->TryShowSkins(look, ui::PreviewViewType::Pedestal);
  // Selects the first tab at once, so OnSelectCategory and OnUpdateItem run before this call
  // returns. The provider, the preview, the current look and `_screen` must all be set by then.
  _screen->Init(*_preview, _provider->GetCategories(), _handlers);
  // The figure may be ready only after the visit has ended, so the screen is held by a reference
  // that is tested first.
  shown.Then([screen = _screen] {
    if (screen) screen->SetTable();
  });
  Play("interface/wardrobe");
}

void SkinCustomizer::OnDestroyed() {
  // Without Init there is no preview to hide.
  if (_preview) _preview->Hide();
}

SkinConfiguration* SkinCustomizer::Configuration() const {
  engine::Node* figure = _preview->Model();
  return figure ? figure->GetComponent<SkinConfiguration>() : nullptr;
}

void SkinCustomizer::RotateModel(float degrees) {
  if (ui::PreviewShowcaseView* view = _preview->View()) {
    engine::Node& pivot = *view->characterRig->pivot;
    pivot.SetLocalRotation(engine::Quat::Yaw(degrees) * pivot.LocalRotation());
  }
}

// What was tried on in a place that his own look leaves empty stays on the figure, but never gets into his look.
void SkinCustomizer::RestoreSkinToCurrent() {
  if (SkinConfiguration* configuration = Configuration())
    _provider->Attach(*configuration, _currentSkin).Forget();
}

bool SkinCustomizer::IsWorn(const engine::Asset& content) const {
  // An outfit is worn only if every piece of it is in the look: two out of three do not count. An
  // outfit without pieces would count as worn, since all_of is true for an empty range.
  return std::ranges::all_of(PiecesOf(content), [&](const ISkinData* piece) {
    return std::ranges::find(_currentSkin, piece->ID()) != _currentSkin.end();
  });
}

SkinAcquisitionSourceData SkinCustomizer::SourceOf(const engine::Asset& content) const {
  if (_provider->IsOwned(&content)) return {};
  auto* kit = dynamic_cast<const SkinKit*>(&content);
  return kit ? SourceText::GetPrimarySource(_provider->GetKitState(kit))
             : SourceText::GetPrimarySource(_provider->GetCatalogEntry(&content));
}

const state::SkinObject* SkinCustomizer::ItemOf(const engine::Asset& content) const {
  return _game->ProviderContainer->InventoryMapperProvider->GetSkinObjectBySkinContent(&content);
}

std::string SkinCustomizer::NameOf(const engine::Asset& content) const {
  const state::SkinObject* item = ItemOf(content);
  return item ? item->GetNameTranslation() : "";
}

void SkinCustomizer::OnUpdateItem(ItemView& item) {
  const engine::Asset& content = *item.GetData().Content;
  const bool isOwned = _provider->IsOwned(&content), isWorn = IsWorn(content);
  // Outfits and pieces with a catalogue entry are not sold here, and OnBuyItem turns down the same
  // ones. Their cards show a source or a name in place of a price.
  const bool isManaged = IsKit(content) || _provider->GetCatalogEntry(&content);
  // The count and the worn mark go in before SetState, which builds the advert price and picks the
  // sign from them.
  if (!IsKit(content)) item.SetRewardsCount(_provider->GetRewardSkins().Get(PiecesOf(content)[0]->ID()));
  item.SetWorn(isWorn);
  item.SetSelected(isWorn);
  const std::string source = SourceText::GetText(SourceOf(content));
  item.SetState(!isOwned, !isOwned && !isManaged && item.GetData().IsSecret, !isOwned && isManaged,
                source.empty() ? NameOf(content) : source);
  // Goes to OnSelectItem and not to OnPutOnItem, so that merely listing a tab previews the worn
  // thing without firing the put-on event.
  if (isWorn) OnSelectItem(item);
}

void SkinCustomizer::OnPutOnItem(ItemView& item) {
  const engine::Asset& content = *item.GetData().Content;
  if (_provider->IsOwned(&content)) FireSkinPutOn(content);
  OnSelectItem(item);
}

void SkinCustomizer::FireSkinPutOn(const engine::Asset& content) {
  // The event carries a single piece, so an outfit of three fires it three times.
  for (const ISkinData* piece : PiecesOf(content))
    _game->EventMachine->FireSkinPutOn(const_cast<ISkinData*>(piece));
}

void SkinCustomizer::OnSelectItem(ItemView& item) {
  const engine::Asset& content = *item.GetData().Content;
  const bool isOwned = _provider->IsOwned(&content);
  SkinConfiguration* configuration = Configuration();
  if (!configuration) return;
  // The restoring comes before the attaching; the other way round, his current look would cover
  // the piece that he has just chosen.
  RestoreSkinToCurrent();
  for (const ISkinData* piece : PiecesOf(content)) _provider->Attach(*configuration, *piece);

  const SkinCatalogEntryData* entry = _provider->GetCatalogEntry(&content);
  _screen->SetPreview(item, NameOf(content), SourceOf(content), isOwned,
                      IsKit(content) ? 0 : _provider->GetRewardSkins().Get(PiecesOf(content)[0]->ID()),
                      !IsKit(content) && !entry);
  // A locked thing stops here: it is on the figure, but not in `_currentSkin`, which is what
  // GetResult hands out.
  if (!isOwned) return;
  // Reading the whole figure back drops whatever the new piece has displaced. The figure may still
  // carry a locked piece tried on earlier, in a place that his look leaves empty, so what is not
  // unlocked is then taken out.
  _currentSkin = _provider->SerializeConfiguration(*configuration);
  std::erase_if(_currentSkin, [&](const std::string& id) { return !_provider->IsUnlocked(id); });
  _screen->GetShop().MarkWorn(item);
  // Turns a card that had a price into an owned one. MarkWorn has to come first, since SetState
  // draws the worn sign from the flag that it sets.
  item.SetState(false, false, false, "");
  item.SetSelected(true);
}

// --- buying ------------------------------------------------------------------------------------------------

void SkinCustomizer::OnBuyItem(ItemView& item) {
  const ShopItemData& data = item.GetData();
  if (IsKit(*data.Content) || _provider->GetCatalogEntry(data.Content) || _provider->IsOwned(data.Content))
    return;
  if (data.Currency == CurrencyType::Advert) return BuyForAdverts(item);

  state::SaveMachine& save = *_game->SaveMachine;
  const scene::PaymentInfo info{core::PaymentService::Skin, core::PaymentType::Simple, data.Content->Key()};
  state::Trade trade{save.InventoryStorage, save.SkinStorage};
  // Holds the locals by reference, so it is valid only until this method returns. The callback for
  // adverts holds copies and tested references instead.
  auto onPaid = [&] {
    // Should the trade fail, the price goes back in the currency that it was taken in.
    trade.OnFailure([this, price = data.Price, isMoney = data.Currency == CurrencyType::Soft] {
      isMoney ? _game->InventoryMachine->ChangeMoneyAmount(price)
              : _game->InventoryMachine->ChangeTokenAmount(price);
    });
    Purchased(item);
    _game->SilentSave();
  };
  if (data.Currency == CurrencyType::Soft) {
    _game->PaycheckHandler->TryPayMoney(data.Price, info, onPaid);
  } else {
    _game->PaycheckHandler->TryPayToken(data.Price, info, onPaid);
  }
  trade.Done();
}

// Each advert counts, also when he has left the wardrobe meanwhile.
void SkinCustomizer::BuyForAdverts(ItemView& item) {
  // A copy, because the card that owns the data may be destroyed before the advert ends.
  const ShopItemData data = item.GetData();
  const std::string id = dynamic_cast<const ISkinData&>(*data.Content).ID();
  auto onWatched = [self = engine::Ref(*this), view = engine::Ref(item), game = _game, &provider = *_provider,
                    id, price = data.Price] {
    state::Trade trade{game->SaveMachine->InventoryStorage, game->SaveMachine->SkinStorage};
    // Counts first and compares afterwards: at a price of 3, the third advert raises the count
    // from 2 to 3 and the piece is his.
    const int count = ++provider.GetRewardSkins()[id];
    if (self && view) self->_screen->UpdateRewardsCount(*view, count);
    if (count >= price) {
      if (self && view) {
        self->Purchased(*view);
      } else {
        // With the card gone there is nothing to dress or redraw, so the piece only goes into the
        // provider and the player record.
        provider.AddSkin(id);
        game->ProviderContainer->PlayerProvider->AddMissingSkinObjects();
      }
    }
    provider.SaveStorage();
    game->SilentSave();
    trade.Done();
  };
  _game->PaycheckHandler->TryPayToken(
      0, {core::PaymentService::Skin, core::PaymentType::Discount, data.Content->Key()}, onWatched);
}

void SkinCustomizer::Purchased(ItemView& item) {
  Play("interface/buy");
  // Has to come before OnPutOnItem, which asks IsOwned: a piece not yet added would only be tried
  // on, and would never get into his look.
  _provider->AddSkin(dynamic_cast<const ISkinData&>(*item.GetData().Content).ID());
  _game->ProviderContainer->PlayerProvider->AddMissingSkinObjects();
  OnPutOnItem(item);
}

}  // namespace skins
