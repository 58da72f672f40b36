#pragma once

namespace engine::test {

// Runs the benchmarks whose name contains the filter; returns the program's exit code.
int RunBenches(const char* filter);

}  // namespace engine::test
