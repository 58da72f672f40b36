#include "game/ui/screens/consent_screen.h"

#include "engine/content/content.h"
#include "game/core/device/consent_provider.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/ui/animation/shows.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;

make::Element Page(const char* name, WordIDs title, const std::vector<make::Element>& lines) {
  auto header = make::Row(24).With(pieces::Badge("shield", "sky", 88), pieces::Word(title, "title").Grow());
  return make::Layer(name).With(
      make::Shade(), make::Panel("Window", "window").Width(1040).Center().Pad(40).With(header).Add(lines));
}

make::Element Choice(const char* name, WordIDs words, engine::Ref<engine::Toggle>& toggle) {
  return make::Panel("Line", "well")
      .Pad({32, 8})
      .With(make::Row().With(pieces::Word(words).Grow(), make::Toggle(name).Keep(toggle)));
}

ENGINE_TEMPLATE("ConsentScreen", [](Node& node) { ConsentScreen::Build(node); });

}  // namespace

ConsentScreen& ConsentScreen::Build(Node& node) {
  auto& self = node.AddComponent<ConsentScreen>();
  auto links = make::Row().With(pieces::WordButton("TermsOfUse", WordIDs::settings_terms)
                                    .Grow()
                                    .OnClick(&self, &ConsentScreen::OnShowTerms),
                                pieces::WordButton("PrivacyPolicy", WordIDs::settings_privacy)
                                    .Grow()
                                    .OnClick(&self, &ConsentScreen::OnShowPrivacy));
  engine::Ref<Node> terms, consent;
  make::Screen("Privacy", core::CanvasOrder::kDialogs)
      .With(
          Page("Terms", WordIDs::consent_terms_title,
               {pieces::Word(WordIDs::consent_terms_text, "muted"), links,
                core::WithKey(pieces::WordButton("Accept", WordIDs::consent_accept, "confirm"), "AcceptCall")
                    .OnClick(&self, &ConsentScreen::OnAccepted)})
              .Keep(terms),
          Page("Consent", WordIDs::consent_title,
               {Choice("Adverts", WordIDs::consent_adverts, self._adsToggle),
                Choice("Analytics", WordIDs::consent_analytics, self._analyticsToggle),
                core::WithKey(pieces::WordButton("Save", WordIDs::consent_save, "confirm"), "AcceptCall")
                    .OnClick(&self, &ConsentScreen::OnSaved)})
              .Keep(consent))
      .Build(node);
  self._showTerms = shows::InPauseToo(shows::FadeIn(*terms));
  self._hideTerms = shows::InPauseToo(shows::FadeOut(*terms));
  self._showConsent = shows::InPauseToo(shows::FadeIn(*consent));
  self._hideConsent = shows::InPauseToo(shows::FadeOut(*consent));
  self._showTerms->SetStartState();
  self._showConsent->SetStartState();
  return self;
}

void ConsentScreen::Init(core::ConsentProvider& provider) {
  _provider = provider;
  _adsToggle->SetOn(provider.AllowAdsPersonalization());
  _analyticsToggle->SetOn(provider.AllowDataCollection());
}

void ConsentScreen::StartFullPath() { _showTerms->Run(); }
void ConsentScreen::StartOnlyConsent() { _showConsent->Run(); }

void ConsentScreen::OnAccepted() {
  _hideTerms->Run();
  _showConsent->Run();
}

void ConsentScreen::OnSaved() {
  _hideConsent->Run();
  if (!_provider) return;
  _provider->AcceptTerms(true);
  _provider->SetAdsPersonalizationState(_adsToggle->IsOn());
  _provider->SetDataCollectionState(_analyticsToggle->IsOn());
  _provider->Save();
}

void ConsentScreen::OnShowPrivacy() {
  if (_provider) _provider->OpenPrivacyPolicy();
}

void ConsentScreen::OnShowTerms() {
  if (_provider) _provider->OpenTermsOfService();
}

}  // namespace ui
