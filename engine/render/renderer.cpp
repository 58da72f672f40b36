#include "engine/render/renderer.h"

#include "engine/app/application.h"
#include "engine/app/window.h"

namespace engine {

struct Renderer::Work {};

Renderer::Renderer(const EngineOptions&, Application& application, Window& window)
    : _application(application), _window(window) {}
Renderer::~Renderer() = default;

Vec2 Renderer::Size() const { return _window.Size(); }
void Renderer::Draw() {}

}  // namespace engine
