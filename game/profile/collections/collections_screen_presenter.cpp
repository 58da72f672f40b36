/*
 * Builds the collection screen and runs it while it is open. Create describes the nodes, builds
 * them once and wires their events; after that the book and the preview swap visibility under one
 * root node. Choosing a tab rebuilds the cards, and a tap on a card leads to the locked message,
 * to the meme card view or to a model that loads in a coroutine. Late results are held off by the
 * token of _request and by _isClosed. Close hides the screen and tells the owner, while the nodes
 * themselves go with the destructor.
 */
#include "game/profile/collections/collections_screen_presenter.h"

#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/base_screen_view.h"
#include "game/core/screens/windows/page.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/profile/collections_preview_actions.h"
#include "game/profile/collections_provider.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/picker/item_skin_preview_strip_view.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_states.h"
#include "game/ui/animation/shows.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/widgets/balances.h"

namespace profile {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using core::Ln;
using core::PagePlan;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;
using Type = CollectionsContentType;

// The right side also leaves out the action column. Stage and SetTable both get this same padding,
// so the model and its table are fitted to the same free area.
static constexpr engine::Padding kTaken{PagePlan::kEdge, PagePlan::kHead, PagePlan::kAct + PagePlan::kEdge,
                                        PagePlan::kEdge};

static const skins::ItemSkinsProvider& ItemSkins() {
  return *core::ProviderContainer::Instance->ItemSkinsProvider;
}

// Seven of them stand on the page.
static void LowTabs(engine::Node& tabs) {
  for (auto& tab : tabs.Children()) tab->Require<engine::Box>().SetSize({PagePlan::kTabWidth, 116});
}

namespace {

// The presenter is no component and gets no frame updates of its own, so this one on the root node
// passes them on as an event, which drives UpdateAction.
class BookView : public core::BaseScreenView {
 public:
  engine::Event<> OnFrameEvent;
  void OnUpdate() override { OnFrameEvent(); }
};

}  // namespace

CollectionsScreenPresenter::~CollectionsScreenPresenter() {
  // Set before the view goes: if destroying it raises the hide event, Close returns at once and
  // sends no events from a presenter that is being destroyed.
  _isClosed = true;
  if (_view) _view->Destroy();
}

// --- the book ---

void CollectionsScreenPresenter::Create() {
  // The refs given to Keep are used for wiring further down, so the handlers and ShowGroup have to
  // come after Build.
  engine::Node& node = engine::Node::Create("Collections");
  _view = node;
  auto& view = node.AddComponent<BookView>();
  view.OnHideEvent.Add(this, [this](bool) { Close(); });  // the scene ends
  view.OnFrameEvent.Add(this, &CollectionsScreenPresenter::UpdateAction);
  pieces::Page("Book", {.player = state::PlayerPauseType::Collections, .time = true})
      .With(pieces::Sky(), Book().Keep(_bookView), Preview().Keep(_previewView),
            pieces::Head(Ln::Get(WordIDs::app_collections), _close, ui::Balances({ui::BalanceOf::Tokens})),
            Titles().Hidden().Keep(_titles),
            pieces::Plate("Locked", "window")
                .Pad(32)
                .Center()
                .Hidden()
                .Keep(_message)
                .With(pieces::Word(WordIDs::collections_locked_item_message_text)))
      .Build(node);
  // One button, two steps: from the preview it leads back to the book, and from the book it ends
  // the screen.
  _close->OnClick.Add(this, [this] { IsPreviewing() ? ClosePreview() : Close(); });
  _claim->OnBuyEvent.Add(this, &CollectionsScreenPresenter::OnClaim);
  _use->OnBuyEvent.Add(this, &CollectionsScreenPresenter::OnAction);
  _groups->OnSelected.Add(this, &CollectionsScreenPresenter::ShowGroup);
  // The page is opened with a player pause, so the message is wrapped to run during it too.
  // OnLocked switches the node on before each start, and the completion handler switches it off
  // again. That handler holds its own ref to the node and does not need the presenter.
  _showMessage = shows::InPauseToo(shows::Sequence(
      *_message, {shows::PopIn(*_message), shows::Hold(*_message, 2), shows::FadeOut(*_message)}));
  _showMessage->Events().onComplete.Add([message = _message] { message->SetActive(false); });
  _icons.MarkOpened();
  // Opens the first group, which takes for granted that the settings have at least one design.
  ShowGroup(0);
}

make::Element CollectionsScreenPresenter::Book() {
  std::vector<pieces::Tab> tabs;
  // The tabs follow the order of Designs, so a tab's index is also its index there. ShowGroup and
  // UpdateRewards rely on that.
  for (const CollectionsContentTypeDesignData& design : _settings.Designs)
    tabs.push_back({std::string(engine::NameOf(design.Type)), design.Title, design.Icon});
  // The action column with an edge on both sides of it, which the hint and the cards must keep
  // clear.
  constexpr float kRight = PagePlan::kAct + 2 * PagePlan::kEdge;
  const float about = core::IsNarrowScreen() ? 124 : 84;  // room for three lines or two
  // Refers into the Titles of the settings, not to a local copy, so the lambda below may keep the
  // reference.
  const CollectionsTitleData& title = _collections.GetTitle();
  auto rank =
      make::Button("Rank", "", "plain")
          .Size(PagePlan::kAct, 280)
          .OnClick(this, [this] { _titles->SetActive(true); })
          .With(
              make::Picture("RankPicture", 112, 112)
                  .At(Place::Top, 0, 0)
                  .Do([this, &title](engine::Node& node) {
                    _icons.Bind(node.Require<engine::Image>(), title.Icon);
                  }),
              make::Title(Ln::Get(title.Name), "shout").Named("RankName").OneLine(32).At(Place::Top, 0, 116),
              pieces::CountBar("Share", "trophy", "confirm", PagePlan::kAct)
                  .At(Place::Bottom, 0, 4)
                  .Do([this](engine::Node& node) {
                    // The bar takes the share as a fraction and the text as a percentage: 17 of 40
                    // entries give 0.425 for the bar and 42.5 for the text. Both are set when the
                    // book is built and stay so while it is open.
                    const float share = _collections.GetProgress();
                    node.Require<core::CountBarView>().Set(share,
                                                           core::Number(share * 100, core::Unit::Percent, 1));
                  }));
  // The hint is `about` less 8 high and the cards begin `about` below its top, which leaves a gap
  // of 8. The scroll area reaches 12 further out at both sides and the grid pads 12 back in, so
  // the cards still line up with kBesideTabs.
  return make::Layer("Entries").With(
      make::Scroll("Groups", pieces::Tabs("Tabs", tabs, true).Pad({0, 8, 12, 0}).Do(LowTabs).Keep(_groups))
          .Edge(Place::Left, PagePlan::kTabWidth + 12, {PagePlan::kEdge, PagePlan::kHead - 8, 0, 20}),
      make::Text("", "hud small")
          .Named("About")
          .Keep(_groupText)
          .Align(Place::LeftBottom)
          .Edge(Place::Top, about - 8, {PagePlan::kBesideTabs, PagePlan::kHead - 16, kRight, 0}),
      make::Scroll("Things", make::Grid(0, 216, 232, 20).Named("List").Pad({12, 16, 12, 16}).Keep(_list))
          .Fill({PagePlan::kBesideTabs - 12, PagePlan::kHead - 16 + about, kRight - 12, PagePlan::kEdge})
          .Keep(_scroll),
      make::Column(24)
          .Named("Rewards")
          .Width(PagePlan::kAct)
          .At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge)
          .With(rank,
                pieces::WordButton("CardList", WordIDs::cards_where, "normal", "pin")
                    .Height(96)
                    .Keep(_cardList)
                    .OnClick(this, &CollectionsScreenPresenter::OnCardList),
                pieces::ActButton("Claim").Keep(_claim)));
}

