#pragma once
// The walker in the pizzeria. He too knows nothing but his fingers. Each errand returns false when it does not come
// off in time.
//
//   Cook cook(game);
//   cook.PutAtTheDoor();
//   ASSERT_TRUE(cook.BeginWork() && cook.MakePizza());
//   game.Tap("Continue");

#include "game/minigames/states/kitchen_state.h"
#include "game/testing/shooter.h"

namespace minigames {
class KitchenIngredientData;
}

namespace game::test {

class Cook : public Shooter, engine::Tracked {
 public:
  explicit Cook(engine::test::GameRun& game);

  minigames::KitchenState& Job() const;
  engine::Node& Item(const minigames::KitchenIngredientData& ingredient) const;

  void PutAtTheDoor();  // without fingers
  bool BeginWork();     // from the door, until he stands in the kitchen
  bool MakePizza();     // the present order or the next, until it is served
  bool WalkOut();       // to the pavement

  // --- the steps of a pizza ---
  bool AwaitOrder();
  bool Bring(const minigames::KitchenIngredientData& ingredient);  // and holds it over the table
  bool Assemble();
  bool PutIntoOven();
  bool TakeOutAt(float readiness, bool stepsBack = true);
  bool Pack();
  bool Serve();

 private:
  bool GoTo(const char* place);
  bool Take(engine::Node& item);
  bool HoldOut(const char* place);  // goes there, and looks at what stands before it
  bool Until(const std::function<bool()>& happened, double seconds = 3);

  engine::test::GameRun& _run;
  float _readiness = 0;  // as the gauge shows it
  int _ingredientsOn = 0;
};

}  // namespace game::test
