// Events by name. `trigger(window, "ue_recuperar")` runs the window's member function of that name, whatever
// the letter case; a control's event reaches its window as `<control>_<event>`, for example dw_1_itemchanged.
//
// The functions are those listed under `public slots:` of a class with Q_OBJECT; a descendant overrides them
// as any virtual function. They may take fewer arguments than the event has. An event that the target lacks
// does nothing.
#pragma once

#include <QMetaType>
#include <QObject>
#include <array>
#include <functional>
#include <tuple>

#include "runtime/values/name.h"

namespace events {

struct Argument {
  QMetaType type;
  const void* data;
};

// What a function declares for an argument: int for a whole number, Text for a text and for a cell of a row,
// anything else as it is.
template <class T>
using Received = std::conditional_t<
    std::integral<T>, int,
    std::conditional_t<
        std::convertible_to<T, const char*> || std::same_as<T, QString> || std::same_as<T, Value>, Text, T>>;

// The function's result, 0 when it returns nothing or doesn't exist.
int run(QObject& target, const Name& event, const Argument* arguments, int count);
bool exists(const QObject& target, const Name& event);
bool are_done();  // whatever was posted has run, and may run

}  // namespace events

// Runs at once; the caller waits.
template <class... A>
int trigger(QObject& target, const Name& event, const A&... arguments) {
  const std::tuple<events::Received<A>...> values(arguments...);
  return std::apply(
      [&]<class... T>(const T&... value) {
        const std::array<events::Argument, sizeof...(T)> list{
            events::Argument{QMetaType::fromType<T>(), &value}...};
        return events::run(target, event, list.data(), int(list.size()));
      },
      values);
}

// Runs behind the event being handled, in the order of posting; nothing happens when the target is gone by
// then.
void post(QObject& target, const Name& event);
void post(QObject& target, const Name& event, const Text& argument);
void post(QObject& target, std::function<void()> work);

// While one lives, what is posted waits, so that a long work can draw how far it is and nothing else runs in
// the middle of it.
class HeldEvents {
 public:
  HeldEvents();
  ~HeldEvents();
  HeldEvents(const HeldEvents&) = delete;
};
