/*
 * Builds and runs two windows: one large card, and a page with all cards and a button for a hint.
 * Events of the provider open them, while a click on an unlocked card in the list goes out through
 * the event machine and not straight to the card window. Closing asks the provider for an
 * interstitial first; its callback starts the fade, and the end of the fade switches the window
 * off. MemesScreen builds both and passes the calls on to them. Init must come before
 * AddListeners, which reaches for the provider's events.
 */
#include "game/profile/cards/memes_screen.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/page.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/profile/memes_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/screen_row.h"

namespace profile {

namespace make = engine::make;
namespace pieces = core::pieces;
namespace shows = ui::shows;
using core::Ln;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;

// --- one card ---

MemeCard& MemeCard::Build(engine::Node& parent) {
  // Keep fills these while the tree is built, so they are copied into the component only after
  // Build.
  engine::Ref<MemeCard> self;
  engine::Ref<engine::Node> content;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> title, description, counter;
  engine::Ref<engine::Button> close;
  auto words =
      make::Column(20)
          .Width(640)
          .Across(Align::Start)
          .With(make::Text("", "small").Named("Counter").Keep(counter),
                make::Title("").Named("Title").OneLine(32).Keep(title),
                make::Text("").Named("Line").Keep(description), make::Space(16),
                core::WithKey(pieces::WordButton("Close", WordIDs::button_great, "primary"), "AcceptCall")
                    .Component<core::PressedByKey>(std::string("Menu"))
                    .Size(416, 112)
                    .Keep(close));
  engine::Node& screen =
      make::Screen("MemeCard", core::CanvasOrder::kWindows + 5)
          .Component<core::TakesMenuKey>()
          .Component<core::HoldsGame>(core::WindowNeeds{.time = true})
          .Component<MemeCard>()
          .Keep(self)
          .Hidden()
          .With(make::Shade(0.75f), make::Row(24)
                                        .Named("Card")
                                        .Center()
                                        .Across(Align::Center)
                                        .Keep(content)
                                        .With(make::Picture("Picture", 880, 880).Keep(image), words))
          .Build(parent);
  self->_image = image, self->_title = title, self->_description = description, self->_counter = counter;
  self->_closeButton = close;
  // The window holds the game's time, so its animations have to run in the pause too. Otherwise
  // the card wouldn't pop in, and the fade would never reach the end that switches the screen off.
  self->_show = shows::InPauseToo(shows::PopIn(*content));
  self->_hide = shows::InPauseToo(shows::FadeOut(*content));
  self->_hide->Events().onComplete.Add([&screen] { screen.SetActive(false); });
  return *self;
}

void MemeCard::AddListeners() {
  _listening.Add(_memes->OnMemeShowPickedCardEvent, this, &MemeCard::Show);
  _listening.Add(_memes->OnMemeShowCardEvent, this, &MemeCard::Show);
  _listening.Add(_closeButton->OnClick, this, &MemeCard::Hide);
}
// A card that is still open is reported as closed here, so that its opened event doesn't stay
// without a counterpart.
void MemeCard::RemoveListeners() {
  _listening.Clear();
  NotifyClosed();
}

void MemeCard::Show(state::NonConsumableObject* card) {
  // A second card can arrive while one is open: going from A to B sends closed for A, then opened
  // for B.
  NotifyClosed();
  // A fade of the last card may still be running, and its end would switch off the window that
  // opens now.
  _hide->Stop();
  GetNode().SetActive(true);
  _icons.MarkOpened();
  _icons.Bind(_image, card->Icon());
  _title->SetText(card->GetNameTranslation());
  _description->SetText(card->GetDescriptionTranslation());
  _counter->SetText(
      Ln::Get(WordIDs::cards_collected, _memes->CollectedCardsCount(), _memes->TotalCardsCount()));
  ui::AniShorts::Restart(*_show);
  // Set before the event, so that IsOpen already holds for those who hear it.
  _visibleCard = card;
  _memes->OnCardOpenedEvent(card);
}

// The card counts as closed at once, though it stays in sight until the provider calls back and
// the fade has run. A second click in that time finds IsOpen false and does nothing.
void MemeCard::Hide() {
  if (!IsOpen()) return;
  NotifyClosed();
  _memes->ShowMemeCardCloseInterstitial([this] { ui::AniShorts::Restart(*_hide); });
}
void MemeCard::NotifyClosed() {
  // The field is emptied before the event goes out, so a listener that calls Hide in turn finds no
  // open card. With no card open, nothing is sent.
  if (auto* card = std::exchange(_visibleCard, nullptr)) _memes->OnCardClosedEvent(card);
}

// --- all of them ---

MemeCardsList& MemeCardsList::Build(engine::Node& parent) {
  engine::Ref<MemeCardsList> self;
  engine::Ref<engine::Button> close, hint;
  engine::Ref<engine::Node> list;
  engine::Ref<engine::ScrollView> scroll;
  constexpr float kEdge = core::PagePlan::kEdge, kHead = core::PagePlan::kHead;
  engine::Node& screen = pieces::Page("MemeCards", {.time = true})
                             .Component<MemeCardsList>()
                             .Keep(self)
                             .Hidden()
                             .With(pieces::Sky(),
                                   make::Scroll("Cards", make::Row(24).Named("List").Keep(list), true)
                                       .Fill({kEdge, kHead + 80, kEdge, 220})
                                       .Keep(scroll),
                                   pieces::Head(Ln::Get(WordIDs::collections_meme_card_title), close),
                                   pieces::WordButton("Hint", WordIDs::cards_hint, "advert", "film")
                                       .Size(core::PagePlan::kAct + 160, 128)
                                       .At(Place::RightBottom, kEdge, kEdge)
                                       .Keep(hint))
                             .Build(parent);
  self->_closeButton = close, self->_hintButton = hint, self->_list = list, self->_scroll = scroll;
  self->_show = shows::InPauseToo(shows::FadeIn(screen));
  self->_hide = shows::InPauseToo(shows::FadeOut(screen));
  // The end of the fade also has to clear the list and its icons, so it goes to OnHidden.
  self->_hide->Events().onComplete.Add(self.Get(), &MemeCardsList::OnHidden);
  return *self;
}

void MemeCardsList::AddListeners() {
  _listening.Add(_memes->OnHintAvailabilityChangedEvent(), [this](bool) { UpdateHintAvailability(); });
  _listening.Add(_closeButton->OnClick, this, &MemeCardsList::Hide);
  _listening.Add(_hintButton->OnClick, [this] {
    // The page stays open until the provider calls back. The answer may come when the page is
    // gone, so the callback holds a Ref and tests it, not a bare pointer.
    _memes->RequestLocationHint([self = engine::Ref(*this)] {
      if (self) self->Hide();
    });
  });
  _listening.Add(_memes->OnShowCollectionEvent, [this] { Show(false); });
  _listening.Add(_memes->OnShowCollectionSilentEvent, [this] { Show(true); });
}
void MemeCardsList::RemoveListeners() { _listening.Clear(); }

void MemeCardsList::Show(bool silently) {
  // As with the single card, a fade still under way would otherwise end in OnHidden and empty the
  // page just filled.
  _hide->Stop();
  GetNode().SetActive(true);
  CreateContent();
  UpdateHintAvailability();
  ui::AniShorts::Restart(*_show);
  // The fade is started in this case too and then put at its end, so that the page stands in its
  // final state without a visible fade.
  if (silently) _show->SetFinishState();
}

// The list is made anew at each showing, since cards may have been unlocked in the meantime. The
// order is that of GetMemes.
void MemeCardsList::CreateContent() {
  for (auto& old : _list->Children()) old->Destroy();
  _icons.MarkOpened();
  for (const MemeItemData& meme : _memes->GetMemes()) {
    engine::Ref<core::ItemCardView> view;
    pieces::ItemCard(meme.Item->Key(), 300, 420, 96).Keep(view).Build(*_list);
    view->SetLocked(!meme.Unlocked);
    // A locked card doesn't give its name away: one with Order 7 reads "7".
    view->SetTexts(meme.Unlocked ? meme.Item->GetNameTranslation() : std::to_string(meme.Order));
    // The flag is copied into the callback, which may run once the icon has arrived, after the
    // loop has moved on. A locked card gets a dark tint in place of white, so its picture is only
    // hinted at.
    _icons.Bind(view->icon, meme.Item->Icon(), [unlocked = meme.Unlocked](engine::Image& image) {
      image.color = unlocked ? engine::Color::Hex(0xFFFFFF) : engine::Color::Hex(0x1F2A3C);
    });
    // Locked cards get no click handler at all, so nothing opens for them.
    if (meme.Unlocked)
      view->button->OnClick.Add(this, [this, card = meme.Item] { _events->FireMemeShowCard(card); });
  }
}

void MemeCardsList::UpdateHintAvailability() { _hintButton->GetNode().SetActive(_memes->IsHintAvailable()); }

void MemeCardsList::Hide() {
  // A hint's answer can arrive after the page was closed by hand; without this check it would ask
  // for the interstitial again.
  if (!GetNode().IsActiveSelf()) return;
  _memes->ShowMemeScreenCloseInterstitial([self = engine::Ref(*this)] {
    if (self) ui::AniShorts::Restart(*self->_hide);
  });
}
// The cards and their icons go only now, as the page would otherwise stand empty while it fades.
void MemeCardsList::OnHidden() {
  GetNode().SetActive(false);
  for (auto& old : _list->Children()) old->Destroy();
  _icons.Dispose();
}

// --- both ---

MemesScreen& MemesScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<MemesScreen>();
  self._list = MemeCardsList::Build(node);
  self._card = MemeCard::Build(node);
  return self;
}
// Only the list needs the event machine, for the clicks on its cards.
void MemesScreen::Init(MemesProvider& memes, state::EventMachine& events) {
  _card->Init(memes);
  _list->Init(memes, events);
}
void MemesScreen::AddListeners() {
  _card->AddListeners();
  _list->AddListeners();
}
void MemesScreen::RemoveListeners() {
  _card->RemoveListeners();
  _list->RemoveListeners();
}

static const ui::ScreenRow<MemesScreen> row("MemesScreen", [](scene::GamePlayHandler& game,
                                                              MemesScreen& self) {
  self.Init(*game.ProviderContainer->MemesProvider, *game.EventMachine);
});

}  // namespace profile
