// The line to a server. The system waits a quarter of an hour for an answer over one that is dead, and two
// minutes for a server that never takes up a connection. The program stands still meanwhile.
#pragma once

#include <atomic>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

using Sockets = std::map<int, unsigned long>;  // handle and number of each

// Exists while the client library connects, which keeps its sockets to itself: they are the new ones.
class NewLine {
 public:
  // Gives the connection up when it isn't made within this time, or when nobody needs it any more.
  explicit NewLine(
      std::chrono::seconds patience, std::function<bool()> is_needless = [] { return false; });
  // One that was made breaks from now on where the other end is silent for too long.
  ~NewLine();
  NewLine(const NewLine&) = delete;

  Sockets made() const;

 private:
  const Sockets former_;
  std::jthread patience_;
};

// The line that a connection works with. A server that stands still can't be told from a busy one there: its
// machine goes on taking what is sent. So when an answer takes long, the server is asked something easy over
// another line, and only silence there breaks this one, with all others to the same server.
class Line {
 public:
  // `ask` puts that question, and returns when it is answered or its own line breaks.
  void open(Sockets sockets, std::function<void()> ask);
  // To one that is lost nothing more is said. Where the server has ended the connection alone, it may never
  // answer there again, though it lives.
  void cut();

  // Exists while somebody waits for an answer. To a farewell none is needed: the line breaks soon without it.
  enum Answer { Needed, Farewell };
  class Wait {
   public:
    explicit Wait(Line& line, Answer answer = Needed) : line_(line) {
      errno = 0;  // the engine takes a signal that came before for one of its own, and tries for ever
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
  // When the server was last known to live.
  std::chrono::steady_clock::time_point since_ = std::chrono::steady_clock::time_point::max();
  Answer answer_ = Needed;
  std::atomic<int> answers_ = 0;  // so far
  std::jthread watch_;            // the last member: it uses all others
};
