// Draws the text into a picture. A small X11 window inside the busy one has this picture as its background,
// so the X server can show it while the program works.
#include "runtime/window/notice.h"

#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QPalette>
#include <cstdlib>
#include <memory>

#include "runtime/drawing/fonts.h"

// Covers a window with a short text through plain X11 requests, so the window itself needn't
// handle events. show() asks the server for the window's place, lets picture_of() paint the words
// with Qt, and copies that picture into a pixmap that becomes the background of a new child
// window. shown_ holds the child's id until hide() destroys it. There is room for one id, so
// hide() must come before the next show().
static QImage picture_of(const char* words) {
  constexpr QSize size(360, 64);
  // At a ratio of 2 the image has 720 by 128 pixels, while the painter still counts 360 by 64.
  const qreal scale = qGuiApp->devicePixelRatio();
  const QPalette colours = QGuiApplication::palette();
  QImage picture(size * scale, QImage::Format_RGB32);
  picture.setDevicePixelRatio(scale);
  picture.fill(colours.color(QPalette::Window));
  QPainter painter(&picture);
  painter.setFont(text_font(8));
  painter.setPen(colours.color(QPalette::Dark));
  // The pen draws the right and bottom edges one unit outside the rectangle, so without the -1
  // they would be cut off.
  painter.drawRect(QRect(QPoint(), size).adjusted(0, 0, -1, -1));
  painter.setPen(colours.color(QPalette::WindowText));
  painter.drawText(QRect(QPoint(), size), Qt::AlignCenter, words);
  return picture;
}

void Notice::show(xcb_window_t window, const char* words) {
  // This waits for the server's answer. xcb allocates the reply with malloc, so it must be
  // released with free.
  const std::unique_ptr<xcb_get_geometry_reply_t, decltype(&std::free)> place(
      xcb_get_geometry_reply(desktop_, xcb_get_geometry(desktop_, window), nullptr), &std::free);
  // The reply is null if the window is already gone. The picture has four bytes per pixel, which
  // doesn't fit shallower windows.
  if (!place || place->depth < 24) return;
  const QImage picture = picture_of(words);
  const auto width = uint16_t(picture.width()), height = uint16_t(picture.height());

  const xcb_pixmap_t background = xcb_generate_id(desktop_);
  const xcb_gcontext_t pen = xcb_generate_id(desktop_);
  xcb_create_pixmap(desktop_, place->depth, background, window, width, height);
  xcb_create_gc(desktop_, pen, background, 0, nullptr);
  xcb_put_image(desktop_, XCB_IMAGE_FORMAT_Z_PIXMAP, background, pen, width, height, 0, 0, 0, place->depth,
                uint32_t(picture.sizeInBytes()), picture.constBits());
  shown_ = xcb_generate_id(desktop_);
  // The position is relative to the window: one 1000 pixels wide gets a 360 pixel picture at 320,
  // one 300 wide at -30, cut off evenly.
  xcb_create_window(desktop_, XCB_COPY_FROM_PARENT, shown_, window, int16_t((place->width - width) / 2),
                    int16_t((place->height - height) / 2), width, height, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                    XCB_COPY_FROM_PARENT, XCB_CW_BACK_PIXMAP, &background);
  xcb_map_window(desktop_, shown_);
  xcb_free_gc(desktop_, pen);
  // The server keeps the pixmap as long as a window has it as background, so our id can go now.
  xcb_free_pixmap(desktop_, background);
  // Requests wait in a buffer, and a busy program might not send them until its work is over.
  xcb_flush(desktop_);
}

void Notice::hide() {
  if (!shown_) return;
  // The notice may have been destroyed with its window, so errors are ignored.
  xcb_discard_reply(desktop_, xcb_destroy_window_checked(desktop_, shown_).sequence);
  xcb_flush(desktop_);
  shown_ = 0;
}
