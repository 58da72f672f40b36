/*
 * Turns the single period event of the day-night cycle into three separate ones. It is subscribed
 * only between enabling and disabling, and on enabling it first raises the event of the present
 * period, so a thing switched on at night doesn't wait for the next change.
 */
#include "game/scene/day_night/day_period_listener.h"

#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace scene {

void DayPeriodListener::OnCreated() {
  if (GamePlayHandler::Instance) _cycleHandler = GamePlayHandler::Instance->DayNightCycleHandler;
}

void DayPeriodListener::OnEnabled() {
  if (!_cycleHandler) return;
  OnPeriod(_cycleHandler->GetCurrentDayPeriod());
  _cycleHandler->OnDayPeriodChanged.Add(this, &DayPeriodListener::OnPeriod);
}

void DayPeriodListener::OnDisabled() {
  if (_cycleHandler) _cycleHandler->OnDayPeriodChanged.Remove(this, &DayPeriodListener::OnPeriod);
}

void DayPeriodListener::OnPeriod(core::DayPeriod period) {
  switch (period) {
    case core::DayPeriod::Day:
      return onDay();
    case core::DayPeriod::Evening:
      return onEvening();
    case core::DayPeriod::Night:
      return onNight();
  }
}

}  // namespace scene
