/*
 * Checks how Ref follows a Tracked object from creation to destruction, including through a base
 * class that isn't Tracked itself. Further tests cover the identity of copies, the handing out of
 * ObjectId numbers and the thread on which tracked objects may be made.
 */
#include "engine/base/object.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <thread>

#include "engine/base/errors.h"

namespace engine {
namespace {

struct Animal {
  virtual ~Animal() = default;
  virtual int Legs() const = 0;
};
struct Dog : Tracked, Animal {
  int Legs() const override { return 4; }
};

TEST(RefTest, ReadsAsEmptyAliveOrDestroyed) {
  auto dog = std::make_unique<Dog>();
  Ref<Dog> empty, ref(dog.get());
  // Animal isn't Tracked, yet a Ref made from a bare Animal* must equal the one converted from
  // Ref<Dog>.
  Ref<Animal> animal(ref), direct(static_cast<Animal*>(dog.get()));
  EXPECT_TRUE(empty.IsEmpty());
  EXPECT_FALSE(empty.IsAlive());
  EXPECT_TRUE(ref.IsAlive());
  EXPECT_EQ(animal->Legs(), 4);
  EXPECT_EQ(direct, animal);
  dog.reset();
  Dog next;  // may well get the old place
  for (const Ref<Animal>& gone : {animal, direct, Ref<Animal>(ref)}) {
    EXPECT_FALSE(gone.IsEmpty());
    EXPECT_FALSE(gone.IsAlive());
    EXPECT_EQ(gone.Get(), nullptr);
    EXPECT_THROW(gone->Legs(), NullReference);
  }
  EXPECT_THROW(*empty, NullReference);
  EXPECT_FALSE(ref == Ref<Dog>(next));
  EXPECT_NE(Ref<Dog>(next).Life(), ref.Life());
}

TEST(RefTest, ACopyIsAnotherThing) {
  std::optional<Dog> dog(std::in_place);
  Dog copy = *dog;
  Ref<Dog> first(&*dog), second(copy);
  EXPECT_NE(dog->ObjectId(), copy.ObjectId());
  // Assigning over an object doesn't end its life, so `second` stays alive.
  copy = *dog;
  dog.reset();
  EXPECT_FALSE(first.IsAlive());
  EXPECT_TRUE(second.IsAlive());
}

TEST(RefTest, OnlyWhoIsAskedForItTakesANumber) {
  // The middle dog is never asked, so `second` gets number + 1 and not number + 2.
  Dog first, seenOnlyInPictures, second;
  const int number = first.ObjectId();
  EXPECT_EQ(second.ObjectId(), number + 1);
  EXPECT_EQ(first.ObjectId(), number);
}

TEST(ObjectDeathTest, AWorkerMayNotMakeATrackedObject) {
  struct Thing : Tracked {};
  Thing onTheMainThread;
  // This style runs the test anew in a child process, as suits a death test that starts threads.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_DEATH(std::thread([] { Thing onAWorker; }).join(), "another thread");
}

}  // namespace
}  // namespace engine
