#pragma once
// Layouts that follow the device.

#include "engine/scene/component.h"

namespace ui {

enum class SafeAreaMode { Default, OnlyHorizontal, OnlyVertical };

// Makes its box fill the canvas but for notches at the sides and the advert banner at the top. A canvas that
// keeps to the safe area itself leaves it only the banner to mind.
class SafeAreaFitter : public engine::Component {
 public:
  static constexpr float BannerExtraOffset = 15;  // pixels
  explicit SafeAreaFitter(bool useBanner = false, SafeAreaMode mode = SafeAreaMode::Default)
      : _useBanner(useBanner), _mode(mode) {}

  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  bool _useBanner;
  SafeAreaMode _mode;
  engine::Vec3 _insets{-1, -1, -1};  // left, top, right, as last applied
};

// Tells the top of the screen how much room the advert there takes now.
class AdvertRoomKeeper : public engine::Component {
 public:
  void OnUpdate() override;
  void OnDisabled() override;
};

// Keeps the cells of the grid beside it square, at a share of its height.
class GridCellSizeFitter : public engine::Component {
 public:
  explicit GridCellSizeFitter(float sizeMultiplayer = 1, float maxSize = 180)
      : _sizeMultiplayer(sizeMultiplayer), _maxSize(maxSize) {}
  void OnUpdate() override;

 private:
  float _sizeMultiplayer, _maxSize;
  float _height = -1;
};

}  // namespace ui
