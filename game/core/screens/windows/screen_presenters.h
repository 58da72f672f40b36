#pragma once
// Presenters open a window with its data, fill it, listen to it and close it. The three bases differ in where
// the view comes from: from the scene, from a template in memory, or from the content.
//
//   class GiftsPresenter : public BasePrefabScreenPresenter<GiftsView, GiftsData> {
//     void Initialize() override { View->title->SetText(Data.title); }      // before the view is seen
//     void Release() override { ... }                                      // before it is hidden
//   };
//   _gifts.Open(data);

#include <utility>

#include "engine/async/task.h"
#include "engine/base/errors.h"
#include "engine/base/event.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/screens/windows/base_screen_data.h"
#include "game/core/screens/windows/base_screen_view.h"

namespace core {

template <class T>
class IScreenPresenter {
 public:
  virtual ~IScreenPresenter() = default;
  engine::Event<const T&> OnOpenedEvent;
  engine::Event<const T&, bool /*isUserAction*/, bool /*isSilent*/> OnClosedEvent;
  virtual void Open(T data) = 0;
  // `isUserAction`: the player closed it; `isSilent`: reports leave it out.
  virtual void Close(bool isUserAction, bool isSilent) = 0;
};

template <class TView, class TData>
class BaseSceneScreenPresenter : public engine::Tracked, public IScreenPresenter<TData> {
 public:
  BaseSceneScreenPresenter() = default;
  explicit BaseSceneScreenPresenter(engine::Ref<TView> view) : View(view) {}

  engine::Ref<TView> View;
  TData Data{};  // stays after closing
  TView* GetView() const { return View.Get(); }
  bool IsOpened() const { return _isOpened; }  // still false while listeners hear that it opens

  void Open(TData data) override {
    if (_isOpened || !View) return;
    Data = std::move(data);
    View->OnShowEvent.Add(this, &BaseSceneScreenPresenter::OnShow);
    View->OnHideEvent.Add(this, &BaseSceneScreenPresenter::OnHide);
    try {
      Initialize();
      View->Show();
    } catch (...) {  // half filled, it would hold the game, and nothing could close it
      engine::Guard("putting a window away", [this] { Release(); });
      StopListening();
      View->Hide();
      throw;
    }
    _isOpened = true;
  }
  void Close(bool isUserAction, bool isSilent) override {
    if (!_isOpened || !View) return;
    Release();
    StopListening();
    View->Hide();
    _isOpened = false;
    this->OnClosedEvent(Data, isUserAction, isSilent);
  }

 protected:
  virtual void Initialize() {}
  virtual void Release() {}

 private:
  void StopListening() {
    View->OnShowEvent.Remove(this, &BaseSceneScreenPresenter::OnShow);
    View->OnHideEvent.Remove(this, &BaseSceneScreenPresenter::OnHide);
  }
  void OnShow() { this->OnOpenedEvent(Data); }
  // The view closed itself by its own button, or it is being destroyed.
  void OnHide(bool isUserAction) { Close(isUserAction, false); }
  bool _isOpened = false;
};

// Each opening makes a view of its own.
template <class TView, class TData>
class BasePrefabScreenPresenter : public BaseSceneScreenPresenter<TView, TData> {
  using Base = BaseSceneScreenPresenter<TView, TData>;

 public:
  explicit BasePrefabScreenPresenter(const engine::Template& view) : _template(view) {}
  ~BasePrefabScreenPresenter() override { DestroyView(); }

  void Open(TData data) override {
    if (this->IsOpened()) return;
    DestroyView();  // of an opening that has failed
    this->View = Instantiate<TView>(_template);
    Base::Open(std::move(data));
  }
  void Close(bool isUserAction, bool isSilent) override {
    if (!this->IsOpened() || !this->View) return;
    Base::Close(isUserAction, isSilent);
    DestroyView();
  }

 private:
  void DestroyView() {
    if (this->View) this->View->GetNode().Destroy();
    this->View.Clear();
  }
  const engine::Template& _template;
};

// The view is loaded at each opening and given back at the end.
template <class TView, class TData>
class BaseAssetScreenPresenter : public BaseSceneScreenPresenter<TView, TData> {
  using Base = BaseSceneScreenPresenter<TView, TData>;

 public:
  explicit BaseAssetScreenPresenter(TemplateReference view) : _creator(std::move(view)) {}
  ~BaseAssetScreenPresenter() override { _creator.Release(); }

  // Returns at once. Asked again while it loads, it opens with the latest data.
  void Open(TData data) override {
    if (this->IsOpened()) return;
    _isLoading = true;
    OpenLoaded(this, ++_request, std::move(data)).Forget();
  }
  // One that is still loading never opens.
  void Close(bool isUserAction, bool isSilent) override {
    if (!_isLoading && (!this->IsOpened() || !this->View)) return;
    _isLoading = false;
    ++_request;
    Base::Close(isUserAction, isSilent);
    _creator.Release();
    this->View.Clear();
  }

 private:
  static engine::Task<> OpenLoaded(engine::Ref<BaseAssetScreenPresenter> self, int request, TData data) {
    engine::Task<TView*> loading = self->_creator.InstantiateAsync();
    TView* view = co_await loading;
    if (!self || self->_request != request) co_return;
    self->_isLoading = false;
    self->View = view;
    try {
      self->Base::Open(std::move(data));
    } catch (...) {
      self->_creator.Release();  // the next opening needs a fresh one
      throw;
    }
  }
  LocalAssetReferenceCreator<TView> _creator;
  int _request = 0;  // the latest one to open or close
  bool _isLoading = false;
};

}  // namespace core
