#include "engine/feedback/feedback.h"
#include "engine/ui/style.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/word_ids.h"
#include "game/state/counters/counter_widget.h"
#include "game/ui/animation/shows.h"
#include "game/ui/phone/ammo_views.h"
#include "game/ui/phone/my_vehicle_item_view.h"
#include "game/ui/phone/phone_screen.h"
#include "game/ui/widgets/uni_list_view.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::ScreenPlan;
using core::WordIDs;
using engine::Color;
using engine::Image;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kWidth = 480, kHeight = 900, kBezel = 12, kStatusBar = 72, kNavigationBar = 112;
constexpr engine::Padding kPageMargins{12, kStatusBar, 12, kNavigationBar};
constexpr Color kNight = Color::Hex(0x0A1122);

make::Element Shape(const char* name, float width, float height, Color color, float radius) {
  return make::Picture(name, width, height).Do([=](Node& node) {
    Image& image = node.Require<Image>();
    image.color = color;
    image.radius = radius;
  });
}

make::Element ByMenuKey(make::Element button) {
  return core::WithKeyCap(button, "Esc")
      .Component<core::TakesMenuKey>()
      .Component<core::PressedByKey>(std::string("Menu"));
}

// --- the home page ---

// An icon in a cell of its own. A grid closes the gap of a hidden cell.
make::Element App(const char* name, const char* icon, const char* color, WordIDs caption,
                  PhoneScreen::Button& button) {
  auto tile = make::Picture("Tile", 104, 104)
                  .At(Place::Top, 0, 8)
                  .With(make::Icon(icon, 60).Center())
                  .Do([color](Node& node) {
                    Image& image = node.Require<Image>();
                    image.color = engine::TheLook().ColorOf(color);
                    image.SetGloss(0.3f);
                    image.radius = 28;
                    image.shadow = 10;
                  });
  auto words = pieces::Word(caption, "hud small").OneLine(24).Align(Place::Center).Edge(Place::Bottom, 44);
  return make::Element("Cell").With(make::Button(name, "", "plain").Fill().With(tile, words).Keep(button));
}

make::Element WithCounter(make::Element app, engine::Ref<state::CounterWidget>& counter) {
  return app.With(state::CounterWidget::Look().At(Place::RightTop, 4, 0).Keep(counter));
}

std::vector<make::Element> Apps(PhoneScreen& phone) {
  std::vector<make::Element> apps{
      App("AppMap", "map", "confirm", WordIDs::app_map, phone.featureMap),
      App("AppMyVehicles", "car", "orange", WordIDs::collections_vehicle_title, phone.featureMyVehicles),
      App("AppAmmo", "ammo", "danger", WordIDs::shop_ammo, phone.featureAmmo),
      WithCounter(App("AppQuests", "list", "orange", WordIDs::app_quests, phone.featureQuests),
                  phone.counterQuests),
      App("AppProgression", "pet", "purple", WordIDs::app_progression, phone.featureMemcoins),
      App("AppProfile", "star", "accent", WordIDs::app_profile, phone.featureProfileLeveling),
      App("AppCamera", "camera", "purple", WordIDs::app_camera, phone.featureCamera),
      App("AppSettings", "settings", "off", WordIDs::settings_title, phone.featureSettings),
      App("AppCloth", "skin", "pink", WordIDs::shop_outfits, phone.featureCloth),
      App("AppRampage", "skull", "danger", WordIDs::app_rampage, phone.featureRampage),
      App("AppInventory", "bag", "sea", WordIDs::app_inventory, phone.featureInventory),
      WithCounter(App("AppGifts", "gift", "pink", WordIDs::app_gifts, phone.featureGifts),
                  phone.counterGifts),
      WithCounter(
          App("AppCollections", "trophy", "accent", WordIDs::app_collections, phone.featureCollections),
          phone.counterCollections),
      App("AppStoreGuns", "pistol", "off", WordIDs::app_guns, phone.storeGuns02),
      App("AppStoreVehicles", "cart", "confirm", WordIDs::app_dealer, phone.storeVehicles01),
      App("AppArcade", "joystick", "sky", WordIDs::app_arcade, phone.featureArcade)};
  // Only a season of the calendar's pass shows it.
  apps.push_back(
      WithCounter(App("AppBattlePass", "shield", "purple", WordIDs::app_pass, phone.featureBattlePass),
                  phone.counterBattlePass)
          .Hidden());
  apps.push_back(App("AppVideos", "film", "pink", WordIDs::app_videos, phone.mediaYoutube));
  apps.push_back(App("AppChat", "chat", "police", WordIDs::app_chat, phone.mediaDiscord));
  apps.push_back(App("AppNews", "globe", "sea", WordIDs::app_news, phone.mediaTelegram));
  return apps;
}

