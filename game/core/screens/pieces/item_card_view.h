#pragma once
// One thing in a list or a grid: its picture, its name and a note. pieces::ItemCard builds it.
//
//   card.SetTexts(item.GetNameTranslation(), "x3");
//   _icons.Bind(card.icon, item.Icon());

#include <string>

#include "engine/scene/component.h"
#include "game/core/screens/pieces/rarity.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace core {

// What a card's corner says. Worn: he has it on, or holds it.
enum class ItemSign { None, New, Owned, Worn, Locked };

class ItemCardView : public engine::Component {
 public:
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Image> backdrop, icon;
  engine::Ref<engine::Label> title, note;
  engine::Ref<engine::Node> frame, sign, newTag;

  // On a card of a shelf there is room for the note only: a price, or where a locked thing comes from.
  void SetTexts(std::string name, std::string remark = {});
  void SetNote(std::string text) { SetTexts({}, std::move(text)); }
  void SetColor(engine::Color color);  // behind the picture
  void SetRarity(Rarity rarity) { SetColor(ColorOf(rarity)); }
  void SetSign(ItemSign sign);
  void SetSelected(bool selected);
  // It can still be pressed, so that its screen may say what is missing.
  void SetLocked(bool locked) { SetSign(locked ? ItemSign::Locked : ItemSign::None); }

 private:
  engine::Color _color;
};

}  // namespace core
