// A printer for the tests, which keeps what it is sent; no other one can be reached while they run.
#pragma once

#include <cups/cups.h>

#include <QByteArray>
#include <thread>

// At the start of a suite: what its tests try comes out of nobody's printer.
inline void hide_printers() {
  qputenv("CUPS_SERVER", "/dev/null");
  qputenv("DBUS_SYSTEM_BUS_ADDRESS", "unix:path=/dev/null");  // by which those of the network are found
}

// "Oficina" has letter and legal paper, and leaves half an inch blank above and below. Who names no paper
// gets A4.
class TestPrinter {
 public:
  TestPrinter();
  ~TestPrinter();
  TestPrinter(const TestPrinter&) = delete;

  bool is_off = false, is_paused = false, refuses = false, lacks_legal = false, lacks_colours = false;
  QByteArray paper, driver_paper, pdf;  // of the last document
  int copies = 0;

 private:
  void serve();
  void answer(http_t* program);
  void describe(ipp_t* answer) const;

  int socket_;
  std::thread thread_;
};
