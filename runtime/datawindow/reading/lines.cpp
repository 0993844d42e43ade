// Splits a definition file into lines, and writes out its `each` blocks and the pieces that it takes.
#include "runtime/datawindow/reading/lines.h"

#include <QMap>
#include <algorithm>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/reading/words.h"

QString SourcePlace::tell(const QString& message) const {
  return QString("%1:%2:%3: %4").arg(file).arg(line).arg(column).arg(message);
}

SourcePlace SourceLine::place(qsizetype offset) const {
  const auto next = std::upper_bound(marks.begin(), marks.end(), offset,
                                     [](qsizetype at, const Mark& mark) { return at < mark.offset; });
  const Mark& mark = next == marks.begin() ? marks.front() : next[-1];
  SourcePlace place = mark.place;
  if (!mark.is_taken) place.column += int(offset - mark.offset);
  return place;
}

namespace {

// The words that replace variables such as "$c": one row for each round, that is, each repetition of a block.
struct Table {
  QStringList variables;
  std::vector<QStringList> rounds;
};

// The lines of a `piece`, and the variables in them.
struct Piece {
  QStringList variables;
  std::size_t begin, end;
};

bool is_statement(const SourceLine& line, QLatin1String word) {
  return line.text.startsWith(word) && (line.text.size() == word.size() || line.text[word.size()].isSpace());
}

// Splits files into lines. Replaces a line `like` by the lines of the file that it names.
class Splitter {
 public:
  explicit Splitter(Mistake& mistake) : mistake_(mistake) {}

  std::vector<SourceLine> lines;

  void add(const QString& name, const QString& source) {
    files_ += name;
    int number = 0;
    for (const QStringView whole : QStringView(source).split(u'\n')) add_line(whole, ++number);
    files_.removeLast();
  }

 private:
  void add_line(QStringView whole, int number) {
    const QStringView text = whole.trimmed();
    if (text.isEmpty() || text.startsWith(u'#')) return;
    const int indent = int(text.data() - whole.data());
    const SourcePlace place{number, indent + 1, files_.last()};
    if (whole.left(indent).contains(u'\t')) mistake_.note(place, "a line is indented with blanks");

    // "|" continues the line above; "||" is SQL.
    if (text.startsWith(u'|') && !text.startsWith(u"||")) {
      if (lines.empty() || indent <= lines.back().indent)
        return mistake_.note(place, "\"|\" continues a line that stands further left");
      SourceLine& line = lines.back();
      line.text += u'\n';
      line.marks.push_back({line.text.size(), {number, indent + 2, place.file}});
      line.text += text.mid(1);
      return;
    }
    const SourceLine line{indent, text.toString(), {{0, place}}};
    if (indent == 0 && is_statement(line, QLatin1String("like"))) {
      add_other(line);
    } else {
      lines.push_back(line);
    }
  }

  void add_other(const SourceLine& line) {
    Words words(line, mistake_);
    words.take(QLatin1String("like"));
    const QString other = words.name("the other definition");
    const QString source = Definition::file(other);
    if (source.isNull()) words.fail("there is no definition \"" + other + "\"");
    if (files_.contains(other)) words.fail("a definition can't be like itself");
    words.expect_end();
    if (!mistake_.is_made()) add(other, source);
  }

  Mistake& mistake_;
  QStringList files_;  // the files being read; each names the next one with `like`
};

// Splits a text into at most `count` words. The last word takes the rest of the text. A quoted text is one
// word and keeps its quotes, and "-" stands for an empty word.
QStringList cells(const QString& text, int count) {
  QStringList found;
  qsizetype at = 0;
  while (at < text.size()) {
    if (text[at].isSpace()) {
      ++at;
    } else if (found.size() == count - 1) {
      found += text.mid(at);
      break;
    } else {
      const qsizetype start = at;
      for (bool quoted = false; at < text.size() && (quoted || !text[at].isSpace()); ++at)
        if (text[at] == u'"') quoted = !quoted;
      found += text.mid(start, at - start);
    }
  }
  for (QString& cell : found)
    if (cell == u"-") cell.clear();
  return found;
}

class Rounds {
 public:
  Rounds(const std::vector<SourceLine>& source, Mistake& mistake) : source_(source), mistake_(mistake) {}

  std::vector<SourceLine> write_out() {
    write(0, source_.size(), 0);
    return std::move(lines_);
  }

 private:
  // A variable in a block of the definition file, such as "$c", and the word that replaces this variable in
  // the copy of the block that is being written.
  struct Binding {
    QString variable, text;
  };

