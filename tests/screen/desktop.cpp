// What only a real desktop does to windows.
#include <gtest/gtest.h>
#include <xcb/xproto.h>

#include <QAbstractEventDispatcher>
#include <QProcess>
#include <QTest>
#include <QTimer>

#include "runtime/window/front.h"
#include "runtime/window/window.h"

namespace {

class Desktop : public testing::Test {
 protected:
  Desktop() {
    frame.show();
    bring_to_front(frame);
  }
  static void order(const char* command, const QWidget& window) {
    QProcess::execute("xdotool", {command, QString::number(window.winId())});
  }

  Window frame{Window::Kind::Main, "Marco", 4000, 2000};
};

}  // namespace

TEST_F(Desktop, leaves_a_question_standing_when_the_program_was_an_icon) {
  QTimer::singleShot(0, [&] {
    auto* question = static_cast<Window*>(asking_window());
    const auto has_keyboard = [&] { return question->isActiveWindow(); };
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
    order("windowminimize", frame);
    EXPECT_TRUE(QTest::qWaitFor([&] { return frame.isMinimized(); }));
    order("windowactivate", frame);
    EXPECT_TRUE(QTest::qWaitFor(has_keyboard));
    EXPECT_EQ(asking_window(), question);
    question->close_window();
  });
  Windows::open("question", [] { return new Window(Window::Kind::Response, "Pregunta", 1000, 1000); }, {});
}

TEST_F(Desktop, sends_keys_to_a_menu_that_has_closed_meanwhile) {
  xcb_key_press_event_t key{};
  key.response_type = XCB_KEY_PRESS;
  key.event = 1;  // no window has this number any more
  qintptr unused = 0;
  QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", &key, &unused);
  EXPECT_EQ(key.event, frame.winId());
}
