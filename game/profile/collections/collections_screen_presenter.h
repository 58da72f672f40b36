/*
 * Declares the presenter of the collection book. Its owner subscribes to the events, calls Create
 * once and later Close, or waits for the player to close it. The settings, providers and event
 * machine are held by reference and must outlive it, while the node refs are empty until Create
 * fills them.
 */
#pragma once
// The open book: a tab for each group, a card for each entry, and the thing itself on a table when he taps one that he
// has. Made anew for each opening.

#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/base/forward.h"
#include "game/profile/collections/collections_settings.h"

namespace core {
class CountBarView;
class ItemCardView;
class PriceButtonView;
class TabBar;
}  // namespace core
namespace engine {
class Button;
class Label;
class ScrollView;
}  // namespace engine
namespace skins {
class ItemSkinPreviewStripView;
}
namespace ui {
class AbstractRunnable;
}

namespace profile {

class CollectionsProvider;
enum class CollectionsPreviewAction : int;

// Tracked, so that ShowModel can hold a ref to it across a wait and find out that it is gone.
class CollectionsScreenPresenter : public engine::Tracked {
 public:
  using Entry = CollectionsContentItemData;

  CollectionsScreenPresenter(const CollectionsSettings& settings, CollectionsProvider& collections,
                             ui::PreviewProvider& preview, state::EventMachine& events)
      : _settings(settings), _collections(collections), _preview(preview), _events(events) {}
  ~CollectionsScreenPresenter();

  // Closing the screen during a preview raises OnCloseEvent alone, without OnPreviewCloseEvent.
  engine::Event<> OnCloseEvent, OnPreviewCloseEvent;
  engine::Event<const Entry&> OnPreviewShowEvent;

  void Create();
  void Close();

  // Needs _previewView, so it may be asked after Create and not before.
  bool IsPreviewing() const { return _previewView->IsActiveSelf(); }
  engine::Node& View() const { return *_view; }

 private:
  engine::make::Element Book();
  engine::make::Element Titles() const;
  engine::make::Element Preview();
  void ShowGroup(int index);
  void AddCard(const Entry& entry);
  void UpdateRewards();
  void OnClaim();
  void OnCardList();
  void OnEntry(const Entry& entry);
  void OnLocked(const Entry& entry);
  static engine::Task<> ShowModel(engine::Ref<CollectionsScreenPresenter> self, Entry entry,
                                  engine::CancellationToken token);
  engine::Task<bool> TryShow(const Entry& entry, engine::CancellationToken token);
  void ShowAction(const Entry& entry);
  void LabelAction();
  bool CanAct() const;
  void UpdateAction();
  void OnAction();
  void ClosePreview();

  const CollectionsSettings& _settings;
  CollectionsProvider& _collections;
  ui::PreviewProvider& _preview;
  state::EventMachine& _events;

  engine::Ref<engine::Node> _view, _bookView, _previewView, _list, _titles, _message;
  engine::Ref<core::TabBar> _groups;
  engine::Ref<engine::ScrollView> _scroll;
  engine::Ref<engine::Label> _groupText, _previewName, _previewNote;
  engine::Ref<engine::Button> _close, _cardList;
  engine::Ref<core::PriceButtonView> _claim, _use;
  engine::Ref<skins::ItemSkinPreviewStripView> _skins;
  engine::Ref<ui::AbstractRunnable> _showMessage;
  // Just the cards of the open group, each with a copy of its entry from when the card was built.
  std::vector<std::pair<Entry, engine::Ref<core::ItemCardView>>> _cards;
  core::IconScope _icons{"Collections"};
  // One source for all models, so at most one request counts at a time.
  engine::CancellationSource _request;
  // Null without a preview, and also during one whose entry has no item.
  state::ItemObject* _previewed = nullptr;
  CollectionsPreviewAction _action{};
  int _group = 0;
  // Once true it stays so; a closed presenter is not opened again.
  bool _isClosed = false;
};

}  // namespace profile
