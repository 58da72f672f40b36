#pragma once
// Keeps a word on the label of its node (or of the first below it) in the player's language:
//
//   make::Text("").Component<LocalisedText>(WordIDs::settings_title)
//   make::Button("Play", "").Component<LocalisedText>(WordIDs::menu_play)

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace core {

class LocalisedText : public engine::Component {
 public:
  explicit LocalisedText(WordIDs word) : _word(word) {}
  void SetWord(WordIDs word);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show();
  WordIDs _word;
};

}  // namespace core
