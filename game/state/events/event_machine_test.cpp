#include "game/state/events/event_machine.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_payloads.h"
#include "game/state/events/events_settings.h"
#include "game/state/storage/fixture.h"

namespace state {
namespace {

using testing::ElementsAre;

// With the settings that ship.
class EventMachineTest : public StateFixture {
 protected:
  EventMachine _hub{*engine::TheContent().Find<EventsSettings>("events/settings")};
};

struct Listener : engine::Tracked {
  void OnText(const std::string& text) { texts.push_back(text); }
  std::vector<std::string> texts;
};

TEST_F(EventMachineTest, AListenerIsCalledOncePerRegistrationUntilItIsRemoved) {
  Listener first, second;
  _hub.OnButtonClicked.Add(&first, &Listener::OnText);
  _hub.OnButtonClicked.Add(&first, &Listener::OnText);
  _hub.OnButtonClicked.Add([&](const std::string&) {
    _hub.OnButtonClicked.Remove(&first, &Listener::OnText);
    _hub.OnButtonClicked.Add(&second, &Listener::OnText);
  });
  _hub.FireButtonClick("vehicle_ejection");
  EXPECT_EQ(first.texts.size(), 2u);
  EXPECT_EQ(second.texts.size(), 0u);
  _hub.FireControlClick("vehicle_ejection");
  EXPECT_EQ(first.texts.size(), 2u);
  EXPECT_THAT(second.texts, ElementsAre("control_vehicle_ejection"));
}

TEST_F(EventMachineTest, RaceFlagsAreSetBeforeTheNews) {
  std::string seen;
  auto note = [&] {
    seen += std::to_string(_hub.IsInRaces()) + std::to_string(_hub.HasPreparedRace()) + " ";
  };
  _hub.OnRacePrepared.Add(note);
  _hub.OnRacesEntered.Add(note);
  _hub.OnRacesExited.Add(note);
  _hub.FireRacePrepared();
  _hub.FireRacesExited();
  _hub.FireRacesEntered();
  _hub.FireRacePrepared();
  _hub.FireRacesExited();
  EXPECT_EQ(seen, "01 00 10 11 00 ");
}

TEST_F(EventMachineTest, NoticesAreTextsThatScenesHearToo) {
  auto* settings = engine::TheContent().Find<EventsSettings>("events/settings");
  Listener code, scene;
  int maps = 0;
  _hub.OnFailNotify.Add(&code, &Listener::OnText);
  settings->onFailNotifyEvent->OnRaised.Add(&scene, &Listener::OnText);
  settings->onMapOpenEvent->OnRaised.Add([&] { ++maps; });
  _hub.FireNotEnoughMoney();
  _hub.FireFailNotify("No.");
  _hub.FireOpenMap();
  EXPECT_THAT(code.texts, ElementsAre(core::Ln::Get(core::WordIDs::shop_not_enough_money), "No."));
  EXPECT_EQ(scene.texts, code.texts);
  EXPECT_EQ(maps, 1);
}

TEST_F(EventMachineTest, EachBubbleHasItsOwnPlaceAndTime) {
  engine::Node &a = engine::Node::Create("a"), &b = engine::Node::Create("b");
  std::vector<MessageBubbleData> bubbles;
  _hub.OnMessageBubble.Add([&](const MessageBubbleData& data) { bubbles.push_back(data); });
  _hub.FireMessageBubble(&a, 1);
  _hub.FireMessageBubble(&b, 2);
  ASSERT_EQ(bubbles.size(), 2u);
  EXPECT_EQ(bubbles[0].Transform, &a);
  EXPECT_EQ(bubbles[1].Transform, &b);
  EXPECT_EQ(bubbles[0].Duration + bubbles[1].Duration, 3);
}

}  // namespace
}  // namespace state
