#pragma once
// An error in the log that a test does not expect fails that test, whatever else it checks. There is nothing
// to set up: it holds for every test of the program.
//
//   ExpectLog("There is no scene \"nowhere\"");   // this error must come before the test ends; each line
//   counts once ExpectLogs("ContentError");                  // any number of such errors, at least one

#include <string>

namespace engine::test {

void ExpectLog(const std::string& part);
void ExpectLogs(const std::string& part);

}  // namespace engine::test
