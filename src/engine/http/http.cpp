#include "engine/http/http.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <csignal>
#include <mutex>
#include <thread>

#include "base/log.h"
#include "engine/http/web_address.h"

namespace quav {
namespace {

bool isSameName(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view space = " \t\r\n";
  const std::size_t start = text.find_first_not_of(space);
  if (start == std::string_view::npos) return {};
  return text.substr(start, text.find_last_not_of(space) + 1 - start);
}

}  // namespace

HttpRequest HttpRequest::form(std::string url, const HttpHeaders& fields) {
  HttpRequest request("POST", std::move(url));
  request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  for (const auto& [name, value] : fields) {
    if (!request.body.empty()) request.body += '&';
    request.body += formEncoded(name) + '=' + formEncoded(value);
  }
  return request;
}

const std::string* HttpAnswer::header(std::string_view name) const {
  const auto found =
      std::ranges::find_if(headers, [&](const auto& entry) { return isSameName(entry.first, name); });
  return found == headers.end() ? nullptr : &found->second;
}

// One request between the two threads. Only one of them holds it at a time.
struct Http::Transfer {
  Transfer(HttpRequest request, std::shared_ptr<HttpCall::State> call)
      : request(std::move(request)), call(std::move(call)) {}
  Transfer(const Transfer&) = delete;
  ~Transfer() {
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  // Gives false, with the reason in the answer, when such a request cannot be sent.
  bool prepare();
  void finish(CURLcode result);

  HttpRequest request;
  std::shared_ptr<HttpCall::State> call;  // only touched by the main thread, its progress aside
  HttpAnswer answer;

  CURL* easy = nullptr;
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = "";

 private:
  bool addHeader(const std::string& name, const std::string& value);
  // Nothing may be thrown through the C library that calls these.
  template <class Keep>
  bool keep(Keep keep) {
    try {
      return keep(), true;
    } catch (const std::bad_alloc&) {
      refusal_ = "there is too little memory for the answer";
      return false;
    }
  }
  static std::size_t takeBody(const char* data, std::size_t, std::size_t size, void* self);
  static int mayGoOn(void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent) {
    HttpCall::State& call = *static_cast<Transfer*>(self)->call;
    call.sent = static_cast<std::size_t>(sent);
    return call.cancelled ? 1 : 0;
  }
  static std::size_t takeHeader(const char* data, std::size_t, std::size_t size, void* self);

  const char* refusal_ = nullptr;
};

bool Http::Transfer::addHeader(const std::string& name, const std::string& value) {
  const auto isControl = [](char c) { return static_cast<unsigned char>(c) < ' ' && c != '\t'; };
  // A line break would let a text from elsewhere add headers of its own.
  if (name.empty() || name.find(':') != std::string::npos || std::ranges::any_of(name + value, isControl))
    return false;
  // This is how an empty value is told from "leave that header out".
  curl_slist* longer = curl_slist_append(headers, (value.empty() ? name + ';' : name + ": " + value).c_str());
  if (longer) headers = longer;
  return longer != nullptr;
}

bool Http::Transfer::prepare() {
  for (const auto& [name, value] : request.headers) {
    if (addHeader(name, value)) continue;
    answer.error = "the header \"" + name + "\" cannot be sent";
    return false;
  }
  // Waiting for leave to send a large body only costs time.
  headers = curl_slist_append(headers, "Expect:");

  easy = curl_easy_init();
  if (!easy) {
    answer.error = "out of memory";
    return false;
  }
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
  const auto millis = [](double seconds) {
    return seconds > 0 && seconds < 1e6 ? std::max(1L, std::lround(seconds * 1000)) : 1000000000L;
  };
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_ERRORBUFFER, error);
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  // What is asked in secret stays so.
  const bool isSecret = isSameName(std::string_view(request.url).substr(0, 6), "https:");
  set(CURLOPT_REDIR_PROTOCOLS_STR, isSecret ? "https" : "http,https");
  set(CURLOPT_FOLLOWLOCATION, request.maxRedirects > 0 ? 1L : 0L);
  set(CURLOPT_MAXREDIRS, static_cast<long>(std::max(0, request.maxRedirects)));
  set(CURLOPT_HTTPHEADER, headers);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, mayGoOn);
  set(CURLOPT_XFERINFODATA, this);
  set(CURLOPT_WRITEFUNCTION, takeBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, takeHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_CONNECTTIMEOUT_MS, millis(request.connectTimeout));
  set(CURLOPT_TIMEOUT_MS, millis(request.totalTimeout));
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_LOW_SPEED_TIME, (millis(request.stallTimeout) + 999) / 1000);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // never waits for a name server while the game ends

  if (request.method == "HEAD") {
    set(CURLOPT_NOBODY, 1L);
  } else if (request.method != "GET" || !request.body.empty()) {
    set(CURLOPT_POST, 1L);
    set(CURLOPT_POSTFIELDS, request.body.data());
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  return true;
}

