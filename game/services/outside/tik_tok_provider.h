#pragma once
// Starts the video network's service without tracking, which begins when the player has allowed it.

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace services {

class Journal;
class TikTokServiceComponent;

class TikTokProvider : public engine::Tracked {
 public:
  TikTokProvider(TikTokServiceComponent* component, TikTokServiceData* data, Journal& journal)
      : _component(component), _data(data), _journal(journal) {}
  void Initialize(core::ConsentProvider& consent);
  void TryStartTrack();
  void Dispose();

 private:
  TikTokServiceComponent* _component;
  TikTokServiceData* _data;
  Journal& _journal;
  core::ConsentProvider* _consentProvider = nullptr;
  bool _isInitialized = false, _isTracking = false;
};

}  // namespace services
