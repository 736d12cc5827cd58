#include "engine/http/http.h"

#include <openssl/ssl.h>

#include <atomic>
#include <chrono>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/http/local_server.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

struct Host : Component {};

std::string page(const std::string& status, const std::string& body, const std::string& headers = "") {
  return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) +
         "\r\n\r\n" + body;
}

class HttpTest : public testing::Test {
 public:
  std::atomic<bool> closing = false;
  LocalServer server{[this](const std::string& request) { return respond(request); }};
  Engine engine;
  Http& http = engine.http();

  ~HttpTest() override { closing = true; }

  std::string respond(const std::string& request) {
    const std::size_t start = request.find(' ') + 1;
    const std::string path = request.substr(start, request.find(' ', start) - start);
    if (path == "/echo") return page("200 OK", request, "X-First:  one \r\nx-second:\r\n");
    if (path == "/empty") return page("204 No Content", "");
    if (path == "/missing") return page("404 Not Found", "nobody here");
    if (path == "/broken") return page("500 Oops", "");
    if (path == "/moved") return page("302 Found", "elsewhere", "Location: /echo\r\nX-Old: 1\r\n");
    if (path == "/circle") return page("302 Found", "", "Location: /circle\r\n");
    if (path == "/to-file") return page("302 Found", "", "Location: file:///etc/hostname\r\n");
    if (path == "/cut") return "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nonly this";
    if (path == "/noise") return "\x01\x02 this is no web server\r\n\r\n";
    if (path == "/long") return page("200 OK", std::string(3'000'000, 'x') + "end");
    if (path == "/silent") {
      while (!closing) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return "";
  }

  template <class Condition>
  bool runUntil(Condition condition) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > deadline) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      engine.frame(1.0 / 60);
    }
    return true;
  }
  HttpAnswer ask(HttpRequest request) {
    const HttpCall call = http.send(std::move(request));
    EXPECT_FALSE(call.isAnswered());
    return runUntil([&] { return call.isAnswered(); }) ? call.answer()
                                                       : HttpAnswer{.error = "never answered"};
  }
};

TEST_F(HttpTest, LongBodiesCanBeTakenInPieces) {
  for (const char* path : {"/long", "/missing"}) {
    std::string taken;
    HttpRequest request(server.url(path));
    request.received = [&](std::string_view piece) { taken += piece; };
    const HttpAnswer answer = ask(std::move(request));
    const bool isLong = answer.isSuccess();
    EXPECT_EQ(answer.body, isLong ? "" : "nobody here") << "an error page is no part of it";
    EXPECT_EQ(taken.size(), isLong ? 3'000'003u : 0u);
    EXPECT_TRUE(!isLong || taken.ends_with("xend"));
  }
}

TEST_F(HttpTest, ACancelledCallIsAnsweredAtOnceAndOnce) {
  int answers = 0;
  HttpCall call = http.send(server.url("/silent"), [&](const HttpAnswer& answer) {
    ++answers;
    EXPECT_EQ(answer.status, 0);
  });
  engine.frame(0.1);
  call.cancel();
  engine.frame(0.1);
  EXPECT_EQ(answers, 1);
  closing = true;
  EXPECT_EQ(ask(server.url("/echo")).status, 200);
  EXPECT_EQ(answers, 1);
}

TEST_F(HttpTest, SendsHeadersInOrderAndBringsBackTheWholeAnswer) {
  HttpRequest request("POST", server.url("/echo"), std::string("a\0b", 3));
  request.headers = {{"Zeta", "1"}, {"Alpha", ""}, {"Bearer", "token"}};
  const HttpAnswer answer = ask(request);
  EXPECT_EQ(answer.status, 200);
  EXPECT_TRUE(answer.isSuccess());
  EXPECT_EQ(answer.error, "");
  EXPECT_TRUE(answer.body.starts_with("POST /echo HTTP/1.1\r\n")) << answer.body;
  EXPECT_NE(answer.body.find("Zeta: 1\r\nAlpha:\r\nBearer: token\r\n"), std::string::npos) << answer.body;
  EXPECT_TRUE(answer.body.ends_with(std::string("\r\n\r\na\0b", 7)));
  ASSERT_TRUE(answer.header("x-first"));
  EXPECT_EQ(*answer.header("x-first"), "one");
  EXPECT_EQ(*answer.header("X-Second"), "");
  EXPECT_FALSE(answer.header("X-Third"));
}

