#pragma once
// The panel of those who build the game: six pages of figures, cheats and testers beside the running street.

#include "engine/scene/component.h"
#include "engine/ui/make.h"
#include "game/core/screens/pieces/tab_bar.h"
#include "game/debug/debug_tools.h"

namespace debug {

class DebugPanel : public engine::Component {
 public:
  static constexpr float MessageTime = 2;  // s of real time

  void Build();
  void Show();
  void Hide() { _content->SetActive(false); }
  void ShowMessage(const std::string& text, float seconds = MessageTime);

  void OnStarted() override;  // the phone stands: hangs an icon into it
  void OnUpdate() override;

 private:
  engine::make::Element Make(Page& page);
  engine::make::Element Make(const Tool& tool);
  engine::make::Element Make(const Switch& option);
  engine::make::Element Make(const Level& level);
  void Run(const Tool& tool, const std::vector<engine::Ref<engine::TextInput>>& fields);
  void RefreshTexts();
  void Refresh();  // these, and all that stands in fields, switches and sliders

  std::vector<Page> _pages;
  engine::Ref<core::TabBar> _tabs;
  std::vector<std::pair<engine::Ref<engine::Label>, const Page*>> _texts;
  std::vector<std::function<void()>> _refreshers;
  engine::Ref<engine::Node> _content, _message;
  engine::Ref<engine::Label> _messageText;
  engine::Ref<engine::Button> _close;
  float _messageEnd = 0, _nextTexts = 0;  // real time
};

}  // namespace debug
