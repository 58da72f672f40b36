#pragma once
// What the collection book can do with a thing that it shows. Whoever lends and calls vehicles answers.

#include <string>

#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace profile {

ENGINE_ENUM(CollectionsPreviewAction, None, Rent, Equip, Spawn);

class ICollectionsPreviewActions {
 public:
  virtual ~ICollectionsPreviewActions() = default;
  // `note` stands at the button of a rent.
  virtual CollectionsPreviewAction ShowAction(state::ItemObject* item, std::string& note) = 0;
  virtual bool CanPerform(state::ItemObject* item, CollectionsPreviewAction action) = 0;
  virtual void Perform(state::ItemObject* item, CollectionsPreviewAction action) = 0;
  virtual bool TryOfferLocked(state::ItemObject* item) = 0;  // he has tapped one that he does not have
};

}  // namespace profile
