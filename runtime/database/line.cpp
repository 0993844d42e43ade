// Finds the sockets of new connections, and ends them or teaches them impatience.
#include "runtime/database/line.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/stat.h>

#include <filesystem>

namespace {

// In seconds. Whoever works when a line is cut is told within half a minute.
constexpr int longest_silence = 15, silence_before_question = 5, between_questions = 5;
// The same for a server that stands still: after the first it is asked something easy.
constexpr std::chrono::seconds longest_answer(8), easy_answer(10);

void set(int socket, int level, int option, int value) {
  (void)::setsockopt(socket, level, option, &value, sizeof value);  // else the system's own patience remains
}

void make_impatient(int socket) {
  set(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
  set(socket, IPPROTO_TCP, TCP_KEEPIDLE, silence_before_question);
  set(socket, IPPROTO_TCP, TCP_KEEPINTVL, between_questions);
  set(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, longest_silence * 1000);
}

Sockets sockets() {
  Sockets sockets;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd", ignored)) {
    const int handle = std::stoi(entry.path().filename());
    int protocol = 0;
    socklen_t length = sizeof protocol;
    struct stat about {};
    if (::getsockopt(handle, SOL_SOCKET, SO_PROTOCOL, &protocol, &length) == 0 && protocol == IPPROTO_TCP &&
        ::fstat(handle, &about) == 0)
      sockets[handle] = about.st_ino;
  }
  return sockets;
}

bool is_answered(const std::function<void()>& ask) {
  const auto before = std::chrono::steady_clock::now();
  const NewLine line(easy_answer);
  ask();
  return std::chrono::steady_clock::now() - before < easy_answer;
}

void break_off(const Sockets& lines) {
  Sockets present = sockets();  // a handle may have become another's
  for (const auto& [socket, number] : lines)
    if (present[socket] == number) ::shutdown(socket, SHUT_RDWR);
}

}  // namespace

NewLine::NewLine(std::chrono::seconds patience)
    : former_(sockets()), patience_([this, patience](const std::stop_token& is_made) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any waiting;
        // A server may have several addresses, which the library tries one after the other.
        for (auto time = std::chrono::milliseconds(patience);; time = std::chrono::milliseconds(100)) {
          waiting.wait_for(lock, is_made, time, [] { return false; });
          if (is_made.stop_requested()) return;
          break_off(made());
        }
      }) {}

NewLine::~NewLine() {
  patience_.request_stop();
  patience_.join();
  for (const auto& [socket, number] : made()) make_impatient(socket);
}

Sockets NewLine::made() const {
  Sockets made = sockets();
  std::erase_if(made, [this](const auto& socket) {
    const auto former = former_.find(socket.first);
    return former != former_.end() && former->second == socket.second;
  });
  return made;
}

void Line::open(Sockets sockets, std::function<void()> ask) {
  const std::lock_guard lock(mutex_);
  sockets_ = std::move(sockets);  // none when the database is in this machine
  ask_ = std::move(ask);
  if (!sockets_.empty() && !watch_.joinable())
    watch_ = std::jthread([this](const std::stop_token& is_over) { watch(is_over); });
}

void Line::waits(bool begins) {
  if (!watch_.joinable()) return;
  const std::lock_guard lock(mutex_);
  since_ = begins ? Clock::now() : Clock::time_point::max();
  ++answers_;
}

void Line::watch(const std::stop_token& is_over) {
  std::unique_lock lock(mutex_);
  while (!is_over.stop_requested()) {
    over_.wait_for(lock, is_over, std::chrono::seconds(1), [] { return false; });
    if (sockets_.empty() || since_ > Clock::now() - longest_answer) continue;
    const int answers = answers_;
    const std::function<void()> ask = ask_;
    lock.unlock();
    const bool lives = is_answered(ask);
    lock.lock();
    if (answers != answers_) continue;
    if (!lives) break_off(sockets_);
    since_ = Clock::now();
  }
}
