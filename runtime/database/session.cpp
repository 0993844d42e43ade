// Opens and reopens connections, begins and ends transactions, and keeps prepared statements for reuse.
#include "runtime/database/session.h"

#include <unistd.h>

#include <QElapsedTimer>
#include <QFile>
#include <QThread>
#include <algorithm>
#include <array>
#include <csignal>

using client::Error;

namespace {

// How many seconds a statement waits at most for another connection's lock. A read that waits for writers
// gives up sooner, because the writer may itself be waiting for rows that this connection has locked.
constexpr unsigned char lock_timeout = 10, writer_timeout = 1;
constexpr std::chrono::seconds connect_timeout(10);
constexpr std::chrono::hours sweep_timeout(24);
constexpr int page_size = 16384;
constexpr std::size_t most_idle = 300;
constexpr const char* another_program = "otro programa abierto en esta computadora";

// is_committed() must tell committed transactions from rolled back ones. Without `no_auto_undo`, the database
// would undo the changes of a rolled back transaction, but then mark it as committed.
constexpr std::initializer_list<unsigned char> working = {isc_tpb_write, isc_tpb_read_committed,
                                                          isc_tpb_rec_version, isc_tpb_no_auto_undo};

constexpr std::initializer_list<unsigned char> reading = {isc_tpb_read, isc_tpb_read_committed,
                                                          isc_tpb_rec_version};
constexpr std::initializer_list<unsigned char> waiting = {isc_tpb_read, isc_tpb_read_committed,
                                                          isc_tpb_no_rec_version};

// Restores the program's handlers for SIGINT and SIGTERM after the library has connected. The library
// installs its own, which would shut the database down while the program's windows are still open.
class OwnSignals {
 public:
  OwnSignals() {
    ::sigaction(SIGINT, nullptr, &interrupt_);
    ::sigaction(SIGTERM, nullptr, &terminate_);
  }
  ~OwnSignals() {
    ::sigaction(SIGINT, &interrupt_, nullptr);
    ::sigaction(SIGTERM, &terminate_, nullptr);
  }

 private:
  struct sigaction interrupt_, terminate_;
};

// Asks the database for a number, such as the ID of a transaction. Returns its bytes, the lowest first.
template <class Handle>
QByteArray number_of(client::Status& status, Handle& handle, unsigned char question) {
  // The answer repeats the question in one byte, then gives the number's length in two bytes and the number.
  std::array<unsigned char, 16> answer{};
  handle.getInfo(&status, 1, &question, unsigned(answer.size()), answer.data());
  return QByteArray(reinterpret_cast<const char*>(answer.data()) + 3, answer[1]);
}

QByteArray in_sql(QByteArray number) {
  std::ranges::reverse(number);
  return QByteArray::number(number.toHex().toULongLong(nullptr, 16));
}

// Sends the server a simple request, and returns when the server has answered anything, even a refusal: Line
// only needs to know whether the server still works. The request is for the service manager, because that
// opens no database.
void ask(const QString& server, const QString& user, const QString& password) {
  client::Status status;
  try {
    Firebird::IXpbBuilder* const options = client::master()->getUtilInterface()->getXpbBuilder(
        &status, Firebird::IXpbBuilder::SPB_ATTACH, nullptr, 0);
    const std::unique_ptr<Firebird::IXpbBuilder, void (*)(Firebird::IXpbBuilder*)> owner(
        options, [](Firebird::IXpbBuilder* builder) { builder->dispose(); });
    options->insertString(&status, isc_spb_user_name, user.toUtf8().constData());
    options->insertString(&status, isc_spb_password, password.toUtf8().constData());
    const client::Handle<Firebird::IProvider> dispatcher(client::master()->getDispatcher());
    client::Handle<Firebird::IService> service(
        dispatcher->attachServiceManager(&status, (server + ":service_mgr").toUtf8().constData(),
                                         options->getBufferLength(&status), options->getBuffer(&status)));
    client::finish(service, [&](Firebird::IService& service) { service.detach(&status); });
  } catch (const Error&) {  // a refusal also shows that the server works
  }
}

Error full_disk() { return Error("El disco está lleno. Libere espacio e inténtelo de nuevo."); }

Error lost_work() {
  return Error(
      "Se perdió la conexión con la base de datos y con ella lo que se estaba salvando. Sálvelo de nuevo.");
}

Error doubt() {
  return Error(
      "Se perdió la conexión con la base de datos mientras se salvaba, y no se sabe si los datos quedaron "
      "guardados.");
}

}  // namespace

