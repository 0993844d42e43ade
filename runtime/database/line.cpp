// Finds the sockets of new connections, and ends them or teaches them impatience.
#include "runtime/database/line.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/stat.h>

#include <condition_variable>
#include <filesystem>
#include <mutex>

namespace {

// In seconds. Whoever works when a line is cut is told within half a minute.
constexpr int longest_silence = 15, silence_before_question = 5, between_questions = 5;

void set(int socket, int level, int option, int value) {
  (void)::setsockopt(socket, level, option, &value, sizeof value);  // else the system's own patience remains
}

void make_impatient(int socket) {
  set(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
  set(socket, IPPROTO_TCP, TCP_KEEPIDLE, silence_before_question);
  set(socket, IPPROTO_TCP, TCP_KEEPINTVL, between_questions);
  set(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, longest_silence * 1000);
}

}  // namespace

NewLine::NewLine(std::chrono::seconds patience)
    : patience_([this, patience](const std::stop_token& is_made) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any waiting;
        // A server may have several addresses, which the library tries one after the other.
        for (auto time = std::chrono::milliseconds(patience);; time = std::chrono::milliseconds(100)) {
          waiting.wait_for(lock, is_made, time, [] { return false; });
          if (is_made.stop_requested()) return;
          for (const auto& [socket, number] : made()) ::shutdown(socket, SHUT_RDWR);
        }
      }) {}

NewLine::~NewLine() {
  patience_.request_stop();
  patience_.join();
  for (const auto& [socket, number] : made()) make_impatient(socket);
}

NewLine::Sockets NewLine::sockets() {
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

NewLine::Sockets NewLine::made() const {
  Sockets made = sockets();
  std::erase_if(made, [this](const auto& socket) {
    const auto former = former_.find(socket.first);
    return former != former_.end() && former->second == socket.second;
  });
  return made;
}