// What else he can be called.
make::Element CollectionsScreenPresenter::Titles() const {
  auto rows = make::Column(16).With(pieces::Word(WordIDs::collections_titles_heading, "title"));
  for (const CollectionsTitleData& title : _settings.Titles) {
    // Judged once, when the window is built; opening the window later does not work it out again.
    const bool isOpen = _collections.IsTitleOpened(title);
    rows.Add(make::Row(24)
                 .Across(Align::Center)
                 .With(make::Icon(isOpen ? "check" : "lock", 44),
                       make::Text(Ln::Get(title.Name)).Grow().OneLine(24),
                       make::Text(Ln::Get(WordIDs::collections_title_progress_requirement,
                                          core::Number(title.Progress, core::Unit::Percent, 1)),
                                  "small")));
  }
  rows.Add(pieces::WordButton("CloseTitles", WordIDs::button_ok, "primary")
               .Height(96)
               .Component<core::PressedByKey>(std::string("Menu")));
  return make::Layer("Titles")
      .With(make::Shade(0.5f), make::Panel("Window", "window").Width(840).Center().Pad(36).With(rows))
      .Do([](engine::Node& node) {
        // The handler keeps the layer by reference. The button is found below that same layer, so
        // it does not outlive it.
        node.FindBelow("CloseTitles")->Require<engine::Button>().OnClick.Add([&node] {
          node.SetActive(false);
        });
      });
}

