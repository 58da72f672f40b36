/*
 * Checks an address letter by letter and starts xdg-open for a target, as a child process of its
 * own.
 */
#include "engine/app/opener.h"

#include <spawn.h>
#include <sys/wait.h>

#include <cstring>
#include <thread>

extern char** environ;

namespace engine {

bool IsSafeUrl(const std::string& url) {
  constexpr char kScheme[] = "https://";
  // sizeof counts the closing zero, hence the - 1: the scheme has 8 letters, and an address needs
  // a ninth.
  if (url.compare(0, sizeof kScheme - 1, kScheme) != 0 || url.size() <= sizeof kScheme - 1) return false;
  for (char c : url) {
    bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
    if (!isLetter && !std::strchr("-._~:/?#[]@!$&'()*+,;=%", c)) return false;
  }
  return true;
}

bool OpenOnDesktop(const std::string& target) {
  char program[] = "xdg-open";
  std::string text = target;
  char* arguments[] = {program, text.data(), nullptr};
  pid_t child = 0;
  if (posix_spawnp(&child, program, nullptr, nullptr, arguments, environ) != 0) return false;
  // Waiting collects the child, which would otherwise stay as a zombie.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();  // it may live as long as the browser
  return true;
}

}  // namespace engine
