#pragma once
// One thing in a list or a grid: its picture, its name and a note. pieces::ItemCard builds it.
//
//   card.SetTexts(item.GetNameTranslation(), "x3");
//   _icons.Bind(card.icon, item.Icon());

#include <string>

#include "engine/scene/component.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace core {

class ItemCardView : public engine::Component {
 public:
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Image> backdrop, icon;
  engine::Ref<engine::Label> title, note;
  engine::Ref<engine::Node> frame, padlock;

  void SetTexts(std::string name, std::string remark = {});
  void SetColor(engine::Color color);  // behind the picture
  void SetSelected(bool selected);
  // It can still be pressed, so that its screen may say what is missing.
  void SetLocked(bool locked);
};

}  // namespace core
