#pragma once
// Looks over the screen as it would be in every language, while it stands: each text that the table of words knows is
// put into the others in turn, with what it takes in.

#include <string>
#include <vector>

namespace engine::test {
class GameRun;
}

namespace game::test {

// What AuditScreen finds in other languages and not in the present one, English: "[Dutch] ...".
std::vector<std::string> AuditLanguages(engine::test::GameRun& run);

// Prints what both find, a line each, for programs that take pictures. Returns how much that is.
int TellFaults(engine::test::GameRun& run, const std::string& screen);

}  // namespace game::test
