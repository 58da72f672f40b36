#include "game/ui/phone/phone_screen.h"

#include "engine/feedback/feedback.h"
#include "game/ui/animation/abstract_runnable.h"

namespace ui {

void PhoneScreen::StopAnimations() {
  showPhone->Stop();
  hidePhone->Stop();
}

void PhoneScreen::Raise() {
  if (!IsActive()) return SetRaised(true);
  StopAnimations();
  _pages->SetActive(true);
  showPhone->Run();
  _raiseFeedbacks->PlayFeedbacks();
}

void PhoneScreen::Lower() {
  if (!IsActive()) return SetRaised(false);
  StopAnimations();
  hidePhone->Run();
  _lowerFeedbacks->PlayFeedbacks();
}

void PhoneScreen::SetRaised(bool raised) {
  StopAnimations();
  (raised ? showPhone : hidePhone)->SetFinishState();
  _pages->SetActive(raised);
}

}  // namespace ui
