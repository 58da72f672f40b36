#include "game/ui/menus/small_menus.h"

#include "engine/engine.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/ui/widgets/buttons.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

// --- simple ------------------------------------------------------------------------------------------------

SimpleInteractionMenu& SimpleInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<SimpleInteractionMenu>();
  const engine::ButtonStyle& style = engine::TheLook().Button("primary");
  auto button =
      make::Row(12).Named("Use").Height(style.height).MinSize(320, 0).Pad({40, 0}).Along(Align::Center);
  button.With(make::Icon("money", 56).Named("Price").Keep(self._softIcon),
              make::Text("", style.textStyle).Named("Label").OneLine(),
              make::Icon("film", 48).Named("Advert").Tint(style.text).Keep(self._adsIcon));
  button.Do([&self, &style](Node& built) {
    self._button = built.AddComponent<UIHoldButton>();
    self._button->image = built.AddComponent<engine::Image>();
    self._button->image->radius = style.radius;
    self._button->label = built.Find("Label")->Require<engine::Label>();
    self._button->SetStyle(style);
    self._button->OnClick.Add(&self, &SimpleInteractionMenu::OnClick);
    built.AddComponent<engine::PressedAtRest>();
  });
  self.BuildPanel(
      make::Column(12)
          .Across(Align::Center)
          .With(pieces::Word(WordIDs::menu_hold, "hud small").Named("HoldHint").Keep(self._holdHint),
                core::WithKeyCap(button, "E")),
      {"Use"});
  return self;
}

bool SimpleInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  if (_hold) _hold->SetHolding(false);
  _hold = interactable.GetInteractionComponent<world::IHoldInteraction>();
  _interaction = interactable.GetInteractionComponent<world::ISimpleInteraction>();
  if (!_interaction) return false;
  _button->label->SetText(_interaction->GetButtonText());
  auto* price = dynamic_cast<world::ISoftPriceInteraction*>(_interaction.Get());
  _softIcon->SetActive(price && price->ShowsSoftPrice());
  auto* advert = interactable.GetInteractionComponent<world::IAdInteraction>();
  _adsIcon->SetActive(advert && advert->IsForAd());  // the button's row makes room for it
  UpdateHold();
  Open();
  return true;
}

// On a tablet the menus' place is farther than a thumb reaches, but there is room above "Fire".
core::ScreenSpot SimpleInteractionMenu::Spot() const {
  constexpr core::ScreenSpot kAboveFire{Place::RightBottom, 24, 384};
  return core::IsNarrowScreen() ? kAboveFire : PanelMenu::Spot();
}

void SimpleInteractionMenu::OnDisabled() {
  PanelMenu::OnDisabled();
  if (_hold) _hold->SetHolding(false);
}

void SimpleInteractionMenu::UpdateHold() {
  _holdHint->SetActive(IsHoldRequired());
  _button->GetNode().Require<engine::PressedAtRest>().SetEnabled(
      !IsHoldRequired());  // no thumb is still for long
  if (IsHoldRequired()) _hold->SetHolding(_button->IsHeld());
}

void SimpleInteractionMenu::OnClick() {
  if (_interaction && !IsHoldRequired()) _interaction->Interact();
}

// --- event -------------------------------------------------------------------------------------------------

EventActionInteractionMenu& EventActionInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<EventActionInteractionMenu>();
  auto words = make::Column(4).Grow().With(make::Title("", "heading").Keep(self._title),
                                           make::Text("", "small").Keep(self._text),
                                           make::Text("", "tag").Keep(self._record));
  auto start = pieces::WordButton("Start", WordIDs::menu_start, "primary", "play")
                   .Keep(self._button)
                   .OnClick(&self, &EventActionInteractionMenu::OnClick);
  auto wait = make::Panel("Wait", "well")
                  .Pad(24)
                  .Keep(self._refreshBox)
                  .With(make::Row(12)
                            .Along(Align::Center)
                            .With(make::Icon("clock", 40).Tint("muted"),
                                  pieces::Word(WordIDs::menu_again_in, "muted"),
                                  make::Text("", "number").Named("RefreshTime").Keep(self._refreshText)));
  self.BuildPanel(make::Panel("Window", "window")
                      .Width(680)
                      .Pad(24)
                      .With(make::Row(24).With(pieces::Badge("gift", "pink", 120), words),
                            core::WithKeyCap(start, "E"), wait),
                  {"Start"});
  return self;
}

bool EventActionInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  _interaction = interactable.GetInteractionComponent<world::IEventActionInteraction>();
  if (!_interaction) return false;
  _title->SetText(_interaction->GetTitle());
  _text->SetText(_interaction->GetText());
  _record->SetText(_interaction->GetRecord());
  _button->SetActive(_interaction->IsEventActive());
  _refreshBox->SetActive(!_interaction->IsEventActive());
  ShowRefreshTime();
  Open();
  return true;
}

void EventActionInteractionMenu::ShowRefreshTime() {
  if (_interaction) _refreshText->SetText(core::Strings::GetRemainingTimeHms(_interaction->GetRefreshTime()));
}

void EventActionInteractionMenu::OnClick() {
  if (_interaction) _interaction->Interact();
  Close();
}

// --- offer -------------------------------------------------------------------------------------------------

OfferInteractionMenu& OfferInteractionMenu::Build(Node& node) {
  node.SetActive(false);
  return node.AddComponent<OfferInteractionMenu>();
}

bool OfferInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  auto* offer = interactable.GetInteractionComponent<world::IOfferInteraction>();
  return offer && offer->TryShow();
}

}  // namespace ui
