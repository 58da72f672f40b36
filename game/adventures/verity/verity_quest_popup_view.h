#pragma once
// The quest's one window. It says what is to be done now, and shows the way to the altar.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/adventures/verity/verity_quest_storage.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace adventures {

class VerityQuestPopupView : public engine::Component {
 public:
  engine::Ref<engine::Node> window;
  engine::Ref<engine::Label> titleText;
  engine::Ref<engine::Node> questDescription, descriptionTransformation, claimPetContent;  // one shows
  engine::Ref<engine::Button> gpsButton, closeButton;

  engine::Event<> OnGpsClickedEvent, OnCloseClickedEvent;

  void Show(VerityQuestState state);
  void Hide() { Disable(); }
  void Enable();
  void Disable();  // unseen, and out of the way of every finger and key

  void OnCreated() override;
};

}  // namespace adventures
