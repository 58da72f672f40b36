#include "game/core/screens/pieces.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/screens/pieces/rarity.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"

namespace core::pieces {
namespace {

namespace make = engine::make;
using engine::Color;
using engine::Image;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

Color LookColor(const std::string& name) { return engine::TheLook().ColorOf(name); }

template <class T>
T& Below(const Node& node, std::string_view name) {
  return node.FindBelow(name)->Require<T>();
}

}  // namespace

Element Word(WordIDs word, const std::string& style) {
  return make::Text("", style).Component<LocalisedText>(word);
}

Element WordButton(std::string name, WordIDs word, const std::string& style, const std::string& icon) {
  return make::Button(std::move(name), "", style, icon).Component<LocalisedText>(word);
}

Element Window(std::string name, WordIDs title, float width, engine::Ref<engine::Button>& close) {
  return make::Panel(std::move(name), "window")
      .Width(width)
      .Center()
      .With(make::Row().Named("Header").With(Word(title, "title").OneLine(32).Grow(),
                                             make::IconButton("Close", "close", "danger").Keep(close)));
}

Element Plate(std::string name, const std::string& style) {
  return make::Panel(std::move(name), style).Do([](Node& node) {
    node.Require<Image>().blocksTouches = false;
  });
}

Element Badge(const std::string& icon, const std::string& color, float size) {
  return make::Picture("Badge", size, size).With(make::Icon(icon, size * 0.62f).Center()).Do([=](Node& node) {
    Image& disc = node.Require<Image>();
    Light(disc, LookColor(color));
    disc.radius = size / 2;
    disc.border = std::max(3.0f, size / 24);
    disc.borderColor = Color();
    disc.shadow = size / 8;
  });
}

Element Gauge(std::string name, const std::string& icon, const std::string& color, float width,
              float height) {
  float badge = height * 1.7f;
  auto track = make::Picture("Track", 0, 0).Edge(Place::Center, height, {badge / 2, 0, 0, 0});
  track.Do([](Node& node) {
    Image& image = node.Require<Image>();
    image.color = LookColor("track");
    image.radius = 100;
    image.border = 2;
    image.borderColor = Color(1, 1, 1, 0.3f);
  });
  auto fill = make::Picture("Fill", 0, 0).Fill({badge / 2 - 6, 4, 4, 4}).Do([color](Node& node) {
    Image& image = node.Require<Image>();
    Light(image, LookColor(color));
    image.radius = 100;
    image.filling = Image::Filling::Right;
  });
  return Element(std::move(name))
      .Size(width, badge)
      .With(track.With(fill), Badge(icon, color, badge).At(Place::Left))
      .Do([](Node& node) { node.AddComponent<engine::Slider>().fill = Below<Image>(node, "Fill"); });
}

Element Options(std::string name, const Element& value) {
  return make::Row(0)
      .Named(std::move(name))
      .With(make::IconButton("Previous", "back"), Element(value).Grow(), make::IconButton("Next", "next"))
      .Do([](Node& node) {
        auto& options = node.AddComponent<OptionsWidget>();
        options.previousButton = Below<engine::Button>(node, "Previous");
        options.nextButton = Below<engine::Button>(node, "Next");
      });
}

static Element PictureTab(const Tab& tab) {
  auto words = Word(tab.word, "message").Named("Label").Edge(Place::Bottom, 46, {4, 0, 4, 4});
  return Element(tab.name)
      .Size(212, 124)
      .First([](Node& node) { node.AddComponent<Image>().radius = 24; })
      .With(make::Icon(tab.icon, 60).At(Place::Top, 0, 14), words.Align(Place::Center).OneLine(20))
      .Do([](Node& node) {
        auto& button = node.AddComponent<engine::Button>();
        button.image = node.Require<Image>();
        // A picture of several colours keeps them when the tab is chosen.
        const engine::Sprite* sprite = Below<Image>(node, "Icon").GetSprite();
        const bool isPlain = !sprite || std::ranges::all_of(sprite->shapes, [](const auto& shape) {
          return shape.color == Color();
        });
        if (isPlain) button.icon = Below<Image>(node, "Icon");
        button.label = Below<engine::Label>(node, "Label");
      });
}

Element Tabs(std::string name, const std::vector<Tab>& tabs, bool inColumn) {
  Element group = inColumn ? make::Column(10) : make::Row(10);
  group.Named(std::move(name));
  for (const Tab& tab : tabs)
    group.Add(tab.icon.empty() ? WordButton(tab.name, tab.word, "tab") : PictureTab(tab));
  return group.Do([](Node& node) {
    auto& bar = node.AddComponent<TabBar>();
    for (auto& child : node.Children()) bar.AddTab(child->Require<engine::Button>());
  });
}

// The signs on a card's corners, and what all cards share.
static Element WithCardView(Element card, const char* style) {
  auto tag = Plate("New", "counter").Pad({14, 2}).At(Place::LeftTop, -8, -8).Hidden();
  return card
      .With(Badge("lock", "off", 52).Named("Sign").At(Place::RightTop, -4, -4).Hidden(),
            tag.With(Word(WordIDs::item_new, "message")))
      .Do([style](Node& node) {
        auto& button = node.AddComponent<engine::Button>();
        button.image = node.Require<Image>();
        auto& card = node.AddComponent<ItemCardView>();
        card.button = button;
        card.backdrop = Below<Image>(node, "Backdrop");
        card.icon = Below<Image>(node, "Picture");
        card.note = Below<engine::Label>(node, "Note");
        if (Node* title = node.FindBelow("Title")) card.title = title->Require<engine::Label>();
        if (!card.title) button.label = card.note;
        card.frame = node.Find("Frame");
        card.sign = node.Find("Sign");
        card.newTag = node.Find("New");
        card.SetColor(LookColor("light"));
        button.SetStyle(engine::TheLook().Button(style));
      });
}

Element ItemCard(std::string name, float width, float height, float wordsHeight) {
  auto backdrop = make::Picture("Backdrop", 0, 0).Fill({8, 8, 8, wordsHeight}).Do([](Node& node) {
    node.Require<Image>().radius = 16;
  });
  auto words =
      make::Column(0)
          .Edge(Place::Bottom, wordsHeight, {12, 0})
          .Pad({0, 0, 0, 8})
          .Along(Align::Center)
          .With(make::Text("", "card title")
                    .Named("Title")
                    .Align(Place::Center)
                    .Height(38)
                    .Grow()
                    .Do([](Node& node) { node.Require<engine::Label>().SetSmallest(22); }),
                make::Text("", "small").Named("Note").Height(39).Align(Place::Center).OneLine(24).Hidden());
  auto frame = make::Picture("Frame", 0, 0).Fill(-4).Hidden().Do([](Node& node) {
    Image& image = node.Require<Image>();
    image.color.a = 0;
    image.radius = 28;
    image.border = 6;
    image.borderColor = LookColor("accent");
  });
  auto card = Element(std::move(name)).Size(width, height).First([](Node& node) {
    node.AddComponent<Image>().radius = 24;
  });
  return WithCardView(card.With(backdrop.With(make::Picture("Picture", 0, 0).Fill(12)), words, frame),
                      "card");
}

Element ShelfCard(std::string name, float width, float height) {
  auto backdrop = make::Picture("Backdrop", 0, 0).Fill({8, 8, 8, 56}).Do([](Node& node) {
    node.Require<Image>().radius = 22;
  });
  auto note = make::Text("", "message").Named("Note").Edge(Place::Bottom, 56, {8, 0});
  auto card = Element(std::move(name)).Size(width, height).First([](Node& node) {
    node.AddComponent<Image>().radius = 28;
  });
  return WithCardView(card.With(backdrop.With(make::Picture("Picture", 0, 0).Fill(8)),
                                note.FontSize(32).Align(Place::Center).OneLine(20)),
                      "tab");
}

Element PriceButton(std::string name, const std::string& style) {
  return make::Button(std::move(name), "", style).MinSize(224, 0).Do([style](Node& node) {
    node.AddComponent<PriceButtonView>(node.Require<engine::Button>(), style);
  });
}

Element ActButton(std::string name, float width, float height) {
  return WithKey(PriceButton(std::move(name), "primary"), "AcceptCall")
      .Size(width, height)
      .Pad({24, 0})
      .FontSize(height * 0.4f)
      .Do([](Node& node) { node.Require<Image>().radius = 32; });
}

}  // namespace core::pieces
