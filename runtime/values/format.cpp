// Recognises whether a display format is for numbers, dates or texts, and applies those for texts. The others
// are applied in number_format.cpp and moment_format.cpp.
#include "runtime/values/format.h"

#include <algorithm>
#include <variant>

#include "runtime/values/moment_format.h"
#include "runtime/values/number_format.h"

namespace {

// "@-@@-@@@": each "@" takes the next character of the text, or a blank after its end.
struct TextFormat {
  QString format;

  QString apply(const QString& text) const {
    QString out;
    qsizetype next = 0;
    for (qsizetype i = 0; i < format.size(); ++i) {
      if (format[i] == u'@') {
        out += next < text.size() ? text[next] : QChar(u' ');
        ++next;
      } else {
        if (format[i] == u'\\' && i + 1 < format.size()) ++i;
        out += format[i];
      }
    }
    return out;
  }
};

// "*********": an asterisk for each character.
struct HiddenFormat {};

// The characters of a format that mean something: without escaped ones and words in brackets.
QString active_characters(const QString& format) {
  QString active;
  for (qsizetype i = 0; i < format.size(); ++i) {
    if (format[i] == u'\\')
      ++i;
    else if (format[i] == u'[')
      i = std::max(i, format.indexOf(u']', i));
    else
      active += format[i].toLower();
  }
  return active;
}

}  // namespace

struct Format::Form : std::variant<NumberFormat, MomentFormat, TextFormat, HiddenFormat> {
  using variant::variant;
};

Format::Format(const QString& format) : source_(format) {
  const auto holds_any = [active = active_characters(format)](QStringView characters) {
    return std::any_of(characters.begin(), characters.end(), [&](QChar c) { return active.contains(c); });
  };
  if (format.isEmpty() || format.compare(u"[general]", Qt::CaseInsensitive) == 0) return;
  if (holds_any(u"@"))
    form_ = std::make_shared<Form>(TextFormat{format});
  else if (format.count(u'*') == format.size())
    form_ = std::make_shared<Form>(HiddenFormat{});
  else if (!holds_any(u"#0") && holds_any(u"dmyhsf"))
    form_ = std::make_shared<Form>(MomentFormat(format));
  else
    form_ = std::make_shared<Form>(NumberFormat(format));
}

const NumberFormat* Format::numbers() const {
  static const NumberFormat general(u"[general]");
  return form_ ? std::get_if<NumberFormat>(form_.get()) : &general;
}

std::optional<quint32> Format::colour(const Value& value) const {
  const NumberFormat* format = value.is_number() ? numbers() : nullptr;
  return format ? format->colour(value.number()) : std::nullopt;
}

QString Format::apply(const Value& value) const {
  if (value.is_null()) return numbers() ? numbers()->apply_to_null() : QString();
  if (value.is_number() && numbers()) return numbers()->apply(value.number());
  if (const auto* texts = std::get_if<TextFormat>(form_.get())) return texts->apply(value.text());
  if (std::get_if<HiddenFormat>(form_.get())) return QString(value.text().size(), u'*');
  const auto* moments = std::get_if<MomentFormat>(form_.get());
  const bool is_moment = !value.is_text() && !value.is_number();
  return moments && is_moment ? moments->apply(value) : value.text();
}
