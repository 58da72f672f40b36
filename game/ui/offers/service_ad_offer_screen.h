#pragma once
// A small dialog that sells one thing in two ways: for money, or for watching an advert. The game goes on
// behind it. It decides nothing, and choosing does not close it.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace core {
class PriceButtonView;
}
namespace engine {
class Box;
class Label;
}  // namespace engine

namespace ui {

class AbstractRunnable;

class ServiceAdOfferScreen : public engine::Component {
 public:
  // At the top of the scene, switched off. Whoever has made it destroys its node.
  static ServiceAdOfferScreen& Create(const std::string& name, const std::string& icon);

  engine::Event<> OnFreeOfferSelected;  // the one for money, free of adverts
  engine::Event<> OnAdOfferSelected;
  engine::Event<> OnShowDialog;  // it has arrived

  bool atTheWheel = false;  // it lies over his vehicle then, and leaves the road ahead of it free

  void Init(int price, const std::string& freeOfferText, const std::string& adOfferText);  // also hides it
  void SetAdAvailable(bool available);
  void Show();
  void Hide();
  void Toggle();
  void OnUpdate() override;

 private:
  void Build(const std::string& icon);
  void Place();
  void OnShown();
  void OnHidden();

  engine::Ref<core::PriceButtonView> _freePrice;
  engine::Ref<engine::Label> _freeOffer, _adOffer;
  engine::Ref<engine::Node> _adLine;
  engine::Ref<engine::Box> _panel;
  engine::Ref<AbstractRunnable> _show, _hide;
  bool _visible = false;
};

}  // namespace ui
