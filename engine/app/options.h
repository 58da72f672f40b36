#pragma once
// What the command line asks of a run.

#include <string>
#include <vector>

#include "engine/engine.h"

namespace engine {

struct RunOptions {
  struct Picture {
    double at;  // seconds since the start
    std::string file;
  };
  EngineOptions engine;
  double stopAfter = -1;          // seconds since the start; -1: until the player quits
  std::vector<Picture> pictures;  // by time
  std::string scene;              // to begin with; empty: the first scene
  std::string recording;          // of the sound, a .wav file; empty: it is played
  bool help = false, verbose = false;

  static std::string HelpText();
  // Throws ArgumentError that says what is wrong with which option.
  static RunOptions Parse(const std::vector<std::string>& arguments);
};

// Beside the program or above it, so that it runs from any folder.
std::string FindContentFolder();

}  // namespace engine
