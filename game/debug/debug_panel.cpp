#include "game/debug/debug_panel.h"

#include <charconv>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/start/provider_container.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/shop/segments/segmentation_provider.h"
#include "game/ui/phone/phone_screen.h"

namespace debug {

namespace make = engine::make;
using engine::Node;
using engine::Place;
using make::Element;

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
core::ProviderContainer& Services() { return *core::ProviderContainer::Instance; }
void Say(const std::string& message) {
  if (auto* panel = scene::GameObjects::GetSceneObject<DebugPanel>()) panel->ShowMessage(message);
}

float Typed::Number(size_t index) const {
  const std::string& text = Text(index);
  size_t read = 0;
  float value = 0;
  try {
    value = std::stof(text, &read);
  } catch (const std::exception&) {
    read = 0;
  }
  if (text.empty() || read != text.size()) throw engine::InvalidOperation("\"" + text + "\" is no number.");
  return value;
}

int Typed::Whole(size_t index) const {
  const std::string& text = Text(index);
  int value = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || read.ec != std::errc() || read.ptr != text.data() + text.size())
    throw engine::InvalidOperation("\"" + text + "\" is no whole number.");
  return value;
}

// --- the panel ---

Element DebugPanel::Make(const Tool& tool) {
  auto fields = std::make_shared<std::vector<engine::Ref<engine::TextInput>>>(tool.fields.size());
  auto row = make::Row(12).With(make::Text(tool.name).Grow());
  for (size_t i = 0; i < tool.fields.size(); ++i) {
    row.Add(make::Input(tool.name + " field " + std::to_string(i))
                .Size(std::clamp(float(tool.fields[i].size()) * 21, 180.0f, 700.0f), 64)
                .Keep((*fields)[i])
                .Do([text = tool.fields[i]](Node& node) {
                  node.Require<engine::TextInput>().SetText(text, false);
                }));
  }
  return row.With(make::Button(tool.name, "Go", "normal")
                      .Size(112, 64)
                      .OnClick(this, [this, &tool, fields] { Run(tool, *fields); })
                      .Do([isThere = tool.isThere](Node& node) {
                        node.Require<engine::Button>().SetInteractable(isThere);
                      }));
}

void DebugPanel::Run(const Tool& tool, const std::vector<engine::Ref<engine::TextInput>>& fields) {
  std::vector<std::string> texts;
  for (const auto& field : fields) texts.push_back(field->Text());
  try {
    tool.run(Typed(std::move(texts)));
  } catch (const engine::Error& error) {
    ShowMessage(error.what());
  }
}

Element DebugPanel::Make(Page& page) {
  auto list = make::Column(12);
  if (page.text) {
    list.Add(make::Text(page.text()).Do([this, &page](Node& node) {
      _texts.emplace_back(node.Require<engine::Label>(), &page);
    }));
  }
  for (const Switch& option : page.switches) {
    list.Add(make::Row(12).With(make::Text(option.name).Grow(),
                                make::Toggle(option.name, option.get()).Do([&option](Node& node) {
                                  node.Require<engine::Toggle>().OnChanged.Add(option.set);
                                })));
  }
  for (const Level& level : page.levels) {
    list.Add(make::Row(12).With(
        make::Text(level.name).Grow(),
        make::Slider(level.name, level.least, level.most).Width(420).Do([&level](Node& node) {
          auto& slider = node.Require<engine::Slider>();
          slider.SetValue(level.get(), false);
          slider.OnChanged.Add(level.set);
        })));
  }
  for (const Tool& tool : page.tools) list.Add(Make(tool));
  return make::Scroll(page.name, list).Grow();
}

void DebugPanel::Build() {
  _pages = {PlayerPage(), ProgressPage(), WorldPage(), FiguresPage(), TestersPage(), MarkersPage()};
  auto tabs = make::Row(8);
  auto panel = make::Panel("Panel", "window").Edge(Place::Left, 1040).Pad(24).Gap(16);
  for (size_t i = 0; i < _pages.size(); ++i) {
    tabs.Add(make::Button(std::string("Page") + _pages[i].name, _pages[i].name, "normal")
                 .Size(140, 64)
                 .OnClick(this, [this, i] { Open(i); }));
  }
  panel.Add(tabs.With(make::IconButton("CloseDebug", "close", "danger")
                          .Size(64, 64)
                          .Component<core::PressedByKey>(std::string("Menu"))
                          .OnClick(this, &DebugPanel::Hide)));
  _views.resize(_pages.size());
  for (size_t i = 0; i < _pages.size(); ++i) panel.Add(Make(_pages[i]).Keep(_views[i]));
  panel.Add(make::Text("", "message").Named("Message").Keep(_messageText).Keep(_message).Hidden());
  make::Screen("Debug", core::CanvasOrder::kWindows)
      .Component<core::FreesCursor>()
      .Component<core::TakesMenuKey>()
      .With(panel)
      .Keep(_content)
      .Build(GetNode());
  Services().SegmentationProvider->OnSegmentChangedEvent.Add(this,
                                                             [this](const std::string&) { RefreshTexts(); });
  Services().ConfigProvider->OnConfigUpdatedEvent.Add(this, &DebugPanel::RefreshTexts);
  Open(0);
}

void DebugPanel::Open(size_t page) {
  for (size_t i = 0; i < _views.size(); ++i) _views[i]->SetActive(i == page);
  RefreshTexts();
}

void DebugPanel::RefreshTexts() {
  for (auto& [label, of] : _texts) label->SetText(of->text());
}

// Made when it is first asked for: by then all that it offers stands.
void DebugPanel::Show() {
  if (!_content) Build();
  _content->SetActive(true);
  Open(0);
}

void DebugPanel::ShowMessage(const std::string& text) {
  if (!_message) return;
  _message->SetActive(true);
  _messageText->SetText(text);
  _messageEnd = engine::TheClock().UnscaledTime() + MessageTime;
}

void DebugPanel::OnUpdate() {
  if (_message && _message->IsActiveSelf() && engine::TheClock().UnscaledTime() >= _messageEnd)
    _message->SetActive(false);
}

// --- its icon in the phone ---

void DebugPanel::OnStarted() {
  auto* phone = scene::GameObjects::GetSceneObject<ui::PhoneScreen>();
  if (!phone) return;
  Node& apps = *phone->featureMap->GetNode().Parent()->Parent();
  make::Element("Cell")
      .With(make::Button("AppDebug", "Debug", "normal", "settings")
                .Fill()
                .OnClick(this,
                         [this] {
                           Game().PlayerHandler->GetPlayerInputManager()->TriggerPhoneDown();  // it goes down
                           Show();
                         }))
      .Build(apps);
}

static const scene::ScenePart part("DebugPanel", [](scene::SceneBuild& build) {
  build.Add("DebugPanel").AddComponent<DebugPanel>();
});

}  // namespace debug
