// Checks the event functions of all windows: one with a wrong name or wrong arguments would never be called,
// without any error.
#include <QMetaMethod>
#include <map>

#include "runtime/window/frame.h"
#include "runtime/window/group.h"
#include "tests/driver/oficina.h"

namespace {

using Controls = std::map<QString, const QWidget*>;

// Collects the controls of a window or group, without those inside its groups.
void collect(const QWidget& holder, Controls& controls) {
  for (const QObject* child : holder.children()) {
    const auto* control = qobject_cast<const QWidget*>(child);
    if (!control || control->isWindow()) continue;
    if (!control->objectName().isEmpty()) controls[control->objectName().toLower()] = control;
    const auto* datawindow = qobject_cast<const DataWindow*>(control);
    if (datawindow && !datawindow->family().isEmpty()) controls[datawindow->family()] = control;
    if (!qobject_cast<const Group*>(control)) collect(*control, controls);
  }
}

// Returns what is wrong with a function, or "" if it can be called.
QString fault_of(const QMetaMethod& handler, const Controls& controls) {
  const QString name = QString(handler.name()).toLower();
  if (name.startsWith("on_"))
    return Window::staticMetaObject.indexOfMethod(handler.methodSignature()) < 0 ? "no event of a window"
                                                                                 : "";

  QString owner;
  for (const auto& [control, widget] : controls)
    if (name.startsWith(control + '_') && control.size() > owner.size()) owner = control;
  if (owner.isEmpty()) return name.startsWith("ue_") ? "" : "no such control";

  const QByteArray event = name.mid(owner.size() + 1).toUtf8();
  // The types of the arguments, such as "(int,Text".
  QByteArray taken = handler.methodSignature().mid(handler.name().size()).chopped(1);
  // DataWindows of a family share functions that begin with its name, and pass themselves as first argument.
  if (owner != controls.at(owner)->objectName().toLower()) {
    if (!taken.startsWith("(DataWindow*")) return "a family's function begins with its DataWindow";
    taken.remove(1, taken.contains(',') ? 12 : 11);
  }
  if (event == "constructor") return taken == "(" ? "" : "a constructor has no arguments";
  if (const auto* source = dynamic_cast<const EventSource*>(controls.at(owner)))
    for (const QByteArray told : source->events())
      if (told.startsWith(event + '('))
        return told.startsWith(event + taken) ? "" : "the event is " + QString(told);
  // The program triggers events that begin with "ue_" itself, so no control needs to list them.
  return event.startsWith("ue_") ? "" : "the control has no such event";
}

int check(const QWidget& owner) {
  Controls controls;
  collect(owner, controls);
  int handlers = 0;
  for (const QMetaObject* type = owner.metaObject();
       type != &Window::staticMetaObject && type != &Frame::staticMetaObject &&
       type != &Sheet::staticMetaObject && type != &Group::staticMetaObject;
       type = type->superClass())
    for (int i = type->methodOffset(); i < type->methodCount(); ++i)
      if (type->method(i).methodType() == QMetaMethod::Slot) {
        ++handlers;
        EXPECT_EQ(fault_of(type->method(i), controls), "")
            << type->className() << "::" << type->method(i).methodSignature().toStdString();
      }
  for (const auto& [name, control] : controls)
    if (qobject_cast<const Group*>(control)) handlers += check(*control);
  return handlers;
}

}  // namespace

TEST(Handlers, belong_to_a_control_and_to_one_of_its_events) {
  Oficina oficina;
  int handlers = 0;
  for (const Windows::Factory& make : Windows::known()) {
    const std::unique_ptr<Window> window(make());
    handlers += check(*window);
  }
  EXPECT_GT(handlers, 100);
}