// Rebuilds whatever depends on the chosen tab. The index goes straight into Designs, so it must be
// from 0 to one less than their number.
void CollectionsScreenPresenter::ShowGroup(int index) {
  _group = index;
  const CollectionsContentTypeDesignData& design = _settings.Designs[size_t(index)];
  std::string about = Ln::Get(design.TipText);
  // The skin hints are added to the group's own text, and just while item skins are enabled.
  if (ItemSkins().Enabled() && design.Type == Type::Vehicle)
    about += " " + Ln::Get(WordIDs::collections_vehicle_skins_tip);
  if (ItemSkins().Enabled() && design.Type == Type::Weapon)
    about += " " + Ln::Get(WordIDs::collections_weapon_skins_tip);
  _groupText->SetText(std::move(about));
  _cardList->GetNode().SetActive(design.Type == Type::MemeCard);
  // The nodes and _cards go together, because _cards refers to these nodes and UpdateRewards walks
  // it below.
  for (auto& old : _list->Children()) old->Destroy();
  _cards.clear();
  for (const Entry& entry : _collections.GetCompletionData()) {
    if (entry.type == design.Type) AddCard(entry);
  }
  // Otherwise the new group would start at the scroll offset that the last one was left at.
  _scroll->SetNormalized({0, 1});
  // Has to follow the cards, as it puts the signs on them.
  UpdateRewards();
}

// Makes a card of one of three kinds: with a step counter, with a skin counter, or with its name
// alone.
void CollectionsScreenPresenter::AddCard(const Entry& entry) {
  const CollectionsCatalogue& catalogue = _collections.Catalogue();
  engine::Ref<core::ItemCardView> card;
  const std::string name = catalogue.GetTitle(entry);
  const state::ItemObject* item = catalogue.GetItemObject(entry);
  const bool isCounted = entry.maxProgress > 1;
  // Steps go before skins, so a card has one counter at most. Entries without an item, such as
  // units, have no skins to count.
  const bool hasSkins = !isCounted && item && ItemSkins().HasSkins(item);
  // An entry with an item is named by its id. The others have a negative id and are named by unit
  // and skin.
  pieces::ItemCard(entry.itemId >= 0 ? std::to_string(entry.itemId) : entry.unitName + entry.skinId, 216, 232,
                   hasSkins || isCounted ? 104 : 76)
      .Keep(card)
      .Build(*_list);
  const bool isUnlocked = entry.Unlocked();
  card->SetLocked(!isUnlocked);
  // The thing's own look counts as one more skin. Unlocked with 2 of 5 skins owned it reads 3 of
  // 6; still locked with none owned it reads 0 of 6.
  card->SetTexts(name, isCounted ? core::Strings::GetCounter(entry.progress, entry.maxProgress)
                       : hasSkins
                           ? core::Strings::GetCounter(int(isUnlocked) + ItemSkins().GetOwnedCount(item),
                                                       ItemSkins().GetTotalCount(item) + 1)
                           : std::string());
  // The callback keeps isUnlocked by value, so it does not depend on this call still running when
  // the image is set.
  _icons.Bind(card->icon, catalogue.GetIcon(entry),
              [isUnlocked](engine::Image& image) { image.grey = isUnlocked ? 0 : 1; });
  // The handler holds a copy of the entry, so OnEntry judges by the state in which the card was
  // built. Choosing a tab builds the cards anew.
  card->button->OnClick.Add(this, [this, entry] { OnEntry(entry); });
  _cards.emplace_back(entry, card);
}

