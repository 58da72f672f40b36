#include "game/core/loader_screen.h"

#include "engine/content/content.h"
#include "engine/scene/node.h"

namespace core {
namespace {

void BuildLoaderScreen(engine::Node& node) { node.AddComponent<LoaderScreen>(); }
ENGINE_TEMPLATE("LoaderScreen", BuildLoaderScreen);

}  // namespace
}  // namespace core
