#pragma once
// Leads the player to one target of one list at a time: the nearest that is visible. It follows what the list's owner
// hides, shows, removes and activates there.

#include "game/map/navigation/target_list.h"

namespace map {

class MapTargets;
class NavigationArrow;
class NavigationLineRenderer;
class ObjectHighlighter;

class NavigatorModule : public engine::Tracked {
 public:
  NavigatorModule(const ObjectHighlighter& highlighter, NavigationArrow* arrow, NavigationLineRenderer* line,
                  MapTargets& mapTargets);

  engine::Event<TargetList& /*old*/, TargetList& /*new*/> OnTargetChanged;
  engine::Event<> OnNavigationUpdated;  // what shows of it has changed
  engine::Event<const std::string& /*list*/, const std::string& /*target*/>
      OnTargetMet;  // once for each in a row

  void Navigate(std::shared_ptr<TargetList> list);
  void Release();
  // Chooses again. `wanted` counts only while the player's place is unknown.
  void NavigateNext(engine::Node* wanted, bool hideCurrent);
  void SetCurrentTarget(engine::Node* target, TargetList::Options options) {
    _current = {target, std::move(options)};
  }
  void SetPlayerTransform(engine::Node* player);

  void SetVisible(bool visible);  // arrow and line
  void Toggle() { SetVisible(!IsVisible()); }
  // While it is silent, as in a race, neither arrow nor line shows, whoever asks for them.
  void SetSilent(bool silent);
  // A pointer on the way, such as to the stairs of a roof or the next gate, has arrow and line until he is there.
  enum class Detour { None, Shown, PutAway };
  void SetDetour(Detour detour) { _detour = detour; }
  // The player follows one that he has set on the map: a way that is taken up again leaves him arrow and line.
  void SetOwnDestination(bool hasOne) { _hasOwnDestination = hasOne; }
  bool HasOwnDestination() const { return _hasOwnDestination; }
  void ShowNearestTarget();
  void Enable();
  void Disable();       // the markers stay
  void UpdateTarget();  // once a frame

  bool IsEnabled() const { return _list->IsEnabled(); }
  bool IsVisible() const { return _list->Visible; }
  bool IsLeading() const {
    return _detour == Detour::Shown || (IsVisible() && (IsEnabled() || _detour == Detour::None));
  }
  // It leads somewhere, or would if the player had not put it away.
  bool HasWay() const { return IsEnabled() || _detour != Detour::None; }
  bool HasArrived() const;  // so near that no way leads on
  // It has hidden itself where he arrived; nobody has put it away. It comes back for another goal, or from far away.
  bool HasEnded() const { return !_endedAt.IsEmpty(); }
  bool IsWanted() const { return IsVisible() || HasEnded(); }
  bool IsCurrentTarget(const engine::Node* target) const { return ActiveTarget() == target; }
  engine::Node* ActiveTarget() const { return _current.target.Get(); }
  engine::Node* ActiveLineTarget() const {
    return ShownTarget() && _current.options->Line ? ActiveTarget() : nullptr;
  }
  const std::string& ActiveTargetId() const { return _list->Id; }

 private:
  // Null also while its owner hides it.
  engine::Node* ShownTarget() const {
    return _current.target && _current.options->Visible ? ActiveTarget() : nullptr;
  }
  void SelectTarget(engine::Node* wanted);
  void CreateMarkers();
  void ReleaseMarkers(engine::Ref<engine::Node> target);
  void Show(bool visible);
  void ShowGuides(bool visible);
  void HideOwnGuides();
  bool BeginsAgain() const;
  void OnHide(engine::Node* target, TargetOptions&);
  void OnShow(engine::Node* target, TargetOptions&);
  void OnRemoved(engine::Node* target, TargetOptions&);
  void OnActivate(engine::Node* target, TargetOptions&) { NavigateNext(target, false); }

  const ObjectHighlighter& _highlighter;
  engine::Ref<NavigationArrow> _arrow;
  engine::Ref<NavigationLineRenderer> _line;
  MapTargets& _mapTargets;
  std::shared_ptr<TargetList> _list = TargetList::Empty();
  engine::Ref<engine::Node> _player, _lastTargetMet, _endedAt;
  TargetList::Entry _current;
  Detour _detour = Detour::None;
  bool _hasOwnDestination = false;
  bool _isSilent = false;
};

}  // namespace map
