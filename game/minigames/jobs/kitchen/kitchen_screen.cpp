// The cook's display: the order, its recipe, the oven's gauge, and the time that he may still stay outside.

#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/jobs/kitchen/kitchen_handler.h"
#include "game/minigames/jobs/kitchen/kitchen_widgets.h"
#include "game/minigames/jobs/screens/job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

namespace make = engine::make;
using core::Ln;
using core::ScreenPlan;
using core::WordIDs;

// Shows the cook his order card, the recipe, the oven's gauge and the warning about time outside.
// Build makes the elements hidden, Init takes the kitchen's state and the map, and AddListeners
// ties the state's events to the handlers below, so Init has to come before AddListeners. The
// recipe and the gauge are not switched by the handlers themselves: these call ShowTools, which
// reads the state anew and decides about both. The warning goes its own way, from OnLeaveRoom to
// OnEnterRoom or the end of the job.
class KitchenScreen final : public JobScreen {
 public:
  void Build() {
    // Keep on the plan stores the popup's node, while Keep in BuildDisplay stores the component
    // inside it: one is for showing and hiding, the other for filling in.
    auto recipe = ScreenPlan::kVehicleGauges(KitchenRecipe::Make()).Hidden().Keep(_recipe.node);
    auto cooking = ScreenPlan::kVehicleGauges(KitchenCookingSlider::Make()).Hidden().Keep(_cooking.node);
    BuildDisplay(LevelType::Kitchen, ui::RibbonColors::kDanger,
                 {recipe.Keep(_recipeView), cooking.Keep(_cookingView), LeaveWarning()});
    _orderSound = AddSound("jobs/order");
  }

  // AddListeners dereferences the pointers that are set here. The gauge takes its cooking info
  // from the KitchenHandler, so that handler must already be in the game.
  void Init(scene::GamePlayHandler& game) {
    JobScreen::Init(game, core::MiniGameType::Kitchen);
    _kitchen = &game.MiniGameMachine->KitchenState;
    _map = game.MiniMapModule;
    _cookingView->Init(game.Find<KitchenHandler>()->GetCookingInfo());
  }

  void AddListeners() {
    Follow(*_kitchen);
    _listening.Add(_kitchen->OnEnterOrderEvent, this, &KitchenScreen::OnEnterOrder);
    _listening.Add(_kitchen->OnConstructionIngredientCompleteEvent, this,
                   &KitchenScreen::OnConstructionIngredientComplete);
    _listening.Add(_kitchen->OnExitConstructionEvent, this, &KitchenScreen::OnExitConstruction);
    _listening.Add(_kitchen->OnEnterCookingEvent, this, &KitchenScreen::OnEnterCooking);
    _listening.Add(_kitchen->OnCookingStateUpdatedEvent, this, &KitchenScreen::OnCookingStateUpdated);
    _listening.Add(_kitchen->OnExitCookingEvent, this, &KitchenScreen::OnExitCooking);
    _listening.Add(_kitchen->OnLeaveRoomEvent, this, &KitchenScreen::OnLeaveRoom);
    _listening.Add(_kitchen->OnLeavePercentUpdatedEvent, this, &KitchenScreen::OnLeavePercentUpdated);
    _listening.Add(_kitchen->OnEnterRoomEvent, this, &KitchenScreen::OnEnterRoom);
    // The job can end while he is still outside, so the warning is hidden here as well as on his
    // return.
    _listening.Add(_kitchen->OnExitStateEvent, &_leave, &Popup::Hide);
    // Opening and closing share one handler because ShowTools asks the map itself whether it fills
    // the screen.
    _listening.Add(_map->OnMapOpenedEvent, this, &KitchenScreen::ShowTools);
    _listening.Add(_map->OnMapClosedEvent, this, &KitchenScreen::ShowTools);
  }

