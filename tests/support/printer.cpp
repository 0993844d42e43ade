// Answers the program as a print server does.
#include "tests/support/printer.h"

#include <sys/socket.h>
#include <unistd.h>

// Runs a small print server on a free local port, in a thread of its own. serve() takes one
// connection at a time, and answer() reads its request and records the job, refuses it, or lets
// describe() list the printer's properties. Port 0 makes the system choose the port, so
// getsockname() has to read it before cupsSetServer() can name it. The thread starts last, when
// the socket is ready. An accepted job is recorded before the reply goes out, so the fields are
// set by the time the client has its reply.
TestPrinter::TestPrinter() {
  http_addr_t address{};
  address.ipv4.sin_family = AF_INET;
  address.ipv4.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socket_ = httpAddrListen(&address, 0);
  socklen_t length = sizeof address;
  getsockname(socket_, &address.addr, &length);
  cupsSetServer(("127.0.0.1:" + QByteArray::number(httpAddrPort(&address))).constData());
  thread_ = std::thread([this] { serve(); });
}

// The socket is closed after join(), because the system could give its number to another file
// while the thread still used it.
TestPrinter::~TestPrinter() {
  cupsSetServer(nullptr);
  shutdown(socket_, SHUT_RDWR);  // ends httpAcceptConnection() in serve()
  thread_.join();
  close(socket_);
}

void TestPrinter::serve() {
  while (http_t* program = httpAcceptConnection(socket_, 1)) {
    answer(program);
    httpClose(program);
  }
}

void TestPrinter::answer(http_t* program) {
  char path[HTTP_MAX_URI];
  http_state_t asked;
  do asked = httpReadRequest(program, path, sizeof path);
  while (asked == HTTP_STATE_WAITING);
  // Other requests get no reply: serve() closes the connection.
  if (asked != HTTP_STATE_POST) return;
  while (httpUpdate(program) == HTTP_STATUS_CONTINUE) continue;
  // A client that asks for this reply may hold back the body until it comes, and ippRead() would
  // wait for it.
  if (httpGetExpect(program) == HTTP_STATUS_CONTINUE) httpWriteResponse(program, HTTP_STATUS_CONTINUE);

  ipp_t* question = ippNew();
  while (ippRead(program, question) == IPP_STATE_ATTRIBUTE) continue;
  ipp_t* answer = ippNewResponse(question);
  const ipp_op_t what = ippGetOperation(question);
  // If the request names no printer, this is empty and the answer is "not found", except for the
  // list of printers.
  const QByteArray whose = ippGetString(ippFindAttribute(question, "printer-uri", IPP_TAG_URI), 0, nullptr);
  if (!whose.endsWith("/Oficina") && what != IPP_OP_CUPS_GET_PRINTERS) {
    ippSetStatusCode(answer, IPP_STATUS_ERROR_NOT_FOUND);
  } else if (what == IPP_OP_CREATE_JOB && refuses) {
    ippSetStatusCode(answer, IPP_STATUS_ERROR_NOT_ACCEPTING_JOBS);
  } else if (what == IPP_OP_CREATE_JOB) {
    // A job comes in two requests: this one brings the settings, the next one the document.
    // Without the attribute, `copies` becomes 0.
    const auto number = ippFindAttribute(question, "copies", IPP_TAG_INTEGER);
    copies = ippGetInteger(number, 0);
    paper = ippGetString(ippFindAttribute(question, "media", IPP_TAG_ZERO), 0, nullptr);
    driver_paper = ippGetString(ippFindAttribute(question, "PageSize", IPP_TAG_ZERO), 0, nullptr);
    ippAddInteger(answer, IPP_TAG_JOB, IPP_TAG_INTEGER, "job-id", 1);
  } else if (what == IPP_OP_SEND_DOCUMENT) {
    pdf.clear();
    char piece[4096];
    // The document follows the attributes in the same body. Reading stops at its end (0) or at an
    // error (below 0).
    for (ssize_t length; (length = httpRead2(program, piece, sizeof piece)) > 0;) pdf.append(piece, length);
  } else {
    describe(answer);
  }

  httpClearFields(program);
  httpSetField(program, HTTP_FIELD_CONTENT_TYPE, "application/ipp");
  httpSetField(program, HTTP_FIELD_CONNECTION, "close");
  httpSetLength(program, ippLength(answer));
  // The HTTP status is OK even for a refused job, because the refusal stands in the IPP status.
  // The length has to be set before, as it goes out with the header.
  httpWriteResponse(program, HTTP_STATUS_OK);
  ippSetState(answer, IPP_STATE_IDLE);
  while (ippWrite(program, answer) == IPP_STATE_ATTRIBUTE) continue;
  httpFlushWrite(program);
  ippDelete(question);
  ippDelete(answer);
}

void TestPrinter::describe(ipp_t* answer) const {
  const auto text = [&](ipp_tag_t kind, const char* name, const char* value) {
    ippAddString(answer, IPP_TAG_PRINTER, kind, name, nullptr, value);
  };
  text(IPP_TAG_NAME, "printer-name", "Oficina");
  text(IPP_TAG_NAME, "PageSize-default", "A4");
  text(IPP_TAG_KEYWORD, "print-color-mode-default", lacks_colours ? "monochrome" : "color");
  text(IPP_TAG_URI, "printer-uri-supported",
       ("ipp://" + QByteArray(cupsServer()) + "/printers/Oficina").constData());
  ippAddInteger(answer, IPP_TAG_PRINTER, IPP_TAG_ENUM, "printer-state",
                is_paused || is_off ? IPP_PSTATE_STOPPED : IPP_PSTATE_IDLE);
  if (is_off) {  // how a print server describes a network printer that it can't reach
    ippAddBoolean(answer, IPP_TAG_PRINTER, "printer-is-temporary", true);
    text(IPP_TAG_URI, "device-uri", "ipp://127.0.0.1:1/ipp/print");
  }

  ipp_attribute_t* papers =
      ippAddCollections(answer, IPP_TAG_PRINTER, "media-col-database", lacks_legal ? 1 : 2, nullptr);
  for (int i = 0; i < ippGetCount(papers); ++i) {
    ipp_t *size = ippNew(), *sheet = ippNew();
    // IPP measures paper in hundredths of a millimetre: 21590 is 8.5 inches, 27940 is 11 and 35560
    // is 14. The margins of 635 and 1270 are a quarter and half an inch.
    ippAddInteger(size, IPP_TAG_ZERO, IPP_TAG_INTEGER, "x-dimension", 21590);
    ippAddInteger(size, IPP_TAG_ZERO, IPP_TAG_INTEGER, "y-dimension", i == 0 ? 27940 : 35560);
    ippAddCollection(sheet, IPP_TAG_ZERO, "media-size", size);
    for (const auto& [edge, width] :
         {std::pair{"left", 635}, {"right", 635}, {"top", 1270}, {"bottom", 1270}})
      ippAddInteger(sheet, IPP_TAG_ZERO, IPP_TAG_INTEGER,
                    ("media-" + QByteArray(edge) + "-margin").constData(), width);
    // The slots were created empty and are filled here. The answer keeps its own reference to each
    // collection, so the deletions below only drop the local ones.
    ippSetCollection(answer, &papers, i, sheet);
    ippDelete(size);
    ippDelete(sheet);
  }
}