// Brings the tab alerts, the signs of the cards and the claim button in line with the record. It
// looks at all groups for the tabs, but just at the cards of the open one.
void CollectionsScreenPresenter::UpdateRewards() {
  const std::vector<Entry>& all = _collections.GetCompletionData();
  for (size_t i = 0; i < _settings.Designs.size(); ++i) {
    _groups->SetAlert(int(i), std::ranges::any_of(all, [&](const Entry& entry) {
                        return entry.type == _settings.Designs[i].Type && entry.UnrewardedProgress() > 0;
                      }));
  }
  for (auto& [entry, card] : _cards) {
    // _cards holds copies, so the present state is looked up by identity. A card whose entry is no
    // longer listed keeps the sign it has.
    auto now = std::ranges::find_if(all, [&](const Entry& each) { return each.IsSame(entry); });
    if (now == all.end()) continue;
    // Unpaid progress comes first: an entry with some steps done and not yet paid shows as new
    // although it is still locked. Once paid, it goes back to the locked sign until it is
    // complete.
    card->SetSign(now->UnrewardedProgress() > 0 ? core::ItemSign::New
                  : now->Unlocked()             ? core::ItemSign::None
                                                : core::ItemSign::Locked);
  }
  // A sum of tokens, not a number of entries. At zero the button is hidden, so there is nothing to
  // press.
  const int amount = _collections.GetAllItemRewardsAmount();
  _claim->GetNode().SetActive(amount > 0);
  if (amount > 0) _claim->SetText(Ln::Get(WordIDs::collections_take_all_rewards, amount));
}
void CollectionsScreenPresenter::OnClaim() {
  // Collecting marks the entries as paid, and the update after it then clears the alerts and hides
  // the button.
  _collections.CollectAllItemRewards();
  UpdateRewards();
}

// The list of cards, with its hint, lies on the street.
void CollectionsScreenPresenter::OnCardList() {
  // Close makes the owner give this presenter up, so the reference is taken out first and no
  // member is read after it.
  state::EventMachine& events = _events;
  Close();
  events.FireMemeShowCollection();
}

// --- one thing ---

make::Element CollectionsScreenPresenter::Preview() {
  // The name label is made inside the About piece and can't be kept directly, so it is fetched as
  // its first child. Anything put before it there would break this.
  auto about =
      pieces::About("")
          .With(make::Text("", "small").Named("Note").Keep(_previewNote), pieces::ActButton("Use").Keep(_use))
          .Do([this](engine::Node& node) { _previewName = node.Child(0).Require<engine::Label>(); });
  // Starts hidden, so IsPreviewing is false until OnEntry swaps the two views.
  return make::Layer("Preview")
      .With(ui::PreviewPage::Stage(_preview, kTaken),
            skins::ItemSkinPreviewStripView::Make()
                .At(Place::LeftBottom, PagePlan::kEdge, PagePlan::kEdge)
                .Keep(_skins),
            about)
      .Hidden();
}

// The name, the note and the button appear at once, while the model follows when ShowModel has
// loaded it.
void CollectionsScreenPresenter::OnEntry(const Entry& entry) {
  if (_isClosed) return;
  if (!entry.Unlocked()) return OnLocked(entry);
  // A meme card has a view of its own, so the book stays up and no model is asked for.
  if (entry.type == Type::MemeCard) return _collections.ShowMemeCard(entry);
  _bookView->SetActive(false);
  _previewView->SetActive(true);
  _previewName->SetText(_collections.Catalogue().GetTitle(entry));
  ShowAction(entry);
  // The strip belongs to the last model; ShowModel brings it back when the new one stands.
  _skins->Hide();
  // Retires the token of the request before, so a slow model from an earlier tap can't replace
  // this one. It must come before Token, which is to belong to the new request.
  _request.Renew();
  ShowModel(this, entry, _request.Token()).Forget();
}

void CollectionsScreenPresenter::OnLocked(const Entry& entry) {
  // Raised first, so that listeners hear of the tap whether an offer or the message follows.
  _collections.OnItemLockedClickEvent(entry);
  state::ItemObject* item = _collections.Catalogue().GetItemObject(entry);
  // An offer takes the place of the message. Without an item or without preview actions there is
  // none to make, and the message is shown.
  if (item && _collections.PreviewActions && _collections.PreviewActions->TryOfferLocked(item)) return;
  _message->SetActive(true);
  ui::AniShorts::Restart(*_showMessage);
}

// Picks the source of the model: skin elements for a skin, else the item, else the unit by name.
// The skin call takes no token, so for it the check in ShowModel alone stops a late result.
engine::Task<bool> CollectionsScreenPresenter::TryShow(const Entry& entry, engine::CancellationToken token) {
  const CollectionsCatalogue& catalogue = _collections.Catalogue();
  constexpr auto kView = ui::PreviewViewType::Pedestal;
  if (entry.type == Type::Skin) return _preview.TryShowSkins(catalogue.GetSkinElements(entry), kView);
  if (const state::ItemObject* item = catalogue.GetItemObject(entry))
    return _preview.TryShow(item, token, kView);
  return _preview.TryShowUnit(entry.unitName, token, kView);
}