void Session::attach(const QString& database, const QString& user, const QString& password) {
  detach();
  database_ = database;
  user_ = user;
  password_ = password;
  attach();
}

void Session::create(const QString& database, bool is_temporary) {
  detach();
  database_ = database;
  user_ = "SYSDBA";
  open(is_temporary ? As::Temporary : As::New);
}

void Session::open(As as) {
  if (database_.isEmpty()) throw Error("No conectado");
  const bool is_new = as == As::New || as == As::Temporary;
  Firebird::IXpbBuilder* const options =
      client::master()->getUtilInterface()->getXpbBuilder(&status_, Firebird::IXpbBuilder::DPB, nullptr, 0);
  const std::unique_ptr<Firebird::IXpbBuilder, void (*)(Firebird::IXpbBuilder*)> owner(
      options, [](Firebird::IXpbBuilder* builder) { builder->dispose(); });
  options->insertTag(&status_, isc_dpb_utf8_filename);
  options->insertString(&status_, isc_dpb_lc_ctype, "WIN1252");
  options->insertString(&status_, isc_dpb_user_name, user_.toUtf8().constData());
  options->insertString(&status_, isc_dpb_password, password_.toUtf8().constData());
  if (as == As::Unswept) options->insertInt(&status_, isc_dpb_sweep_interval, 0);
  if (as == As::Swept) options->insertInt(&status_, isc_dpb_sweep, isc_dpb_records);
  if (is_new) {
    options->insertInt(&status_, isc_dpb_page_size, page_size);
    if (as == As::Temporary) options->insertInt(&status_, isc_dpb_force_write, 0);
    options->insertInt(&status_, isc_dpb_sql_dialect, SQL_DIALECT_V6);
    options->insertString(&status_, isc_dpb_set_db_charset, "WIN1252");
  }
  const client::Handle<Firebird::IProvider> dispatcher(client::master()->getDispatcher());
  const QByteArray name = database_.toUtf8();
  const unsigned length = options->getBufferLength(&status_);
  const unsigned char* const bytes = options->getBuffer(&status_);
  auto claim = is_new ? nullptr : std::make_unique<Claim>(database_);
  const OwnSignals kept;
  const ConnectionAttempt connecting(as == As::Swept ? sweep_timeout : connect_timeout);
  attachment_.reset(is_new ? dispatcher->createDatabase(&status_, name.constData(), length, bytes)
                           : dispatcher->attachDatabase(&status_, name.constData(), length, bytes));
  // Programs that this one starts, such as the calculator, mustn't inherit the engine's files: they would
  // keep the database locked after this program has ended.
  ::close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);
  line_.open(connecting.new_sockets(), [server = database_.section(u':', 0, 0), user = user_,
                                        password = password_] { ask(server, user, password); });
  claim_ = std::move(claim);
  room_ = RoomToGrow(database_);
  if (reserve_shared_space()) return;
  attachment_.reset();
  throw full_disk();
}

void Session::attach() {
  open(As::Existing);
  const QByteArray broken = std::exchange(number_, number_of(status_, *attachment_, isc_info_attachment_id));
  if (!broken.isEmpty() && !is_file()) end(broken);
}

// Ends a broken connection of this program on the server. By default the server notices only after two hours
// that a connection was cut. Until then everything that it had locked would stay locked, even for the same
// user.
void Session::end(const QByteArray& attachment) {
  const QByteArray sql = "DELETE FROM mon$attachments WHERE mon$attachment_id = " + in_sql(attachment);
  try {
    client::Handle<Firebird::ITransaction> transaction = start(working, lock_timeout);
    attachment_->execute(&status_, transaction.get(), unsigned(sql.size()), sql.constData(), SQL_DIALECT_V6,
                         nullptr, nullptr, nullptr, nullptr);
    client::finish(transaction, [this](Firebird::ITransaction& done) { done.commit(&status_); });
  } catch (const Error&) {
    // An error here is ignored, because the next statement reports what matters: that the broken connection
    // still locks a row, or that the new connection has broken, too.
  }
}

