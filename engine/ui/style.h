#pragma once
// How the interface looks: the styles in content/ui/look.json, by name.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"

namespace engine {

struct TextStyle {
  std::string font = "text";  // one of the look's fonts; "... bold" is taken for <b>
  float size = 28;            // units
  Color color;
  float lineHeight = 1.3f;  // share of the size
  float weight = 0;         // share of the size by which letters are made heavier
  float outline = 0;        // units
  Color outlineColor{0.078f, 0.125f, 0.227f, 1};
  Vec2 shadow;  // units to the right and upwards; zero: none
  Color shadowColor{0, 0, 0, 0.35f};
  void Fields(Archive& a);
};

struct PanelStyle {
  Color color;
  float radius = 16, border = 0;  // units
  Color borderColor;
  float shadow = 0;  // units that it is spread over; 0: none
  Color shadowColor{0, 0, 0, 0.3f};
  float gloss = 0;  // 0 to 1: lighter towards the top
  void Fields(Archive& a);
};

struct ButtonStyle {
  Color normal, over, pressed, disabled{0.6f, 0.6f, 0.6f, 0.5f};
  Color text, disabledText{1, 1, 1, 0.45f};
  std::string textStyle = "button";
  float radius = 24, height = 96;  // units
  float border = 0;
  Color borderColor;
  float gloss = 0;                          // 0 to 1: lighter towards the top
  float lip = 0;                            // units of a darker lower edge, which a press pushes in
  float grow = 0.95f;                       // size while the finger is on it
  std::string sound = "interface/click";    // heard with a click; empty: none
  std::string refusal = "interface/error";  // heard when it is clicked but cannot be used
  void Fields(Archive& a);
};

// The whole look; one asset, "ui/look".
class UiLook : public Asset {
 public:
  // Of each font the first file that is there; without a leading "/" it lies below content/.
  std::unordered_map<std::string, std::vector<std::string>> fonts;
  std::unordered_map<std::string, TextStyle> texts;
  std::unordered_map<std::string, PanelStyle> panels;
  std::unordered_map<std::string, ButtonStyle> buttons;
  std::unordered_map<std::string, Color> colors;
  void Fields(Archive& a) override;
  // The plain one, with a line in the log, when there is no style of that name.
  const TextStyle& Text(const std::string& name) const;
  const PanelStyle& Panel(const std::string& name) const;
  const ButtonStyle& Button(const std::string& name) const;
  Color ColorOf(const std::string& name) const;
};
const UiLook& TheLook();

}  // namespace engine
