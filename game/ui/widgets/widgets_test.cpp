/*
 * Tests the widgets and the world stickers as a player meets them, through frames, fingers, keys
 * and the clock. Most cases build an element or a template, let the engine run for a while and
 * then look at the public state. WidgetTest supplies the engine and a finger; the amount text uses
 * the inventory fixture instead, because it needs a machine and money.
 */
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/ui.h"
#include "game/core/assets/instantiate.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/palette.h"
#include "game/state/inventory/inventory_fixture.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/ui/widgets/amount_text_observers.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/widgets/buttons.h"
#include "game/ui/widgets/fitters.h"
#include "game/ui/widgets/plates.h"
#include "game/ui/widgets/uni_list_view.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/ui/world/message_bubble.h"
#include "game/ui/world/world_health_bar_view.h"

namespace ui {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Ref;

class WidgetTest : public testing::Test {
 protected:
  // The element is wrapped in a screen, and Child(0) hands back the element's own node rather than
  // the screen's.
  Node& Put(const make::Element& element) { return make::Screen("Test").With(element).Build().Child(0); }
  template <class T>
  T& FromTemplate(const char* key) {
    // The template is dereferenced without a check, so the key has to exist in the content.
    return core::Instantiate<T>(*engine::TheContent().Find<engine::Template>(key));
  }
  // The engine has to be declared before the finger: members are built in this order, and the
  // finger is given the engine.
  engine::test::TestEngine engine;
  engine::test::Finger finger{engine};
};

TEST_F(WidgetTest, ABarGlidesToTheFirstValueAndThenJumpsToTheLatest) {
  auto& bar = Put(make::Bar("Bar").Component<AnimatedSlider>(1.0f)).Require<AnimatedSlider>();
  bar.SetValue(0.5f);
  // The second value arrives during the one-second glide to 0.5. After half a second the bar is
  // still on its first way, at 0.25; after 1.1 seconds it shows the latest value, with 7 limited
  // to 1.
  bar.SetValue(7);
  engine.Seconds(0.5);
  EXPECT_NEAR(bar.Value(), 0.25f, 0.02f);
  engine.Seconds(0.6);
  EXPECT_EQ(bar.Value(), 1);
}

TEST_F(WidgetTest, ABarThatWasSwitchedOffInAGlideMovesAgain) {
  auto& bar = Put(make::Bar("Bar").Component<AnimatedSlider>()).Require<AnimatedSlider>();
  bar.SetValue(0.8f);
  engine.Frames(1);
  bar.GetNode().SetActive(false);
  // Switching off in mid-glide must leave the bar at its goal, not at the point it had reached
  // after one frame.
  EXPECT_EQ(bar.Value(), 0.8f);
  bar.GetNode().SetActive(true);
  bar.SetValue(0.2f);
  engine.Seconds(0.2);
  EXPECT_FLOAT_EQ(bar.Value(), 0.2f);
}

TEST_F(WidgetTest, AHoldButtonLetsGoWhenTheFingerSlidesOff) {
  auto& hold =
      Put(make::Panel("Hold").Size(100, 100).Center().Component<UIHoldButton>()).Require<UIHoldButton>();
  finger.Press("Hold");
  EXPECT_TRUE(hold.IsHeld());
  // The slide is twice the panel's width, so the finger ends outside it while still pressed.
  finger.Slide({200, 0});
  EXPECT_FALSE(hold.IsHeld());
}

// Something may pass before what he looks at, and take its button away for some frames.
TEST_F(WidgetTest, AHoldGoesOnWhenItsButtonComesBackUnderTheFingerOrKey) {
  auto& hold =
      Put(make::Panel("Hold").Size(100, 100).Center().Component<UIHoldButton>().Component<core::PressedByKey>(
              std::string("Interact")))
          .Require<UIHoldButton>();
  engine.Frames(2);
  // Takes the button away for five frames, checks that it is not held meanwhile, and tells whether
  // the hold resumes within two frames of its return.
  auto comesBack = [&] {
    hold.GetNode().SetActive(false);
    engine.Frames(5);
    EXPECT_FALSE(hold.IsHeld());
    hold.GetNode().SetActive(true);
    engine.Frames(2);
    return hold.IsHeld();
  };
  auto feed = [&](engine::InputEvent::Kind kind) {
    // The key E has to be the one bound to "Interact" for the presses below to reach the button.
    engine::TheInput().Feed({.kind = kind, .key = engine::Key::E});
    engine.Frames(1);
  };
  finger.Press("Hold");
  EXPECT_TRUE(comesBack());
  finger.Release();
  EXPECT_FALSE(hold.IsHeld());
  // With the finger lifted, the button's return must not revive the earlier hold. The key is put
  // through the same steps below.
  EXPECT_FALSE(comesBack());
  feed(engine::InputEvent::Kind::KeyDown);
  EXPECT_TRUE(hold.IsHeld());
  EXPECT_TRUE(comesBack());
  feed(engine::InputEvent::Kind::KeyUp);
  EXPECT_FALSE(hold.IsHeld());
  EXPECT_FALSE(comesBack());
}

TEST_F(WidgetTest, AHoldButtonIsHeldByTheMouseAsWell) {
  using Kind = engine::InputEvent::Kind;
  auto& hold =
      Put(make::Panel("Hold").Size(100, 100).Center().Component<UIHoldButton>()).Require<UIHoldButton>();
  const engine::Vec2 at = engine::TheUi().TapPoint("Hold");
  engine::TheInput().Feed({.kind = Kind::MouseMove, .position = at});
  engine.Frames(2);
  // A press of the mouse is fed twice, as a key and as a touch by the mouse's own finger, and the
  // two together must leave the button held.
  engine::TheInput().Feed({.kind = Kind::KeyDown, .key = engine::Key::MouseLeft});
  engine::TheInput().Feed({.kind = Kind::TouchDown, .finger = engine::InputEvent::kMouse, .position = at});
  engine.Frames(5);
  EXPECT_TRUE(hold.IsHeld());
}

TEST_F(WidgetTest, ACooldownLocksItsButtonOnGameTime) {
  Node& node = Put(make::Button("Fire", "").With(make::Picture("Overlay", 10, 10)));
  auto& button = node.Require<engine::Button>();
  auto& overlay = node.Find("Overlay")->Require<engine::Image>();
  node.AddComponent<UIButtonCooldown>(button, overlay).SetCooldown(2);
  engine.Seconds(1);
  // One of the two seconds has passed. Three more with time stopped must change nothing, so half
  // of the overlay remains; another 1.1 seconds then end the lock.
  engine::TheClock().SetTimeScale(0);
  engine.Seconds(3);
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_NEAR(overlay.fill, 0.5f, 0.02f);
  engine::TheClock().SetTimeScale(1);
  engine.Seconds(1.1);
  EXPECT_TRUE(button.IsInteractable());

  // This component starts its cooldown from the tap itself. Switching the node off and on must
  // free the button long before the five seconds are over.
  node.AddComponent<CooldownButton>(button, overlay, 5.0f, true);
  finger.Tap("Fire");
  EXPECT_FALSE(button.IsInteractable());
  node.SetActive(false);
  node.SetActive(true);
  EXPECT_TRUE(button.IsInteractable());
}

TEST_F(WidgetTest, OnlyTheInsideOfAnOutlineIsTouched) {
  // The long side runs from (100, -100) to (-100, 100) through the middle, so (-50, -50) lies
  // inside and (50, 50) beyond it, though both are within the box.
  std::vector<engine::Vec2> triangle = {{-100, -100}, {100, -100}, {-100, 100}};
  auto& box = Put(make::Panel("Slice").Size(200, 200).Center().Component<Collider2DRaycastFilter>(triangle))
                  .Require<engine::Box>();
  EXPECT_EQ(engine::TheUi().BoxAt(box.ToScreen({-50, -50})), &box);
  EXPECT_EQ(engine::TheUi().BoxAt(box.ToScreen({50, 50})), nullptr);
}

TEST_F(WidgetTest, ARingTurnsFromRedThroughYellowToGreen) {
  auto& ring = Put(make::Picture("Ring", 10, 10)).Require<engine::Image>();
  auto& view = ring.GetNode().AddComponent<RadialProgressView>(ring);
  for (auto [progress, color] :
       {std::pair(-1.0f, engine::Color(1, 0, 0)), {0.5f, {1, 1, 0}}, {2.0f, {0, 1, 0}}}) {
    view.SetProgress(progress);
    EXPECT_EQ(ring.color, color) << progress;
  }
}

TEST_F(WidgetTest, APanelKeepsClearOfANotch) {
  auto& panel = Put(make::Layer().Component<SafeAreaFitter>()).Require<engine::Box>();
  // The canvas's own safe area is off, so that the fitter alone has to keep the panel clear.
  panel.GetCanvas()->safeArea = false;
  engine::TheUi().SetInsets(80, 20);
  engine.Frames(1);
  EXPECT_NEAR(panel.ScreenRect().x, 80, 0.1f);
  // The right inset of 20 is taken from a screen 1280 units wide.
  EXPECT_NEAR(panel.ScreenRect().Right(), 1260, 0.1f);
}

TEST_F(WidgetTest, AListMakesAnItemForEachModel) {
  struct Row : engine::Component, IListItemView<int> {
    void Init(int model) override { shown = model; }
    int shown = 0;
  };
  auto& list =
      Put(make::Column().Component<UniListView>(make::Text("").Component<Row>())).Require<UniListView>();
  // The empty sign is made outside the list, because Clear destroys the list's children.
  list.emptyMock = Node::Create("Empty");
  // The second Init clears the first list, and this Ref must then read as empty.
  Ref<Node> old = list.Init(std::vector{1})[0];
  // Row takes no context, so the lookup with the text's type finds nothing and Add falls back to
  // the view with a model alone.
  auto items = list.Init(std::vector{4, 5}, "a context that the rows do not want");
  engine.Frames(1);
  EXPECT_FALSE(old);
  EXPECT_FALSE(list.emptyMock->IsActive());
  EXPECT_EQ(list.GetModel<int>(*items[1]), 5);
  // The cast from std::any needs the exact type, so a stored int is not found as a float.
  EXPECT_THROW(list.GetModel<float>(*items[1]), engine::InvalidOperation);
  list.Remove(4);
  ASSERT_EQ(list.GetList<Row>().size(), 1u);
  EXPECT_EQ(list.GetList<Row>()[0]->shown, 5);
  list.Clear();
  EXPECT_TRUE(list.emptyMock->IsActive());
}

TEST_F(WidgetTest, AWorldBarShowsAfterAHitAndItsChipTrails) {
  auto& bar = FromTemplate<WorldHealthBarView>("ui/world_health_bar");
  bar.Setup(Node::Create("Guard"), 2, 300);
  engine.Seconds(1);
  EXPECT_EQ(bar.ticks->ChildCount(), 2);
  EXPECT_FALSE(bar.canvas->IsEnabled());
  bar.SetHealth(0.5f, true);
  // The bar is fully visible soon after the hit while its chip still stands at the old health. The
  // chip has reached 0.5 by 1.3 seconds, and the canvas is off again by 3.4.
  engine.Seconds(0.3);
  EXPECT_EQ(bar.group->alpha, 1);
  EXPECT_EQ(bar.chip->AnchorMax().x, 1);
  engine.Seconds(1);
  EXPECT_EQ(bar.chip->AnchorMax().x, 0.5f);
  engine.Seconds(2.1);
  EXPECT_FALSE(bar.canvas->IsEnabled());
}

TEST_F(WidgetTest, ABubbleGoesWithItsTimeOrItsSpeaker) {
  auto& bubble = FromTemplate<MessageBubble>("ui/message_bubble");
  Node& speaker = Node::Create("Speaker");
  bubble.Show(&speaker, 1);
  engine.Seconds(0.9);
  EXPECT_TRUE(bubble.IsShown());
  engine.Seconds(0.2);
  EXPECT_FALSE(bubble.IsShown());
  // Nine seconds are far more than the test runs, so the speaker's switching off must be what ends
  // the bubble.
  bubble.Show(&speaker, 9);
  speaker.SetActive(false);
  engine.Frames(1);
  EXPECT_FALSE(bubble.IsShown());
}

TEST_F(WidgetTest, ABubbleIsReadFromWhereverThePictureIsTaken) {
  auto& bubble = FromTemplate<MessageBubble>("ui/message_bubble");
  Node &speaker = Node::Create("Speaker"), &eye = Node::Create("Eye");
  eye.tag = "MainCamera";
  eye.AddComponent<engine::Camera>();
  bubble.Show(&speaker, 9);
  for (float z : {-5.0f, 5.0f}) {
    eye.SetPosition({0, 0, z});
    engine.Frames(1);
    // The speaker stands at the origin and the eye at z of -5 or 5. Above 4.5, the product means
    // that the forward axis points towards the eye on either side, by more than 0.9.
    EXPECT_GT(bubble.sticker->GetNode().Forward().z * z, 4.5f);
  }
}

TEST_F(WidgetTest, WhatSomebodySaysStepsAsideWhereTheDisplayWouldCoverIt) {
  namespace make = engine::make;
  Node &speaker = Node::Create("Speaker"), &eye = Node::Create("Eye"), &sign = Node::Create("Sign");
  eye.tag = "MainCamera";
  const auto& camera = eye.AddComponent<engine::Camera>();
  Ref<Node> status, text;
  make::Screen("Display", 0)
      .With(make::Picture("Status", 300, 800)
                .At(engine::Place::LeftTop)
                .Component<core::KeepsMarkersOff>()
                .Keep(status))
      .Build(Node::Create("Display"));
  // The sheet has 0.004 metres to a unit, so the text of 200 units is 0.8 metres wide.
  FacingSheet("Sheet", 640, 80, 0.004f).With(make::Picture("Text", 200, 60).Center().Keep(text)).Build(sign);
  auto& sticker = sign.AddComponent<CameraFacedSticker>();
  sticker.text = text->Require<engine::Box>();
  sticker.Initialize(&speaker, 0);
  const engine::Rect covered = status->Require<engine::Box>().ScreenRect();
  const engine::Ray ray = camera.ScreenRay(covered.Center());
  // The speaker goes five metres along the ray through the middle of the status picture, so the
  // sign would lie behind it unless it moved.
  speaker.SetPosition(ray.origin + ray.direction * 5);
  engine.Frames(2);
  // Half the text's width is 0.4 metres, so this is its left edge on the screen, which must clear
  // the picture.
  const engine::Vec3 edge = camera.ToScreen(sign.Position() - eye.Right() * 0.4f);
  EXPECT_GT(edge.x, status->Require<engine::Box>().ScreenRect().Right());
}

using AmountTextTest = state::InventoryFixture;

TEST_F(AmountTextTest, CountsWhileItIsSeenAndJumpsWhileItIsNot) {
  Node& node = make::Text("").Component<ResourceAmountTextObserver>(&money).Build();
  auto& text = node.Require<ResourceAmountTextObserver>();
  // The balance ends at 100 - 105 = -5, which this setting has to permit.
  money.allowBelowZero = true;
  text.Init(machine);
  text.AddListeners();
  machine.ChangeMoneyAmount(100);
  Pass(0.02);
  Pass(0.2);
  // About half of the 100 has been counted at this point; the margin allows for the length of the
  // frames.
  EXPECT_NEAR(std::stoi(text.Label().Text()), 50, 6);
  node.SetActive(false);
  machine.ChangeMoneyAmount(-105);
  Pass(1);
  EXPECT_EQ(text.Label().Text(), "-5");
  EXPECT_EQ(text.Label().color, core::Palette::ResourceNegativeColor);
}

}  // namespace
}  // namespace ui