void Session::sweep_when_asked_only() {
  if (!attachment_) return;
  const QByteArray interval = number_of(status_, *attachment_, isc_info_sweep_interval);
  if (interval.count('\0') < interval.size()) open_apart(As::Unswept);
}

void Session::open_apart(As as) const {
  Session other;
  other.database_ = database_;
  other.user_ = user_;
  other.password_ = password_;
  other.open(as);
}

// Connects again. If the server doesn't answer, this takes long, and a window that reads many things would
// wait for each of them. So after a failed attempt the next calls fail at once, for as long as that attempt
// took.
void Session::reopen() {
  if (!rest_.hasExpired()) throw *unreachable_;
  QElapsedTimer waited;
  waited.start();
  try {
    attach();
  } catch (const Error& error) {
    unreachable_ = error;
    rest_.setRemainingTime(waited.elapsed());
    throw;
  }
}

void Session::detach() noexcept {
  const Line::Wait wait(line_, Line::Farewell);
  idle_.clear();
  try {
    client::finish(snapshot_, [this](Firebird::ITransaction& snapshot) { snapshot.rollback(&status_); });
    client::finish(work_, [this](Firebird::ITransaction& work) { work.rollback(&status_); });
    for (auto* const reading : {&reading_, &waiting_})
      client::finish(*reading, [this](Firebird::ITransaction& reading) { reading.rollback(&status_); });
    client::finish(attachment_, [this](Firebird::IAttachment& attachment) { attachment.detach(&status_); });
  } catch (const Error&) {  // drop() below closes the connection even if it is broken
  }
  drop();
  database_.clear();
  number_.clear();
  has_lost_work_ = false;
  in_doubt_.clear();
}

void Session::drop() noexcept {
  line_.cut();
  idle_.clear();
  snapshot_.reset();
  work_.reset();
  reading_.reset();
  waiting_.reset();
  attachment_.reset();
  claim_.reset();
}

// Asks for the transaction's number, with which is_committed() finds out whether a commit has succeeded. It
// asks before any row is locked, so that no other workstation has to wait for the answer.
void Session::begin_work(const Kind& reserved) {
  Kind kind = reserved;
  kind.insert(kind.begin(), working);
  work_ = begin(kind, lock_timeout);
  work_number_ = number_of(status_, *work_, isc_info_tra_id);
}

client::Handle<Firebird::ITransaction> Session::start(const Kind& kind, unsigned char patience) {
  std::vector<unsigned char> options = {
      isc_tpb_version3, isc_tpb_wait, isc_tpb_lock_timeout, 4, patience, 0, 0, 0};
  options.insert(options.end(), kind.begin(), kind.end());
  return client::Handle<Firebird::ITransaction>(
      attachment_->startTransaction(&status_, unsigned(options.size()), options.data()));
}

client::Handle<Firebird::ITransaction> Session::begin(const Kind& kind, unsigned char patience) {
  try {
    return start(kind, patience);
  } catch (const Error& error) {
    if (!error.is_lost_connection() || work_ || snapshot_) throw;
  }
  // The connection broke between two transactions, so nothing is lost.
  drop();
  reopen();
  return start(kind, patience);
}

Firebird::ITransaction& Session::transaction(bool only_reads) {
  if (has_lost_work_) throw lost_work();
  if (!attachment_) reopen();
  if (snapshots_ > 0) {
    if (!snapshot_) snapshot_ = begin({isc_tpb_read, isc_tpb_concurrency}, lock_timeout);
    return *snapshot_;
  }
  if (only_reads && waits_for_writers_) {
    if (!waiting_) waiting_ = begin(waiting, writer_timeout);
    return *waiting_;
  }
  if (only_reads && !work_) {
    if (!reading_) reading_ = begin(reading, lock_timeout);
    return *reading_;
  }
  if (!work_) begin_work();
  return *work_;
}

Firebird::ITransaction& Session::transaction_for(Statement& statement) {
  Firebird::ITransaction& current = transaction(statement.only_reads());
  statement.follow(*attachment_, current);
  if (&current == work_.get() && !room_.reserve()) throw full_disk();
  return current;
}

