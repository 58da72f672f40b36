#include "game/core/screens/advert_room.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace core {

void AdvertRoom::OnUpdate() {
  const float wanted = Pixels / engine::Canvas::Scale();
  const float more = wanted - std::exchange(_given, wanted);
  if (more == 0) return;
  auto& box = GetNode().Require<engine::Box>();
  box.SetPosition(box.Position() - engine::Vec2(0, more));
}

}  // namespace core
