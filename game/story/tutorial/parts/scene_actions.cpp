#include "game/story/tutorial/parts/scene_actions.h"

#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/services/analytics_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/story/tutorial/tutorial_data.h"

namespace story {
using engine::Archive;
using engine::Node;
using engine::Task;
using scene::GamePlayHandler;
namespace {

GamePlayHandler& Game() { return *engine::Ref(GamePlayHandler::Instance); }  // throws in another scene
map::NavigatorModule& Navigator() { return Game().MiniMapModule->Navigator(); }
bool IsAtWork() {
  const minigames::MiniGameMachine* jobs = Game().MiniGameMachine;
  return jobs && !jobs->ExplorationState.IsActive();
}

}  // namespace

void TutorialAction_NavigationArrowControl::Fields(Archive& a) {
  TutorialAction::Fields(a);
  a("hideOnStart", _hideOnStart)("target", _target)("options", _options);
  a("hideOnEnd", _hideOnEnd)("recoverTargetStateOnHide", _recoverTargetStateOnHide);
}

void TutorialAction_NavigationArrowControl::AtStart(const TutorialStepData* step) {
  if (_hideOnStart && _recoverTargetStateOnHide) {
    HideNavigationArrow();
    return Navigator().SetVisible(false);  // he is to learn how it comes
  }
  _listId = step ? step->Id() : GetNode().name;
  Lead();
}

void TutorialAction_NavigationArrowControl::AtEnd() {
  _listId.reset();
  if (_hideOnEnd) HideNavigationArrow();
  if (!_hideOnStart || !_recoverTargetStateOnHide) return;
  Game().EventMachine->FireTargetChooseDefault();  // the story gets the navigator back
  Game().MiniMapModule->RestoreNavigator();
}

void TutorialAction_NavigationArrowControl::Lead() {
  if (_hideOnStart) return Navigator().Release();
  auto list = std::make_shared<map::TargetList>(*_listId);
  list->AddTarget(_target.From(*this), _options);
  Navigator().Navigate(list);
}

void TutorialAction_NavigationArrowControl::OnLateUpdate() {
  if (!_listId) return;
  if (IsAtWork()) return void(_isAside = true);
  bool isTaken = Navigator().IsEnabled() && Navigator().ActiveTargetId() != *_listId;
  if (std::exchange(_isAside, false) || isTaken) Lead();
}

void TutorialAction_NavigationArrowControl::HideNavigationArrow() {
  _listId.reset();
  Navigator().Release();
  if (_recoverTargetStateOnHide) Game().UIGameHandler->RecoverTargetState();
}

namespace {

// Hides some things and then shows others, at the start and at the end.
class ShowingAction : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("showOnStart", _showOnStart)("hideOnEnd", _hideOnEnd)("hideOnStart", _hideOnStart)("showOnEnd",
                                                                                         _showOnEnd);
  }

 protected:
  void AtStart(const TutorialStepData*) override { Change(_hideOnStart, _showOnStart); }
  void AtEnd() override { Change(_hideOnEnd, _showOnEnd); }
  void ShowWhatItHides(bool shown) { shown ? Change({}, _hideOnStart) : Change(_hideOnStart, {}); }

 private:
  using Nodes = std::vector<Named<Node>>;

  virtual void Show(Node& node, bool shown) = 0;
  void Change(const Nodes& hidden, const Nodes& shown) {
    for (const Nodes* list : {&hidden, &shown}) {
      for (const Named<Node>& named : *list) {
        if (Node* node = named.From(*this)) Show(*node, list == &shown);
      }
    }
  }

  Nodes _showOnStart, _hideOnEnd, _hideOnStart, _showOnEnd;
};

class TutorialAction_ObjectActivity : public ShowingAction {
  void Show(Node& node, bool shown) override { node.SetActive(shown); }
};

// A job that he takes meanwhile gets back what it hides: its goal and its time stand where the story's do.
class TutorialAction_CanvasGroup : public ShowingAction {
 public:
  void OnLateUpdate() override {
    if (!_isRunning) return;
    const bool isAtWork = IsAtWork();
    if (std::exchange(_isAside, isAtWork) != isAtWork) ShowWhatItHides(isAtWork);
  }

 private:
  void AtStart(const TutorialStepData* step) override {
    ShowingAction::AtStart(step);
    _isRunning = true, _isAside = false;
  }
  void AtEnd() override {
    _isRunning = false;
    ShowingAction::AtEnd();
  }
  void Show(Node& node, bool shown) override {
    auto* group = node.GetComponent<engine::CanvasGroup>();
    if (!group) group = &node.AddComponent<engine::CanvasGroup>();
    group->alpha = shown ? 1 : 0;
    group->SetInteractable(shown);
    group->blocksTouches = shown;
  }

