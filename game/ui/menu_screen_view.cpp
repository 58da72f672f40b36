// How the main menu is built.

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/make.h"
#include "game/core/loading/title_picture.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/word_ids.h"
#include "game/passes/window/pass_buttons.h"
#include "game/ui/menu_screen.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Place;

// What the game is built with, for the credits page. Names alone read the same in every language.
constexpr const char* kCredits =
    "<b>Zelvorin</b>\n\n"
    "Bullet Physics, Recast & Detour, SDL, libepoxy, FreeType, OpenAL Soft, libpng, {fmt}, JSON for Modern "
    "C++, "
    "meshoptimizer\n\nComfortaa (Johan Aakerlund), Inter (Rasmus Andersson)";

make::Element MenuButton(const char* name, WordIDs word, const char* style,
                         engine::Ref<engine::Button>& field) {
  return pieces::WordButton(name, word, style).Width(420).Keep(field);
}

make::Element View(const char* name, engine::Ref<engine::Node>& field) {
  return make::Row().Named(name).Keep(field);
}

}  // namespace

void MenuScreen::Build() {
  auto page =
      make::Shade(0.55f)
          .Named("Rights")
          .Hidden()
          .Keep(rightsHoldersPage)
          .With(make::Panel("Page").Width(1000).Center().With(
              pieces::Word(WordIDs::menu_credits, "title"), make::Text(kCredits).Width(900),
              pieces::WordButton("CloseRights", WordIDs::settings_continue, "normal").OnClick(this, [this] {
                rightsHoldersPage->SetActive(false);
              })));
  engine::Ref<engine::Node> links;
  auto community =
      make::Row(12)
          .Named("Community")
          .At(Place::LeftBottom, 32, 72)
          .Keep(links)
          .With(
              make::IconButton("Videos", "film", "hud")
                  .OnClick(this, &MenuScreen::Youtube)
                  .Keep(youtubeButton),
              make::IconButton("Chat", "chat", "hud").OnClick(this, &MenuScreen::Discord).Keep(discordButton),
              make::IconButton("News", "globe", "hud")
                  .OnClick(this, &MenuScreen::Telegram)
                  .Keep(telegramButton));
  make::Screen("Menu")
      .With(
          make::Layer("Picture").Component<core::TitlePicture>().Component<engine::CanvasGroup>().Keep(
              picture),
          make::Title("Zelvorin", "banner").FontSize(150).Named("Headline").At(Place::Top, 0, 130),
          make::Column(20)
              .At(Place::Bottom, 0, 132)
              .With(pieces::WordButton("Play", WordIDs::menu_play, "primary")
                        .Size(420, 120)
                        .FontSize(52)
                        .With(pieces::KeyHint("Enter", "A").At(Place::RightTop, -12, -16))
                        .Keep(playButton),
                    MenuButton("Shop", WordIDs::shop_title, "normal", shopButton),
                    MenuButton("Settings", WordIDs::menu_settings, "normal", settingsButton)),
          make::Row(12)
              .At(Place::RightBottom, 32, 24)
              .With(pieces::WordButton("Credits", WordIDs::menu_credits, "hud").Keep(rightsButton),
                    pieces::WordButton("Privacy", WordIDs::settings_privacy, "hud").Keep(privacyButton)),
          // Who comes later fills these places.
          make::Column(12)
              .At(Place::RightTop, 32, 32)
              .With(View("PartnerPromo", hamsterButtonView),
                    passes::PassEntry("BattlePass").Hidden().Keep(battlePassEntryButton),
                    passes::QuestsEntry("DailyQuests").Hidden().Keep(dailyQuestEntryButton),
                    passes::PassEntry("StarterPass").Hidden().Keep(sbpEntryButton),
                    passes::QuestsEntry("StarterQuests").Hidden().Keep(sbpDqEntryButton),
                    View("DiscountGifts", discountGiftsButton), View("DiscountShop", discountShopButtonView)),
          community,
          make::Text(engine::TheApplication().Version(), "hud small").At(Place::LeftBottom, 32, 24),
          make::Text("", "hud small").Named("Disclaimer").At(Place::Bottom, 0, 24).Keep(disclaimer), page)
      .Build(GetNode());
  noiseItems = {links};
}

}  // namespace ui
