// Measures times, and prints one line for each: "name: 12 ms", or "name: 1.09x", compared with a bare loop.
// If a benchmark exceeds its limit, the program ends with an error.
#pragma once

#include <QElapsedTimer>
#include <algorithm>
#include <cstdio>
#include <limits>
#include <string>
#include <vector>

// Returns the time of the fastest run, because other work on the machine only makes runs slower.
template <class Work>
double milliseconds(Work&& work, int runs = 5) {
  double best = std::numeric_limits<double>::max();
  for (int run = 0; run < runs; ++run) {
    QElapsedTimer timer;
    timer.start();
    work();
    best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
  }
  return best;
}

inline int held_measures = 0;
inline std::vector<std::string> over_their_limits;
inline void hold(const char* name, double measured, double at_most) {
  ++held_measures;
  if (!(measured <= at_most)) over_their_limits.emplace_back(name);
}

inline void print_time(const char* name, double ms, double at_most) {
  std::printf("%s: %.1f ms (at most %.0f)\n", name, ms, at_most);
  hold(name, ms, at_most);
}
inline void print_ratio(const char* name, double ours, double bare, double at_most) {
  std::printf("%s: %.2fx (at most %.2fx; %.0f ms beside %.0f)\n", name, ours / bare, at_most, ours, bare);
  hold(name, ours / bare, at_most);
}
