#pragma once
// One visit to the wardrobe. He tries things on, buys them and puts them on; what he has not paid for stays here.

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/skins/wardrobe/soft_shop.h"

namespace scene {
class GamePlayHandler;
}

namespace skins {

class SkinConfiguration;
class SkinCustomizerScreen;
struct SkinAcquisitionSourceData;

class SkinCustomizer : public engine::Component {
 public:
  // `onComplete`: he wants to leave.
  void Init(scene::GamePlayHandler& game, std::function<void()> onComplete);

  // What he wears, all of it his own.
  const std::vector<std::string>& GetResult() const { return _currentSkin; }
  void RotateModel(float degrees);

  void OnDestroyed() override;

 private:
  void OnUpdateItem(ItemView& item);
  void OnPutOnItem(ItemView& item);
  void OnSelectItem(ItemView& item);
  void OnBuyItem(ItemView& item);
  void BuyForAdverts(ItemView& item);
  void Purchased(ItemView& item);
  void RestoreSkinToCurrent();
  void FireSkinPutOn(const engine::Asset& content);
  bool IsWorn(const engine::Asset& content) const;
  const state::SkinObject* ItemOf(const engine::Asset& content) const;
  std::string NameOf(const engine::Asset& content) const;
  SkinAcquisitionSourceData SourceOf(const engine::Asset& content) const;  // where a locked one comes from
  SkinConfiguration* Configuration() const;                                // of the figure on the table

  engine::Ref<scene::GamePlayHandler> _game;
  SkinProvider* _provider = nullptr;
  ui::PreviewProvider* _preview = nullptr;
  engine::Ref<SkinCustomizerScreen> _screen;
  ShopEventHandler _handlers;
  std::vector<std::string> _currentSkin;
};

}  // namespace skins
