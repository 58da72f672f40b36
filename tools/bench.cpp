// The program behind ./bench.

#include "engine/base/log.h"
#include "engine/testing/bench_main.h"

int main(int count, char** arguments) {
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  return engine::test::RunBenches(count > 1 ? arguments[1] : "");
}
