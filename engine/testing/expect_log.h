#pragma once
// An error in the log that a test does not expect fails that test, whatever else it checks. There is nothing
// to set up: it holds for every test of the program.
//
//   ExpectLog("There is no scene \"nowhere\"");   // one such error must come before the test ends
//   ExpectLogs("ContentError");                   // any number of them, at least one

#include <string>

namespace engine::test {

void ExpectLog(const std::string& part);
void ExpectLogs(const std::string& part);

}  // namespace engine::test
