#pragma once
// Asks one question over everything else and goes away with the answer. It does not pause the game.
//
//   YesNoDialog::Ask({.title = Ln::Get(WordIDs::…), .text = …, .onYes = [job = Ref(this)] { … }});

#include <functional>
#include <string>

#include "engine/scene/component.h"

namespace core {

class YesNoDialog : public engine::Component {
 public:
  struct Question {
    std::string title, text;
    std::string yes, no;  // empty: "Yes" and "No"
    // At most one of them is called; none when the dialog's node is destroyed first.
    std::function<void()> onYes, onNo;
  };
  static YesNoDialog& Ask(Question question);

  explicit YesNoDialog(Question question) : _question(std::move(question)) {}

 private:
  void Answer(bool yes);
  Question _question;
};

}  // namespace core
