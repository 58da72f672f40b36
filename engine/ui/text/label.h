#pragma once
// Text of the interface, on the screen and in the world. Rich text:
//   <b>bold</b>  <s>struck out</s>  <sub>low and small</sub>  <color=#FFC531>..</color> <color=red>..</color>
//   <size=32>..</size>  <size=80%>..</size>  <sprite=coin>  <sprite=3/>
// Other tags are shown as they stand.

#include <memory>
#include <string>

#include "engine/ui/graphic.h"
#include "engine/ui/style.h"

namespace engine {

struct TextLayout;

// `color` multiplies the style's. Where a word is longer than the line, all are written smaller.
class Label : public Graphic {
 public:
  Label();
  ~Label() override;

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  void SetStyle(const TextStyle& style);
  const TextStyle& Style() const { return _style; }
  void SetFontSize(float size);
  // (0, 1): left and top; (0.5, 0.5): the middle.
  void SetAlignment(Vec2 alignment) { _alignment = alignment; }
  void SetWraps(bool wraps);     // else one line for each line of the text
  void SetSmallest(float size);  // shrinks down to this size until it fits its box; 0: never
  void SetRich(bool rich);       // off: tags are plain text
  int LineCount();               // as it stands in its box
  float ShownSize();             // of its letters, which may have shrunk to fit there
  Rect WrittenArea();            // around the letters, in units around the box's pivot

 protected:
  void Draw(Painter& painter, Rect area) override;
  Vec2 Measure(float width) override;

 private:
  void Change();
  TextLayout LayOut(float& size, float width) const;
  const TextLayout& LayoutFor(Vec2 room);

  std::string _text;
  TextStyle _style;
  std::unique_ptr<TextLayout> _layout;
  Vec2 _alignment{0, 0.5f}, _room;
  float _smallest = 0, _size = 0;
  bool _wraps = true, _rich = true;
};

}  // namespace engine
