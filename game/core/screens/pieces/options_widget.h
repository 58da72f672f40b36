#pragma once
// Steps through the options of a list with two buttons, round and round.

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class Button;
}

namespace core {

class OptionsWidget : public engine::Component {
 public:
  engine::Ref<engine::Button> previousButton, nextButton;
  engine::Event<int> OnIndexChanged;

  int GetIndex() const { return _index; }
  int GetCount() const { return _count; }
  void SetCount(int count) { _count = count; }
  void SetIndex(int index);
  void SetIndexValue(int index);  // without telling anybody
  void SetInitValues(int count, int index);
  void SetInteractable(bool interactable);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Next();
  void Previous();
  int _index = 0, _count = 0;
};

}  // namespace core
