#pragma once
// How often the windows of offers may open.

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct NewMonetizationStorage;

class NewMonetizationProvider {
 public:
  NewMonetizationProvider(NewMonetizationData* data, state::Storage<NewMonetizationStorage>&, GiftsProvider&,
                          state::InventoryMachine&)
      : _data(data) {}
  int GetOfferMaxShows(const ProductItemData& product) const;  // in one run; 0: any number
  float MinTimeBetweenOffers() const;                          // seconds

 private:
  const NewMonetizationData* _data;
};

}  // namespace shop
