#include "tools/toolbox/http_connection.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/http/web_address.h"

namespace quav {
namespace {

constexpr std::size_t pieceSize = 1024;
constexpr double requestTimeout = 1, longestDownload = 24 * 60 * 60;  // seconds
constexpr int mostRedirects = 50;

std::string joined(const HttpHeaders& pairs) {
  std::string text;
  for (const auto& [name, value] : pairs) text += (text.empty() ? "" : "&") + name + "=" + value;
  return text;
}

}  // namespace

HttpConnection::HttpConnection(Engine& engine, std::string url, HttpHeaders postData)
    : LastUrl(url), engine_(engine), url_(std::move(url)), postBytes_(joined(postData)) {}

HttpConnection::~HttpConnection() { letGo(); }

std::string HttpConnection::FullUrl() const { return postBytes_.empty() ? url_ : url_ + "?" + postBytes_; }

const std::string* HttpConnection::Data() const {
  return Error == ConnectionError::None ? &readStream_ : nullptr;
}

void HttpConnection::startContentLength() {
  if (State != ConnectionState::None) return;
  State = ConnectionState::Headers;
  send({"HEAD", FullUrl()});
}

void HttpConnection::start() {
  if (State != ConnectionState::None && !(State == ConnectionState::Headers && Done)) return;
  Done = false;
  State = ConnectionState::Data;
  redirects_ = 0;
  if (postBytes_.empty()) return send(FullUrl());
  HttpRequest form("POST", url_, postBytes_);
  form.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  send(std::move(form));
}

void HttpConnection::stop() {
  Aborted = true;
  if (request_) request_->cancel();
}

void HttpConnection::cleanup() {
  readStream_ = {};
  Error = ConnectionError::None;
  Aborted = Done = false;
}

void HttpConnection::send(HttpRequest request) {
  letGo();
  request.headers.emplace_back("User-Agent", USER_AGENT);
  request.maxRedirects = 0;
  request.connectTimeout = requestTimeout;
  request.totalTimeout = longestDownload;
  request.begun = [this](const HttpAnswer& head) { getResponse(head); };
  request.received = [this](std::string_view body) { read(body); };
  const auto answered = [this, sent = letGo_](const HttpAnswer& answer) {
    if (sent == letGo_) finish(answer);
  };
  request_ = engine_.http().send(std::move(request), this, answered);
  timer_ = engine_.routines().start(watch());
}

// Goes off unless the answer begins in time, or more of the form has been taken.
Routine<> HttpConnection::watch() {
  double since = engine_.time();
  std::size_t written = 0;
  while (engine_.time() - since < DEFAULT_TIMEOUT / 1000.0) {
    co_await nextFrame();
    const std::size_t pieces = (request_->sent() + pieceSize - 1) / pieceSize;
    const bool isWaiting = State == ConnectionState::Data && !postBytes_.empty() && pieces == 0;
    if (isWaiting || std::exchange(written, pieces) != pieces) since = engine_.time();
  }
  Error = ConnectionError::Timeout;
  markDone();
}

void HttpConnection::getResponse(const HttpAnswer& head) {
  timer_.stop();
  if (const std::string* location = head.header("Location")) {
    const auto target = redirected(LastUrl, *location);
    if (!target || ++redirects_ > mostRedirects) return doError("it leads to " + *location);
    LastUrl = *target;
    return send(LastUrl);
  }
  if (head.status >= 400) return doError(fmt::format("the server answered {}", head.status));
  const std::string* length = head.header("Content-Length");
  ContentLength = length ? readNumber<std::int64_t>(*length).value_or(-1) : -1;
  if (State == ConnectionState::Data) {
    readStream_.clear();
    ReadLength = 0;
    if (ContentLength > 0) return;
  }
  markDone();
}

void HttpConnection::read(std::string_view body) {
  while (!body.empty()) {
    const std::string_view piece = body.substr(0, pieceSize);
    body.remove_prefix(piece.size());
    readStream_ += piece;
    ReadLength += std::ssize(piece);
    if (progressCallback) progressCallback(*this);
  }
}

void HttpConnection::finish(const HttpAnswer& answer) {
  if (answer.status == 0) return doError(answer.error);
  read(answer.body);  // of what is no plain success
  markDone();
}

void HttpConnection::letGo() {
  timer_.stop();
  if (request_) request_->cancel();
  request_.reset();
  ++letGo_;
}

HttpConnection::ConnectionError HttpConnection::failure() const {
  if (Aborted) return ConnectionError::Aborted;
  const bool isForm = State == ConnectionState::Data && !postBytes_.empty() && redirects_ == 0;
  const std::size_t sent = request_ ? request_->sent() : 0;
  if (State == ConnectionState::Headers || (isForm && sent == 0)) return ConnectionError::RequestStream;
  return isForm && sent < postBytes_.size() ? ConnectionError::Write : ConnectionError::Read;
}

void HttpConnection::doError(const std::string& reason) {
  Log::warning("{}\n{}", FullUrl(), reason);
  Error = failure();
  markDone();
}

// Whoever hears of it may start it again, or destroy it.
void HttpConnection::markDone() {
  letGo();
  Done = true;
  if (const HttpDoneDelegate callback = doneCallback) callback(*this);
}

}  // namespace quav