// Static, with a ref to the presenter and a copy of the entry, because both the screen and the
// caller's entry may be gone before the model is loaded.
engine::Task<> CollectionsScreenPresenter::ShowModel(engine::Ref<CollectionsScreenPresenter> self,
                                                     Entry entry, engine::CancellationToken token) {
  const bool isShown = co_await self->TryShow(entry, token);
  // The ref is tested first, as _isClosed can't be read from a presenter that is gone. A cancelled
  // token means that another thing was tapped or the preview was closed meanwhile.
  if (!self || self->_isClosed || token.IsCancelled()) co_return;
  if (!isShown) {
    self->ClosePreview();
    co_return;
  }
  state::ItemObject* item = self->_collections.Catalogue().GetItemObject(entry);
  // The table takes the rarity of the item. Entries without one, such as units, get the epic
  // table.
  ui::PreviewPage::SetTable(self->_preview, item ? core::RarityOf(item->rarity) : core::Rarity::Epic, kTaken);
  // Needs the loaded model, so it can't move up to OnEntry.
  if (item) self->_skins->TryShow(item, self->_preview.Model());
  self->OnPreviewShowEvent(entry);
}

void CollectionsScreenPresenter::ShowAction(const Entry& entry) {
  ICollectionsPreviewActions* actions = _collections.PreviewActions;
  std::string note;
  _previewed = _collections.Catalogue().GetItemObject(entry);
  // An entry without an item, or a book without actions, gets None, which leaves the note empty
  // and hides the button.
  _action = _previewed && actions ? actions->ShowAction(_previewed, note) : CollectionsPreviewAction::None;
  _previewNote->SetText(note);
  _use->GetNode().SetActive(_action != CollectionsPreviewAction::None);
  // The label comes first, since UpdateAction just compares the button's present look with what
  // can be done and greys it if needed.
  LabelAction();
  UpdateAction();
}
void CollectionsScreenPresenter::LabelAction() {
  // A rent is dressed as an advert, the other two as something owned. None matches no line, and
  // its button is hidden anyway.
  if (_action == CollectionsPreviewAction::Rent) _use->SetForAdvert(Ln::Get(WordIDs::rent_ad_offer_get));
  if (_action == CollectionsPreviewAction::Equip) _use->SetOwned(Ln::Get(WordIDs::collection_preview_equip));
  if (_action == CollectionsPreviewAction::Spawn) _use->SetOwned(Ln::Get(WordIDs::collection_preview_spawn));
}
// It turns grey while it can't be done.
void CollectionsScreenPresenter::UpdateAction() {
  // Runs on each frame, so it leaves when the button already agrees with CanAct. If the action
  // becomes impossible it is greyed once, and when it is possible again LabelAction dresses it
  // anew.
  if (_action == CollectionsPreviewAction::None || _use->IsAffordable() == CanAct()) return;
  CanAct() ? LabelAction() : _use->SetAffordable(false);
}
bool CollectionsScreenPresenter::CanAct() const {
  ICollectionsPreviewActions* actions = _collections.PreviewActions;
  // False when nothing with an item is previewed, so callers need no null checks of their own.
  return _previewed && actions && actions->CanPerform(_previewed, _action);
}
void CollectionsScreenPresenter::OnAction() {
  // Asked again at the press, because things may have changed since the last frame. A true answer
  // also means that PreviewActions is set.
  if (CanAct()) _collections.PreviewActions->Perform(_previewed, _action);
}

void CollectionsScreenPresenter::ClosePreview() {
  if (_isClosed || !IsPreviewing()) return;
  // Renewed rather than cancelled for good: a model still loading is dropped, and the next tap can
  // use the source again.
  _request.Renew();
  // With the item and the action cleared, the update on each frame leaves at once.
  _previewed = nullptr;
  _action = CollectionsPreviewAction::None;
  _skins->Hide();
  _preview.Hide();
  _previewView->SetActive(false);
  _bookView->SetActive(true);
  // Comes last, when the book is back. It is also raised after a model that failed to load, for
  // which no show event went out.
  OnPreviewCloseEvent();
}

void CollectionsScreenPresenter::Close() {
  // Hiding the view below raises the hide event, which calls Close again. The exchange turns that
  // second call away, so the owner is told once.
  if (std::exchange(_isClosed, true)) return;
  _request.Cancel();
  // These refs may be empty, for instance if Create has not run.
  if (_skins) _skins->Hide();
  _preview.Hide();
  _icons.Dispose();
  if (_view) _view->SetActive(false);
  // The owner lets go of the presenter in answer to this, so nothing that needs it may follow.
  OnCloseEvent();
}

}  // namespace profile
