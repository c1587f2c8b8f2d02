#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "server/WebServer.h"

using namespace engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

struct HttpTest : testing::Test {
    HttpTest() { Time::Start(); }
    ~HttpTest() override { std::filesystem::remove_all(folder); }

    template <class T>
    const T& Wait(const Task<T>& task) {
        while (!task.IsDone()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Time::Advance();
            loop.BeginFrame();
            loop.RunPosted();
            loop.RunWaits();
        }
        return task.Result();
    }
    HttpResponse Get(const std::string& path) { return Wait(SendHttp(server.Url(path))); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("http-" + std::to_string(getpid()));
    Loop loop;
    WebServer server{folder / "served"};
};

std::string PackedText() {
    static constexpr unsigned char bytes[] = {
        0x1f, 0x8b, 0x08, 0x00, 0x00, 0x00, 0x00, 0x00, 0x02, 0x03, 0xf3, 0xcf, 0x4b, 0x4e, 0x55, 0x28,
        0x2d, 0xc8, 0xcf, 0x53, 0x48, 0x54, 0x28, 0xc9, 0xcc, 0x4d, 0x55, 0x28, 0xc9, 0x48, 0x2d, 0x4a,
        0x55, 0x28, 0x4f, 0x2c, 0x06, 0x0a, 0x14, 0x24, 0x26, 0x67, 0xa7, 0xa6, 0x28, 0x94, 0xa4, 0x56,
        0x94, 0xe8, 0x29, 0xf8, 0x13, 0xab, 0x12, 0x00, 0x7b, 0x43, 0x42, 0x8f, 0x53, 0x00, 0x00, 0x00};
    return {reinterpret_cast<const char*>(bytes), sizeof bytes};
}

TEST_F(HttpTest, GetsWhatTheServerHas) {
    WriteFile(folder / "served/a/story.txt", "Once");
    EXPECT_EQ(Get("a/story.txt").Body, "Once");
    const auto missing = Get("a/other.txt");
    EXPECT_EQ(missing.Status, 404);
    EXPECT_EQ(missing.StatusName(), "NotFound");

    server.SetChange([](const auto& request, auto& answer) {
        answer = {.Headers = {{"Content-Encoding", "gzip"}}, .Body = PackedText()};
        EXPECT_THAT(request.Headers.at("accept-encoding"), HasSubstr("gzip"));
    });
    EXPECT_THAT(Get("packed").Body, testing::StartsWith("Once upon a time there was a packed text."));
}

TEST_F(HttpTest, SendsBodiesFormsAndHeaders) {
    server.SetChange([](const auto&, auto& answer) { answer = {.Status = 201}; });
    HttpRequest post(server.Url("save?slot=1"), HttpMethod::Post);
    post.Body = std::string("\0{}", 3);
    post.Headers = {{"X-Game", "demo"}};
    EXPECT_EQ(Wait(SendHttp(post)).Status, 201);
    HttpRequest form(server.Url("voice"), HttpMethod::Post);
    form.Form = {{.Name = "file", .Content = "RIFF", .FileName = "upload.wav", .ContentType = "audio/wav"}};
    Wait(SendHttp(form));
    Wait(SendHttp(HttpRequest(server.Url("save"), HttpMethod::Delete)));

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 3);
    EXPECT_EQ(requests[0].Method + " " + requests[0].Path + " " + requests[0].Query, "POST /save slot=1");
    EXPECT_EQ(requests[0].Body, post.Body);
    EXPECT_EQ(requests[0].Headers.at("x-game"), "demo");
    EXPECT_FALSE(requests[0].Headers.contains("content-type"));
    EXPECT_THAT(requests[1].Headers.at("content-type"), HasSubstr("multipart/form-data"));
    EXPECT_THAT(requests[1].Body, AllOf(HasSubstr("name=\"file\"; filename=\"upload.wav\""),
                                        HasSubstr("Content-Type: audio/wav\r\n\r\nRIFF\r\n")));
    EXPECT_EQ(requests[2].Method, "DELETE");
}

