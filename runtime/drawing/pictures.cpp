// Finds the pictures that are built in.
#include "runtime/drawing/pictures.h"

#include <QFile>

namespace {

QString built_in(const Name& name) {
  return ":/pictures/" + name.folded().section(u'/', -1).section(u'\\', -1) + ".svg";
}

}  // namespace

QIcon picture_named(const Name& name) { return has_picture(name) ? QIcon(built_in(name)) : QIcon(); }
bool has_picture(const Name& name) { return QFile::exists(built_in(name)); }
