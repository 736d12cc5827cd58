#include <thread>

#include "engine/http/local_server.h"
#include "foundation/files/vfs.h"
#include "foundation/foundation_test.h"
#include "foundation/settings/project_settings.h"
#include "foundation/support/csr_support.h"
#include "foundation/util/utils.h"
#include "foundation/web/vyk_web_request.h"

namespace quav {
namespace {

class WebTest : public FoundationTest {
 public:
  // The server sends back what it was sent.
  LocalServer server{[](const std::string& request) {
    return "HTTP/1.1 200 OK\r\nSet-Cookie: id=secret\r\nX-Kind: Echo\r\nContent-Length: " +
           std::to_string(request.size()) + "\r\n\r\n" + request;
  }};

  bool runUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 10000 && !condition(); ++i) {
      engine->frame(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }
  HttpAnswer send(const VykWebRequest& request) {
    HttpAnswer answer;
    int answers = 0;
    request.Send([&](const HttpAnswer& come) { answer = come, ++answers; });
    EXPECT_TRUE(runUntil([&] { return answers > 0; }));
    return answer;
  }
};

TEST_F(WebTest, OnlyAPostHasABody) {
  const struct {
    const char* method;
    std::optional<std::string> body;
    std::string sent;
  } cases[]{{"POST", "{}", "{}"}, {"POST", std::nullopt, std::string(1, '\0')}, {"GET", "{}", ""}};
  for (const auto& [method, body, sent] : cases) {
    VykWebRequest request(method, server.url("/"));
    if (body) request.postData = *body;
    request.headers.add("Content-Type", "application/json;charset=UTF-8");
    EXPECT_THROW(request.headers.add("Content-Type", "text/plain"), ArgumentError);
    const HttpAnswer answer = send(request);
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(*answer.header("x-KIND"), "Echo");
    EXPECT_TRUE(answer.body.starts_with(method)) << answer.body;
    EXPECT_TRUE(answer.body.ends_with("\r\n\r\n" + sent)) << answer.body;
    EXPECT_NE(answer.body.find("Content-Type: application/json;charset=UTF-8\r\n"), std::string::npos);
  }
  const HttpAnswer form = send(VykWebRequest::form(server.url("/"), {{"data", "a b"}}));
  EXPECT_TRUE(form.body.ends_with("\r\n\r\ndata=a+b")) << form.body;
}

TEST_F(WebTest, AStatusLineTellsItsCode) {
  EXPECT_EQ(VykWebRequest::ParseResponseCode("HTTP/1.1 200 OK"), 200);
  EXPECT_EQ(VykWebRequest::ParseResponseCode("HTTP/2 404"), 404);
  EXPECT_EQ(VykWebRequest::ParseResponseCode("HTTP/1.1"), 0);
  EXPECT_EQ(VykWebRequest::ParseResponseCode("HTTP/1.1 fine OK"), 0);
  EXPECT_EQ(log,
            (std::vector<std::string>{"invalid response status: HTTP/1.1", "invalid response code: fine"}));
}

TEST_F(WebTest, TheLogKeepsNoSecrets) {
  send({"GET", server.url("/")});
  EXPECT_NE(std::ranges::find(log, "Response Header X-Kind: Echo"), log.end());
  EXPECT_NE(std::ranges::find(log, "Response Header Set-Cookie: ***"), log.end());
  for (const char* name : {"Authorization", "proxy-authorization", "X-Bearer-Token", "COOKIE"}) {
    EXPECT_EQ(loggedHeader(name, "secret"), "***") << name;
  }
}

TEST_F(WebTest, AReportHoldsEverythingInOneText) {
  ProjectSettings::GlobalSettings().setSetting("CSRSupport.url", server.url("/dev/csr_email"));
  ASSERT_TRUE(VFS::SaveStringToFile("save", "player", "state", "saved"));
  std::string body;
  const auto send = [&](const CSRReport& report) {
    std::string answer;
    CSRSupport::SendCSRData(report, [&](int code, const std::string& text) {
      EXPECT_EQ(code, 200);
      answer = text;
    });
    EXPECT_TRUE(runUntil([&] { return !answer.empty(); }));
    return answer.substr(answer.find("\r\n\r\n") + 4);
  };
  CSRReport report;
  report.manualFiles.add("log.txt", "abc");
  report.message = "Höhö";
  EXPECT_EQ(
      send(report),
      R"({"game":"", "name":"", "category":"", "displayName":"", "level":"", "loginType":"", "email":"", )"
      R"("subject":"", "message":"H\u00f6h\u00f6", "version":"", "device":"", "os":"", "userGameId":"", )"
      R"("files":"bWFudWFsOmxvZy50eHQhWVdKag=="})");

  report.fileLocations = {{"save", "player/state"}, {"save", "missing"}, {"nowhere", "file"}};
  const std::string files =
      "save:player/state!" + Utils::ToBase64("saved") + "|save:missing!|nowhere:file!|manual:log.txt!YWJj";
  EXPECT_NE(send(report).find("\"files\":\"" + Utils::ToBase64(files) + "\""), std::string::npos);
}

TEST_F(WebTest, NobodyThereIsAnAnswerToo) {
  ProjectSettings::GlobalSettings().setSetting("CSRSupport.url", "http://127.0.0.1:1/");
  std::optional<int> code;
  CSRSupport::SendCSRData({}, [&](int status, const std::string& text) {
    code = status;
    EXPECT_EQ(text, "");
  });
  ASSERT_TRUE(runUntil([&] { return code.has_value(); }));
  EXPECT_EQ(code, 0);
  EXPECT_NE(std::ranges::find(log, "CSR Request: 0\n"), log.end());
}

}  // namespace
}  // namespace quav
