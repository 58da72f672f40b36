#pragma once
// Teaches once that the held weapon's icon can be tapped: after half a minute of free play, or as soon as the
// player has taken the chest of fun weapons.

#include <functional>

#include "engine/base/event.h"
#include "game/scene/objects/updatable.h"
#include "game/state/storage/storage.h"

namespace story {
struct TutorialStorage;
}

namespace weapons {

class FPItemInfoUI;
class WeaponPickerHintView;
class WeaponPickerView;

class WeaponPickerHintPresenter : public engine::Tracked, public scene::IUpdatable {
 public:
  static constexpr const char* HintId = "weapon_picker_hint";
  static constexpr float DelaySeconds = 30, CheckInterval = 0.25f;
  using Question = std::function<bool()>;

  WeaponPickerHintPresenter(WeaponPickerHintView& view, FPItemInfoUI& itemInfo, WeaponPickerView& picker,
                            state::Storage<story::TutorialStorage>& storage, Question isGamePlayReady,
                            Question isFree, bool allowedThisSession);

  engine::Event<bool> OnShownEvent;  // once a session; true: because of the chest

  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;
  void OnWeaponsChestTaken() { _gotWeaponsChest = true; }
  bool CanShow() const;
  void Complete();

 private:
  void Show();

  engine::Ref<WeaponPickerHintView> _view;
  engine::Ref<FPItemInfoUI> _itemInfo;
  engine::Ref<WeaponPickerView> _picker;
  state::Storage<story::TutorialStorage>& _storage;
  Question _isGamePlayReady, _isFree;
  bool _allowedThisSession;
  bool _gotWeaponsChest = false, _shownThisSession = false, _done = false;
  float _freePlayTime = 0;                        // seconds
  float _lastCheckTime = -1, _nextCheckTime = 0;  // unscaled; -1: he was not free at the last check
};

}  // namespace weapons
