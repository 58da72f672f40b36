#pragma once
// Processes of a sweep, side by side.

#include <fmt/core.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <filesystem>
#include <functional>
#include <list>
#include <system_error>
#include <thread>

namespace game::test::tours {

// Lives no longer than its owner.
class Process {
 public:
  explicit Process(const std::function<void()>& work) {
    std::fflush(stdout);
    _id = fork();
    if (_id < 0) throw std::system_error(errno, std::generic_category(), "No further process");
    if (_id > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    work();
    std::exit(0);  // where a sanitizer has its last word
  }
  ~Process() { Kill(); }
  Process(const Process&) = delete;

  bool IsRunning() {
    if (_id != 0 && waitpid(_id, &_status, WNOHANG) == _id) _id = 0;
    return _id != 0;
  }
  void Kill() {
    if (_id == 0) return;
    kill(_id, SIGKILL);
    waitpid(std::exchange(_id, 0), nullptr, 0);
  }
  // Once it has ended by itself.
  bool HasEndedWell() const { return _status == 0; }
  std::string End() const {
    return WIFSIGNALED(_status) ? fmt::format("the game has crashed ({})", strsignal(WTERMSIG(_status)))
                                : fmt::format("the game has ended with {}", WEXITSTATUS(_status));
  }

 private:
  pid_t _id = 0;
  int _status = 0;
};

// The work of a process that becomes the program which players start. Nobody plays it.
inline std::function<void()> PlayersProgram(const std::string& dataFolder, const std::string& output) {
  return [dataFolder, output] {
    if (std::freopen(output.c_str(), "w", stdout)) dup2(STDOUT_FILENO, STDERR_FILENO);
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("zelvorin");
    execl(program.c_str(), program.c_str(), "--no-drawing", "--data", dataFolder.c_str(), nullptr);
    std::perror(program.c_str());
    std::_Exit(127);
  };
}

// Runs `count` tasks, so many at a time. A task's Poll returns false once it is over.
template <class Task, class Begin>
void RunAll(int count, int atATime, Begin begin) {
  std::list<Task> running;
  for (int begun = 0; begun < count || !running.empty();
       std::this_thread::sleep_for(std::chrono::milliseconds(20))) {
    if (begun < count && int(running.size()) < atATime) begin(running, begun++);
    running.remove_if([](Task& task) { return !task.Poll(); });
    std::fflush(stdout);
  }
}

}  // namespace game::test::tours
