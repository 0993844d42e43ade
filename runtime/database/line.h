// Gives up network connections to a database server that doesn't answer. The system would wait a quarter of
// an hour for an answer over a dead connection, and two minutes for a server that never accepts one. The
// program is frozen meanwhile.
#pragma once

#include <atomic>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

using Sockets = std::map<int, unsigned long>;  // the inode of each socket, by its file descriptor

// Create this object before the client library connects, and destroy it afterwards. It sets the new sockets
// to break when the server's computer is silent for too long. The library doesn't tell which sockets it uses,
// so this class looks for sockets that didn't exist before.
class ConnectionAttempt {
 public:
  // Breaks the new connection if the library is still connecting after `patience`, or as soon as
  // `is_needless` returns true.
  explicit ConnectionAttempt(
      std::chrono::seconds patience, std::function<bool()> is_needless = [] { return false; });
  ~ConnectionAttempt();
  ConnectionAttempt(const ConnectionAttempt&) = delete;

  Sockets new_sockets() const;

 private:
  const Sockets former_;
  std::jthread patience_;
};

// The sockets of one database connection, watched by a thread that breaks them when the server hangs. On
// these sockets a server that hangs looks like a busy one, because its computer still accepts what is sent.
// So when an answer takes long, the thread sends the server a simple request over a second connection. If
// that isn't answered either, the thread breaks these sockets and all others to the same server.
class Line {
 public:
  // `ask` sends the server a simple request over a second connection. It returns when the server has answered
  // or this second connection breaks.
  void open(Sockets sockets, std::function<void()> ask);
  // Breaks the sockets without logging off: if the server has already ended the connection, it might never
  // answer, although it still works.
  void cut();

  // Farewell: the connection is being closed and nobody needs the answer, so the sockets break after a second
  // without it.
  enum Answer { Needed, Farewell };
  // Exists while the caller waits for an answer from the server.
  class Wait {
   public:
    explicit Wait(Line& line, Answer answer = Needed) : line_(line) {
      // If an earlier signal has left EINTR here, the client library takes it for the result of its own call,
      // and repeats that call for ever.
      errno = 0;
      line_.waits(true, answer);
    }
    ~Wait() { line_.waits(false); }
    Wait(const Wait&) = delete;

   private:
    Line& line_;
  };

 private:
  void waits(bool begins, Answer answer = Needed);
  void watch(const std::stop_token& is_over);

  Sockets sockets_;
  std::function<void()> ask_;
  std::mutex mutex_;
  std::condition_variable_any over_;
  // When the wait for an answer began, or when the server last proved that it works; max() if nobody waits.
  std::chrono::steady_clock::time_point since_ = std::chrono::steady_clock::time_point::max();
  Answer answer_ = Needed;
  // Changes whenever a wait begins or ends, so that `watch_` notices an answer that comes while it checks the
  // server.
  std::atomic<int> answers_ = 0;
  std::jthread watch_;  // the last member, because its thread uses all others
};
