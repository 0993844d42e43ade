// Finds the sockets of new connections, limits how long they wait for the server, and breaks them.
#include "runtime/database/line.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <string>
#include <utility>

using namespace std::chrono_literals;
using std::chrono::steady_clock;

namespace {

// In seconds. When the server's computer is silent, TCP asks it whether it is still there. So if the network
// fails while the user works, he gets an error within half a minute.
constexpr int longest_silence = 15, silence_before_question = 5, between_questions = 5;
// If an answer takes longer than `longest_answer`, the server is sent a simple request, and has `easy_answer`
// to reply.
constexpr std::chrono::seconds longest_answer(8), easy_answer(10);
constexpr std::chrono::seconds longest_farewell(1);

void set(int socket, int level, int option, int value) {
  // If this fails, the system's own time limits remain.
  (void)::setsockopt(socket, level, option, &value, sizeof value);
}

void make_impatient(const Sockets& lines) {
  for (const auto& [socket, number] : lines) {
    set(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
    set(socket, IPPROTO_TCP, TCP_KEEPIDLE, silence_before_question);
    set(socket, IPPROTO_TCP, TCP_KEEPINTVL, between_questions);
    set(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, longest_silence * 1000);
  }
}

// Returns the inode of a TCP socket, or 0 if the file descriptor belongs to anything else.
unsigned long number_of(int handle) {
  int protocol = 0;
  socklen_t length = sizeof protocol;
  struct stat about {};
  const bool is_line = ::getsockopt(handle, SOL_SOCKET, SO_PROTOCOL, &protocol, &length) == 0 &&
                       protocol == IPPROTO_TCP && ::fstat(handle, &about) == 0;
  return is_line ? about.st_ino : 0;
}

Sockets sockets() {
  namespace fs = std::filesystem;
  Sockets sockets;
  std::error_code end;
  for (fs::directory_iterator each("/proc/self/fd", end); each != fs::directory_iterator();
       each.increment(end)) {
    const int handle = std::atoi(each->path().filename().c_str());
    if (const unsigned long number = number_of(handle)) sockets[handle] = number;
  }
  return sockets;
}

void break_off(const Sockets& lines) {
  for (const auto& [handle, number] : lines) {
    if (number_of(handle) != number) continue;
    // The library may close `handle` at any moment, and the system then gives the same number to another
    // socket. That can't happen to a duplicate.
    const int own = ::dup(handle);
    if (number_of(own) == number) ::shutdown(own, SHUT_RDWR);
    ::close(own);
  }
}

std::string server_of(int handle) {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  if (::getpeername(handle, reinterpret_cast<sockaddr*>(&address), &length) != 0) return {};
  return {reinterpret_cast<const char*>(&address), length};
}

// Returns all sockets that lead to the same server as `lines`, also those of other connections and of a
// connection that is still being made.
Sockets all_to_the_server_of(const Sockets& lines) {
  std::set<std::string> servers;
  for (const auto& [handle, number] : lines)
    if (number_of(handle) == number) servers.insert(server_of(handle));
  servers.erase("");  // broken sockets have no server
  Sockets all = sockets();
  std::erase_if(all, [&](const auto& line) { return !servers.contains(server_of(line.first)); });
  return all;
}

bool is_answered(const std::function<void()>& ask, const std::function<bool()>& is_needless) {
  const auto before = steady_clock::now();
  const ConnectionAttempt connecting(easy_answer, is_needless);
  ask();
  return steady_clock::now() - before < easy_answer;
}

}  // namespace

ConnectionAttempt::ConnectionAttempt(std::chrono::seconds patience, std::function<bool()> is_needless)
    : former_(sockets()),
      patience_([this, end = steady_clock::now() + patience,
                 is_needless = std::move(is_needless)](const std::stop_token& is_made) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any waiting;
        // Breaks all new sockets, not only the first: a server may have several addresses, which the library
        // tries one after the other, each with a new socket.
        while (!is_made.stop_requested()) {
          waiting.wait_for(lock, is_made, 100ms, [] { return false; });
          make_impatient(new_sockets());  // not only at the end: connecting may include a sweep of minutes
          const bool is_vain = steady_clock::now() >= end || is_needless();
          if (is_vain && !is_made.stop_requested()) break_off(new_sockets());
        }
      }) {}

ConnectionAttempt::~ConnectionAttempt() {
  patience_.request_stop();
  patience_.join();
  make_impatient(new_sockets());
}

Sockets ConnectionAttempt::new_sockets() const {
  Sockets made = sockets();
  std::erase_if(made, [this](const auto& socket) {
    const auto former = former_.find(socket.first);
    return former != former_.end() && former->second == socket.second;
  });
  return made;
}

// Restarts the time limit: the caller has waited for the connection, and next waits for an answer.
void Line::open(Sockets sockets, std::function<void()> ask) {
  const std::lock_guard lock(mutex_);
  sockets_ = std::move(sockets);  // no sockets if the engine runs inside the program
  ask_ = std::move(ask);
  since_ = steady_clock::now();
  if (!sockets_.empty() && !watch_.joinable())
    watch_ = std::jthread([this](const std::stop_token& is_over) { watch(is_over); });
}

void Line::cut() {
  const std::lock_guard lock(mutex_);
  break_off(std::exchange(sockets_, {}));
}

void Line::waits(bool begins, Answer answer) {
  if (!watch_.joinable()) return;
  const std::lock_guard lock(mutex_);
  since_ = begins ? steady_clock::now() : steady_clock::time_point::max();
  answer_ = answer;
  ++answers_;
}

void Line::watch(const std::stop_token& is_over) {
  std::unique_lock lock(mutex_);
  while (!is_over.stop_requested()) {
    over_.wait_for(lock, is_over, 500ms, [] { return false; });
    const auto longest = answer_ == Farewell ? longest_farewell : longest_answer;
    if (sockets_.empty() || since_ > steady_clock::now() - longest) continue;
    if (answer_ == Farewell) {
      break_off(sockets_);
      continue;
    }
    const std::function<void()> ask = ask_;
    const auto is_needless = [&, answers = answers_.load()] {
      return answers_ != answers || is_over.stop_requested();
    };
    lock.unlock();
    const bool lives = is_answered(ask, is_needless);
    lock.lock();
    if (is_needless()) continue;
    if (!lives) break_off(all_to_the_server_of(sockets_));
    since_ = steady_clock::now();
  }
}
