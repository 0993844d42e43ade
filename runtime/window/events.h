// Calls member functions by name. `trigger(window, "ue_recuperar")` calls the window's function of that name,
// ignoring letter case. A control's event calls `<control>_<event>`, for example dw_1_itemchanged().
//
// This works for functions under `public slots:` of a class with Q_OBJECT. Derived classes override them like
// any virtual function. A function may take fewer arguments than the event has. If the target has no function
// of that name, nothing happens.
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

// The type with which a function declares an argument: int for whole numbers, Text for texts and for a Value,
// otherwise the argument's own type.
template <class T>
using Received = std::conditional_t<
    std::integral<T>, int,
    std::conditional_t<
        std::convertible_to<T, const char*> || std::same_as<T, QString> || std::same_as<T, Value>, Text, T>>;

// Calls the function and returns its result, or 0 if it returns nothing or doesn't exist.
int run(QObject& target, const Name& event, const Argument* arguments, int count);
bool exists(const QObject& target, const Name& event);
bool are_done();  // whether no posted event is waiting, and no HeldEvents exists

}  // namespace events

// Runs an event now, and returns its function's result.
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

// Runs an event, or any function, after the current event has been handled, in the order of posting. If the
// target has been destroyed by then, or its window closed, nothing happens.
void post(QObject& target, const Name& event);
void post(QObject& target, const Name& event, const Text& argument);
void post(QObject& target, std::function<void()> work);

// While a HeldEvents exists, posted events wait. This lets long work draw its progress without another
// function running in the middle of it.
class HeldEvents {
 public:
  HeldEvents();
  ~HeldEvents();
  HeldEvents(const HeldEvents&) = delete;
};
