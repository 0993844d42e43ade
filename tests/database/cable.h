// Simulates the cable between programs and their database server. The cable can be slow or cut, and counts
// how often programs wait for an answer.
#pragma once

#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>
#include <QTimer>
#include <atomic>
#include <future>
#include <memory>
#include <utility>

class Cable : private QThread {
 public:
  explicit Cable(int server, int round_trip_ms = 0) : server_(server), round_trip_ms_(round_trip_ms) {
    start();
    port_ = listening_.get_future().get();
  }
  ~Cable() override {
    quit();
    wait();
  }

  int port() const { return port_; }
  int round_trips() const { return round_trips_; }  // how often programs have waited

  // What is lost when the cable is cut. `Question`: the program's request to the database. `Answer`: the
  // server's answer to this request. `Rest`: everything that the server sends after this answer, while the
  // connection stays open.
  enum Lost { Question, Answer, Rest };
  // Cuts the cable at the program's next request to the database, or at a later one: with `question` = 3 at
  // the third. Programs can connect again at once, unless the cable `stays` cut until mend().
  void cut(Lost lost, bool stays = false, int question = 1) {
    lost_ = lost;
    stays_cut_ = stays;
    left_ = question;
  }
  bool will_be_cut() const { return left_ > 0; }
  void mend() { is_cut_ = false; }
  // Cuts the connection at the next request, but only the program notices: for the server, the connection
  // stays open. Programs can connect again at once.
  void cut_unnoticed() { is_unnoticed_ = true; }

 private:
  void run() override {
    QTcpServer end;
    forgotten_ = &end;
    connect(&end, &QTcpServer::newConnection, &end, [&] { join(end.nextPendingConnection()); });
    end.listen(QHostAddress::LocalHost);
    listening_.set_value(end.serverPort());
    exec();
  }

  void join(QTcpSocket* program) {
    auto* const server = new QTcpSocket(program);
    server->connectToHost(QHostAddress::LocalHost, quint16(server_));
    if (is_cut_ || !server->waitForConnected()) return program->deleteLater();
    for (QTcpSocket* end : {program, server}) end->setSocketOption(QTcpSocket::LowDelayOption, 1);
    connect(server, &QTcpSocket::disconnected, program, &QTcpSocket::disconnectFromHost);
    connect(program, &QTcpSocket::disconnected, program, &QObject::deleteLater);

    const auto waits = std::make_shared<bool>(false);  // the program waits for an answer
    connect(program, &QTcpSocket::readyRead, server, [=, this] {
      const QByteArray bytes = program->readAll();
      if (is_unnoticed_.exchange(false)) return forget(program, server);
      if (!std::exchange(*waits, true)) {
        ++round_trips_;
        if (is_lost(Question)) return program->deleteLater();
      }
      QTimer::singleShot(round_trip_ms_, Qt::PreciseTimer, server, [=] { server->write(bytes); });
    });
    connect(server, &QTcpSocket::readyRead, program, [=, this] {
      const QByteArray bytes = server->readAll();
      const bool is_answer = std::exchange(*waits, false);
      if (is_answer && is_lost(Answer)) return program->deleteLater();
      program->write(bytes);
      if (is_answer && is_lost(Rest)) server->disconnect(program);
    });
  }

  void forget(QTcpSocket* program, QTcpSocket* server) {
    server->disconnect();
    server->setParent(forgotten_);
    program->deleteLater();
  }

  bool is_lost(Lost what) {
    if (left_ == 0 || what != lost_ || --left_ > 0) return false;
    is_cut_ = stays_cut_.load();
    return true;
  }

  const int server_, round_trip_ms_;
  int port_ = 0;
  QObject* forgotten_ = nullptr;  // owns the connections that the server believes to be open
  std::promise<int> listening_;
  std::atomic<int> round_trips_ = 0;
  std::atomic<Lost> lost_ = Answer;
  std::atomic<int> left_ = 0;
  std::atomic<bool> is_cut_ = false, stays_cut_ = false, is_unnoticed_ = false;
};
