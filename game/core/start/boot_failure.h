#pragma once
// The start has failed and nothing will go on: says so on the screen, or ends the run with a failure where
// nobody looks.

#include <exception>
#include <string>

namespace core {

void ShowBootFailure(const std::string& stage, const std::exception_ptr& error);
void MakeBootFailureScreen(const std::string& stage, const std::exception_ptr& error);

}  // namespace core
