/*
 * Spawns a podium view at each bound place while the state is visible, and gives each view a
 * presenter that loads the dream's model when the observer comes near and drops it when he leaves.
 * SetState stores the newest state before it visits the places, so a spawn still under way starts
 * with the latest one. From then on the view's frame event drives the presenter, and the display's
 * two events bring back the result of a loading.
 */
#include "game/machines/dreams/podium/dream_podiums.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/base/tags_layers.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/dream_machine_settings.h"
#include "game/machines/dreams/podium/dream_display_preview.h"

namespace machines {

using engine::Vec3;

constexpr float kCheckInterval = 0.5f;  // seconds
// With a display distance of 20, say, a model appears at 20 metres and goes only beyond 25, so
// walking to and fro at the edge does not load and drop it each time.
constexpr float kHysteresis = 5;        // metres more, and a model that is shown stays

// --- one podium ------------------------------------------------------------------------------------------------------

class DreamMachinePodiumPresenter : public engine::Tracked {
 public:
  DreamMachinePodiumPresenter(DreamMachineProvider& provider, DreamMachinePodiumView& view,
                              std::function<Vec3()> observer)
      : _provider(provider), _view(view), _observer(std::move(observer)), _display(provider) {
    _view->OnFrameEvent.Add(this, &DreamMachinePodiumPresenter::OnFrame);
    _display.OnReadyEvent.Add(this, &DreamMachinePodiumPresenter::OnReady);
    _display.OnFailedEvent.Add(this, &DreamMachinePodiumPresenter::OnFailed);
  }
  void SetState(const DreamMachinePodiumState& state) {
    _state = state;
    _view->SetState(state);
    RefreshModel();
  }
  // After a failure _shown still holds the entry, and RefreshModel would find nothing to do.
  // Releasing first clears it, so the loading starts anew, provided he is within the plain display
  // distance.
  void Retry() {
    ReleaseModel();
    RefreshModel();
  }

 private:
  bool IsNear(float more = 0) const {
    const float reach = _provider.Settings().modelDisplayDistance + more;
    return (_observer() - _view->GetNode().Position()).Length() <= reach;
  }

  // Entries are compared by address, so repeated calls with the same wish cost nothing and leave a
  // running load alone. A null wish, because he is far, previews another vehicle or has no target,
  // only releases.
  void RefreshModel() {
    const bool isWanted =
        _state.Visible && _state.HasTarget && !_view->IsPreviewing() && IsNear(_shown ? kHysteresis : 0);
    const DreamMachineVehicleEntry* wanted = isWanted ? _state.Entry : nullptr;
    if (wanted == _shown) return;
    ReleaseModel();
    // Set before Show, because OnReady and OnFailed drop a result whose entry is not the one in
    // _shown.
    _shown = wanted;
    if (wanted) _display.Show(*wanted, _view->modelAnchor.Get());
  }
  void ReleaseModel() {
    _shown = nullptr;
    _display.Dispose();
    _view->SetModelState(false, false);
  }
  void OnReady(const DreamMachineVehicleEntry& entry, const engine::Bounds& bounds) {
    // A late result for a dream that is no longer wanted must not mark the present one as ready.
    if (&entry != _shown) return;
    // The bounds go first, so the view has this model's measures by the time it is told that the
    // model is ready.
    _view->SetModelBounds(bounds, _display.RendererBounds);
    _view->SetModelState(true, false);
  }
  void OnFailed(const DreamMachineVehicleEntry& entry) {
    if (&entry == _shown) _view->SetModelState(false, true);
  }

  void OnFrame() {
    // Unscaled time keeps the checks going while game time is slowed or stopped.
    const float now = engine::TheClock().UnscaledTime();
    if (now < _nextCheck) return;
    _nextCheck = now + kCheckInterval;
    RefreshModel();
    // The ray of IsSeen comes last, after the cheap tests. Without a stage listener the exposure
    // is not used up: it waits until there is one. It is reported once in the life of a presenter,
    // so a podium that was released and spawned again can report anew.
    if (_isExposed || !_provider.Analytics.HasStageListeners() || !IsSeen()) return;
    _isExposed = true;
    _provider.Analytics.Exposure(_view->GetNode().Position());
  }
  bool IsSeen() const {
    const engine::Camera* camera = engine::Camera::Main();
    if (_view->Action() == DreamMachineAction::None || !IsNear() || !camera) return false;
    const Vec3 title = _view->InspectionTitlePosition(), eye = camera->GetNode().Position(),
               way = title - eye;
    const engine::Matrix view = camera->Projection() * camera->ViewMatrix();
    const engine::Vec4 at = view * engine::Vec4(title.x, title.y, title.z, 1);
    // In clip space a point is inside the picture when x and y lie between -w and w, and w is not
    // positive behind the camera. With w = 10, x = 8 is inside and x = 12 is off to the side.
    if (at.w <= 0 || std::fabs(at.x) > at.w || std::fabs(at.y) > at.w) return false;
    engine::Hit hit;
    // The title counts as seen when nothing stands between it and the eye, or when the first thing
    // hit belongs to the podium itself.
    return !engine::ThePhysics().Raycast(eye, way.Normalized(), way.Length(),
                                         ~core::TagsLayers::MaskOf({core::TagsLayers::LayerIgnoreRaycast}),
                                         &hit) ||
           (hit.node && hit.node->IsBelow(_view->GetNode()));
  }

