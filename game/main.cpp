/*
 * Parses the arguments, then prints the help or runs the engine; a standard exception from either
 * goes to stderr with exit code 1.
 */
#include <cstdio>
#include <exception>

#include "engine/app/options.h"
#include "engine/app/run.h"

int main(int count, char** arguments) {
  try {
    // The first argument is skipped, as by convention it names the program.
    auto options = engine::RunOptions::Parse({arguments + 1, arguments + count});
    if (options.help) {
      std::fputs(engine::RunOptions::HelpText().c_str(), stdout);
      return 0;
    }
    return engine::Run(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