TEST_F(HttpTest, UsesTheMethodAskedFor) {
  const struct {
    const char *method, *body, *firstLine;
  } cases[] = {{"GET", "", "GET /echo "},
               {"POST", "", "POST /echo "},
               {"PUT", "x", "PUT /echo "},
               {"DELETE", "", "DELETE /echo "}};
  for (const auto& [method, body, firstLine] : cases) {
    const HttpAnswer answer = ask({method, server.url("/echo"), body});
    EXPECT_TRUE(answer.body.starts_with(firstLine)) << answer.body;
    EXPECT_TRUE(answer.body.ends_with(std::string("\r\n\r\n") + body)) << answer.body;
  }
  const HttpAnswer head = ask({"HEAD", server.url("/echo")});
  EXPECT_EQ(head.status, 200);
  EXPECT_EQ(head.body, "");
  EXPECT_TRUE(head.header("Content-Length"));
}

TEST_F(HttpTest, EncodesForms) {
  const HttpAnswer answer =
      ask(HttpRequest::form(server.url("/echo"), {{"data", "{\"a\": 1&2}"}, {"naïve key", "é+~-._*"}}));
  EXPECT_NE(answer.body.find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
  EXPECT_TRUE(answer.body.ends_with("\r\n\r\ndata=%7B%22a%22%3A+1%262%7D&na%C3%AFve+key=%C3%A9%2B%7E-._*"))
      << answer.body;
}

TEST_F(HttpTest, RefusalsKeepTheirStatusAndFailuresHaveNone) {
  std::string closedPort;
  {
    closedPort = LocalServer([](const auto&) { return ""; }).url("/");
  }
  const struct {
    std::string url;
    int status;
    const char* body;
  } cases[] = {
      {server.url("/empty"), 204, ""},
      {server.url("/missing"), 404, "nobody here"},
      {server.url("/broken"), 500, ""},
      {server.url("/cut"), 0, ""},
      {server.url("/noise"), 0, ""},
      {server.url("/nothing"), 0, ""},
      {server.url("/circle"), 0, ""},
      {server.url("/to-file"), 0, ""},
      {closedPort, 0, ""},
      {"file:///etc/hostname", 0, ""},
      {"https://127.0.0.1:1/", 0, ""},
      {"no address", 0, ""},
      {"", 0, ""},
  };
  for (const auto& [url, status, body] : cases) {
    const HttpAnswer answer = ask(url);
    EXPECT_EQ(answer.status, status) << url;
    EXPECT_EQ(answer.body, body) << url;
    EXPECT_EQ(answer.error.empty(), status != 0) << url << ": " << answer.error;
  }
}

TEST_F(HttpTest, FollowsRedirectsOnlyAsFarAsAllowed) {
  const HttpAnswer followed = ask(server.url("/moved"));
  EXPECT_EQ(followed.status, 200);
  EXPECT_TRUE(followed.body.starts_with("GET /echo"));
  EXPECT_FALSE(followed.header("X-Old")) << "only the last answer's headers count";
  HttpRequest request(server.url("/moved"));
  request.maxRedirects = 0;
  const HttpAnswer first = ask(request);
  EXPECT_EQ(first.status, 302);
  EXPECT_EQ(*first.header("Location"), "/echo");
}

TEST_F(HttpTest, ATextCannotAddHeadersOfItsOwn) {
  for (const HttpHeaders& headers :
       {HttpHeaders{{"Bearer", "x\r\nAdmin: yes"}}, {{"A: b\nC", "d"}}, {{"", "x"}}}) {
    HttpRequest request(server.url("/echo"));
    request.headers = headers;
    const HttpAnswer answer = ask(request);
    EXPECT_EQ(answer.status, 0);
    EXPECT_NE(answer.error, "");
  }
}

TEST_F(HttpTest, AnAnswerWithoutEndIsCutOff) {
  HttpRequest request(server.url("/long"));
  request.largestAnswer = 3'000'003;
  EXPECT_EQ(ask(request).body.size(), 3'000'003u);
  --request.largestAnswer;
  const HttpAnswer answer = ask(request);
  EXPECT_EQ(answer.status, 0);
  EXPECT_EQ(answer.error, "the answer is too long");
  EXPECT_EQ(answer.body, "");
}

TEST_F(HttpTest, SilenceEndsInATimeOut) {
  const auto start = std::chrono::steady_clock::now();
  HttpRequest inAll(server.url("/silent")), stalled = inAll;
  inAll.totalTimeout = 0.1;
  stalled.stallTimeout = 1;
  for (const HttpRequest& request : {inAll, stalled}) {
    const HttpAnswer answer = ask(request);
    EXPECT_EQ(answer.status, 0);
    EXPECT_NE(answer.error, "");
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(15));
}

TEST_F(HttpTest, ManyAtOnceGetOneAnswerEach) {
  constexpr int count = 100;
  std::vector<int> answers(count);
  int total = 0;
  for (int i = 0; i < count; ++i) {
    http.send({"POST", server.url("/echo"), std::to_string(i)}, [&, i](const auto& answer) {
      EXPECT_TRUE(answer.body.ends_with("\r\n\r\n" + std::to_string(i)));
      ++answers[i];
      ++total;
    });
  }
  EXPECT_EQ(total, 0) << "never inside the call that sent it";
  EXPECT_TRUE(runUntil([&] { return total >= count; }));
  for (int i = 0; i < 20; ++i) engine.frame(0.01);
  EXPECT_EQ(answers, std::vector<int>(count, 1));
}

TEST_F(HttpTest, AnswersReachOnlyLivingOwnersAndAFailureStaysAlone) {
  auto owner = std::make_unique<Tracked>();
  std::string told;
  const HttpCall unheard = http.send(server.url("/empty"), owner.get(), [&](const auto&) { told += "gone"; });
  owner.reset();
  EXPECT_TRUE(runUntil([&] { return unheard.isAnswered(); }));

  const Tracked alive;
  Log::setPrinted(false);
  http.send(server.url("/empty"), &alive, [&](const auto&) {
    told += "first ";
    // One more from inside a handler comes in a later frame.
    http.send("no address", [&](const auto&) { told += "second"; });
    throw RangeError("broken handler");
  });
  EXPECT_TRUE(runUntil([&] { return told.ends_with("second"); }));
  Log::setPrinted(true);
  EXPECT_EQ(told, "first second");
}

TEST_F(HttpTest, ARoutineAwaitsAnAnswer) {
  int status = 0;
  engine.scene().create("host").add<Host>().startRoutine([](HttpTest& test, int& status) -> Routine<> {
    const HttpAnswer answer = co_await test.http.send(test.server.url("/missing"));
    status = answer.status;
  }(*this, status));
  EXPECT_TRUE(runUntil([&] { return status != 0; }));
  EXPECT_EQ(status, 404);
}

// Answers one request over https, with a certificate that nobody vouches for.
class SelfSignedServer {
 public:
  SelfSignedServer() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_sign(certificate, key, EVP_sha256());
    SSL_CTX_use_certificate(context_, certificate);
    SSL_CTX_use_PrivateKey(context_, key);
    X509_free(certificate);
    EVP_PKEY_free(key);

    BIO_set_accept_bios(acceptor_, BIO_new_ssl(context_, 0));
    BIO_do_accept(acceptor_);  // the first call only takes the port
    url_ = std::string("https://127.0.0.1:") + BIO_get_accept_port(acceptor_);
    thread_ = std::thread([this] {
      if (BIO_do_accept(acceptor_) <= 0) return;
      BIO* connection = BIO_pop(acceptor_);
      const std::string answer = page("200 OK", "trust me");
      if (BIO_do_handshake(connection) > 0)
        BIO_write(connection, answer.data(), static_cast<int>(answer.size()));
      BIO_free_all(connection);
    });
  }
  ~SelfSignedServer() {
    thread_.join();
    BIO_free_all(acceptor_);
    SSL_CTX_free(context_);
  }
  const std::string& url() const { return url_; }

 private:
  SSL_CTX* context_ = SSL_CTX_new(TLS_server_method());
  BIO* acceptor_ = BIO_new_accept("127.0.0.1:0");
  std::string url_;
  std::thread thread_;
};

TEST_F(HttpTest, TrustsNoCertificateThatNobodyVouchesFor) {
  const SelfSignedServer server;
  const HttpAnswer answer = ask(server.url());
  EXPECT_EQ(answer.status, 0);
  EXPECT_NE(answer.error.find("certificate"), std::string::npos) << answer.error;
}

TEST(HttpEndTest, AnEngineCanGoWhileRequestsAreUnderWay) {
  std::atomic<bool> asked = false, closing = false;
  LocalServer server([&](const std::string&) {
    asked = true;
    while (!closing) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return "";
  });
  bool answered = false;
  const auto start = std::chrono::steady_clock::now();
  {
    Engine engine;
    for (int i = 0; i < 5; ++i) engine.http().send(server.url("/"), [&](const auto&) { answered = true; });
    while (!asked) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine.http().send(server.url("/"), [&](const auto&) { answered = true; });
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
  EXPECT_FALSE(answered);
  closing = true;
}

}  // namespace
}  // namespace quav
