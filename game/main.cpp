#include "engine/engine.h"

int main() {
  engine::EngineOptions options;
  options.dataFolder = "/tmp/zelvorin";
  engine::Engine engine(options);
  for (int i = 0; i < 10; ++i) engine.Frame(0.02);
}
