#include "engine/ui/ui.h"

namespace engine {
Ui::Ui(Renderer& renderer, Input& input) : _renderer(renderer), _input(input) {}
Ui::~Ui() = default;
void Ui::HandleInput() {}
void Ui::Layout() {}
}  // namespace engine