  std::size_t end_of_block(std::size_t start) const {
    std::size_t end = start + 1;
    while (end < source_.size() && source_[end].indent > source_[start].indent) ++end;
    return end;
  }

  void write(std::size_t begin, std::size_t end, int outdent) {
    while (begin < end && !mistake_.is_made()) {
      const SourceLine& line = source_[begin];
      const std::size_t next = end_of_block(begin);
      if (is_statement(line, QLatin1String("each"))) {
        write_rounds(begin, next, outdent);
        begin = next;
      } else if (is_statement(line, QLatin1String("table"))) {
        name_table(begin, next);
        begin = next;
      } else if (is_statement(line, QLatin1String("piece"))) {
        name_piece(begin, next);
        begin = next;
      } else if (is_statement(line, QLatin1String("take"))) {
        write_piece(filled_in(line), outdent);
        ++begin;
      } else {
        lines_.push_back(filled_in(line));
        lines_.back().indent -= outdent;
        ++begin;
      }
    }
  }

  // Repeats the lines of an `each` block, here <objects>, each time with other words in place of the
  // variables. The words are in lines below `each`, in a list, in a range or in a table:
  //
  // each $c $x          each $c nit, serie      each $m 01..12      each months
  //      nit 1220         <objects>               <objects>           <objects>
  //   <objects>
  void write_rounds(std::size_t begin, std::size_t end, int outdent) {
    const SourceLine line = filled_in(source_[begin]);
    const QString head = line.text.mid(4).trimmed();
    std::size_t body = begin + 1;
    Table table;
    if (const QStringList words = cells(head, 2); words.size() == 2 && !words[1].startsWith(u'$')) {
      table = listed(line, words);
    } else if (head.startsWith(u'$')) {
      int left = source_[begin].indent + 1000;
      for (std::size_t i = body; i < end; ++i) left = std::min(left, source_[i].indent);
      while (body < end && source_[body].indent > left) ++body;
      table = read_table(head, begin + 1, body);
    } else if (tables_.contains(head)) {
      table = tables_[head];
    } else {
      mistake_.note(line.place(), "there is no table \"" + head + "\" above");
    }
    if (body == end) mistake_.note(line.place(), "\"each\" has nothing to repeat");
    if (mistake_.is_made()) return;

    const int inner = source_[body].indent - source_[begin].indent;
    for (const QStringList& round : table.rounds) {
      const std::vector<Binding> outer = bindings_;
      bind(table.variables, round);
      write(body, end, outdent + inner);
      bindings_ = outer;
    }
  }

  void bind(const QStringList& variables, const QStringList& words) {
    for (qsizetype i = 0; i < words.size(); ++i)
      bindings_.insert(bindings_.begin(), {variables[i], words[i]});
    // Longer variables come first: "$como" isn't "$c" followed by "omo".
    std::stable_sort(bindings_.begin(), bindings_.end(), [](const Binding& a, const Binding& b) {
      return a.variable.size() > b.variable.size();
    });
  }

  // Stores the lines below `piece` under its name, for write_piece():
  //
  // piece folio  $nombre $x $w
  //   <objects>
  void name_piece(std::size_t begin, std::size_t end) {
    QStringList words = source_[begin].text.split(u' ', Qt::SkipEmptyParts);
    if (words.size() < 2 || begin + 1 == end)
      return mistake_.note(source_[begin].place(), "a piece has a name, its variables, and lines below");
    const QString name = words[1];
    pieces_[name] = {words.mid(2), begin + 1, end};
  }

  // Writes the lines of a piece. `take folio  pagina 2770 672` replaces its three variables by these words.
  void write_piece(const SourceLine& line, int outdent) {
    const QStringList call = cells(line.text.mid(4), 2);
    const auto piece = pieces_.constFind(call.value(0));
    if (piece == pieces_.cend())
      return mistake_.note(line.place(), "there is no piece \"" + call.value(0) + "\"");
    const QStringList words = round(line, call.value(1), piece->variables);
    if (mistake_.is_made()) return;

    const std::vector<Binding> outer = std::exchange(bindings_, {});
    bind(piece->variables, words);
    const std::size_t first = lines_.size();
    write(piece->begin, piece->end, source_[piece->begin].indent - line.indent + outdent);
    bindings_ = outer;
    // A mistake in the inserted lines is reported at the line `take`, because the words given there cause it.
    for (std::size_t i = first; i < lines_.size(); ++i) lines_[i].marks = {{0, line.place(), true}};
  }

