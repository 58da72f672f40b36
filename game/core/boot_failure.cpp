#include "game/core/boot_failure.h"

#include "engine/app/application.h"
#include "engine/engine.h"

namespace core {

void ShowBootFailure(const std::string&, const std::exception_ptr&) { engine::TheApplication().Quit(1); }

}  // namespace core
