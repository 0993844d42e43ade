// Finds and calls the member functions for the events.
#include "runtime/window/events.h"

#include <QHash>
#include <QMetaMethod>
#include <QPointer>
#include <algorithm>
#include <vector>

#include "runtime/window/control.h"

namespace {

// One slot of a program class. The method index counts from the root of the class chain, inherited
// methods included, which is how QMetaObject::metacall() expects it.
struct Handler {
  int method = -1;
  std::vector<QMetaType> parameters;
  bool answers = false;  // the function returns an int
};
// The functions of one class by name. Several may have the same name and different arguments.
using Handlers = QMultiHash<QString, Handler>;

// The slots of Qt's own classes (close, show, update) aren't events of the program.
bool is_qt(const QMetaObject* type) { return !type || type->className()[0] == 'Q'; }

Handlers handlers_of(const QMetaObject* type) {
  Handlers handlers;
  // Climbs to the topmost class that isn't Qt's, so the loop below covers the slots of every
  // program class from there down to the target's own. A target of a plain Qt class gets an empty
  // table.
  const QMetaObject* first = type;
  while (!is_qt(first->superClass())) first = first->superClass();
  if (is_qt(first)) return handlers;
  for (int i = first->methodOffset(); i < type->methodCount(); ++i) {
    const QMetaMethod method = type->method(i);
    if (method.methodType() != QMetaMethod::Slot) continue;
    Handler handler{i, {}, method.returnMetaType() == QMetaType::fromType<int>()};
    for (int p = 0; p < method.parameterCount(); ++p)
      handler.parameters.push_back(method.parameterMetaType(p));
    // The lower-case key has to agree with Name::folded(), by which find() and exists() look it
    // up.
    handlers.insert(QString::fromUtf8(method.name()).toLower(), std::move(handler));
  }
  return handlers;
}

const Handlers& handlers_for(const QObject& target) {
  // Each class is searched once, at its first event, and its table is kept. A class without slots
  // of its own keeps an empty one.
  static QHash<const QMetaObject*, Handlers> classes;
  const QMetaObject* type = target.metaObject();
  auto found = classes.constFind(type);
  if (found == classes.constEnd()) found = classes.insert(type, handlers_of(type));
  return *found;
}

// Returns the function for an event with these arguments. If several functions have this name, returns the
// one that takes the most arguments.
const Handler* find(const QObject& target, const Name& event, const events::Argument* arguments, int count) {
  const Handler* best = nullptr;
  for (auto [i, end] = handlers_for(target).equal_range(event.folded()); i != end; ++i) {
    const int taken = int(i->parameters.size());
    bool fits = taken <= count;
    // The leading arguments must have exactly the declared types, as nothing is converted. For an
    // event with (int, Text), f(Text) is out, and f(int) wins over f() because it takes 1 argument
    // instead of 0.
    for (int p = 0; fits && p < taken; ++p) fits = i->parameters[p] == arguments[p].type;
    if (fits && (!best || taken > int(best->parameters.size()))) best = &*i;
  }
  return best;
}

}  // namespace

bool EventSource::has_event(const char* name, std::size_t arguments) const {
  const bool is_program_s_own = QByteArray(name).startsWith("ue_");
  return is_program_s_own || std::ranges::any_of(events(), [&](const QByteArray& event) {
           // Counts the arguments from the commas: "clicked()" has 0, "itemchanged(int,int)" has
           // one comma and so 2. Names with "ue_" pass with any number.
           const std::size_t told = event.endsWith("()") ? 0 : std::size_t(event.count(',')) + 1;
           return event.startsWith(QByteArray(name) + '(') && told == arguments;
         });
}

// Compares the name only, so run() may still find no function whose arguments fit.
bool events::exists(const QObject& target, const Name& event) {
  return handlers_for(target).contains(event.folded());
}

int events::run(QObject& target, const Name& event, const Argument* arguments, int count) {
  const Handler* handler = find(target, event, arguments, count);
  if (!handler) return 0;

  // Keeps the window from being destroyed while its function runs, even if that function closes
  // it.
  const Window::Running running(Window::holding(&target));
  int result = 0;
  // Entry 0 receives the result and the arguments follow from entry 1. Without an int result it
  // stays null, and run() returns 0.
  void* call[11] = {handler->answers ? &result : nullptr};
  for (int i = 0; i < int(handler->parameters.size()); ++i)
    call[i + 1] = const_cast<void*>(arguments[i].data);
  QMetaObject::metacall(&target, QMetaObject::InvokeMetaMethod, handler->method, call);
  return result;
}

namespace {

// The target may be destroyed while its event is held, so the pointer must become null by itself.
struct Posted {
  QPointer<QObject> target;
  std::function<void()> event;
};
int holders = 0;
std::vector<Posted> held;

// Counts a posted event until it runs or its target is destroyed.
class Pending {
 public:
  Pending() { ++count; }
  ~Pending() { --count; }
  Pending(const Pending&) = delete;
  static inline int count = 0;
};

}  // namespace

// Held events have already left the count, so the second condition speaks for them.
bool events::are_done() { return Pending::count == 0 && holders == 0; }

void post(QObject& target, std::function<void()> work) {
  QMetaObject::invokeMethod(
      &target,
      [&target, work = std::move(work), pending = std::make_shared<Pending>()]() mutable {
        // The event stops counting before it runs, so a function that calls are_done() doesn't
        // find itself waiting.
        pending.reset();
        const Window* window = Window::holding(&target);
        if (window && window->is_closed()) return;
        if (holders > 0)
          held.push_back({&target, work});
        else
          work();
      },
      Qt::QueuedConnection);
}

HeldEvents::HeldEvents() { ++holders; }
HeldEvents::~HeldEvents() {
  // With two nested objects, the end of the inner one leaves 1 holder and the events go on
  // waiting.
  if (--holders > 0) return;
  // Empties the list first, then posts each event anew, so it is checked again for a closed window
  // or a new HeldEvents.
  for (const Posted& posted : std::exchange(held, {}))
    if (posted.target) post(*posted.target, posted.event);
}

void post(QObject& target, const Name& event) {
  post(target, [&target, event] { trigger(target, event); });
}

// The name and the text are copied, because the caller's may be gone when the event runs.
void post(QObject& target, const Name& event, const Text& argument) {
  post(target, [&target, event, argument] { trigger(target, event, argument); });
}
