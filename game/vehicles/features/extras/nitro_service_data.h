#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

class NitroServiceData : public engine::Asset {
 public:
  bool NitroReloadServiceEnabled = true;
  bool NitroStuntsFillEnabled = false;
  bool NitroShowConfirm = false;  // asks before it shows the advert
  bool NitroWithExtend = false;   // the advert renews the rent of a rented vehicle too
  float EmptyPercent = 1;         // 0 to 100: offered at or below
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
