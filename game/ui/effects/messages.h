#pragma once
// The small texts of the effects screen; any number show at once. Times are seconds of game time.

#include <functional>
#include <string>
#include <vector>

#include "game/core/assets/icon_scope.h"
#include "game/scene/objects/pool_handler.h"
#include "game/ui/effects/popup_text.h"

namespace ui {

// Something has worked, or has not.
class Notices : public engine::Component {
 public:
  static engine::make::Element Make();
  float notifyEffectInDuration = 0.25f, notifyEffectHoldDuration = 2, notifyEffectOutDuration = 0.2f;
  float notifyEffectInStartSize = 0.2f, notifyEffectInFinishSize = 1, notifyEffectOutFinishSize = 0.1f;
  engine::Vec2 notifyEffectInStartPosition{0, -120}, notifyEffectInFinishPosition;
  engine::Vec2 notifyEffectOutFinishPosition{0, 80};

  void ShowSuccess(const std::string& text);
  void ShowFailure(const std::string& text);
  void ReleaseAll();

 private:
  using Item = engine::Ref<scene::PooledItem<PopupText>>;
  engine::Routine Show(std::string kind, std::string text);
  scene::PoolHandler<PopupText> _pool;
};

// Lines that gather at the left edge. Below a window, as the full map, they wait until he can read them.
class QuickMessages : public engine::Component {
 public:
  static engine::make::Element Make();
  float quickMessagesLifeTime = 3, quickMessagesHideTime = 0.3f;
  engine::Ref<engine::Box> below;  // they keep under this box of the same corner

  void ShowText(const std::string& text);
  void ShowWithIcon(const std::string& text, const core::IconSource& icon);
  void ReleaseAll();
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  struct Line {
    engine::Ref<scene::PooledItem<QuickMessageText>> item;
    core::IconSource icon;
    float lifeTime;  // seconds
    float age = 0;   // seconds in sight
  };
  static engine::Task<> LoadAndShow(engine::Ref<QuickMessages> self, std::string text, core::IconSource icon);
  void Present(scene::PooledItem<QuickMessageText>& item, const std::string& text,
               core::IconSource icon = {});

  scene::PoolHandler<QuickMessageText> _pool;
  std::vector<Line> _lines;  // the oldest first
  core::IconScope _quickMessageIcons{"QuickMessages"};
};

}  // namespace ui
