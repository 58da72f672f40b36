#pragma once
// An advert over the whole screen: a brand's joke, and a ring that fills round the prize.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/services/adverts/house/brand_play.h"

namespace services {

class AdvertCard : public engine::Component {
 public:
  // `wait`: seconds until the prize is his. Who has asked for it may close it before, for nothing.
  static AdvertCard& Open(const Brand& brand, const std::string& prize, float wait, bool hasAskedForIt);

  engine::Event<> OnCloseEvent, OnTappedEvent;
  void SetTime(float seconds);
  // Goes once whoever has asked for it has his answer. Until then it has the keys that went down on it. One that came by
  // itself goes at once.
  void Leave() { _framesToStay = _hasAskedForIt ? 2 : 1; }
  bool IsLeaving() const { return _framesToStay > 0; }
  void OnLateUpdate() override;

 private:
  void Arrange();
  void ShowRing();
  void PlaySounds(float before) const;
  void OnTapped();

  BrandPlay _play;
  float _wait = 0, _tappedAt = -99;
  bool _hasAskedForIt = false;
  int _framesToStay = 0;  // 0: it does not leave
};

}  // namespace services
