#pragma once
// Two pages about privacy: the terms, then what the player allows. The advert network asks by itself, so the
// game does not open it. The template "ConsentScreen" makes one.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Toggle;
}

namespace ui {

class AbstractRunnable;

class ConsentScreen : public engine::Component {
 public:
  engine::Event<> OnEnableEvent, OnDisableEvent;

  static ConsentScreen& Build(engine::Node& node);
  void Init(core::ConsentProvider& provider);
  void StartFullPath();
  void StartOnlyConsent();

  void OnEnabled() override { OnEnableEvent(); }
  void OnDisabled() override { OnDisableEvent(); }

 private:
  void OnAccepted();
  void OnSaved();
  void OnShowPrivacy();
  void OnShowTerms();

  engine::Ref<AbstractRunnable> _showTerms, _hideTerms, _showConsent, _hideConsent;
  engine::Ref<engine::Toggle> _adsToggle, _analyticsToggle;
  engine::Ref<core::ConsentProvider> _provider;
};

}  // namespace ui
