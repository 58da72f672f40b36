#include "game/profile/partner/partner_screen.h"

#include "engine/app/application.h"
#include "engine/app/clipboard.h"
#include "engine/engine.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/base_screen_view.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/profile/hamster_provider.h"
#include "game/state/events/event_machine.h"

namespace profile {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;

PartnerScreen::PartnerScreen(HamsterProvider& partner, const HamsterServiceData& data,
                             state::EventMachine& events, bool isWelcome)
    : _partner(partner), _data(data), _events(events) {
  engine::Ref<engine::Button> close;
  auto window = pieces::Window("Window", WordIDs::partner_title, 900, close);
  window.With(make::Row(20)
                  .Across(engine::LayoutGroup::Align::Center)
                  .With(pieces::Word(WordIDs::partner_about).Grow(),
                        make::IconButton("HelpIcon", "info").OnClick(this, [this] {
                          OnHelp("youtubeLinkClicked_infoButton");
                        })));
  if (!isWelcome) {
    window.With(make::Column(16).Named("Code").Keep(_code).With(
                    make::Title("").Named("CodeText").Keep(_codeText),
                    pieces::WordButton("Copy", WordIDs::partner_copy, "primary")
                        .Height(96)
                        .OnClick(this, &PartnerScreen::OnCopy)),
                make::Column(16)
                    .Named("Progress")
                    .Keep(_progress)
                    .With(make::Text("").Named("CodesLeft").Keep(_codesLeft),
                          make::Row(20)
                              .Across(engine::LayoutGroup::Align::Center)
                              .With(pieces::CountBar("Deeds", "star", "confirm", 660).Keep(_deeds),
                                    make::Text("", "number").Named("Percent").Keep(_percent))));
  }
  window.With(pieces::WordButton("Help", WordIDs::partner_help, "normal").Height(96).OnClick(this, [this] {
    OnHelp("youtubeLinkClicked_textLink");
  }));
  engine::Node& node = engine::Node::Create("Partner");
  _screen = node;
  node.AddComponent<core::BaseScreenView>().OnHideEvent.Add(this, [this](bool) { Close(); });
  make::Screen("PartnerWindow", core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .Component<core::HoldsGame>(core::WindowNeeds{.time = true})
      .With(make::Shade(0.5f), window)
      .Build(node);
  close->GetNode().AddComponent<core::PressedByKey>(std::string("Menu"));
  close->OnClick.Add(this, &PartnerScreen::Close);
  if (isWelcome) return;
  auto update = [this](auto&&...) { Update(); };
  _listening.Add(partner.OnCodeActivatedEvent, update);
  _listening.Add(partner.OnCodeCreatedEvent, update);
  _listening.Add(partner.OnSameCodeCreatedEvent, update);
  _listening.Add(partner.OnCodeEmptyEvent, update);
  Update();
}
PartnerScreen::~PartnerScreen() {
  _isClosed = true;
  if (_screen) _screen->Destroy();
}

void PartnerScreen::Close() {
  if (std::exchange(_isClosed, true)) return;
  if (_screen) _screen->SetActive(false);
  OnClosed();
}

void PartnerScreen::Update() {
  const std::string& code = _partner.GetLastCode();
  const bool hasCode = !code.empty();
  _code->SetActive(hasCode);
  _progress->SetActive(!hasCode);
  _codeText->SetText(code);
  const int left = _partner.GetCodesLeftToday(), needed = _partner.GetRequiredUsefulActions();
  _codesLeft->SetText(core::Strings::GetAvailableHamsterCodes(left));
  const int done = left > 0 ? std::min(_partner.GetRegisteredUsefulActions(), needed) : 0;
  _deeds->Set(done, needed);
  _percent->SetText(core::Number(needed > 0 ? done * 100 / needed : 0, core::Unit::Percent));
  if (std::exchange(_hadCode, int(hasCode)) != int(hasCode))
    _events.FireSimpleEvent(hasCode ? "promoKeyWindow_Opened" : "promoProgressWindow_Opened");
}

void PartnerScreen::OnCopy() {
  engine::CopyToClipboard(_partner.GetLastCode());
  _partner.OnCodeCopied();
}
void PartnerScreen::OnHelp(const char* event) {
  engine::TheApplication().OpenUrl(_data.instructionUrl);
  _events.FireSimpleEvent(event);
}

}  // namespace profile
