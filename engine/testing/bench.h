#pragma once
// Benchmarks stand beside the code as *_bench.cpp; ./bench runs them and prints each figure on a line of its
// own. One that throws, because its work did not happen, or gives no figure makes ./bench fail.
//
//   ENGINE_BENCH(route_search) {
//     City city;
//     engine::test::Figure("route_search", engine::test::Milliseconds([&] { city.FindRoute(); }), "ms");
//   }

#include <functional>
#include <vector>

namespace engine::test {

// Prints "name = value unit".
void Figure(const char* name, double value, const char* unit);
// The time that the work takes: the median of as many runs as fit into a second, after one that doesn't
// count.
double Milliseconds(const std::function<void()>& work);
// For work that cannot be repeated. Whole frames are timed by FrameTimes.
double MillisecondsOnce(const std::function<void()>& work);
// They throw when there are no values.
double Percentile(std::vector<double> values, int percent);
inline double Median(const std::vector<double>& values) { return Percentile(values, 50); }

// From now on drawing stops short of the pixels: for who counts draw calls and triangles in thousands of frames, or
// plays on to his next picture.
void FillNoPixels(bool none = true);

bool AddBench(const char* name, void (*run)());

}  // namespace engine::test

#define ENGINE_BENCH(name)                                                                            \
  static void Bench_##name();                                                                         \
  [[maybe_unused]] static const bool isBench_##name = ::engine::test::AddBench(#name, &Bench_##name); \
  static void Bench_##name()
