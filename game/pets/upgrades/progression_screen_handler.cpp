/*
 * Connects the upgrades screen to the running game: it opens on an event of the event machine,
 * puts a step's model on the preview stage, and passes the presenter's events on to its own
 * listeners. Init has to come before AddListeners, which subscribes the entry button only if it is
 * already stored. Show prepares the stage and the model holder before it opens the presenter, and
 * OnClosed takes them down again. In between, TryShow starts loading a model, and FrameCamera
 * places the camera by the looks kept from the last step.
 */
#include "game/pets/upgrades/progression_screen_handler.h"

#include <algorithm>
#include <limits>

#include "engine/render/cameras/camera.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/display_slots.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/pets/mind/pet_controller.h"
#include "game/pets/upgrades/preview.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_presenter.h"
#include "game/pets/upgrades/tokens/token_amount_listener.h"
#include "game/pets/upgrades/upgrade_page_plan.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/preview_showcase_view.h"
#include "game/world/interactables/entries/job_entries.h"

namespace pets {

using engine::Vec3;
using Self = ProgressionScreenHandler;

// The presenter gets *this while the handler is still being built, which works because its
// constructor only stores the reference.
Self::ProgressionScreenHandler(const Links& links)
    : _links(links),
      _screen(std::make_unique<ProgressionScreenPresenter>(links.progression, *this, links.events,
                                                           links.levels)) {}
// Defined here because the header only declares Preview and the presenter, and unique_ptr needs
// the complete types to delete them.
Self::~ProgressionScreenHandler() = default;

// The player is kept by address and must outlive the handler. Both pets and entry may be null:
// TroubleOf then finds nothing, and ShowEntry does nothing.
void Self::Init(player::PlayerHandler& player, const PetController* pets, const ProgressionBindings& bindings,
                engine::Ref<engine::Node> entry) {
  _player = &player;
  _pets = pets;
  _entry = entry;
  _vacancies = bindings.Vacancies;
}

// A red dot on it calls while a started upgrade can be paid.
void Self::ShowEntry() {
  if (!_entry) return;
  _entry->SetActive(_links.levels.FeatureUnlocked(core::ProfileLevelingUnlockableFeature::Progression));
  core::pieces::SetAlert(*_entry, _links.counters.GetCount(TokenAmountListener::CounterId) > 0, {0, 4});
}

void Self::AddListeners() {
  if (_entry) {
    _listening.Add(_entry->Require<engine::Button>().OnClick, [this] {
      // The button fires the shared event instead of calling Show, so a click takes the same way
      // as a request from elsewhere, through the subscription to OnProgressionScreenShown below.
      _links.events.FireProgressionScreenShown({"game_screen", core::ProgressionTypes::Pet});
    });
    _listening.Add(_links.levels.OnFeatureUnlockedEvent, [this](auto) { ShowEntry(); });
    _listening.Add(_links.counters.OnTotalChangedEvent, [this](int) { ShowEntry(); });
    // The two subscriptions above tell of changes only, so the state at the start is set by hand.
    ShowEntry();
  }
  _listening.Add(_links.events.OnProgressionScreenShown, this, &Self::Show);
  _listening.Add(_screen->OnOpenedEvent, [this](const ProgressionScreenData& data) {
    // Set before the event is passed on, so that listeners of OnScreenOpenedEvent already find the
    // flag true.
    _links.progression.IsScreenOpened = true;
    OnScreenOpenedEvent(data);
  });
  _listening.Add(_screen->OnClosedEvent, this, &Self::OnClosed);
  _listening.Add(_screen->OnEarningTypeContinueEvent, this, &Self::OnEarningContinue);
  // The inner lambda refers to the target event itself, a member of this handler, and not to the
  // parameter, so it stays valid after relay returns.
  auto relay = [this](auto& from, auto& to) {
    _listening.Add(from, [&to](auto&&... payload) { to(payload...); });
  };
  relay(_screen->OnEarningTypeSelectedEvent, OnEarningTypeSelectedEvent);
  relay(_screen->OnProgressionTabSelectedEvent, OnProgressionTabSelectedEvent);
  relay(_screen->OnStepUnlockedEvent, OnStepUnlockedEvent);
  relay(_screen->OnConfirmationOpenedEvent, OnConfirmationOpenedEvent);
  relay(_screen->OnConfirmationCanceledEvent, OnConfirmationCanceledEvent);
  relay(_screen->OnConfirmationAcceptedEvent, OnConfirmationAcceptedEvent);
  relay(_screen->OnStepLockedClickEvent, OnStepLockedClickEvent);
  relay(_screen->OnVariantLockedClickEvent, OnVariantLockedClickEvent);
  relay(_screen->OnPurchaseOpenedEvent, OnPurchaseOpenedEvent);
  relay(_screen->OnPurchaseClosedEvent, OnPurchaseClosedEvent);
}

void Self::RemoveListeners() {
  // Closing comes first, while OnClosed is still subscribed. After Clear nothing would reset
  // IsScreenOpened, drop the model or hide the stage.
  _screen->Close(false, true);
  _listening.Clear();
}

bool Self::IsOpened() const { return _screen->IsOpened(); }

// The page itself pauses the player and rests the cameras of the street.
void Self::Show(const ProgressionScreenData& data) {
  // A request while the screen is open is dropped whole, with the tree it asks for. Going on would
  // subscribe FrameCamera again and replace the model in use.
  if (_screen->IsOpened()) return;
  _links.preview.FrameEmptyStage(ui::PreviewViewType::Pedestal, 9, 1);
  _view = _links.preview.View();
  _view->OnUpdateEvent.Add(this, &Self::FrameCamera);
  _previewModel = std::make_unique<Preview>(_view->modelHolder, core::TagsLayers::GetShowcaseLayer());
  _screen->Open(data);
}

void Self::OnClosed(const ProgressionScreenData& data, bool isUserAction, bool isSilent) {
  _links.events.FireProgressionScreenHidden();
  _links.progression.IsScreenOpened = false;
  // The model was made on the view's holder, so it goes before the view is let go and the stage
  // hidden. The handler's own event comes last, when all of this is done.
  _previewModel.reset();
  _view.Clear();
  _links.preview.Hide();
  OnScreenClosedEvent(data, isUserAction, isSilent);
}

// --- the model ---------------------------------------------------------------------------------------------

void Self::TryShow(int stepIndex, const StepData& step, bool isCompleted) {
  // The looks are kept even if there is no preview model to show, since FrameCamera and the end of
  // ShowModel read them from here.
  _looks = step.PreviewStepData;
  if (_previewModel) ShowModel(this, stepIndex, step, isCompleted).Forget();
}

// Static, with the step taken by value, because the load can outlast both the caller's step and
// the handler. After the wait, self and the preview model are therefore tested again, and a closed
// screen ends the task. The pose comes from _looks and not from the step, so when two loads
// overlap, the step asked for last decides it.
engine::Task<> Self::ShowModel(engine::Ref<ProgressionScreenHandler> self, int stepIndex, StepData step,
                               bool isCompleted) {
  co_await self->_previewModel->Update(stepIndex, step, !isCompleted, true);
  engine::Node* model = self && self->_previewModel ? self->_previewModel->GetInstance() : nullptr;
  if (!model) co_return;
  model->SetLocalPose(self->_looks.ModelPositionOffset,
                      engine::Quat::FromEuler(self->_looks.ModelRotationOffset));
  ui::PreviewPage::SetTable(self->_links.preview, core::Rarity::Legendary, UpgradePagePlan::kTaken, model);
  // Frames the new model at once instead of waiting for the next update of the view.
  self->FrameCamera();
}

void Self::FrameCamera() {
  // Updates of the view can arrive before the first model is loaded or after the screen has
  // closed.
  if (!_view || !_previewModel || !_previewModel->GetInstance()) return;
  const engine::Bounds& bounds = _previewModel->GetBounds();
  // A positive distance of the view wins; otherwise the size of the model decides. Extents of (1,
  // 2, 2) have the length 3, so a marginPercent of 1.5 gives 4.5, and a CameraDistanceOffset of
  // -0.5 brings the camera to 4.
  const float fitting =
      _view->distance > 0 ? _view->distance : bounds.Extents().Length() * _view->marginPercent;
  // The offset is given in the holder's space, so it is turned by the holder's rotation before it
  // is added to a point in the world.
  const Vec3 middle = bounds.Center() + _view->modelHolder->Rotation() * _looks.ModelPositionOffset;
  // A lookAt of the view replaces the middle of the model. CameraPositionOffset moves the target,
  // and the place is counted from the target, so the camera shifts without changing its angle.
  const Vec3 target = _view->lookAt.value_or(middle) + _looks.CameraPositionOffset;
  const Vec3 place = target + _view->ViewDirection() * (fitting + _looks.CameraDistanceOffset);
  _view->overlayCamera->GetNode().SetPose(place, engine::Quat::LookRotation(target - place));
}

// The first step with a trouble decides, and the later ones are not asked. For a dead unit the
// advice on reviving replaces the words of that trouble. Without pets, steps or troubles the
// result is empty.
std::string Self::TroubleOf(const std::vector<StepData>& steps) const {
  for (const StepData& step : steps) {
    const core::WordIDs trouble = _pets ? _pets->TroubleOf(step.UnlockedItemObject) : core::kEmptyWord;
    if (trouble != core::kEmptyWord)
      return _pets->IsUnitDead() ? _pets->HowToRevive() : core::Ln::Get(trouble);
  }
  return {};
}

// --- the way to a job --------------------------------------------------------------------------------------

void Self::OnEarningContinue(EarningType type) {
  world::VacanciesInteraction* nearest = nullptr;
  float best = std::numeric_limits<float>::max();
  for (const auto& board : _vacancies) {
    // A board that is gone gets the best distance so far, which is never less than itself, so it
    // is passed over. With boards at 30, gone and 12, best goes from 30 to 12 and the third is
    // chosen.
    const float distance = board ? Vec3::Distance(_player->GetPosition(), board->GetNode().Position()) : best;
    if (distance < best) best = distance, nearest = board.Get();
  }
  if (type == EarningType::Dumpster) OnDumpstersClicked();
  if (nearest && type == EarningType::Taxi) nearest->ShowTaxiNavigation();
  if (nearest && type == EarningType::Police) nearest->ShowPoliceNavigation();
  if (nearest && type == EarningType::Ambulance) nearest->ShowAmbulanceNavigation();
  if (nearest && type == EarningType::Pizzeria) nearest->ShowKitchenNavigation();
  // Raised for each type, even when there is no board to lead to.
  OnEarningTypeContinueEvent(type);
}

static const scene::SceneObject<ProgressionScreenHandler> row(
    "ProgressionScreenHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<ProgressionScreenHandler> {
      // Init dereferences the player handler below, so without one no screen handler is made.
      if (!game.PlayerHandler || !game.UIGameHandler) return nullptr;
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<ProgressionScreenHandler>(ProgressionScreenHandler::Links{
          *services.ProgressionProvider, *services.ProfileLevelingProvider, *game.EventMachine,
          *services.PreviewProvider, *services.CountersProvider});
    },
    [](scene::GamePlayHandler& game, ProgressionScreenHandler& self) {
      auto* display = scene::GameObjects::GetSceneObject<core::DisplaySlots>();
      self.Init(*game.PlayerHandler, game.Find<PetController>(), ProgressionBindings::Find(),
                display ? display->Button("Progression") : nullptr);
    },
    &scene::GamePlayHandler::ProgressionScreenHandler);

}  // namespace pets