 private:
  make::Element LeaveWarning() {
    constexpr float kGlidesPerSecond = 4;
    auto bar =
        make::Bar("TimeOutside", "danger").Size(520, 24).Component<ui::AnimatedSlider>(kGlidesPerSecond);
    auto words = core::pieces::Word(WordIDs::kitchen_come_back, "heading").Align(engine::Place::Center);
    return ScreenPlan::kStunts(core::pieces::Plate("LeaveKitchen", "message"))
        .Pad({28, 16, 28, 24})
        .With(words, bar.Keep(_leaveSliderView))
        .Hidden()
        .Keep(_leave.node);
  }

  // The three popups start out of sight at once, after the base class has prepared its own
  // elements.
  void PrepareElements() override {
    JobScreen::PrepareElements();
    for (Popup* part : {&_recipe, &_cooking, &_leave}) part->HideAtOnce();
  }

  // The recipe is filled in before ShowTools can reveal it, so the last order's marks are not
  // seen. The card goes away by itself after kCardTime, while the recipe stays until the state
  // changes.
  void OnEnterOrder(const KitchenOrderPtr& order) {
    std::string wish = Ln::Get(WordIDs::want_pizza, Ln::Get(order->Recipe->title));
    FillCard(Ln::Get(WordIDs::new_order), wish + ". " + order->Difficulty->GetTitle(), *order);
    _recipeView->Init(*order->Recipe);
    ShowTools();
    _card.ShowFor(kCardTime);
    _orderSound->PlayFeedbacks();
  }

  // The index is the ingredient's place in the recipe's list, so it fits the rows that Init made
  // from the same recipe.
  void OnConstructionIngredientComplete(int index) { _recipeView->Complete(index); }
  void OnExitConstruction() { ShowTools(); }

  // The gauge is reset before it is shown, or it would open with the last pizza's reading.
  void OnEnterCooking() {
    _cookingView->ResetSlider();
    ShowTools();
  }
  void OnCookingStateUpdated(const KitchenCookingState& cooking) {
    _cookingView->UpdateSlider(cooking.Title, cooking.Progress);
  }
  void OnExitCooking() { ShowTools(); }

  // Only where he can cook: in the street they would lie on a car's buttons.
  void ShowTools() {
    // Both conditions count for both tools: a full-screen map hides them in the room too.
    const bool canCook = !_kitchen->IsOutOfRoom() && !_map->IsFullScreen();
    // IsOrder alone does not mean that ingredients are going on, so the later stages are ruled out
    // one by one. While he cooks in the room with the map closed, isTopping is false and the gauge
    // shows; while he packs, both tools are hidden.
    const bool isTopping =
        _kitchen->IsOrder() && !_kitchen->IsCooking() && !_kitchen->IsPacking() && !_kitchen->IsDelivery();
    auto show = [](Popup& part, bool isDue) { isDue ? part.Show() : part.Hide(); };
    show(_recipe, canCook && isTopping);
    show(_cooking, canCook && _kitchen->IsCooking());
  }

  // The bar is set to full before the warning appears, so it does not open with what was left from
  // the last time outside.
  void OnLeaveRoom() {
    _leaveSliderView->InitValue(1);
    _leave.Show();
    ShowTools();
  }
  // The event counts up the share of the time that is used, and the bar shows what is left: 0.25
  // used puts it at 0.75.
  void OnLeavePercentUpdated(float percent) { _leaveSliderView->SetValue(1 - percent); }
  void OnEnterRoom() {
    _leave.Hide();
    ShowTools();
  }

  // Both pointers are null until Init has run, and the screen does not own what they point to.
  KitchenState* _kitchen = nullptr;
  map::MiniMapModule* _map = nullptr;
  engine::Ref<KitchenRecipe> _recipeView;
  engine::Ref<KitchenCookingSlider> _cookingView;
  engine::Ref<ui::AnimatedSlider> _leaveSliderView;
  engine::Ref<engine::FeedbackPlayer> _orderSound;
  Popup _recipe, _cooking, _leave;
};

// Adds the screen's node to the scene under the name that the row below uses too. The two names
// must stay the same.
const scene::ScenePart part("KitchenScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "KitchenScreen").AddComponent<KitchenScreen>().Build();
});
// Connects the screen to the game: the callback hands the game's handler to Init.
const scene::GameScreen<KitchenScreen> row("KitchenScreen",
                                           [](auto& game, KitchenScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
