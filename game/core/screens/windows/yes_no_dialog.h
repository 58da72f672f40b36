#pragma once
// Asks one question over everything else and goes away with the answer. It does not pause the game, but the keys that
// steer the player or his vehicle rest until then, as the controls that it covers do.
//
//   YesNoDialog::Ask({.title = Ln::Get(WordIDs::…), .text = …, .onYes = [job = Ref(this)] { … }});

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"

namespace core {

class YesNoDialog : public engine::Component {
 public:
  struct Question {
    std::string title, text;
    std::string yes, no;      // empty: "Yes" and "No"; after a failure yes may be WordIDs::button_try_again
    std::string price = {};   // on the "yes" button, as PriceButtonView::Text writes it
    IconSource picture = {};  // of what it is about
    // At most one of them is called; none when the dialog's node is destroyed first.
    std::function<void()> onYes, onNo;
  };
  static YesNoDialog& Ask(Question question);
  static bool IsOpen() { return _open > 0; }

  explicit YesNoDialog(Question question) : _question(std::move(question)) {}
  void OnEnabled() override { ++_open; }
  void OnDisabled() override { --_open; }

 private:
  void Answer(bool yes);
  Question _question;
  IconScope _icons{"Question"};
  static inline int _open = 0;
};

}  // namespace core