// The sun sets into the sea, below the captions of the usual apps.
make::Element Wallpaper() {
  auto sea = Shape("Sea", 0, 0, Color::Hex(0x1B4F7C), 44).Edge(Place::Bottom, 216).Do([](Node& node) {
    Image& image = node.Require<Image>();
    image.roundCorners[0] = image.roundCorners[1] = false;
    image.hasGradient = true;
    image.gradient = Color::Hex(0x35A4C6);
  });
  for (int i = 0; i < 4; ++i) {
    sea.Add(Shape("Glint", 120 - 24 * float(i), 8, Color::Hex(0xFFE08A, 0.8f), 4)
                .At(Place::Top, 0, 12 + 22 * float(i)));
  }
  return Shape("Wallpaper", 0, 0, Color::Hex(0xFF9A62), 44)
      .Fill()
      .With(Shape("Sun", 128, 128, Color::Hex(0xFFE08A), 64).At(Place::Bottom, 0, 152), sea)
      .Do([](Node& node) {
        Image& image = node.Require<Image>();
        image.hasGradient = true;
        image.gradient = Color::Hex(0x34408F);
      });
}

make::Element HomePage(PhoneScreen& phone) {
  constexpr float kApp = 164, kGap = 6, kList = kHeight - 2 * kBezel - kStatusBar - kNavigationBar;
  constexpr float kEdge =
      kList - 4 * (kApp + kGap);  // of the fifth row: a thumb that lands there means the bar below
  return make::Layer("HomePage")
      .With(Wallpaper(),
            make::Scroll("Apps", make::Grid(2, 210, kApp, kGap).Add(Apps(phone))).Fill(kPageMargins),
            make::Element("Slip").Edge(Place::Bottom, kNavigationBar + kEdge).Do([](Node& node) {
              node.Require<engine::Box>().blocksTouches = true;
            }));
}

// --- the lists ---

make::Element ListPage(const char* name, WordIDs title, WordIDs whenEmpty, make::Element list,
                       engine::Ref<UniListView>& view) {
  return make::Column(8)
      .Named(name)
      .Fill(kPageMargins)
      .With(pieces::Word(title, "heading").Align(Place::Center),
            pieces::Word(whenEmpty, "muted").Named("Empty").Align(Place::Center).Width(360).Center(),
            make::Scroll("List", list.Keep(view)).Grow())
      .Do([&view](Node& node) { view->emptyMock = node.Find("Empty"); });
}

make::Element VehiclesPage(PhoneScreen& phone) {
  return ListPage("VehiclesPage", WordIDs::collections_vehicle_title, WordIDs::app_no_vehicles,
                  make::Grid(2, 210, 216, 12).Component<UniListView>(MyVehicleItemView::Look()),
                  phone.myVehiclesList);
}

make::Element AmmoPage(PhoneScreen& phone) {
  return ListPage("AmmoPage", WordIDs::shop_ammo, WordIDs::app_no_weapons,
                  make::Grid(3, 136, 136, 12).Component<UniListView>(AmmoItemView::Look()),
                  phone.weaponsAmmoList)
      .With(AmmoDetailsView::Look().Hidden().Keep(phone.weaponsAmmoDetails));
}

class LooksForOrders : public engine::Component {
 public:
  explicit LooksForOrders(PhoneScreen& phone) : _phone(phone) {}
  void OnEnabled() override { _wasThere = true; }  // he may look at his phone while he reads one
  void OnUpdate() override {
    const bool isThere = core::TopMessage::IsShown(core::TopRank::Order);
    if (!std::exchange(_wasThere, isThere) && isThere && core::KeepsMessagesLeft::TakeAllRoom())
      _phone.OnOrderBehindEvent();
  }

 private:
  PhoneScreen& _phone;
  bool _wasThere = true;
};

make::Element Device(PhoneScreen& phone) {
  auto status =
      make::Layer("Status")
          .Edge(Place::Top, kStatusBar)
          .With(make::Text("", "message").Named("Time").At(Place::Left, 36).Keep(phone.currentTime),
                Shape("Lens", 120, 32, kNight, 16).Center(), make::Icon("bolt", 28).At(Place::Right, 36));
  auto navigation =
      make::Row(48)
          .Along(Align::Center)
          .Edge(Place::Bottom, kNavigationBar)
          .Across(Align::Center)
          .With(make::IconButton("PhoneHome", "house", "hud").Keep(phone.osNavigationHome),
                ByMenuKey(make::IconButton("PhoneOff", "close", "hud")).Keep(phone.osNavigationOff));
  auto glass = Shape("Glass", 0, 0, Color::Hex(0x182747), 44)
                   .Fill(kBezel)
                   .With(HomePage(phone), VehiclesPage(phone), AmmoPage(phone), status, navigation);
  // It leaves the right thumb's controls, the weapon and its own button free.
  constexpr float kFromTheRight = ScreenPlan::kThumbWidth + 44;
  return Shape("Device", kWidth, kHeight, kNight, 56)
      .At(Place::RightBottom, kFromTheRight, 16)
      .Component<core::KeepsMessagesLeft>(true)
      .Component<LooksForOrders>(std::ref(phone))
      .With(glass)
      .Do([](Node& node) {
        Image& body = node.Require<Image>();
        body.blocksTouches = true;
        body.border = 3;
        body.borderColor = Color::Hex(0x8492B0);
        body.shadow = 24;
      });
}

