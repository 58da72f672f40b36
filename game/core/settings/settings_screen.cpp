#include "game/core/settings/settings_screen.h"

#include <cmath>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/pieces/options_widget.h"
#include "game/core/screens/pieces/tab_bar.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/text/ln.h"
#include "game/state/events/event_payloads.h"

namespace core {
namespace {

// A saved choice may have no option any more: then the widget stands on the first one.
template <class Option>
const Option& Chosen(const std::vector<Option>& options, const OptionsWidget& widget) {
  return options.at(size_t(widget.GetIndex()));
}

}  // namespace

void SettingsScreen::Init(SettingsProvider& provider, state::SettingsShowContext context,
                          ConfigProvider& configProvider) {
  _provider = provider;
  _data = &provider.GetData();
  _qualityOptions = _data->GetQualityOptions(provider.IsAdaptiveQualityAllowed());
  _context = context;
  _initialBots = provider.GetBotsState();
  _initialPolice = provider.GetPoliceState();
  quitButton->GetNode().SetActive(context == state::SettingsShowContext::Gameplay);
  ShowStartValues();
  tabBar->Select(0);
  ShowTab(0);
  configProvider.OnConfigUpdatedEvent.Add(this, &SettingsScreen::ShowVersion);
}

void SettingsScreen::OnEnabled() {
  quality->OnIndexChanged.Add(this, &SettingsScreen::OnQuality);
  fps->OnIndexChanged.Add(this, &SettingsScreen::OnFPS);
  language->OnIndexChanged.Add(this, &SettingsScreen::OnLanguage);
  shadows->OnIndexChanged.Add(this, &SettingsScreen::OnShadows);
  postprocess->OnIndexChanged.Add(this, &SettingsScreen::OnPostprocess);
  bots->OnIndexChanged.Add(this, &SettingsScreen::OnBots);
  police->OnIndexChanged.Add(this, &SettingsScreen::OnPolice);
  leftFire->OnIndexChanged.Add(this, &SettingsScreen::OnLeftFire);
  sensitivitySlider->OnChanged.Add(this, &SettingsScreen::OnSensitivity);
  quitButton->OnClick.Add(this, &SettingsScreen::Quit);
  tabBar->OnSelected.Add(this, &SettingsScreen::ShowTab);
}

void SettingsScreen::OnDisabled() {
  // Its widgets go with it when the whole scene does.
  for (auto [widget, method] : {std::pair(quality, &SettingsScreen::OnQuality),
                                {fps, &SettingsScreen::OnFPS},
                                {language, &SettingsScreen::OnLanguage},
                                {shadows, &SettingsScreen::OnShadows},
                                {postprocess, &SettingsScreen::OnPostprocess},
                                {bots, &SettingsScreen::OnBots},
                                {police, &SettingsScreen::OnPolice},
                                {leftFire, &SettingsScreen::OnLeftFire}}) {
    if (widget) widget->OnIndexChanged.Remove(this, method);
  }
  if (sensitivitySlider) sensitivitySlider->OnChanged.Remove(this, &SettingsScreen::OnSensitivity);
  if (quitButton) quitButton->OnClick.Remove(this, &SettingsScreen::Quit);
  if (tabBar) tabBar->OnSelected.Remove(this, &SettingsScreen::ShowTab);
}

void SettingsScreen::OnStarted() {
  _isVisible = true;
  StartCoroutine(Appear());
}
engine::Routine SettingsScreen::Appear() {
  co_yield engine::Wait::Frame();
  engine::ShowElement(*window);
}

void SettingsScreen::OnUpdate() {
  if (_isVisible && engine::TheInput().WentDown("Menu")) Close();
}

// --- what it shows -----------------------------------------------------------------------------------------

void SettingsScreen::ShowStartValues() {
  auto show = [](OptionsWidget& widget, size_t count, int index) { widget.SetInitValues(int(count), index); };
  auto showSwitch = [&](OptionsWidget& widget, bool state) {
    show(widget, _data->boolOptions.size(), _data->GetBoolOptionIndex(state));
  };
  show(*quality, _qualityOptions.size(),
       _data->GetQualityOptionIndex(_provider->GetQuality(), _provider->IsAdaptiveQualityAllowed()));
  show(*fps, _data->fpsOptions.size(), _data->GetFPSOptionIndex(_provider->GetFPS()));
  show(*language, _data->languageOptions.size(), _data->GetLanguageOptionIndex(_provider->GetLanguage()));
  showSwitch(*shadows, _provider->GetShadowsState());
  showSwitch(*postprocess, _provider->GetPostprocessState());
  showSwitch(*bots, _provider->GetBotsState());
  showSwitch(*police, _provider->GetPoliceState());
  showSwitch(*leftFire, _provider->GetLeftFireState());
  sensitivitySlider->SetRange(_data->sensitivity.min, _data->sensitivity.max, true);
  sensitivitySlider->SetValue(_provider->GetSensitivity(), false);
  ShowOutputs();
  ShowVersion();
}

void SettingsScreen::ShowOutputs() {
  const QualityOption& qualityOption = Chosen(_qualityOptions, *quality);
  qualityOutput.title->SetText(Ln::Get(qualityOption.title));
  qualityOutput.description->SetText(Ln::Get(qualityOption.description));
  const FPSOption& fpsOption = Chosen(_data->fpsOptions, *fps);
  fpsOutput.title->SetText(std::to_string(fpsOption.fps));
  fpsOutput.description->SetText(Ln::Get(fpsOption.description));
  const LanguageOption& languageOption = Chosen(_data->languageOptions, *language);
  languageOutput->SetText(Ln::Get(languageOption.title));
  languageFlag->SetSprite(languageOption.country);
  for (auto [widget, output] : {std::pair(shadows, shadowsOutput),
                                {postprocess, postprocessOutput},
                                {bots, botsOutput},
                                {police, policeOutput},
                                {leftFire, leftFireOutput}}) {
    output->SetText(Ln::Get(Chosen(_data->boolOptions, *widget).title));
  }
  sensitivityOutput->SetText(std::to_string(int(std::nearbyint(_provider->GetSensitivity()))));
  // Auto decides about these.
  bool isManual = !_provider->IsAdaptiveQualityEnabled();
  for (auto& widget : {fps, shadows, postprocess}) widget->SetInteractable(isManual);
}

void SettingsScreen::ShowVersion() { version->SetText("ver. " + engine::TheApplication().Version()); }

void SettingsScreen::ShowTab(int index) {
  for (const SettingsTab* each : {&graphicsTab, &gameTab}) {
    bool isSelected = each == (index == 0 ? &graphicsTab : &gameTab);
    each->page->SetActive(isSelected);
    each->group->alpha = isSelected ? selectedTabAlpha : 1;
  }
}

// --- what it changes ---------------------------------------------------------------------------------------

void SettingsScreen::OnQuality(int) {
  _provider->SetQuality(Chosen(_qualityOptions, *quality).level);
  ShowStartValues();  // Auto and the player have their own shadows and effects
}
void SettingsScreen::OnFPS(int) {
  _provider->SetFPS(Chosen(_data->fpsOptions, *fps).fps);
  ShowOutputs();
}
void SettingsScreen::OnLanguage(int) {
  _provider->SetLanguage(Chosen(_data->languageOptions, *language).code);
  ShowOutputs();
}
void SettingsScreen::OnShadows(int) {
  _provider->SetShadowsState(Chosen(_data->boolOptions, *shadows).state, true);
  ShowOutputs();
}
void SettingsScreen::OnPostprocess(int) {
  _provider->SetPostprocessState(Chosen(_data->boolOptions, *postprocess).state, true);
  ShowOutputs();
}
void SettingsScreen::OnBots(int) {
  _provider->SetBotsState(Chosen(_data->boolOptions, *bots).state);
  ShowOutputs();
}
void SettingsScreen::OnPolice(int) {
  _provider->SetPoliceState(Chosen(_data->boolOptions, *police).state);
  ShowOutputs();
}
void SettingsScreen::OnLeftFire(int) {
  _provider->SetLeftFireState(Chosen(_data->boolOptions, *leftFire).state);
  ShowOutputs();
}
void SettingsScreen::OnSensitivity(float value) {
  _provider->SetSensitivity(value);
  ShowOutputs();
}

// --- its end -----------------------------------------------------------------------------------------------

void SettingsScreen::Close() {
  engine::Ref<SettingsScreen> self(this);
  engine::HideElement(*window).End().Then([self] {
    if (self) self->OnHideComplete();
  });
}

void SettingsScreen::OnHideComplete() {
  if (!std::exchange(_isVisible, false)) return;
  Report();
  engine::Ref<SettingsScreen> self(this);
  _provider->ShowCloseSettingsInterstitial([self] {
    if (!self) return;
    self->OnCloseEvent();
    self->GetNode().Destroy();
  });
}

void SettingsScreen::Report() {
  if (std::exchange(_isReported, true)) return;
  bool hasBots = _provider->GetBotsState(), hasPolice = _provider->GetPoliceState();
  if (hasBots != _initialBots) _provider->ReportGameSettingChanged(GameSetting::Bots, hasBots, _context);
  if (hasPolice != _initialPolice)
    _provider->ReportGameSettingChanged(GameSetting::Police, hasPolice, _context);
}

void SettingsScreen::Quit() {
  Report();
  _provider->QuitToMainMenu();
}

}  // namespace core
