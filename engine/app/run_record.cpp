/*
 * Keeps a small page of facts about the running program in a file mapped into memory, so they
 * outlast a kill. The constructor turns the page left by the last run into an entry of the list on
 * disk, clears it and installs the signal handlers. While the program runs, End notes the first
 * end, and NoteAlive and NoteSilence keep the signs of life from a watching thread. In the next
 * run ReadPage judges from these what happened. The static calls other than Read go through
 * current, which is null outside a record's life.
 */
#include "engine/app/run_record.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <pthread.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ctime>
#include <exception>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/data/archive.h"

namespace engine {
namespace {

constexpr char kPageFile[] = "run.page", kRunsFile[] = "runs.json";
constexpr uint32_t kMark = 0x5a52554e;  // changes with the page's form
constexpr double kLowMemory = 0.03;     // of all there is
constexpr int kMostFrames = 48;
constexpr int kTraceSignal = SIGUSR2;
constexpr int kCrashes[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};

struct Page {
  uint32_t mark;
  char bootId[40];
  int64_t seen;  // the last sign of life, Unix milliseconds; several threads write it
  int64_t rssKb;
  int32_t end, status;  // 0: nobody has noted an end
  int32_t hasFocus, isMemoryLow, isSilent;
  char description[256];
  char trace[2800];
};
// Lives as raw bytes in the file, where a later process reads it, so it must be plain data.
static_assert(sizeof(Page) <= 4096 && std::is_trivially_copyable_v<Page>);

std::atomic<Page*> current = nullptr;
std::atomic<bool> hasEnded = false;  // somebody has noted an end, or is about to
int pageFile = -1;
pthread_t mainThread;
struct sigaction before[NSIG];

// The call stack that the main thread leaves for the watcher.
void* frames[kMostFrames];
// 0 until the handler has answered; NoteSilence polls it.
std::atomic<int> frameCount = 0;

int64_t NowMs() {  // allowed in a signal handler
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1000000;
}

template <size_t Size>
void Copy(char (&to)[Size], const char* text) {
  std::strncpy(to, text, Size - 1);
  to[Size - 1] = 0;
}

std::string FirstWord(const char* file) {
  std::string word;
  std::ifstream(file) >> word;
  return word;
}

bool IsMemoryLow() {
  std::ifstream file("/proc/meminfo");
  std::string name, unit;
  double kilobytes = 0, total = 0, free = 0;
  // getline takes the rest of the line, which is the unit or nothing.
  while (file >> name >> kilobytes && std::getline(file, unit)) {
    if (name == "MemTotal:") total = kilobytes;
    if (name == "MemAvailable:") free = kilobytes;
  }
  // With 16000000 kB in all, 400000 kB available is 0.025 and counts as low. Without a total the
  // answer is no.
  return total > 0 && free / total < kLowMemory;
}

PastRun ReadPage(const Page& page) {
  PastRun run;
  run.Timestamp = page.seen;
  run.RssKb = page.rssKb;
  run.HadFocus = page.hasFocus;
  run.Description = page.description;
  auto ended = [&](RunEnd reason, int status) { run.Reason = reason, run.Status = status; };
  // The order decides: a noted end beats every guess, then comes a hang, then low memory. A
  // changed boot id means that the machine went down; the same one leaves a plain kill.
  if (page.end) {
    ended(RunEnd(page.end), page.status);
  } else if (page.isSilent) {
    ended(RunEnd::Silent, 0);
    run.Trace = page.trace;
  } else if (page.isMemoryLow) {
    ended(RunEnd::LowMemory, SIGKILL);
  } else if (FirstWord("/proc/sys/kernel/random/boot_id") != page.bootId) {
    ended(RunEnd::MachineEnded, 0);
  } else {
    ended(RunEnd::Killed, SIGKILL);
  }
  return run;
}

struct Runs {
  std::vector<PastRun> runs;
  void Fields(Archive& a) { a("runs", runs); }
};

// Puts the earlier handling back and raises the signal again. It is blocked while this handler
// runs, so it strikes on return.
void OnCrash(int signal, siginfo_t*, void*) {
  RunRecord::End(RunEnd::Crash, signal);
  sigaction(signal, &before[signal], nullptr);
  raise(signal);
}

void OnTrace(int, siginfo_t*, void*) { frameCount = backtrace(frames, kMostFrames); }

void SetHandler(int signal, void (*handler)(int, siginfo_t*, void*), int flags) {
  struct sigaction action{};
  action.sa_sigaction = handler;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK | flags;
  sigaction(signal, &action, &before[signal]);
}

[[noreturn]] void OnUncaught() {
  if (auto error = std::current_exception())
    RunRecord::End(RunEnd::Error, 0, (TypeNameOf(error) + ": " + MessageOf(error)).c_str());
  // Raises SIGABRT, but OnCrash can't replace an error noted above, as the first end counts.
  // Without a current exception the abort itself is noted.
  std::abort();
}

std::terminate_handler beforeTerminate = nullptr;
alignas(16) char crashStack[1 << 16];  // for a main thread whose own is full

}  // namespace

RunRecord::RunRecord(const std::string& folder) {
  if (folder.empty() || current) return;
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  int file = ::open((folder + "/" + kPageFile).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0) return;
  // Another run has this folder: the page is its own. On a full disk there is no room for one, and touching a page
  // without room would end the run.
  if (::flock(file, LOCK_EX | LOCK_NB) != 0 || ::posix_fallocate(file, 0, sizeof(Page)) != 0) {
    ::close(file);
    return;
  }
  void* memory = ::mmap(nullptr, sizeof(Page), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
  if (memory == MAP_FAILED) {
    ::close(file);
    return;
  }
  auto* page = static_cast<Page*>(memory);
  // A page just made is all zeros and has no mark, so a first run adds no entry.
  if (page->mark == kMark) {
    Guard("the record of the last run", [&] {
      Runs all{Read(folder)};
      all.runs.insert(all.runs.begin(), ReadPage(*page));
      if (all.runs.size() > MostRuns) all.runs.resize(MostRuns);
      // Written beside the old list and then renamed over it, so a failed write leaves the old one
      // whole.
      const std::string path = folder + "/" + kRunsFile, next = path + ".new";
      if (!(std::ofstream(next) << Archive::Write(all).Write(1)).flush())
        throw IoError(next + " can't be written.");
      std::filesystem::rename(next, path);
    });
  }
  *page = {};
  Copy(page->bootId, FirstWord("/proc/sys/kernel/random/boot_id").c_str());
  page->seen = NowMs();
  page->hasFocus = 1;
  page->mark = kMark;
  // Stays open to keep the lock on the folder's page.
  pageFile = file;
  mainThread = pthread_self();
  hasEnded = false;
  // From here on the static calls work; the handlers installed below need it.
  current = page;

  stack_t stack{};
  stack.ss_sp = crashStack;
  stack.ss_size = sizeof crashStack;
  sigaltstack(&stack, nullptr);
  backtrace(frames, 1);  // its first call loads a library, which no signal handler may do
  for (int signal : kCrashes) SetHandler(signal, OnCrash, 0);
  SetHandler(kTraceSignal, OnTrace, SA_RESTART);
  beforeTerminate = std::set_terminate(OnUncaught);
}

RunRecord::~RunRecord() {
  Page* page = current.exchange(nullptr);
  if (!page) return;
  std::set_terminate(beforeTerminate);
  for (int signal : kCrashes) sigaction(signal, &before[signal], nullptr);
  sigaction(kTraceSignal, &before[kTraceSignal], nullptr);
  ::munmap(page, sizeof(Page));
  ::close(pageFile);
}

void RunRecord::End(RunEnd reason, int status, const char* description) {
  Page* page = current;
  // The exchange lets a single caller through, whichever thread or handler comes first.
  if (!page || hasEnded.exchange(true)) return;
  Copy(page->description, description);
  page->status = status;
  std::atomic_ref(page->seen) = NowMs();
  // Comes last: ReadPage takes status and description as they are once this isn't 0.
  page->end = int(reason);
}

void RunRecord::SetFocus(bool hasFocus) {
  if (Page* page = current) page->hasFocus = hasFocus;
}

void RunRecord::NoteAlive() {
  Page* page = current;
  if (!page) return;
  page->isSilent = 0;
  int64_t size = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> size >> resident;
  // statm counts pages: 25600 of 4096 bytes are 102400 kB.
  page->rssKb = resident * sysconf(_SC_PAGESIZE) / 1024;
  page->isMemoryLow = IsMemoryLow();
  // After a noted end the timestamp stays that of the end.
  if (!hasEnded) std::atomic_ref(page->seen) = NowMs();
}

void RunRecord::NoteSilence() {
  Page* page = current;
  // One trace for each silence; NoteAlive allows the next.
  if (!page || page->isSilent) return;
  frameCount = 0;
  pthread_kill(mainThread, kTraceSignal);
  // Gives the main thread about 100 ms to answer; if it doesn't, the trace keeps only its heading.
  for (int i = 0; i < 100 && frameCount == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  std::string trace = "\"main\" prio=0";
  for (int i = 0; i < frameCount; ++i) {
    Dl_info place{};
    const bool isKnown = dladdr(frames[i], &place) && place.dli_fname;
    // Relative to where the module is loaded, which may differ from run to run: 0x7f2a40 in one
    // loaded at 0x7f0000 becomes 0x2a40.
    const auto offset = uintptr_t(frames[i]) - (isKnown ? uintptr_t(place.dli_fbase) : 0);
    const std::string module = isKnown ? std::filesystem::path(place.dli_fname).filename().string() : "?";
    trace += fmt::format("\n  at {}+{:#x}", module, offset);
  }
  Copy(page->trace, trace.c_str());
  page->isSilent = 1;
}

std::vector<PastRun> RunRecord::Read(const std::string& folder) {
  std::ifstream file(folder + "/" + kRunsFile);
  if (!file) return {};
  std::stringstream text;
  text << file.rdbuf();
  Runs all;
  try {
    Archive::Read(Json::Parse(text.str()), all);
  } catch (const FormatError& error) {  // nothing that a player would miss
    log::Warning("[RunRecord] {} is damaged and begins anew: {}", kRunsFile, error.what());
    return {};
  }
  return all.runs;
}

}  // namespace engine