void Session::reserve(const std::vector<Text>& tables) {
  rollback();
  disturb();
  if (!attachment_) reopen();
  Kind reserved;
  for (const Text& table : tables) {
    const QByteArray name = table.text().toUpper().toLatin1();
    reserved.insert(reserved.end(), {isc_tpb_lock_write, (unsigned char)(name.size())});
    reserved.insert(reserved.end(), name.begin(), name.end());
    reserved.push_back(isc_tpb_protected);
  }
  begin_work(reserved);
}

void Session::commit() {
  if (is_in_doubt()) return settle_doubt(lost_work());
  if (std::exchange(has_lost_work_, false)) throw lost_work();
  try {
    disturb();
    client::finish(work_, [this](Firebird::ITransaction& work) { work.commit(&status_); });
  } catch (const Error& error) {
    if (!error.is_lost_connection()) {
      undo();
      throw;
    }
    in_doubt_ = work_number_;
    has_lost_work_ = true;
    return settle_doubt(error);
  }
}

// Asks the database whether a commit has succeeded, if the connection broke before the answer came. If the
// database can't be reached, or is still working on that commit, this remains unknown, and commit() can ask
// again.
void Session::settle_doubt(const Error& unless_stored) {
  bool is_stored;
  try {
    is_stored = is_committed(in_doubt_);
  } catch (const Error&) {
    drop();
    throw doubt();
  }
  in_doubt_.clear();
  has_lost_work_ = false;
  if (!is_stored) throw unless_stored;
}

// Firebird 3 has no function that tells how a transaction ended. So this tries to resume the transaction. The
// database always refuses, because only transactions across two databases can be resumed, but its message
// says how this one ended.
bool Session::is_committed(const QByteArray& transaction) {
  for (const QDeadlineTimer patience(lock_timeout * 1000); !patience.hasExpired(); QThread::msleep(100)) {
    drop();
    attach();
    // Only a new transaction makes the database mark the transactions of broken connections as rolled back.
    client::Handle<Firebird::ITransaction> newer = begin(working, lock_timeout);
    QString state;
    try {
      const client::Handle<Firebird::ITransaction> taken_up(
          attachment_->reconnectTransaction(&status_, unsigned(transaction.size()),
                                            reinterpret_cast<const unsigned char*>(transaction.data())));
    } catch (const Error& refusal) {
      state = refusal.message();
    }
    client::finish(newer, [this](Firebird::ITransaction& done) { done.rollback(&status_); });
    if (state.contains("is committed")) return true;
    if (state.contains("is rolled back")) return false;
  }
  throw doubt();
}

// Rolls back after a failed commit, so that nobody has to wait for its locks. Errors are ignored here,
// because the user needs to know why the commit failed.
void Session::undo() noexcept {
  try {
    rollback();
  } catch (const Error&) {  // the connection is lost, and its locks with it
  }
}

// Empties `work_` first: if the connection breaks now, that doesn't count as lost work, since nobody wants
// it.
void Session::rollback() {
  has_lost_work_ = false;
  in_doubt_.clear();
  client::Handle<Firebird::ITransaction> unwanted = std::move(work_);
  client::finish(unwanted, [this](Firebird::ITransaction& work) { work.rollback(&status_); });
}

// Reports no error: everything has been read already, and the caller may still ask how his last statement
// ended.
void Session::leave_snapshot() noexcept {
  if (--snapshots_ > 0) return;
  const Line::Wait wait(line_);
  try {
    client::finish(snapshot_, [this](Firebird::ITransaction& snapshot) { snapshot.commit(&status_); });
  } catch (const Error&) {
    snapshot_.reset();
  }
}

std::unique_ptr<Statement> Session::take(const QString& sql) {
  if (auto ready = idle_.extract(sql)) return std::move(ready.mapped());
  if (listener) listener(sql);
  Firebird::ITransaction& current = transaction(true);
  return std::make_unique<Statement>(status_, *attachment_, current, sql);
}

