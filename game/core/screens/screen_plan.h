#pragma once
// Where things go on the screen, so that features which never meet do not cover each other. Units: the screen
// is 1080 high (960 on a long phone) and at least 1440 wide.
//
//   radar             advert, stars        coins   money   pause
//   health, air       arrest, escape               tokens
//   nearest sight     one message at a time        held    phone
//   mission           stunts                       item
//   quick messages                                 features
//                                                  who calls
//                     (the middle stays free)
//   left thumb        dialogue     menus   right thumb
//                     vehicle's gauges
//
//   make::Screen("Wanted", CanvasOrder::kDisplay).With(ScreenPlan::kStars(make::Row().With(...)))

#include "engine/ui/make.h"
#include "game/core/screens/advert_room.h"

namespace core {

// Higher ones lie on top.
struct CanvasOrder {
  static constexpr int kControls = 0;
  static constexpr int kDisplay = 10;
  static constexpr int kStrip = 15;  // of adverts
  static constexpr int kMenus = 20;
  static constexpr int kPhone = 30;
  static constexpr int kDialogue = 40;
  static constexpr int kEffects = 50;
  static constexpr int kRespawn = 60;  // and the ways out of prison and hospital
  static constexpr int kWindows = 100;
  static constexpr int kToasts = 300;  // and the window for received things
  static constexpr int kWipe = 400;
  static constexpr int kSettings = 500;
  static constexpr int kDialogs = 600;
  static constexpr int kAdverts = 700;
  static constexpr int kLoader = 1000;
};

// A side or corner of the screen, and the way inwards from it.
struct ScreenSpot {
  engine::Place place;
  float x, y;
  engine::make::Element operator()(engine::make::Element element) const {
    if (place == engine::Place::Top) element.Component<AdvertRoom>();
    return element.At(place, x, y);
  }
};

struct ScreenPlan {
  using Place = engine::Place;
  static constexpr float kMargin = 32;
  static constexpr float kTouchSize = 96;  // the least height of what is pressed
  static constexpr float kRadarSize = 272;
  // Of the lower corners; what lies between them keeps clear of both. The mission is as wide as the left one.
  static constexpr float kThumbWidth = 400, kRightThumbWidth = 516;

  // One column: radar, health, air, the nearest sight, the mission. GamePlayScreen has a slot for each.
  // Quick messages gather below its end.
  static constexpr ScreenSpot kStatus{Place::LeftTop, kMargin, kMargin};

  static constexpr ScreenSpot kStars{Place::Top, 0, 24};
  static constexpr ScreenSpot kToasts{Place::Top, 0, 176};  // and all other messages: see top_message.h
  static constexpr ScreenSpot kStunts{Place::Top, 0, 432};

  static constexpr ScreenSpot kPause{Place::RightTop, kMargin, kMargin};
  static constexpr ScreenSpot kBalances{Place::RightTop, 152, 24};
  static constexpr ScreenSpot kHeldItem{Place::RightTop, 152, 152};  // at most 300 wide
  static constexpr ScreenSpot kPhoneButton{Place::RightTop, kMargin, 144};
  static constexpr ScreenSpot kWayOut{Place::RightTop, kMargin - 8, 152};  // of a vehicle
  static constexpr ScreenSpot kJumpOut{Place::RightTop, 160, 160};
  static constexpr ScreenSpot kSkinCoins{Place::RightTop, 380, 24};
  static constexpr ScreenSpot kFeatureButtons{Place::RightTop, kMargin, 284};  // one row
  static constexpr ScreenSpot kHelp{Place::RightTop, 492, 24};
  static constexpr ScreenSpot kHelpOnNarrowScreen{Place::RightTop, 484, 176};
  static constexpr ScreenSpot kCaller{Place::RightTop, kMargin, 392};
  static constexpr ScreenSpot kCallerBesideRow{Place::RightTop, 516, 276};  // on a long phone, which is low

  // What he is asked at the wheel, where the thumb of the pedals reaches it: on the features, which sleep then.
  static constexpr ScreenSpot kRepair{Place::RightTop, kMargin, 272};

  static constexpr ScreenSpot kMenu{Place::RightBottom, kRightThumbWidth,
                                    104};  // beside the thumb that presses
  static constexpr ScreenSpot kDialogue{Place::Bottom, 0, 104};
  static constexpr ScreenSpot kVehicleGauges{Place::Bottom, 0, kMargin};
};

}  // namespace core
