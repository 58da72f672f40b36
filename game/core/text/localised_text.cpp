#include "game/core/text/localised_text.h"

#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"

namespace core {

void LocalisedText::SetWord(WordIDs word) {
  _word = word;
  Show();
}

void LocalisedText::Show() {
  if (auto* label = GetNode().GetFirstBelow<engine::Label>(true)) label->SetText(Ln::Get(_word));
}

void LocalisedText::OnEnabled() {
  Localisation::Current().OnLanguageChanged.Add(this, &LocalisedText::Show);
  Show();
}
void LocalisedText::OnDisabled() {
  Localisation::Current().OnLanguageChanged.Remove(this, &LocalisedText::Show);
}

}  // namespace core
