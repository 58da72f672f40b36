#pragma once
// Text of the interface, on the screen and in the world. Rich text:
//   <b>bold</b>  <s>struck out</s>  <sub>low and small</sub>  <color=#FFC531>..</color>  <color=red>..</color>
//   <size=32>..</size>  <sprite=coin>  <sprite=3/>
// Tags that it doesn't know are shown as they stand.

#include <memory>
#include <string>

#include "engine/ui/graphic.h"

namespace engine {

struct TextStyle;
struct TextLayout;

class Label : public Graphic {
 public:
  Label();
  ~Label() override;

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  void SetStyle(const TextStyle& style);
  const TextStyle& Style() const { return *_style; }
  void SetFontSize(float size);
  void SetAlignment(Vec2 alignment);  // (0, 1): left and top; (0.5, 0.5): the middle
  void SetWraps(bool wraps);          // else one line for each line of the text
  // Shrinks the text down to this size until it fits its box; 0 turns it off.
  void SetSmallest(float size);
  void SetRich(bool rich);            // off: tags are plain text
  int LineCount() const;

 protected:
  void Draw(Shape& shape, Rect rect, float scale) override;
  Vec2 Measure(float width) override;

 private:
  void Change();
  std::string _text;
  std::unique_ptr<TextStyle> _style;
  std::unique_ptr<TextLayout> _layout;
  Vec2 _alignment{0, 0.5f};
  float _smallest = 0, _measuredFor = -2;
  Vec2 _measured;
  bool _wraps = true, _rich = true;
};

}  // namespace engine
