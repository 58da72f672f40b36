#include "game/shop/catalogue/timer_service_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(shop::TimerServiceData);

namespace shop {

void TimerServiceData::Fields(engine::Archive& a) { a("worker", worker); }

}  // namespace shop
