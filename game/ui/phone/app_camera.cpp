/*
 * Takes a photo with the phone and shows it for sharing. A click on the photo button starts the
 * MakePhoto coroutine, which keeps adverts away, waits for the end of the frame and asks for a
 * screenshot; the resulting context goes out through OnPhotoCompleteEvent. AppShare takes such a
 * context, shows its sprite and holds both until Close. Both classes reach their buttons through
 * the phone, so Bind must come before AddListeners.
 */
#include "game/ui/phone/app_camera.h"

#include <algorithm>

#include "engine/feedback/feedback.h"
#include "engine/ui/box.h"
#include "engine/ui/pictures/sprite.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/phone/phone_screen.h"

namespace ui {

void AppCamera::Bind(PhoneScreen& phone) { _phoneScreen = phone; }

void AppCamera::AddListeners() {
  _listening.Add(_phoneScreen->appCameraToggleMode->OnClick, this, &AppCamera::OnToggleCamera);
  _listening.Add(_phoneScreen->appCameraZoom->OnChanged, this, &AppCamera::OnZoomChanged);
  _listening.Add(_phoneScreen->appCameraClose->OnClick, this, &AppCamera::OnClose);
  _listening.Add(_phoneScreen->appCameraPhoto->OnClick, this, &AppCamera::OnMakePhoto);
}

void AppCamera::OnToggleCamera() { _event.FireSelfieCameraToggle(); }
void AppCamera::OnZoomChanged(float zoom) { _event.FireSelfieCameraZoom(zoom); }
void AppCamera::OnMakePhoto() { _phoneScreen->StartCoroutine(MakePhoto(this)); }

void AppCamera::OnClose() {
  _advertsProvider.ShowInterstitial("camera_close", nullptr, core::InterStyle::Gift);
  OnCloseEvent();
}

// Keeps adverts out of the picture until its last owner is gone, also when he leaves the city meanwhile.
std::shared_ptr<void> AppCamera::HideAdverts() {
  _advertsProvider.AddOverlay();
  // The pointer is null, yet it has an owner count, and the function runs when the last copy goes.
  // That pairs the one AddOverlay with one RemoveOverlay. Don't test the result as a bool: it is
  // false even while it holds the overlay.
  return {nullptr, [adverts = engine::Ref(_advertsProvider)](void*) {
            if (adverts) adverts->RemoveOverlay();
          }};
}

engine::Routine AppCamera::MakePhoto(engine::Ref<AppCamera> self) {
  // Listeners hear this before the wait, so they can still change what the frame shows.
  self->OnMakePhotoBeginEvent();
  std::shared_ptr<void> overlay = self->HideAdverts();
  co_yield engine::Wait::EndOfFrame();
  // The app may have gone during the wait. Leaving here also frees the overlay.
  if (!self) co_return;
  // Both functions hold the overlay, the second for no other purpose, so adverts stay away while
  // the provider keeps either of them.
  self->_screenShareProvider.MakeScreenshot(
      [self, overlay](const core::ShareTaskContext& context) {
        if (self) self->OnPhotoCompleteEvent(context);
      },
      [overlay] {});
  self->_phoneScreen->shutterFeedbacks->PlayFeedbacks();
  self->_event.FireSelfieCameraPhoto();
  self->OnMakePhotoFinishEvent();
}

AppShare::AppShare(core::ScreenShareProvider& screenShareProvider, state::EventMachine& eventMachine)
    : _screenShareProvider(screenShareProvider), _eventMachine(eventMachine) {}
AppShare::~AppShare() = default;

void AppShare::Bind(PhoneScreen& phone) { _phone = phone; }

void AppShare::AddListeners() {
  _listening.Add(_phone->appShareSend->OnClick, this, &AppShare::Share);
  _listening.Add(_phone->appShareBack->OnClick, this, &AppShare::Close);
}

void AppShare::SetContext(const core::ShareTaskContext& context) {
  _context = context;
  _photo = _screenShareProvider.CreateSprite(context);
  _phone->appShareImage->SetSprite(_photo.get());
  // Without a sprite the frame keeps its size, but the context is already set and Share still
  // works.
  if (!_photo) return;
  constexpr float kWidth = 1136, kHeight = 640, kEdge = 16;  // at most; the paper round it
  // The smaller ratio keeps the proportions inside both limits. For 1920 x 1080 the ratios are
  // about 0.592 and 0.593, so the photo becomes 1136 x 639 and its frame, with 16 on each side,
  // 1168 x 671. A smaller photo is enlarged.
  const engine::Vec2 size = _photo->size * std::min(kWidth / _photo->size.x, kHeight / _photo->size.y);
  _phone->appShareImage->GetNode().Parent()->Require<engine::Box>().SetSize(size +
                                                                            engine::Vec2(kEdge, kEdge) * 2);
}

void AppShare::Share() {
  // After Dispose there is no context, and a click sends nothing.
  if (!_context) return;
  _screenShareProvider.ShareScreenshot(*_context);
  _eventMachine.FireButtonClick(BtnShare);
}

void AppShare::Close() {
  Dispose();
  OnCloseEvent();
}

void AppShare::Dispose() {
  _photo.reset();  // the image holds it by a checked reference
  _context.reset();
}

}  // namespace ui
