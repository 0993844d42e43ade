// Runs tests that need a real desktop, which moves the focus from window to window. Starts one for them.
#include <sys/prctl.h>

#include <QProcess>
#include <csignal>

#include "runtime/window/accents.h"
#include "tests/driver/run.h"

namespace {

class Desktop {
 public:
  Desktop() {
    screen_.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    // The system ends these processes together with this one. Otherwise they would outlive a test that
    // crashes, and the test would seem to run on.
    for (QProcess* process : {&manager_, &screen_})
      process->setChildProcessModifier([] { ::prctl(PR_SET_PDEATHSIG, SIGKILL); });
    // Without -noreset Xvfb restarts when its last client leaves, such as the first xdotool below, and loses
    // openbox, which is just starting.
    screen_.start("Xvfb", {"-displayfd", "1", "-screen", "0", "1366x768x24", "-nolisten", "tcp", "-noreset"});
    while (!screen_.canReadLine() && screen_.waitForReadyRead(-1)) continue;
    const QByteArray number = screen_.readLine().trimmed();
    if (number.isEmpty()) qFatal("Xvfb doesn't start");
    qputenv("DISPLAY", ':' + number);
    qputenv("QT_QPA_PLATFORM", "xcb");
    qunsetenv("SESSION_MANAGER");
    const QString manager = qEnvironmentVariable("WINDOW_MANAGER", "openbox");
    manager_.start(manager, {});
    if (!manager_.waitForStarted(-1)) qFatal("%s doesn't start", qUtf8Printable(manager));
    while (!manages_windows())
      if (manager_.waitForFinished(50))
        qFatal("%s ends: %s", qUtf8Printable(manager), manager_.readAllStandardError().constData());
    qputenv("WINDOW_MANAGER_ID", QByteArray::number(manager_.processId()));
  }
  ~Desktop() {
    for (QProcess* process : {&manager_, &screen_}) {
      process->kill();
      process->waitForFinished();
    }
  }

 private:
  static bool manages_windows() {
    QProcess asked;
    asked.start("xdotool", {"get_num_desktops"});
    return asked.waitForFinished(-1) && asked.exitCode() == 0;
  }

  QProcess screen_, manager_;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc > 1 && QByteArray(argv[1]).startsWith("--gtest_list_tests")) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    return run_tests(argc, argv);
  }
  const Desktop desktop;
  use_own_accents();
  return run_tests(argc, argv);
}
