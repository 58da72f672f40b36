/*
 * Writes the city's time into the phone's label every half second, from Start until Stop.
 */
#include "game/ui/phone/app_time.h"

#include "game/core/text/strings.h"
#include "game/core/time/coroutine_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/ui/phone/phone_screen.h"

namespace ui {

void AppTime::Bind(PhoneScreen& phone) { _currentTime = phone.currentTime; }

void AppTime::Start() {
  // An earlier ticker is stopped first, so a repeated Start leaves only one running.
  Stop();
  if (_dayNightCycleHandler) _clocksTicker = _coroutines.StartCoroutine(Tick(this));
}

void AppTime::Stop() {
  if (_clocksTicker) _coroutines.StopCoroutine(std::exchange(_clocksTicker, {}));
}

engine::Routine AppTime::Tick(engine::Ref<AppTime> self) {
  // Checked again after each wait, so the loop ends by itself once the app has gone.
  while (self) {
    auto [hours, minutes] = self->_dayNightCycleHandler->GetCurrentTime();
    self->OnTimeChanged(hours, minutes);
    co_yield engine::Wait::Seconds(ClocksDelaySeconds);
  }
}

void AppTime::OnTimeChanged(int hours, int minutes) {
  if (_currentTime) _currentTime->SetText(core::Strings::FormatTime(hours, minutes));
}

}  // namespace ui
