// Shows a page of the help in a window that stays beside the work.
#include "runtime/window/help.h"

#include <QFile>
#include <QTextBrowser>

#include "runtime/database/faults.h"
#include "runtime/window/control.h"

namespace {

QString page_of(int topic) { return QString("/help/%1.md").arg(topic); }

class HelpWindow : public Window {
  Q_OBJECT

 public:
  HelpWindow()
      : Window(Kind::Popup, "Ayuda", 3000, 2200, TitleBar | CloseBox | MaximiseBox | Sizable | Centred) {
    page_.setOpenExternalLinks(true);
    page_.set_font(10);
    page_.document()->setDocumentMargin(16);
  }

 public slots:
  void on_open() override {
    page_.setSource("qrc:" + page_of(message().number), QTextDocument::MarkdownResource);
  }
  void on_resize(int width, int height) override { page_.set_place({0, 0, width, height}); }

 private:
  Control<QTextBrowser> page_{*this, "page", {0, 0, 2900, 2000}};
};

}  // namespace

void show_help(int topic) {
  if (!QFile::exists(":" + page_of(topic)))
    return report_fault("Ayuda", "Todavía no hay una página de ayuda sobre este tema");
  // A new window belongs to the dialog that asks, and can be read while that waits.
  for (Window* window : Windows::all())
    if (qobject_cast<HelpWindow*>(window)) {
      window->close_window();
      break;
    }
  open_window<HelpWindow>(topic);
}

#include "help.moc"