  DreamMachineProvider& _provider;
  const engine::Ref<DreamMachinePodiumView> _view;
  const std::function<Vec3()> _observer;
  DreamMachineDisplayPreview _display;
  DreamMachinePodiumState _state;
  const DreamMachineVehicleEntry* _shown = nullptr;
  float _nextCheck = 0;
  bool _isExposed = false;
};

// --- all of them -----------------------------------------------------------------------------------------------------

struct DreamMachinePodiums::Place {
  engine::Ref<engine::Node> point;
  core::LocalAssetReferenceCreator<DreamMachinePodiumView> podium;
  // True from the start of Spawn until the instantiation has ended, well or badly. It keeps
  // SetState from starting a second spawn, and Release from touching a podium that is still on its
  // way.
  bool isLoading = false;
  std::unique_ptr<DreamMachinePodiumPresenter> presenter;
};

// Only prepares the places; nothing is spawned before a visible state arrives. They are shared,
// because a running Spawn may outlive this object and still needs its place.
DreamMachinePodiums::DreamMachinePodiums(DreamMachineProvider& provider, const DreamMachineBindings& places,
                                         std::function<Vec3()> observer, OnAction onAction)
    : _provider(provider), _observer(std::move(observer)), _onAction(std::move(onAction)) {
  for (const auto& point : places.positions) {
    _places.push_back(std::make_shared<Place>(
        Place{point,
              core::LocalAssetReferenceCreator<DreamMachinePodiumView>(provider.Settings().podiumTemplate)}));
  }
}
DreamMachinePodiums::~DreamMachinePodiums() { Dispose(); }

void DreamMachinePodiums::SetState(const DreamMachinePodiumState& state) {
  _state = state;
  for (const auto& place : _places) {
    if (!state.Visible) {
      Release(*place);
    } else if (place->presenter) {
      place->presenter->SetState(state);
    } else if (!place->isLoading) {
      Spawn(this, place).Forget();
    }
  }
}

engine::Task<> DreamMachinePodiums::Spawn(engine::Ref<DreamMachinePodiums> self,
                                          std::shared_ptr<Place> place) {
  place->isLoading = true;
  DreamMachinePodiumView* view = nullptr;
  try {
    view = co_await place->podium.InstantiateAsync({.parent = place->point.Get()});
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  // Cleared after a failure too: with neither a presenter nor a loading in progress, the next
  // visible state tries again.
  place->isLoading = false;
  // During the wait the object may have gone, the state may have turned invisible or the point may
  // have been destroyed. Release skipped this place while it was loading, so the podium has to be
  // given back here.
  if (!self || !self->_state.Visible || !view || !place->point) {
    place->podium.Release();
    co_return;
  }
  view->Initialize(self->_onAction);
  place->presenter = std::make_unique<DreamMachinePodiumPresenter>(self->_provider, *view, self->_observer);
  place->presenter->SetState(self->_state);
}

void DreamMachinePodiums::Release(Place& place) {
  if (place.isLoading) return;
  // The presenter goes before the view, since its display was given the view's anchor and it
  // listens to the view's frames.
  place.presenter.reset();
  if (auto* view = place.podium.GetResource()) view->Release();
  place.podium.Release();
}

void DreamMachinePodiums::Retry(const DreamMachinePodiumView& podium) {
  for (const auto& place : _places) {
    if (place->presenter && place->podium.GetResource() == &podium) place->presenter->Retry();
  }
}

// A default state is not visible, so loaded podiums are released at once and those still loading
// are released by Spawn when it resumes.
void DreamMachinePodiums::Dispose() { SetState({}); }

}  // namespace machines
