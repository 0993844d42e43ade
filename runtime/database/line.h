// The line to a server. The system waits a quarter of an hour for an answer over one that is dead, and two
// minutes for a server that never takes up a connection. The program stands still meanwhile.
#pragma once

#include <chrono>
#include <map>
#include <thread>

// Exists while the client library connects, which keeps its sockets to itself: they are the new ones.
class NewLine {
 public:
  // Gives the connection up when it isn't made within this time.
  explicit NewLine(std::chrono::seconds patience);
  // One that was made breaks from now on where the other end is silent for too long.
  ~NewLine();
  NewLine(const NewLine&) = delete;

 private:
  using Sockets = std::map<int, unsigned long>;  // handle and number of each
  static Sockets sockets();
  Sockets made() const;

  const Sockets former_ = sockets();
  std::jthread patience_;
};
