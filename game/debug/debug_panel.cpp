#include "game/debug/debug_panel.h"

#include <fmt/core.h>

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
void Say(const std::string& message, float seconds) {
  if (auto* panel = scene::GameObjects::GetSceneObject<DebugPanel>()) panel->ShowMessage(message, seconds);
}

template <class T>
static T InRange(T value, T least, T most) {
  if (value >= least && value <= most) return value;  // "nan" is in none
  throw engine::InvalidOperation(fmt::format("That must lie between {} and {}.", least, most));
}

float Typed::Number(size_t index, float least, float most) const {
  const std::string& text = Text(index);
  size_t read = 0;
  float value = 0;
  try {
    value = std::stof(text, &read);
  } catch (const std::exception&) {
    read = 0;
  }
  if (text.empty() || read != text.size()) throw engine::InvalidOperation("\"" + text + "\" is no number.");
  return InRange(value, least, most);
}

int Typed::Whole(size_t index, int least, int most) const {
  const std::string& text = Text(index);
  int value = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || read.ec != std::errc() || read.ptr != text.data() + text.size())
    throw engine::InvalidOperation("\"" + text + "\" is no whole number.");
  return InRange(value, least, most);
}

// --- the panel ---

constexpr float kRow = 96;  // a finger's

Element DebugPanel::Make(const Tool& tool) {
  auto fields = std::make_shared<std::vector<engine::Ref<engine::TextInput>>>(tool.fields.size());
  auto row = make::Row(12).With(make::Text(tool.name).Grow());
  for (size_t i = 0; i < tool.fields.size(); ++i) {
    row.Add(make::Input(tool.name + " field " + std::to_string(i))
                .Size(std::clamp(float(tool.fields[i].size()) * 21, 120.0f, 700.0f), kRow)
                .Keep((*fields)[i])
                .Do([text = tool.fields[i]](Node& node) {
                  node.Require<engine::TextInput>().SetText(text, false);
                }));
  }
  if (tool.shown) _refreshers.push_back([&tool, fields] { fields->front()->SetText(tool.shown(), false); });
  return row.With(make::Button(tool.name, "Go", "normal")
                      .Size(128, kRow)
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
  Refresh();
}

Element DebugPanel::Make(const Switch& option) {
  return make::Row(12).With(
      make::Text(option.name).Grow(), make::Toggle(option.name).Do([this, &option](Node& node) {
        auto& toggle = node.Require<engine::Toggle>();
        toggle.OnChanged.Add(option.set);
        _refreshers.push_back([&toggle, &option] { toggle.SetOn(option.get(), false); });
      }));
}

Element DebugPanel::Make(const Level& level) {
  return make::Row(12)
      .With(make::Text(level.name).Grow(),
            make::Slider(level.name, level.least, level.most, level.divider != 1).Size(420, kRow))
      .Do([this, &level](Node& row) {
        auto& label = *row.GetFirstBelow<engine::Label>(true);
        auto& slider = *row.GetFirstBelow<engine::Slider>(true);
        auto tell = [&](float value) {
          label.SetText(fmt::format("{} ({})", level.name, value / level.divider));
        };
        slider.OnChanged.Add(tell);
        slider.OnChanged.Add([&level](float value) { level.set(value / level.divider); });
        _refreshers.push_back([&slider, &level, tell] {
          const float value = level.get() * level.divider;
          slider.SetValue(value, false);
          tell(value);
        });
      });
}

Element DebugPanel::Make(Page& page) {
  auto list = make::Column(12);
  if (page.text) {
    list.Add(make::Text(page.text()).Do([this, &page](Node& node) {
      _texts.emplace_back(node.Require<engine::Label>(), &page);
    }));
  }
  for (const Switch& option : page.switches) list.Add(Make(option));
  for (const Level& level : page.levels) list.Add(Make(level));
  for (const Tool& tool : page.tools) list.Add(Make(tool));
  return make::Scroll(page.name, list).Grow();
}

void DebugPanel::Build() {
  _pages = {PlayerPage(), ProgressPage(), WorldPage(), FiguresPage(), TestersPage(), MarkersPage()};
  auto tabs = make::Row(8).Do([](Node& node) {
    auto& bar = node.AddComponent<core::TabBar>();
    for (auto& tab : node.Children()) bar.AddTab(tab->Require<engine::Button>());
  });
  auto panel = make::Panel("Panel", "window").Edge(Place::Left, 1160).Pad(24).Gap(16);
  for (const Page& page : _pages)
    tabs.Add(make::Button(std::string("Page") + page.name, page.name, "tab").Size(160, kRow).Pad({8, 0}));
  panel.Add(make::Row(8).With(tabs.Keep(_tabs).Grow(), make::IconButton("CloseDebug", "close", "danger")
                                                           .Size(kRow, kRow)
                                                           .Component<core::PressedByKey>(std::string("Menu"))
                                                           .OnClick(this, &DebugPanel::Hide)));
  for (int i = 0; i < int(_pages.size()); ++i)
    panel.Add(Make(_pages[size_t(i)]).Do([this, i](Node& node) { _tabs->SetPage(i, node); }));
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
  _tabs->OnSelected.Add(this, [this](int) { Refresh(); });
}

void DebugPanel::RefreshTexts() {
  for (auto& [label, of] : _texts) label->SetText(of->text());
  _nextTexts = engine::TheClock().UnscaledTime() + 1;
}

void DebugPanel::Refresh() {
  for (const auto& refresh : _refreshers) refresh();
  RefreshTexts();
}

// Made when it is first asked for: by then all that it offers stands.
void DebugPanel::Show() {
  if (!_content) Build();
  _content->SetActive(true);
  _tabs->Select(0);
  _message->SetActive(false);
  Refresh();
}

void DebugPanel::ShowMessage(const std::string& text, float seconds) {
  if (!_message) return;
  _message->SetActive(true);
  _messageText->SetText(text);
  _messageEnd = engine::TheClock().UnscaledTime() + seconds;
}

void DebugPanel::OnUpdate() {
  if (!_content || !_content->IsActive()) return;
  const float now = engine::TheClock().UnscaledTime();
  if (now >= _messageEnd) _message->SetActive(false);
  if (now >= _nextTexts) RefreshTexts();
}

// --- its icon in the phone ---

void DebugPanel::OnStarted() {
  auto* phone = scene::GameObjects::GetSceneObject<ui::PhoneScreen>();
  if (!phone) return;
  Node& apps = *phone->featureMap->GetNode().Parent()->Parent();
  auto tile = make::Picture("Tile", 104, 104)  // like its neighbours
                  .At(Place::Top, 0, 8)
                  .With(make::Icon("settings", 60).Center())
                  .Do([](Node& node) {
                    auto& image = node.Require<engine::Image>();
                    image.color = engine::TheLook().ColorOf("purple");
                    image.SetGloss(0.3f);
                    image.radius = 28;
                    image.shadow = 10;
                  });
  auto name = make::Text("Debug", "hud small").OneLine(24).Align(Place::Center).Edge(Place::Bottom, 44);
  make::Element("Cell")
      .With(make::Button("AppDebug", "", "plain")
                .Fill()
                .With(tile, name)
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