  // Splits a text into a word for each variable. The last word may be missing.
  QStringList round(const SourceLine& line, const QString& text, const QStringList& variables) {
    QStringList words = cells(text, int(variables.size()));
    if (words.size() == variables.size() - 1) words += QString();
    if (words.size() != variables.size())
      mistake_.note(line.place(), QString("%1 words are expected here").arg(variables.size()));
    return words;
  }

  // Stores a table under its name. `each months` later repeats its block for each line of this table:
  //
  // table months  $m $x
  //               01 1394
  void name_table(std::size_t begin, std::size_t end) {
    const QStringList words = cells(source_[begin].text.mid(5), 2);
    if (words.size() < 2)
      return mistake_.note(source_[begin].place(), "a table has a name and its variables");
    tables_[words[0]] = read_table(words[1], begin + 1, end);
  }

  Table read_table(const QString& head, std::size_t begin, std::size_t end) {
    Table table{head.split(u' ', Qt::SkipEmptyParts), {}};
    for (std::size_t i = begin; i < end; ++i) {
      const SourceLine line = filled_in(source_[i]);
      table.rounds.push_back(round(line, line.text, table.variables));
    }
    if (table.rounds.empty()) mistake_.note(source_[begin - 1].place(), "the table has no lines");
    return table;
  }

  // Reads the words of a single variable from the line itself, such as `$c nit, serie` or `$m 01..12`.
  Table listed(const SourceLine& line, const QStringList& words) {
    Table table{{words[0]}, {}};
    for (const QString& item : words[1].split(u',')) {
      const QStringList ends = item.trimmed().split("..");
      const int first = ends.first().toInt(), last = ends.last().toInt();
      if (ends.size() == 1) {
        table.rounds.push_back(ends);
        continue;
      }
      if (ends.size() > 2 || first > last) mistake_.note(line.place(), "a count is written as 01..12");
      for (int i = first; i <= last; ++i)
        table.rounds.push_back({QString::number(i).rightJustified(ends.first().size(), u'0')});
    }
    return table;
  }

  // The line with its variables replaced.
  SourceLine filled_in(const SourceLine& line) const {
    if (bindings_.empty() || !line.text.contains(u'$')) return line;
    SourceLine filled{line.indent, {}, {}};
    filled.text.reserve(line.text.size() + 32);
    auto mark = line.marks.begin();
    qsizetype at = 0;
    while (at < line.text.size()) {
      for (; mark != line.marks.end() && mark->offset <= at; ++mark)
        filled.marks.push_back({filled.text.size(), line.place(at)});
      const Binding* binding = line.text[at] == u'$' ? binding_at(line.text, at) : nullptr;
      if (binding) {
        filled.text += binding->text;
        at += binding->variable.size();
        filled.marks.push_back({filled.text.size(), line.place(at)});
      } else {
        filled.text += line.text[at++];
      }
    }
    return filled;
  }

  const Binding* binding_at(const QString& text, qsizetype at) const {
    for (const Binding& binding : bindings_)
      if (QStringView(text).mid(at).startsWith(binding.variable)) return &binding;
    return nullptr;
  }

  const std::vector<SourceLine>& source_;
  Mistake& mistake_;
  QMap<QString, Table> tables_;
  QMap<QString, Piece> pieces_;
  // Variables are looked for in this order: longer ones before shorter ones, and those of inner blocks before
  // equally long ones of outer blocks.
  std::vector<Binding> bindings_;
  std::vector<SourceLine> lines_;
};

}  // namespace

std::vector<SourceLine> read_lines(const QString& name, const QString& source, Mistake& mistake) {
  // The lines of comun.dw, which every definition may use.
  static const std::vector<SourceLine> common = [] {
    Mistake told_when_it_is_read_itself;
    Splitter splitter(told_when_it_is_read_itself);
    splitter.add("comun", Definition::file("comun"));
    return splitter.lines;
  }();
  Splitter splitter(mistake);
  splitter.lines = common;
  splitter.add(name, source);
  return Rounds(splitter.lines, mistake).write_out();
}

SourceLine text_below(const std::vector<SourceLine>& lines, std::size_t line) {
  SourceLine whole;
  for (std::size_t i = line + 1; i < lines.size() && lines[i].indent > lines[line].indent; ++i) {
    whole.text += QString(std::max(0, lines[i].indent - lines[line + 1].indent), u' ');
    for (SourceLine::Mark mark : lines[i].marks) {
      mark.offset += whole.text.size();
      whole.marks.push_back(mark);
    }
    whole.text += lines[i].text + u'\n';
  }
  return whole;
}
