/*
 * Lets the player edit one line of text and shows it, with a caret, in a label. A click starts
 * editing; from then on OnUpdate takes the typed letters and keys of each frame until Enter,
 * Escape, another selection or disabling ends it. The caret is a place in bytes and has to stand
 * between letters, so it moves with the UTF-8 helpers.
 */
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/font.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"

namespace engine {

void TextInput::SetText(std::string text, bool notify) {
  if (text == _text) return;
  _text = std::move(text);
  // The caret goes to the end; Change, which knows better, sets it again afterwards.
  _caret = _text.size();
  Show();
  if (notify) OnChanged(_text);
}

void TextInput::StartEditing() {
  if (_editing || !IsInteractable()) return;
  _editing = true;
  _caret = _text.size();
  _blink = 0;
  TheInput().StartTyping(GetNode().Require<Box>().ScreenRect());
  // Needed for editing to last: OnUpdate stops as soon as another node is selected.
  TheUi().Select(&GetNode());
  Show();
}

void TextInput::StopEditing() {
  if (!_editing) return;
  // Cleared before anything is called, so a second stop from within returns at once and OnDone
  // comes once.
  _editing = false;
  TheInput().StopTyping();
  Show();
  OnDone(_text);
}

void TextInput::OnPointerClick(const Pointer&) { StartEditing(); }
void TextInput::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}
void TextInput::OnDisabled() {
  Selectable::OnDisabled();
  StopEditing();
}

void TextInput::Insert(const std::string& typed) {
  int count = 0;
  // Counted with NextLetter, as the typed text is, so a broken byte weighs the same in both.
  for (size_t at = 0; at < _text.size(); ++count) NextLetter(_text, at);
  std::string text = _text;
  size_t caret = _caret;
  for (size_t at = 0; at < typed.size();) {
    char32_t letter = NextLetter(typed, at);
    // Letters that aren't allowed are left out singly; the rest of what was typed still goes in.
    if (letter < 32 || (digitsOnly && (letter < '0' || letter > '9')) ||
        (mostLetters > 0 && count >= mostLetters))
      continue;
    std::string bytes;
    AppendLetter(bytes, letter);
    text.insert(caret, bytes);
    caret += bytes.size();
    ++count;
  }
  Change(std::move(text), caret);
}

void TextInput::Change(std::string text, size_t caret) {
  SetText(std::move(text));
  _caret = std::min(caret, _text.size());  // a listener may have made it shorter
}

void TextInput::OnUpdate() {
  if (!_editing) return;
  Input& input = TheInput();
  Node* selected = TheUi().Selected();
  if (selected != &GetNode()) return StopEditing();
  if (!input.TypedText().empty()) Insert(input.TypedText());
  for (Key key : input.Typed()) {
    std::string text = _text;
    // The borders of the letters around the caret: behind the two bytes of an é at 3, `before` is
    // 1.
    size_t before = PreviousLetter(_text, _caret), after = _caret;
    if (_caret < _text.size()) NextLetter(_text, after);
    if (key == Key::Backspace && _caret > 0) {
      Change(text.erase(before, _caret - before), before);
    } else if (key == Key::Delete && _caret < _text.size()) {
      Change(text.erase(_caret, after - _caret), _caret);
    } else if (key == Key::Left) {
      _caret = before;
    } else if (key == Key::Right) {
      _caret = after;
    } else if (key == Key::Home) {
      _caret = 0;
    } else if (key == Key::End) {
      _caret = _text.size();
    } else if (key == Key::Enter || key == Key::Escape) {
      return StopEditing();
    }
    // A key starts the blinking over, so the caret is seen while it moves.
    _blink = 0;
  }
  _blink += TheClock().UnscaledDeltaTime();
  Show();
}

void TextInput::Show() {
  if (!label) return;
  // What is typed must appear as it stands, even if it looks like a tag.
  label->SetRich(false);
  if (!_editing) {
    label->SetText(_text.empty() ? placeholder : _text);
    label->color = _text.empty() ? _style.disabledText : _style.text;
    return;
  }
  // A thin space keeps the letters still while the caret is off.
  std::string text = _text;
  // On for the first half of each second. The caret goes into a copy, never into the text itself.
  text.insert(std::min(_caret, text.size()), std::fmod(_blink, 1.0f) < 0.5f ? "|" : "\u2009");
  label->SetText(std::move(text));
  label->color = _style.text;
}

}  // namespace engine
