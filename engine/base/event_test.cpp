#include "engine/base/event.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/base/errors.h"
#include "engine/testing/expect_log.h"

namespace engine {
namespace {

struct Screen : Tracked {
  explicit Screen(std::string* said, char name = '?') : said(said), name(name) {}
  void Hear(int value) { *said += name + std::to_string(value); }
  void HearToo(int value) { *said += name + ("+" + std::to_string(value)); }
  std::string* said;
  char name;
};

TEST(EventTest, CallsInOrderAndTakesOutTheLastOfTwo) {
  std::string said;
  Screen a(&said, 'a'), b(&said, 'b');
  Event<int> event;
  Channel<int> channel;
  for (Event<int>* each : {&event, static_cast<Event<int>*>(&channel)}) {
    each->Add(&a, &Screen::Hear);
    each->Add(&b, &Screen::Hear);
    each->Add(&a, &Screen::HearToo);
    each->Add(&a, &Screen::Hear);
  }
  event(1);
  EXPECT_EQ(said, "a1b1a+1a1");
  said.clear();
  event.Remove(&a, &Screen::Hear);
  event.Remove(&b, &Screen::HearToo);  // never there
  event(2);
  EXPECT_EQ(said, "a2b2a+2");
  said.clear();
  channel.Remove(&a, &Screen::Hear);  // a channel takes out all
  channel(3);
  EXPECT_EQ(said, "b3a+3");
}

TEST(EventTest, ARaiseCallsThoseWhoWereThereWhenItBegan) {
  std::string said;
  Screen a(&said, 'a'), b(&said, 'b');
  auto dying = std::make_unique<Screen>(&said, 'd');
  Event<int> event;
  event.Add([&](int) {
    event.Remove(&a, &Screen::Hear);
    event.Add(&b, &Screen::Hear);
    dying.reset();
  });
  event.Add(&a, &Screen::Hear);
  event.Add(dying.get(), &Screen::Hear);
  event(1);
  EXPECT_EQ(said, "a1");  // the removed one still, the added one not yet, the dead one never
  event(2);
  EXPECT_EQ(said, "a1b2");
  EXPECT_EQ(event.Count(), 3);  // b twice, and the callback
}

TEST(EventTest, AnErrorStopsTheRaiseAndReachesTheRaiser) {
  std::string said;
  Screen a(&said, 'a');
  Event<int> event;
  int number = event.Add([](int) { throw InvalidOperation("no"); });
  event.Add(&a, &Screen::Hear);
  EXPECT_THROW(event(1), InvalidOperation);
  EXPECT_EQ(said, "");
  event.Remove(number);
  event(2);
  EXPECT_EQ(said, "a2");
}

TEST(EventTest, TellsOfAnOwnerWhoNeverLeaves) {
  std::string said;
  Screen opened(&said, 'a'), guest(&said, 'b');
  Event<int> event;
  for (int visit = 0; visit < 40; ++visit) {
    event.Add(&guest, &Screen::Hear);
    event.Remove(&guest, &Screen::Hear);
    if (visit == 20) test::ExpectLog("subscribes again and again");
    event.Add(&opened, &Screen::Hear);
  }
}

TEST(EventTest, MayEndInItsOwnRaise) {
  std::string said;
  Screen a(&said, 'a');
  auto event = std::make_unique<Event<int>>();
  auto owner = std::make_unique<Screen>(&said);
  event->Add(owner.get(), &Screen::Hear);
  event->Add([&](int) { event.reset(); });
  event->Add(&a, &Screen::Hear);
  owner.reset();
  (*event)(1);
  EXPECT_EQ(said, "a1");
}

}  // namespace
}  // namespace engine