void Session::give_back(const QString& sql, std::unique_ptr<Statement> statement) {
  statement->close();
  if (!statement->belongs_to(attachment_.get())) return;
  // After a change of tables or index statistics, all statements need new plans, so none is reused.
  if (statement->changes_structure()) return idle_.clear();
  if (idle_.size() >= most_idle) idle_.clear();
  idle_.emplace(sql, std::move(statement));
}

int Session::execute(Statement& statement, const std::vector<Value>& arguments, int rows) {
  disturb();
  return statement.execute(transaction_for(statement), arguments, rows);
}

// Runs a query in a read-only transaction first, because its text doesn't tell whether it writes or locks
// rows. If the database refuses to write there, the query runs again in a transaction that may write. An
// EXECUTE BLOCK that catches all errors would hide this refusal: call reserve() before it, which begins a
// transaction that may write.
bool Session::open(Statement& statement, const std::vector<Value>& arguments) {
  disturb();
  const auto has_row = [&] {
    statement.open(transaction_for(statement), arguments);
    return statement.fetch();
  };
  try {
    return has_row();
  } catch (const Error& error) {
    if (!error.is_write_in_read_only_transaction() || is_in_snapshot()) throw;
  }
  statement.note_that_it_writes();
  return has_row();
}

void Session::disturb() const {
  if (!disturbance) return;
  if (const Fault fault = disturbance()) throw Error(fault.text().text());
}

void Session::note(int sqlcode, const Text& message) {
  sqlcode_ = sqlcode;
  sqlerrtext_ = message;
  violation_ = {};
}

// Whether the database is a file of this computer. Then never ask the engine for its connections or
// transactions (the tables mon$...): if three programs have the file open, all of them could freeze for ever,
// one that asks while the others read what was rolled back.
bool Session::is_file() const { return QFile::exists(database_); }

// Returns who has opened the connections that the condition `attachments` selects. Begins a new transaction,
// because an older one would return an outdated list.
QString Session::who(const QString& attachments, const std::vector<Value>& arguments) {
  const client::Handle<Firebird::ITransaction> now = begin(reading, lock_timeout);
  Statement people(
      status_, *attachment_, *now,
      "SELECT DISTINCT mon$remote_host, mon$remote_os_user FROM mon$attachments WHERE " + attachments);
  QStringList names;
  for (people.open(*now, arguments); people.fetch();) {
    const QString computer = people.value(0).text(), user = people.value(1).text();
    names << (computer.isEmpty() ? another_program : user + " en la computadora " + computer);
  }
  return names.join(" y ");
}

QString Session::others_than(const Session& second) {
  if (is_file()) return claim_ && claim_->is_shared() ? another_program : "";
  // The database's list of connections may still contain killed programs. Opening another connection makes
  // the database remove them.
  open_apart(As::Existing);
  return who("mon$system_flag = 0 AND mon$attachment_id NOT IN (" + in_sql(number_) + ", " +
                 in_sql(second.number_) + ")",
             {});
}

bool Session::others_write() {
  if (!attachment_) reopen();
  const int open = in_sql(number_of(status_, *attachment_, isc_info_active_tran_count)).toInt();
  return open > (work_ ? 1 : 0);
}

// Returns who has locked a row, as a sentence for the error message: "Los usa ana en la computadora caja."
// Returns "" if the transaction has ended on the server.
QString Session::who_keeps_it(const QString& transaction) {
  if (transaction.isEmpty()) return {};
  try {
    const QString user = is_file()
                             ? another_program
                             : who("mon$attachment_id IN (SELECT mon$attachment_id FROM mon$transactions "
                                   "WHERE mon$transaction_id = :number)",
                                   {transaction});
    return user.isEmpty() ? "" : "\n\nLos usa " + user + ".";
  } catch (const Error&) {
    return {};
  }
}

void Session::note(const Error& error) {
  QString message = error.message();
  if (error.is_lock()) message.insert(message.indexOf("\n\n"), who_keeps_it(error.locking_transaction()));
  note(-1, message);
  was_locked_ = error.is_lock();
  was_refused_ = error.is_refusal();
  was_lost_ = error.is_lost_connection();
  violation_ = error.violation();
  if (!error.is_lost_connection()) return;
  if (work_) has_lost_work_ = true;
  drop();
}
