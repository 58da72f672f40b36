/*
 * Splits the camera into two page controllers that don't know each other. AppCamera passes button
 * clicks on as game events and announces the stages of a photo; AppShare owns one photo at a time
 * for display and sharing. What joins them is the ShareTaskContext: AppCamera hands it out and
 * SetContext accepts it.
 */
#pragma once
// Taking a photo, and looking at it afterwards. The apps only say what has happened; the phone turns the pages.

#include <memory>
#include <optional>

#include "engine/async/routine.h"
#include "game/core/device/screen_share_provider.h"
#include "game/core/screens/subscriptions.h"

namespace ui {

class PhoneScreen;

// Being Tracked lets the coroutine and the screenshot callback notice that the app has gone.
class AppCamera : public engine::Tracked {
 public:
  AppCamera(core::ScreenShareProvider& screenShareProvider, state::EventMachine& events,
            services::AdvertsProvider& advertsProvider)
      : _screenShareProvider(screenShareProvider), _event(events), _advertsProvider(advertsProvider) {}
  void Bind(PhoneScreen& phone);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  // The finish event follows the request for the screenshot, not its result, so don't look for the
  // file then.
  engine::Event<> OnCloseEvent, OnMakePhotoBeginEvent, OnMakePhotoFinishEvent;
  engine::Event<const core::ShareTaskContext&> OnPhotoCompleteEvent;  // the file is there

 private:
  void OnToggleCamera();
  void OnZoomChanged(float zoom);
  void OnMakePhoto();
  void OnClose();
  // Static, with a checked reference for this, because it goes on after a wait during which the
  // app may be destroyed.
  static engine::Routine MakePhoto(engine::Ref<AppCamera> self);
  std::shared_ptr<void> HideAdverts();

  core::ScreenShareProvider& _screenShareProvider;
  state::EventMachine& _event;
  services::AdvertsProvider& _advertsProvider;
  engine::Ref<PhoneScreen> _phoneScreen;
  core::Subscriptions _listening;
};

class AppShare {
 public:
  static constexpr const char* BtnShare = "BtnPhoneShareResend";

  AppShare(core::ScreenShareProvider& screenShareProvider, state::EventMachine& eventMachine);
  ~AppShare();
  void Bind(PhoneScreen& phone);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

  engine::Event<> OnCloseEvent;
  void SetContext(const core::ShareTaskContext& context);
  void Dispose();  // lets go of the photo; its file stays

 private:
  void Share();
  void Close();

  core::ScreenShareProvider& _screenShareProvider;
  state::EventMachine& _eventMachine;
  engine::Ref<PhoneScreen> _phone;
  std::optional<core::ShareTaskContext> _context;
  // Owned here; the image on the phone is only given a plain pointer, so the sprite must stay as
  // long as it is shown.
  std::unique_ptr<engine::Sprite> _photo;
  core::Subscriptions _listening;
};

}  // namespace ui
