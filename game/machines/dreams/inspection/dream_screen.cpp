/*
 * Takes a screen at a podium from opening to closing, while the derived screens supply what it
 * shows. Open starts a session and loads the view in a coroutine; Close can end both at any point,
 * even during the load. _creator marks the current opening: Open sets it, Close takes it away, and
 * the coroutine compares it after the wait to learn whether its view is still wanted.
 */
#include "game/machines/dreams/inspection/dream_screen.h"

#include <utility>

#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/machines/dreams/inspection/inspection_session.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/ui/preview/unite_swipe_controller.h"

namespace machines {

DreamMachineScreen::DreamMachineScreen(core::TemplateReference view,
                                       std::unique_ptr<DreamMachineInspectionSession> session)
    : Session(std::move(session)), _reference(std::move(view)) {}
// Defined here, where the session's type is complete, because the header only declares it and
// unique_ptr has to delete it.
DreamMachineScreen::~DreamMachineScreen() = default;

void DreamMachineScreen::Open(DreamMachinePodiumView& podium) {
  if (IsBusy() || !Session->CanOpen() || !CanShow()) return;
  // Stands unless the close button puts another reason in its place.
  CloseReason = "interrupted";
  Podium = podium;
  _creator = std::make_shared<Creator>(_reference);
  OpenAsync(this, _creator).Forget();
}

engine::Task<> DreamMachineScreen::OpenAsync(engine::Ref<DreamMachineScreen> self,
                                             std::shared_ptr<Creator> creator) {
  // Listens before the session opens, so an interruption during the load also reaches Close.
  self->Session->OnInterruptedEvent.Add(self.Get(), &DreamMachineScreen::Close);
  self->Session->Open(*self->Podium);
  std::exception_ptr error;
  try {
    DreamMachineScreenView* view = co_await creator->InstantiateAsync();
    if (self && self->_creator == creator) {
      if (!self->Podium || !self->Podium->GetNode().IsActive() || !self->CanShow()) {
        self->Close();
      } else {
        self->View = view;
        // Set before Initialize, so that Close calls Release even if Initialize throws halfway.
        self->_isOpened = true;
        self->Listening.Add(view->OnFrameEvent, self.Get(), &DreamMachineScreen::OnFrame);
        self->Listening.Add(view->orbitInput->OnPointerDeltaEvent, self->Session.get(),
                            &DreamMachineInspectionSession::Orbit);
        self->Listening.Add(view->closeButton->OnClick, [screen = self.Get()] {
          screen->CloseReason = core::PressedByKey::HasTaken("Menu") ? "back" : "user_close";
          screen->Close();
        });
        self->Initialize();
      }
    }
  } catch (...) {
    error = std::current_exception();
  }
  if (error) core::CrashLogger::LogException(error);
  if (error && self && self->_creator == creator) self->Close();
  // After a close and a new opening during the load, _creator is the second one and this view
  // goes. Close may have released the same creator already, so Release has to bear a second call.
  if (!self || self->_creator != creator) creator->Release();  // it came too late
}

void DreamMachineScreen::Close() {
  // Taken first, so a Close from within the steps below returns at once. Release still finds the
  // view and the session in place.
  std::shared_ptr<Creator> creator = std::exchange(_creator, nullptr);
  if (!creator) return;
  DropQuestion();
  if (std::exchange(_isOpened, false)) Release();
  Listening.Clear();
  Session->OnInterruptedEvent.Remove(this, &DreamMachineScreen::Close);
  Session->Dispose();
  creator->Release();
  View.Clear();
}

void DreamMachineScreen::OnFrame() {
  if (!Podium || !Podium->GetNode().IsActive()) return Close();
  Session->Tick(View->PanelScreenFraction());
  Tick();
}

void DreamMachineScreen::ListenToInventory(state::InventoryMachine& inventory,
                                           const std::function<void()>& onChange) {
  // Holds its own copy of onChange, as the listeners outlive this call, and accepts whatever
  // arguments the four events bring.
  auto tell = [onChange](auto&&...) { onChange(); };
  Listening.Add(inventory.State.OnCreatedEvent, tell);
  Listening.Add(inventory.State.OnRemovedEvent, tell);
  Listening.Add(inventory.State.OnLoadedEvent, tell);
  Listening.Add(inventory.State.OnChangedEvent, tell);
}

void DreamMachineScreen::DropQuestion() {
  if (Question) Question->GetNode().Destroy();
  Question.Clear();
}

}  // namespace machines
