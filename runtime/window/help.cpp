// Shows a page of the help in a window that can stay open while the user works.
#include "runtime/window/help.h"

#include <QFile>
#include <QTextBlock>
#include <QTextBrowser>
#include <QTextTable>

#include "runtime/database/faults.h"
#include "runtime/window/control.h"
#include "runtime/window/keys.h"
#include "runtime/window/undragged.h"

namespace {

QString page_of(int topic) { return QString("/help/%1.md").arg(topic); }

// Adds space between paragraphs, and removes the borders of tables.
void lay_out(QTextDocument& page) {
  page.setDocumentMargin(16);
  for (QTextBlock block = page.begin(); block.isValid(); block = block.next()) {
    QTextCursor cursor(block);
    if (cursor.currentTable()) continue;
    QTextBlockFormat format = block.blockFormat();
    format.setTopMargin(format.headingLevel() > 1 ? 14 : block.textList() ? 0 : 8);
    format.setBottomMargin(block.textList() ? 3 : 8);
    cursor.setBlockFormat(format);
  }
  for (QTextFrame* frame : page.rootFrame()->childFrames())
    if (auto* table = qobject_cast<QTextTable*>(frame)) {
      QTextTableFormat format = table->format();
      format.setBorder(0);
      format.setCellSpacing(0);
      format.setCellPadding(3);
      format.setTopMargin(4);
      format.setBottomMargin(8);
      table->setFormat(format);
    }
}

class HelpWindow : public Window {
  Q_OBJECT

 public:
  HelpWindow()
      : Window(Kind::Popup, "Ayuda", 3100, 2600, TitleBar | CloseBox | MaximiseBox | Sizable | Centred) {
    page_.setOpenExternalLinks(true);
    page_.set_font(10);
    connect(&page_, &QTextBrowser::sourceChanged, this, [this] { lay_out(*page_.document()); });
  }

 public slots:
  void on_open() override {
    page_.setSource("qrc:" + page_of(message().number), QTextDocument::MarkdownResource);
  }
  int on_key(int key, int) override { return key == Key::Esc && close_window(); }
  void on_resize(int width, int height) override { page_.set_place({0, 0, width, height}); }

 private:
  Control<Undragged<QTextBrowser>> page_{*this, "page", {0, 0, 2900, 2000}};
};

}  // namespace

void show_help(int topic) {
  if (!QFile::exists(":" + page_of(topic)))
    return report_fault("Ayuda", "Todavía no hay una página de ayuda sobre este tema.");
  // Closes an open help window: only a new one can be read while the dialog in front waits for an answer.
  for (Window* window : Windows::all())
    if (qobject_cast<HelpWindow*>(window)) {
      window->close_window();
      break;
    }
  open_window<HelpWindow>(topic);
}

#include "help.moc"
