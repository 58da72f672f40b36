#pragma once
// The partner's windows: the first one tells of the promotion, the other shows the code that he holds, or how far he is
// from the next.

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace core {
class CountBarView;
}
namespace engine {
class Label;
}

namespace profile {

class HamsterProvider;

class PartnerScreen : public engine::Tracked {
 public:
  PartnerScreen(HamsterProvider& partner, const HamsterServiceData& data, state::EventMachine& events,
                bool isWelcome);
  ~PartnerScreen();
  engine::Event<> OnClosed;  // also when it goes with its scene

 private:
  void Update();
  void Close();
  void OnCopy();
  void OnHelp(const char* event);

  HamsterProvider& _partner;
  const HamsterServiceData& _data;
  state::EventMachine& _events;
  engine::Ref<engine::Node> _screen, _code, _progress;
  engine::Ref<engine::Label> _codeText, _codesLeft, _percent;
  engine::Ref<core::CountBarView> _deeds;
  core::Subscriptions _listening;
  int _hadCode = -1;  // unknown
  bool _isClosed = false;
};

}  // namespace profile
