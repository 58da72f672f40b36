#pragma once

#include <optional>
#include <string>

#include "engine/async/task.h"
#include "engine/ui/controls.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"

namespace scene {
class GamePlayHandler;
}

namespace skins {

class SkinGachaFrameView;

class SkinGachaPresenter : public engine::Tracked, public scene::IUpdatable {
 public:
  explicit SkinGachaPresenter(scene::GamePlayHandler& game);
  void Init();
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;
  bool IsSeen() const;
  engine::Event<bool> OnSeenEvent;  // the strip has come or gone

 private:
  bool BlocksFrame() const;  // it goes away until this ends
  bool BlocksOpen() const;
  bool IsFighting() const;
  void TrackFight();
  void OnWeaponShot();
  void OnCoinsAdded(int amount, const std::string& source);
  void ShowCoins(bool visible);
  void UpdateClosed();
  void UpdateOpen();

  void Open();
  void Continue();
  void CloseFrame();
  void ShowResult();
  int CoinsLeft() const;  // that he can still spend
  void OnEquipClicked();
  void OnCloseClicked();

  bool HasItem(const state::ItemObject& item) const;
  core::UnitSettings* FindVehicleUnit(const state::ItemObject& item) const;
  bool CanRent(const state::ItemObject& item) const;
  bool IsRentReady() const;
  void OnRentClicked();
  void Rent(state::ItemObject& item);

  scene::GamePlayHandler& _game;
  SkinGachaProvider& _gacha;
  ItemSkinsProvider& _skins;
  engine::Ref<SkinGachaFrameView> _frame;
  engine::Ref<engine::Button> _coinButton;
  bool _wasSeen = false;
  core::Subscriptions _listening;

  std::optional<SkinGachaSpin> _spin;
  bool _resultShown = false, _waitingAd = false, _goesOn = false;
  int _shownCoins = 0;
  bool _openNow = true;        // at the first calm moment
  bool _launchPending = true;  // it has not been open in this scene: unrest doesn't take `_openNow` away
  float _calmSince = -1;       // unscaled seconds, as all that follow; below 0: there is no calm
  float _lastFightTime, _ignoreShotsUntil;
  int _lastHealth = 0;
};

}  // namespace skins