std::size_t Http::Transfer::takeBody(const char* data, std::size_t, std::size_t size, void* self) {
  Transfer& transfer = *static_cast<Transfer*>(self);
  HttpCall::State& call = *transfer.call;
  long status = 0;
  curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
  const bool isStreamed = call.isStreamed && status >= 200 && status < 300;
  {
    const std::scoped_lock lock(call.piecesMutex);
    std::string& body = isStreamed ? call.pieces : transfer.answer.body;
    if (size > transfer.request.largestAnswer - body.size()) {
      transfer.refusal_ = "the answer is too long";
      return 0;
    }
    if (!transfer.keep([&] { body.append(data, size); })) return 0;
  }
  curl_off_t length = 0, come = 0;
  curl_easy_getinfo(transfer.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
  curl_easy_getinfo(transfer.easy, CURLINFO_SIZE_DOWNLOAD_T, &come);
  if (length > 0) {
    call.progress = std::min(1.0, static_cast<double>(come) / static_cast<double>(length));
  }
  return size;
}

std::size_t Http::Transfer::takeHeader(const char* data, std::size_t, std::size_t size, void* self) {
  Transfer& transfer = *static_cast<Transfer*>(self);
  HttpHeaders& headers = transfer.answer.headers;
  const std::string_view line(data, size);
  // Each redirect brings headers of its own; the last ones count.
  if (line.starts_with("HTTP/")) headers.clear();
  if (line == "\r\n") {
    long status = 0;
    curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
    const std::scoped_lock lock(transfer.call->piecesMutex);
    const auto tell = [&] {
      transfer.call->head = HttpAnswer{.status = static_cast<int>(status), .headers = headers};
    };
    return status < 200 || transfer.keep(tell) ? size : 0;
  }
  const std::size_t colon = line.find(':');
  const auto add = [&] {
    headers.emplace_back(trimmed(line.substr(0, colon)), trimmed(line.substr(colon + 1)));
  };
  return colon == line.npos || transfer.keep(add) ? size : 0;
}

void Http::Transfer::finish(CURLcode result) {
  if (result == CURLE_OK) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
  } else {
    answer = {.error = refusal_ ? refusal_ : error[0] ? error : curl_easy_strerror(result)};
  }
}

// Moves the bytes on a thread of its own, so that neither a certificate nor a slow frame holds up the other.
class Http::Worker {
 public:
  using Transfers = std::vector<std::unique_ptr<Transfer>>;

  Worker() {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = ready == CURLE_OK ? curl_multi_init() : nullptr;
    if (!multi_) throw Error("web requests are not available");
    thread_ = std::thread([this] { run(); });
  }
  ~Worker() {
    stopping_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
    for (const auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->easy);
    running_.clear();
    curl_multi_cleanup(multi_);
  }

  void send(std::unique_ptr<Transfer> transfer) {
    {
      const std::scoped_lock lock(mutex_);
      sent_.push_back(std::move(transfer));
    }
    curl_multi_wakeup(multi_);
  }

