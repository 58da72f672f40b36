#pragma once
// The cards on the screen: one of them, large, and the list of all with a button for a hint. The HUD's clock of a hint
// stands in meme_widget.h.

#include "engine/scene/component.h"
#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Button;
class Image;
class Label;
class ScrollView;
}  // namespace engine
namespace ui {
class AbstractRunnable;
}

namespace profile {

class MemesProvider;

// One card. It also shows over the book, where the game's time stands still.
class MemeCard : public engine::Component {
 public:
  static MemeCard& Build(engine::Node& parent);
  void Init(MemesProvider& memes) { _memes = &memes; }
  void AddListeners();
  void RemoveListeners();

  void Show(state::NonConsumableObject* card);
  void Hide();
  bool IsOpen() const { return _visibleCard != nullptr; }

 private:
  void NotifyClosed();

  engine::Ref<engine::Image> _image;
  engine::Ref<engine::Label> _title, _description, _counter;
  engine::Ref<engine::Button> _closeButton;
  engine::Ref<ui::AbstractRunnable> _show, _hide;
  MemesProvider* _memes = nullptr;
  state::NonConsumableObject* _visibleCard = nullptr;
  core::IconScope _icons{"MemeCard"};
  core::Subscriptions _listening;
};

// All of them, those that he has first.
class MemeCardsList : public engine::Component {
 public:
  static MemeCardsList& Build(engine::Node& parent);
  void Init(MemesProvider& memes, state::EventMachine& events) { _memes = &memes, _events = &events; }
  void AddListeners();
  void RemoveListeners();

  void Show(bool silently);
  void Hide();

 private:
  void CreateContent();
  void UpdateHintAvailability();
  void OnHidden();

  engine::Ref<engine::ScrollView> _scroll;
  engine::Ref<engine::Node> _list;
  engine::Ref<engine::Button> _closeButton, _hintButton;
  engine::Ref<ui::AbstractRunnable> _show, _hide;
  MemesProvider* _memes = nullptr;
  state::EventMachine* _events = nullptr;
  core::IconScope _icons{"MemeCards"};
  core::Subscriptions _listening;
};

class MemesScreen : public engine::Component {
 public:
  static MemesScreen& Build(engine::Node& node);
  void Init(MemesProvider& memes, state::EventMachine& events);
  void AddListeners();
  void RemoveListeners();

  MemeCard& Card() const { return *_card; }
  MemeCardsList& List() const { return *_list; }

 private:
  engine::Ref<MemeCard> _card;
  engine::Ref<MemeCardsList> _list;
};

}  // namespace profile
