#include "game/passes/pass_provider.h"

#include "game/passes/window/pass_buttons.h"
#include "game/passes/window/pass_screen.h"

namespace passes {

void PassProvider::Show(const std::string& placement, TabName tab) {
  const SbpSeasonData* season = _data.GetActiveSeason();
  if (!season || _screen) return;
  _screen = PassScreen::Open(*this, *season, {placement, tab});
  OnScreenCreatedEvent(_screen->GetScreenEvent());
}

void PassProvider::AutoShow(const std::string& placement) {
  if (_hasShownItself || !_data.HasActiveSeason() || !_data.MayOffer()) return;
  _hasShownItself = true;
  _data.NoteOffer();
  ShowRewards(placement);
}

void PassProvider::CloseScreen() {
  if (_screen) _screen->Close();
}

void PassProvider::OnScreenDisposed(const PassScreenEvent& event) {
  _screen.Clear();
  OnScreenDisposedEvent(event);
}

PassScreenEvent PassProvider::GetCurrentScreenEventData() const {
  return _screen ? _screen->GetScreenEvent() : PassScreenEvent();
}

ui::ButtonPresenterPtr PassProvider::CreateEntryButtonPresenter(engine::Node& button) {
  return std::make_unique<PassEntryButtonPresenter>(*this, button);
}
ui::ButtonPresenterPtr PassProvider::CreateQuestEntryButtonPresenter(engine::Node& button) {
  return std::make_unique<QuestEntryButtonPresenter>(*this, button);
}

}  // namespace passes
