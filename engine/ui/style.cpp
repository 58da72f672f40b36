/*
 * Ties the styles to the keys they are stored under and finds them by name. Each Fields method
 * hands its members to the archive as pairs of key and field, and UiLook's gathers the maps of all
 * kinds. TheLook asks the content for the asset, and the lookups by name share Named, so a missing
 * asset or style ends in plain defaults and not in a failure.
 */
#include "engine/ui/style.h"

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/data/named_content.h"
#include "engine/engine.h"

namespace engine {

void TextStyle::Fields(Archive& a) {
  a("font", font)("size", size)("color", color)("lineHeight", lineHeight)("outline", outline);
  a("outlineColor", outlineColor)("shadow", shadow)("shadowColor", shadowColor)("weight", weight);
}
void PanelStyle::Fields(Archive& a) {
  a("color", color)("radius", radius)("border", border)("borderColor", borderColor);
  a("shadow", shadow)("shadowColor", shadowColor)("gloss", gloss);
}
void ButtonStyle::Fields(Archive& a) {
  a("normal", normal)("over", over)("pressed", pressed)("disabled", disabled)("text", text);
  a("disabledText", disabledText)("textStyle", textStyle)("radius", radius)("height", height)("grow", grow);
  a("border", border)("borderColor", borderColor)("gloss", gloss)("lip", lip);
  NameContent(a, "sound", sound, MayBeMissing);
  NameContent(a, "refusal", refusal, MayBeMissing);
}
void UiLook::Fields(Archive& a) {
  a("fonts", fonts)("texts", texts)("panels", panels)("buttons", buttons)("colors", colors);
}
ENGINE_ASSET(UiLook);

namespace {
template <class T>
const T& Named(const std::unordered_map<std::string, T>& all, const std::string& name, const char* kind) {
  // One for each T, and static because the caller gets a reference that must outlive the call.
  static const T plain;
  auto found = all.find(name);
  if (found != all.end()) return found->second;
  log::Warning("[Ui] The look has no {} \"{}\".", kind, name);
  return plain;
}
}  // namespace

const TextStyle& UiLook::Text(const std::string& name) const { return Named(texts, name, "text style"); }
const PanelStyle& UiLook::Panel(const std::string& name) const { return Named(panels, name, "panel style"); }
const ButtonStyle& UiLook::Button(const std::string& name) const {
  return Named(buttons, name, "button style");
}
Color UiLook::ColorOf(const std::string& name) const { return Named(colors, name, "colour"); }

const UiLook& TheLook() {
  // Without the asset all maps are empty, so every lookup by name logs its warning and gives the
  // plain style.
  static const UiLook plain;
  auto* look = TheContent().Find<UiLook>("ui/look");
  return look ? *look : plain;
}

}  // namespace engine