TEST_F(HttpTest, BadServersGiveErrorsAndLeaveTheFileAlone) {
    const std::string big(100'000, 'x');
    const std::string secrets = "file://" + (folder / "target").string();
    const struct {
        std::string Path;
        WebServer::Answer Answer;
        std::string Error;
    } cases[] = {
        {"short", {.Body = big, .CutAfter = 50'000}, "bytes remaining"},
        {"never-answers", {.Delay = 20}, "Operation too slow"},
        {"slow", {.Body = big, .BytesPerSecond = 10'000}, "timed out"},
        {"drips", {.Body = big, .BytesPerSecond = 50}, "it only drips"},
        {"long", {.Body = big + big}, "file size"},
        {"endless", {.Body = big + big, .HidesLength = true}, "longer than 150000 bytes"},
        {"circle", {.Status = 302, .Headers = {{"Location", "circle"}}}, "redirects"},
        {"to-file", {.Status = 302, .Headers = {{"Location", secrets}}}, "\"file\" not supported"},
    };
    server.SetChange([&](const auto& request, auto& answer) {
        for (const auto& each : cases) {
            if (request.Path == "/" + each.Path) answer = each.Answer;
        }
    });
    WriteFile(folder / "target", "old");

    std::vector<Task<HttpResponse>> tasks;
    for (const auto& each : cases) {
        HttpRequest request(server.Url(each.Path + "?key=secret"));
        request.Timeout = 5;
        request.StallTimeout = 3;
        request.DripSize = 100;
        request.DripTimeout = 1;
        request.SizeLimit = 150'000;
        request.SaveTo = folder / "target";
        tasks.push_back(SendHttp(request));
    }
    for (size_t i = 0; i < tasks.size(); ++i) {
        try {
            Wait(tasks[i]);
            ADD_FAILURE() << cases[i].Path << " succeeded";
        } catch (const HttpError& error) {
            EXPECT_THAT(error.what(), AllOf(HasSubstr(cases[i].Error), HasSubstr("/" + cases[i].Path + ": "),
                                            Not(HasSubstr("secret"))));
        }
    }
    EXPECT_EQ(ReadFile(folder / "target"), "old");
    tasks.clear();
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1) << "something was left behind";
}

TEST_F(HttpTest, RefusesWhatIsNoWebAddress) {
    const std::string host = server.Url().substr(7);
    for (const std::string& url : {"ftp://me:word@" + host, host, std::string()}) {
        try {
            SendHttpAndWait(url);
            ADD_FAILURE() << url;
        } catch (const HttpError& error) {
            EXPECT_THAT(error.what(), AllOf(HasSubstr("no web address"), Not(HasSubstr("word"))));
        }
    }
    HttpRequest smuggler(server.Url());
    smuggler.Headers = {{"A", "b\r\nC: d"}};
    EXPECT_THROW(SendHttpAndWait(smuggler), HttpError);
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(HttpTest, BodiesGoToFilesWithProgress) {
    const std::string big(300'000, 'x');
    WriteFile(folder / "served/big", big);
    HttpRequest request(server.Url("big"));
    request.SaveTo = folder / "cdn/big";
    request.Progress = std::make_shared<HttpProgress>();
    EXPECT_EQ(Wait(SendHttp(request)).Body, "");
    EXPECT_EQ(ReadFile(request.SaveTo), big);
    EXPECT_EQ(request.Progress->Received, big.size());
    EXPECT_EQ(request.Progress->Total, big.size());

    request.Url = server.Url("missing");
    EXPECT_EQ(SendHttpAndWait(request).Status, 404);
    EXPECT_EQ(ReadFile(request.SaveTo), big);

    WriteFile(folder / "served/empty", "");
    request.Url = server.Url("empty");
    SendHttpAndWait(request);
    EXPECT_EQ(ReadFile(request.SaveTo), "");
}

TEST_F(HttpTest, CancellingEndsTheTransfer) {
    server.SetChange(
        [](const auto&, auto& answer) { answer = {.Body = std::string(1 << 20, 'x'), .BytesPerSecond = 1e5}; });
    CancellationSource source;
    const auto task = SendHttp(server.Url("slow"), source.Token());
    std::thread worker([&] { EXPECT_THROW(SendHttpAndWait(server.Url("slow"), source.Token()), OperationCancelled); });
    while (server.Requests().size() < 2) std::this_thread::sleep_for(std::chrono::milliseconds(1));

    const auto start = std::chrono::steady_clock::now();
    source.Cancel();
    EXPECT_THROW(Wait(task), OperationCancelled);
    worker.join();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
}

TEST_F(HttpTest, ManyAtOnceFromManyThreads) {
    for (int i = 0; i < 50; ++i) WriteFile(folder / "served" / std::to_string(i), std::string(i * 1000, 'a' + i % 26));
    const auto check = [](int i, const HttpResponse& response) {
        EXPECT_EQ(response.Body, std::string(i * 1000, 'a' + i % 26));
    };
    std::vector<std::thread> workers;
    for (int worker = 0; worker < 4; ++worker) {
        workers.emplace_back([&] {
            for (int i = 0; i < 50; ++i) check(i, SendHttpAndWait(server.Url(std::to_string(i))));
        });
    }
    std::vector<Task<HttpResponse>> tasks;
    for (int i = 0; i < 200; ++i) tasks.push_back(SendHttp(server.Url(std::to_string(i % 50))));
    for (int i = 0; i < 200; ++i) check(i % 50, Wait(tasks[i]));
    for (auto& worker : workers) worker.join();
}

TEST_F(HttpTest, FilesAnswerLikeAServer) {
    const std::string path = (folder / "a file with 100%.txt").string();
    WriteFile(path, "here");
    const struct {
        std::string Url;
        int Status;
    } cases[] = {
        {"file://" + path, 200},
        {"file://" + (folder / "a%20file%20with%20100%25.txt?version=3").string(), 200},
        {"file://" + path + ".gone", 404},
        {"file://" + folder.string(), 404},
    };
    for (const auto& [url, status] : cases) {
        const auto response = Wait(SendHttp(url));
        EXPECT_EQ(response.Status, status) << url;
        EXPECT_EQ(response.Body, status == 200 ? "here" : "") << url;
    }
    HttpRequest request(cases[0].Url);
    request.SizeLimit = 3;
    EXPECT_THROW(SendHttpAndWait(request), HttpError);
}

}  // namespace
