#include "game/services/adverts/counter_hold.h"

#include <utility>

#include "game/services/adverts/adverts_provider.h"

namespace services {

void CounterHold::Take(AdvertsProvider& adverts) {
  if (_adverts) return;
  _adverts = adverts;
  adverts.HideCounter();
}

void CounterHold::Release() {
  if (auto adverts = std::exchange(_adverts, {})) adverts->ShowCounter();
}

}  // namespace services