  bool _isRunning = false, _isAside = false;
};

class TutorialAction_ObjectHightlighter : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("target", _target)("highlightOnStart", _highlightOnStart)("highlightOnEnd", _highlightOnEnd);
  }

 private:
  void AtStart(const TutorialStepData*) override { Highlight(_highlightOnStart); }
  void AtEnd() override { Highlight(_highlightOnEnd); }
  void Highlight(bool on) {
    const map::ObjectHighlighter& highlighter = Game().MiniMapModule->ObjectHighlighter();
    on ? highlighter.Activate(_target.From(*this)) : highlighter.Hide(_target.From(*this));
  }

  Named<Node> _target;
  bool _highlightOnStart = false, _highlightOnEnd = false;
};

class TutorialAction_EquipWeapon : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData* step) override {
    state::InventoryMachine& inventory = *Game().InventoryMachine;
    inventory.ShowItem(_weapon);
    if (_weaponAmmo) inventory.AddItem(_weaponAmmo, _amount, state::InventoryGrantSource::Other);
    return TutorialAction::HandleStepStart(step);
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("weapon", _weapon)("weaponAmmo", _weaponAmmo, engine::MayBeMissing)("amount", _amount);
  }

 private:
  state::ItemObject *_weapon = nullptr, *_weaponAmmo = nullptr;
  int _amount = 0;
};

class TutorialAction_RemoveInventoryItem : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("items", _items);
  }

 private:
  void AtStart(const TutorialStepData*) override {
    for (const state::ItemObject* item : _items) Game().InventoryMachine->RemoveItemAny(item);
  }

  std::vector<state::ItemObject*> _items;
};

class TutorialAction_SendAnalyticsEvents : public InstantAction {
 public:
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("eventName", _eventName)("params", _params);
  }

 private:
  void AtStart(const TutorialStepData*) override {
    std::vector<services::Param> params;
    for (const auto& [name, value] : _params.Members()) {
      params.push_back(value.IsText() ? services::Param(name, value.AsText())
                                      : services::Param(name, value.AsInt()));
    }
    core::ProviderContainer::Instance->AnalyticsProvider->LogEvent(_eventName, params);
  }

  std::string _eventName = "event_name";
  engine::Json _params;  // texts and whole numbers by their names
};

// In that state he only watches.
class TutorialAction_TutorialState : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData*) override {
    if (!GamePlayHandler::Instance) {
      engine::log::Error("State can be change only in game scene");
      return Done();
    }
    _playerMachine = Game().PlayerMachine;
    FireStart();
    if (_enterStateOnStart) _playerMachine->StartTutorial();
    return Done();
  }
  Task<> HandleStepEnd() override {
    if (!_playerMachine) return Done();
    FireEnd();
    if (_exitStateOnEnd) _playerMachine->EndTutorial();
    return Done();
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("enterStateOnStart", _enterStateOnStart)("exitStateOnEnd", _exitStateOnEnd);
  }

 private:
  bool _enterStateOnStart = false, _exitStateOnEnd = false;
  engine::Ref<state::PlayerMachine> _playerMachine;
};

class TutorialAction_WaitForGameState : public TutorialAction {
 public:
  Task<> HandleStepStart(const TutorialStepData*) override {
    FireStart();
    return Until(
        [this] { return !_waitPlayerState || Game().PlayerMachine->GetCurrentState() == _playerState; });
  }
  void Fields(Archive& a) override {
    TutorialAction::Fields(a);
    a("waitPlayerState", _waitPlayerState)("playerState", _playerState);
  }

 private:
  bool _waitPlayerState = false;
  state::PlayerState _playerState = state::PlayerState::Init;
};

const PartKind<TutorialAction_NavigationArrowControl> navigation("NavigationArrowControl");
const PartKind<TutorialAction_ObjectActivity> activity("ObjectActivity");
const PartKind<TutorialAction_CanvasGroup> canvasGroup("CanvasGroup");
const PartKind<TutorialAction_ObjectHightlighter> highlighter("ObjectHightlighter");
const PartKind<TutorialAction_EquipWeapon> equip("EquipWeapon");
const PartKind<TutorialAction_RemoveInventoryItem> removeItems("RemoveInventoryItem");
const PartKind<TutorialAction_SendAnalyticsEvents> analytics("SendAnalyticsEvents");
const PartKind<TutorialAction_TutorialState> tutorialState("TutorialState");
const PartKind<TutorialAction_WaitForGameState> waitForState("WaitForGameState");

}  // namespace
}  // namespace story