  Transfers takeFinished() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(finished_, {});
  }

 private:
  void run() {
    // Writing to a connection that the other side has closed is an answer, not the end of the game.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    while (!stopping_) {
      startSent();
      int active = 0;
      curl_multi_perform(multi_, &active);
      finishDone();
      curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
  }

  void startSent() {
    Transfers sent;
    {
      const std::scoped_lock lock(mutex_);
      sent.swap(sent_);
    }
    for (auto& transfer : sent) {
      if (!transfer->prepare()) {
        finish(std::move(transfer));
      } else if (curl_multi_add_handle(multi_, transfer->easy) != CURLM_OK) {
        transfer->finish(CURLE_FAILED_INIT);
        finish(std::move(transfer));
      } else {
        running_.push_back(std::move(transfer));
      }
    }
  }

  void finishDone() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      const CURLcode result = message->data.result;
      CURL* const easy = message->easy_handle;
      const auto done =
          std::ranges::find(running_, easy, [](const auto& transfer) { return transfer->easy; });
      (*done)->finish(result);
      curl_multi_remove_handle(multi_, easy);
      finish(std::move(*done));
      running_.erase(done);
    }
  }

  void finish(std::unique_ptr<Transfer> transfer) {
    const std::scoped_lock lock(mutex_);
    finished_.push_back(std::move(transfer));
  }

  CURLM* multi_ = nullptr;
  Transfers running_;  // the worker's own
  std::atomic<bool> stopping_ = false;
  std::mutex mutex_;
  Transfers sent_, finished_;
  std::thread thread_;
};

Http::Http(Engine&) {}
Http::~Http() = default;

HttpCall Http::send(HttpRequest request, Answered answered) {
  return send(std::move(request), nullptr, std::move(answered));
}

HttpCall Http::send(HttpRequest request, const Tracked* owner, Answered answered) {
  if (!worker_) worker_ = std::make_unique<Worker>();
  HttpCall call;
  call.state_->answered = std::move(answered);
  call.state_->received = std::exchange(request.received, {});
  call.state_->begun = std::exchange(request.begun, {});
  call.state_->isStreamed = call.state_->received != nullptr;
  call.state_->url = request.url;
  if (owner) call.state_->owner = owner->liveness();
  waiting_.push_back(call.state_);
  worker_->send(std::make_unique<Transfer>(std::move(request), call.state_));
  return call;
}

void Http::step() {
  if (!worker_) return;
  const auto finished = worker_->takeFinished();  // before the pieces, so that none comes after the answer
  const auto waiting = waiting_;                  // whoever hears of one may send the next
  for (const auto& call : waiting) {
    if (call->cancelled) {
      answer(*call, {.error = "cancelled"});
    } else {
      passOn(*call);
    }
  }
  for (const auto& transfer : finished) answer(*transfer->call, std::move(transfer->answer));
  std::erase_if(waiting_, [](const auto& call) { return call->answer.has_value(); });
}

void Http::passOn(HttpCall::State& call) {
  std::optional<HttpAnswer> head;
  std::string pieces;
  {
    const std::scoped_lock lock(call.piecesMutex);
    head.swap(call.head);
    pieces.swap(call.pieces);
  }
  const auto isHeard = [&call] { return !call.cancelled && (!call.owner.isSet() || call.owner.alive()); };
  try {
    if (head && call.begun && isHeard()) call.begun(*head);
    if (!pieces.empty() && isHeard()) call.received(pieces);
  } catch (...) {
    Log::currentException("taking a piece of " + call.url + " failed");
  }
}

void Http::answer(HttpCall::State& call, HttpAnswer answer) {
  if (call.answer) return;  // it was cancelled meanwhile
  call.answer = std::move(answer);
  // The handlers go with the answer, and with them what they hold.
  call.received = nullptr;
  call.begun = nullptr;
  const Answered answered = std::exchange(call.answered, {});
  if (!answered || (call.owner.isSet() && !call.owner.alive())) return;
  try {
    answered(*call.answer);
  } catch (...) {
    Log::currentException("handling the answer of " + call.url + " failed");
  }
}

}  // namespace quav
