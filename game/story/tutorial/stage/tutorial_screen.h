#pragma once
// A panel with an opening and a closing part. Its own controls run the hiding; it tells when that is over.

#include "engine/base/event.h"
#include "game/ui/animation/abstract_runnable.h"

namespace story {

class TutorialScreen : public engine::Component {
 public:
  engine::Ref<ui::AbstractRunnable> showStart, hideStart, showEnd, hideEnd;
  engine::Event<> OnStartHiding, OnEndHiding;  // once for each showing

  void ShowStart() { Show(*showStart, *hideStart, &TutorialScreen::OnStartHidden); }
  void ShowEnd() { Show(*showEnd, *hideEnd, &TutorialScreen::OnEndHidden); }

 private:
  void Show(ui::AbstractRunnable& show, ui::AbstractRunnable& hide, void (TutorialScreen::*onHidden)()) {
    hide.Events().onComplete.Add(this, onHidden);
    show.SetStartState();
    show.Run();
  }
  void OnStartHidden() {
    OnStartHiding();
    hideStart->Events().onComplete.Remove(this, &TutorialScreen::OnStartHidden);
  }
  void OnEndHidden() {
    OnEndHiding();
    hideEnd->Events().onComplete.Remove(this, &TutorialScreen::OnEndHidden);
  }
};

}  // namespace story
