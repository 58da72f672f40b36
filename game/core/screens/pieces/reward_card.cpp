/*
 * Builds a reward's card and draws it from one stored look. Make names the children, hands them to
 * the view and draws once; Set and SetState change the look and call Show, which works out
 * everything anew from it. The corner sign is no part of the look: SetSign alone changes it, and
 * Show leaves it as it is.
 */
#include "game/core/screens/pieces/reward_card.h"

#include <algorithm>

#include "game/core/screens/pieces.h"

namespace core {

namespace make = engine::make;
using engine::Color;
using engine::Place;

make::Element RewardCardView::Make(std::string name, float size) {
  // The lower limits keep the amount readable on small cards: at size 100 the letters get 30 units
  // rather than 20, at 200 they get 40.
  auto amount = make::Text("", "hud")
                    .Named("Amount")
                    .FontSize(std::max(size * 0.2f, 30.0f))
                    .Edge(Place::Bottom, std::max(size * 0.27f, 40.0f), {4, 0, 4, size * 0.03f})
                    .Align(Place::Center)
                    .OneLine(20);
  auto sign = pieces::Badge("lock", "off", size * 0.28f).Named("Sign").Hidden();
  return make::Picture(std::move(name), size, size)
      .With(make::Icon("", size).Named("Icon").Center(), amount,
            pieces::Badge("check", "confirm", size * 0.38f).Named("Check").Center().Hidden(),
            sign.At(Place::RightTop, -size * 0.06f, -size * 0.06f))
      .Do([size](engine::Node& node) {
        node.Require<engine::Image>().radius = size * 0.15f;
        auto& view = node.AddComponent<RewardCardView>(size);
        view.icon = node.Find("Icon")->Require<engine::Image>();
        view._amount = node.Find("Amount")->Require<engine::Label>();
        view._check = node.Find("Check");
        view._sign = node.Find("Sign");
        // Comes last, since it draws through the links set above.
        view.Show();
      });
}

engine::Button& RewardCardView::Button() {
  // The button is made at the first call and later calls return the same one; a card that is never
  // asked stays a plain picture.
  if (auto* button = GetNode().GetComponent<engine::Button>()) return *button;
  GetNode().Require<engine::Image>().blocksTouches = true;
  auto& button = GetNode().AddComponent<engine::Button>();
  button.SetStyle(
      engine::TheLook().Button("card"));  // only its sound and its give: the colours are the reward's
  return button;
}

void RewardCardView::Set(const Look& look) {
  _look = look;
  Show();
}

void RewardCardView::SetState(RewardState state) {
  _look.state = state;
  Show();
}

void RewardCardView::SetSign(const std::string& sprite, const std::string& color) {
  _sign->SetActive(!sprite.empty());
  // An empty sprite only hides the sign.
  if (sprite.empty()) return;
  Light(_sign->Require<engine::Image>(), engine::TheLook().ColorOf(color));
  _sign->Child(0).Require<engine::Image>().SetSprite(sprite);
}

void RewardCardView::Show() {
  const bool isTaken = _look.state == RewardState::Taken, isLocked = _look.state == RewardState::Locked,
             isReady = _look.state == RewardState::Ready;
  const Color color = ColorOf(_look.rarity);
  auto& plate = GetNode().Require<engine::Image>();
  Light(plate, isTaken || isLocked ? Asleep(color) : color, isTaken || isLocked ? 0.1f : 0.35f);
  // Has to follow Light, which writes both colours together with their alpha.
  plate.color.a = plate.gradient.a = isTaken ? 0.55f : isLocked ? 0.92f : 1;
  plate.border = isReady ? 8 : isTaken ? 0 : 4;
  plate.borderColor = isReady ? engine::TheLook().ColorOf("accent") : isLocked ? color : Color();
  plate.shadow = isReady ? 36 : 0;
  plate.shadowColor = Color::Hex(0xFFC531, 0.8f);

  // A taken card drops its amount unless the look keeps it.
  const bool hasAmount = !_look.amount.empty() && (!isTaken || _look.keepsAmount);
  // At size 100 the icon is 64 wide and raised by 8 to make room for the amount; without one it is
  // 74 and sits in the middle.
  const float side = _size * (hasAmount ? 0.64f : 0.74f);
  icon->color.a = isTaken ? 0.35f : 1;
  icon->GetBox().SetSize({side, side});
  icon->GetBox().SetPosition({0, hasAmount ? _size * 0.08f : 0});
  _amount->GetNode().SetActive(hasAmount);
  _amount->SetText(_look.amount);
  _check->SetActive(isTaken);
}

}  // namespace core
