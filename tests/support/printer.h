// A simulated printer that keeps what it is sent. Tests can't reach any real one.
#pragma once

#include <cups/cups.h>

#include <QByteArray>
#include <thread>

// Call it at the start of a suite, so that no test prints on a real printer.
inline void hide_printers() {
  qputenv("CUPS_SERVER", "/dev/null");
  qputenv("DBUS_SYSTEM_BUS_ADDRESS", "unix:path=/dev/null");  // otherwise CUPS finds network printers
}

// The printer is called "Oficina", takes letter and legal paper, and leaves half an inch blank above and
// below. Documents that name no paper get A4.
class TestPrinter {
 public:
  TestPrinter();
  ~TestPrinter();
  TestPrinter(const TestPrinter&) = delete;

  bool is_off = false, is_paused = false, refuses = false, lacks_legal = false, lacks_colours = false;
  QByteArray paper, driver_paper, pdf;  // names of the paper, and the last printed document
  int copies = 0;

 private:
  void serve();
  void answer(http_t* program);
  void describe(ipp_t* answer) const;

  int socket_;
  std::thread thread_;
};
