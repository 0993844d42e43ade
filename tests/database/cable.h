// The cable between a program and its server, which can be cut at the worst moment.
#pragma once

#include <QTcpServer>
#include <QTcpSocket>
#include <atomic>
#include <future>
#include <memory>
#include <thread>
#include <vector>

class Cable {
 public:
  explicit Cable(int server) : server_(server), port_(listening_.get_future().get()) {}
  ~Cable() {
    is_over_ = true;
    thread_.join();
  }

  int port() const { return port_; }

  // A commit is two questions: its transaction's number, then the commit itself. What is cut joins again at
  // once, unless it `stays` cut until mend().
  enum Lost { Question, Answer };
  void cut_at_commit(Lost lost, bool stays = false) {
    lost_ = lost;
    stays_cut_ = stays;
    left_ = 2;
  }
  void mend() { is_cut_ = false; }
  // Joins again at once, too. The server never learns of it.
  void cut_unnoticed() { is_unnoticed_ = true; }

 private:
  void run() {
    std::vector<std::unique_ptr<QTcpSocket>> forgotten;
    QTcpServer end;
    end.listen(QHostAddress::LocalHost);
    listening_.set_value(end.serverPort());
    while (!is_over_)
      if (end.waitForNewConnection(20)) {
        const std::unique_ptr<QTcpSocket> program(end.nextPendingConnection());
        if (is_cut_) continue;
        auto server = std::make_unique<QTcpSocket>();
        join(*program, *server);
        if (is_unnoticed_.exchange(false)) forgotten.push_back(std::move(server));
      }
  }
  void join(QTcpSocket& program, QTcpSocket& server) {
    server.connectToHost(QHostAddress::LocalHost, quint16(server_));
    if (!server.waitForConnected()) return;
    while (!is_over_ && !is_unnoticed_ && pass(program, server, Question) && pass(server, program, Answer)) {
    }
  }
  bool pass(QTcpSocket& from, QTcpSocket& to, Lost what) {
    if (!from.waitForReadyRead(1)) return from.state() == QTcpSocket::ConnectedState;
    const QByteArray bytes = from.readAll();
    if (left_ > 0 && what == lost_ && --left_ == 0) {
      is_cut_ = stays_cut_.load();
      return false;
    }
    to.write(bytes);
    return to.waitForBytesWritten();
  }

  const int server_;
  std::promise<int> listening_;
  std::atomic<Lost> lost_ = Answer;
  std::atomic<int> left_ = 0;
  std::atomic<bool> is_over_ = false, is_cut_ = false, stays_cut_ = false, is_unnoticed_ = false;
  std::thread thread_{[this] { run(); }};
  const int port_;
};
