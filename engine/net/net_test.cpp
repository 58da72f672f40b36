/*
 * Tests the HTTP client, UDP sockets and web sockets against servers on this machine. Answers
 * arrive only while the engine runs frames, so the tests start something and then let
 * NetworkFrames run until a condition holds, whose failure ends or fails the test. Where nobody
 * should answer, they use a port without a listener or a server that keeps silent.
 */
#include <gmock/gmock.h>

#include "engine/net/http_client.h"
#include "engine/net/udp_socket.h"
#include "engine/net/web_socket.h"
#include "engine/testing/local_servers.h"

namespace engine::test {
namespace {

using testing::HasSubstr;

// Runs the engine until the answer is there, so each call is one whole exchange, redirects
// included.
HttpResponse Ask(TestEngine& engine, HttpRequest request) {
  Task<HttpResponse> answer = HttpClient::Send(std::move(request));
  EXPECT_TRUE(NetworkFrames(engine, [&] { return answer.IsDone(); }));
  return answer.Result();
}

TEST(HttpClientTest, SendsARequestAndBringsItsAnswer) {
  LocalHttpServer server([](const LocalHttpServer::Request& request) {
    // Sends back what it received, so the test can read method, path, body and headers from the
    // answer. 422 shows that an error status is still an answer and not a failure.
    return LocalHttpServer::Answer{
        422, request.method + " " + request.path + " " + request.body + "\n" + request.headers};
  });
  TestEngine engine;
  HttpResponse answer = Ask(engine, {.address = server.Address() + "/code",
                                     .method = "POST",
                                     .body = "{\"a\":1}",
                                     .headers = {{"Authorization", "Bearer x"}}});
  EXPECT_EQ(answer.status, 422);
  EXPECT_THAT(answer.body, HasSubstr("POST /code {\"a\":1}\n"));
  EXPECT_THAT(answer.body, HasSubstr("Authorization: Bearer x\r\n"));
}

TEST(HttpClientTest, FollowsRedirectsOnTheSameHostAlone) {
  std::string other;
  // "/there" ends the chain and names the method it was asked with. "/away" leads to the address
  // in `other`, "/round" to itself, and anything else to "/there".
  LocalHttpServer server([&](const LocalHttpServer::Request& request) {
    if (request.path == "/there") return LocalHttpServer::Answer{200, request.method};
    return LocalHttpServer::Answer{302, "",
                                   "Location: " +
                                       (request.path == "/away"    ? other
                                        : request.path == "/round" ? "/round"
                                                                   : "/there") +
                                       "\r\n"};
  });
  TestEngine engine;
  // The POST is answered with 302, so the client asks "/there" with GET.
  EXPECT_EQ(Ask(engine, {.address = server.Address() + "/here", .method = "POST", .body = "x"}).body, "GET");
  // The first one means the same machine, but hosts are compared by name. The last one has a
  // scheme that is not allowed.
  for (const char* elsewhere : {"http://localhost/there", "http://example.com/", "file:///etc/passwd"}) {
    other = elsewhere;
    HttpResponse answer = Ask(engine, {.address = server.Address() + "/away"});
    EXPECT_EQ(answer.status, 0);
    EXPECT_EQ(answer.error, "The answer leads to another host.") << elsewhere;
  }
  // Three redirects are followed, and the fourth ends the request.
  EXPECT_EQ(Ask(engine, {.address = server.Address() + "/round", .redirectLimit = 3}).error,
            "There are too many redirects.");
}

TEST(HttpClientTest, TellsWhyThereIsNoAnswer) {
  TestEngine engine;
  // Refused before anything is sent, so no connection leaves the machine.
  EXPECT_THAT(Ask(engine, {.address = "http://example.com/"}).error, HasSubstr("Only https"));
  EXPECT_THAT(Ask(engine, {.address = "http://127.0.0.1:1/"}).error, HasSubstr("connect"));
  std::atomic<bool> ends = false;
  LocalHttpServer silent([&](const auto&) {
    while (!ends) std::this_thread::yield();
    return LocalHttpServer::Answer{};
  });
  EXPECT_THAT(Ask(engine, {.address = silent.Address(), .timeout = 0.05}).error, HasSubstr("Timeout"));
  // This request is still waiting for the silent server when the engine restarts, so the client
  // has to drop a running transfer.
  HttpClient::Send({.address = silent.Address()}).Forget();  // the engine ends without it
  engine.Frames(2);
  engine.Restart();
  // Comes last: until then the handler keeps spinning, and it has to return before the server can
  // end.
  ends = true;
}

TEST(UdpSocketTest, ReceivesWhatWasNotForgotten) {
  // Returns each datagram unchanged, so what is received tells which one was answered.
  LocalUdpServer echo([](auto datagram) { return std::optional(datagram); });
  TestEngine engine;
  UdpSocket socket("127.0.0.1", echo.Port());
  socket.Send({1, 2});
  Task<UdpSocket::Datagram> answer = socket.Receive();
  ASSERT_TRUE(NetworkFrames(engine, [&] { return answer.IsDone(); }));
  EXPECT_EQ(answer.Result(), (UdpSocket::Datagram{1, 2}));
  socket.Send({3});
  // Gives the echo of 3 time to arrive. It must be there before ForgetReceived, or it could still
  // turn up in place of the 4.
  std::this_thread::sleep_for(std::chrono::milliseconds(30));
  socket.ForgetReceived();
  socket.Send({4});
  answer = socket.Receive();
  ASSERT_TRUE(NetworkFrames(engine, [&] { return answer.IsDone(); }));
  EXPECT_EQ(answer.Result(), (UdpSocket::Datagram{4}));
  // A host name is refused by the constructor, where the numeric address above is accepted.
  EXPECT_THROW(UdpSocket("example.com", 5), ArgumentError);
}

TEST(UdpSocketTest, FailsWhenNobodyListens) {
  // The server lives only until the end of this statement, which leaves a port that was just free
  // and has no listener.
  int port = LocalUdpServer([](auto) { return std::nullopt; }).Port();
  TestEngine engine;
  UdpSocket socket("127.0.0.1", port);
  socket.Send({1});
  Task<UdpSocket::Datagram> answer = socket.Receive();
  ASSERT_TRUE(NetworkFrames(engine, [&] { return answer.IsDone(); }));
  // The task must have failed by itself; Result then throws the error that it holds.
  ASSERT_TRUE(answer.IsFailed());
  EXPECT_THROW(answer.Result(), SocketError);
}

// Writes down each event as a word, in the order in which they come. Comparing the whole text
// therefore also finds events that are missing, doubled or out of order.
struct Heard : Tracked {
  explicit Heard(WebSocket& socket) {
    socket.OnOpened.Add(this, [this] { text += "open "; });
    socket.OnMessage.Add(this, [this](const std::string& message) { text += message + " "; });
    socket.OnError.Add(this, [this](const std::string&) { text += "error "; });
    socket.OnClosed.Add(
        this, [this](bool clean, int, const std::string&) { text += clean ? "closed " : "broken "; });
  }
  std::string text;
};

TEST(WebSocketTest, TalksWithAServer) {
  TestEngine engine;
  std::optional<LocalWebSocketServer> server([](std::string text) { return std::optional("re:" + text); });
  WebSocket socket("ws://127.0.0.1:" + std::to_string(server->Port()) + "/ws");
  // Listens before Connect, so that no event can be missed.
  Heard heard(socket);
  socket.Connect();
  ASSERT_TRUE(NetworkFrames(engine, [&] { return !heard.text.empty(); }));
  Task<> sent = socket.Send("a");
  ASSERT_TRUE(NetworkFrames(engine, [&] { return heard.text == "open re:a "; })) << heard.text;
  // The reply can only come after the message went out, so the task must have ended by now.
  EXPECT_TRUE(sent.IsSucceeded());
  socket.Close();
  ASSERT_TRUE(NetworkFrames(engine, [&] { return heard.text == "open re:a closed "; })) << heard.text;
  // Sending on a closed socket does not throw at once. The error is in the task, which has to end
  // first.
  sent = socket.Send("b");
  ASSERT_TRUE(NetworkFrames(engine, [&] { return sent.IsDone(); }));
  EXPECT_THROW(sent.Result(), IoError);
}

TEST(WebSocketTest, TellsThatNobodyIsThere) {
  TestEngine engine;
  WebSocket socket("ws://127.0.0.1:1/ws");
  Heard heard(socket);
  socket.Connect();
  // The text must be just this word, so an "open" before the error would fail the test.
  ASSERT_TRUE(NetworkFrames(engine, [&] { return heard.text == "error "; })) << heard.text;
  // In turn: nothing at all, no host, another scheme, a port that is no number, and one above
  // 65535. The constructor throws, so no Connect is needed to find the mistake.
  for (const char* wrong : {"", "ws://", "http://127.0.0.1", "ws://host:x/", "ws://host:99999/"})
    EXPECT_THROW(WebSocket{wrong}, ArgumentError) << wrong;
}

}  // namespace
}  // namespace engine::test