// --- the camera ---

make::Element Viewfinder() {
  auto corners = make::Layer("Viewfinder").Fill({200, 120, 200, 120});
  for (Place corner : {Place::LeftTop, Place::RightTop, Place::LeftBottom, Place::RightBottom}) {
    corners.With(Shape("Across", 96, 8, Color(), 4).At(corner), Shape("Down", 8, 96, Color(), 4).At(corner));
  }
  return corners;
}

make::Element CameraPage(PhoneScreen& phone) {
  auto shutter = core::WithKey(make::IconButton("Shutter", "camera", "primary"), "AcceptCall")
                     .Size(144, 144)
                     .At(Place::Right, ScreenPlan::kMargin);
  auto zoom = pieces::Plate("Zoom", "pill")
                  .Pad({24, 0})
                  .At(Place::Bottom, 0, ScreenPlan::kMargin)
                  .With(make::Row().With(make::Icon("minus", 32),
                                         make::Slider("ZoomSlider").Width(440).Keep(phone.appCameraZoom),
                                         make::Icon("plus", 32)));
  return make::Layer("CameraPage")
      .With(Viewfinder(), zoom, shutter.Keep(phone.appCameraPhoto),
            make::IconButton("Flip", "reload", "hud")
                .At(Place::Right, ScreenPlan::kMargin + 24, 176)
                .Keep(phone.appCameraToggleMode),
            ScreenPlan::kPause(
                ByMenuKey(make::IconButton("CloseCamera", "close", "danger")).Keep(phone.appCameraClose)));
}

make::Element SharePage(PhoneScreen& phone) {
  auto print = Shape("Print", 1168, 672, Color(), 12)
                   .Center(0, 72)
                   .With(Shape("Mount", 0, 0, kNight, 0).Fill(16),
                         make::Picture("Photo", 0, 0).Fill(16).Keep(phone.appShareImage));
  auto choices = make::Row(32)
                     .At(Place::Bottom, 0, 88)
                     .With(ByMenuKey(pieces::WordButton("ShareBack", WordIDs::app_back, "normal", "back"))
                               .Keep(phone.appShareBack),
                           core::WithKey(pieces::WordButton("Share", WordIDs::app_share, "primary", "share"),
                                         "AcceptCall")
                               .Keep(phone.appShareSend));
  return make::Layer("SharePage").With(make::Shade(), print, choices);
}

}  // namespace

PhoneScreen& PhoneScreen::Build(Node& node) {
  auto& self = node.AddComponent<PhoneScreen>();
  make::Screen("PhoneCanvas", core::CanvasOrder::kPhone)
      .With(make::Layer("Pages")
                .Component<core::FreesCursor>()
                .Keep(self._pages)
                .With(Device(self), CameraPage(self), SharePage(self)))
      .Build(node);

  auto group = [&](std::initializer_list<const char*> names) {
    core::ElementsState state;
    for (const char* name : names) state.group.push_back(self._pages->FindBelow(name));
    return state;
  };
  self.all = group({"Device", "HomePage", "VehiclesPage", "AmmoPage", "CameraPage", "SharePage"});
  self.smartphoneState = group({"Device", "HomePage"});
  self.myVehiclesState = group({"Device", "VehiclesPage"});
  self.ammoState = group({"Device", "AmmoPage"});
  self.cameraState = group({"CameraPage"});
  self.shareState = group({"SharePage"});

  self.showPhone = shows::InPauseToo(shows::SlideIn(*self._pages, {0, -kHeight}));
  self.hidePhone = shows::InPauseToo(shows::SlideOut(*self._pages, {0, -kHeight}));
  self.hidePhone->Events().onComplete.Add(&self, [&self] { self._pages->SetActive(false); });
  auto sound = [&](const char* key) -> engine::FeedbackPlayer& {
    return node.AddComponent<engine::FeedbackPlayer>(std::string(key));
  };
  self.clickFeedbacks = sound("ui/phone_choice");
  self.shutterFeedbacks = sound("ui/shutter");
  self._raiseFeedbacks = sound("ui/phone_up");
  self._lowerFeedbacks = sound("ui/phone_down");
  self.SetRaised(false);
  return self;
}

}  // namespace ui
