#pragma once
// Runs the whole game: opens the first scene and turns out frames until the player quits.

namespace engine {

struct RunOptions;

// Every game has a scene of this name (ENGINE_SCENE); it brings up all the rest.
inline constexpr char kFirstScene[] = "Bootstrap";
// Loads and shows it; a failure ends the run with exit code 1.
void OpenFirstScene(const char* name = kFirstScene);

// Returns the exit code. Throws IoError when a picture that is asked for can't be written.
int Run(const RunOptions& options);

}  // namespace engine
