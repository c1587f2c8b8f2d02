/*
 * Keeps a crash report ready while the game runs, so that the signal handler has little left to
 * add. Start names the file, lists the loaded modules and then installs Speak for the watched
 * signals. Breadcrumbs and attributes change known_ under the mutex, and Prepare renders it into
 * the text that Speak writes, shared through lastWords. Handled exceptions become reports of their
 * own in the same folder. At startup CrashReportsInitializer lets HandOn trim the folder, send the
 * reports and delete those accepted.
 */
#include "platform/CrashReporter.h"

#include <execinfo.h>
#include <fcntl.h>
#include <link.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <boost/algorithm/string/replace.hpp>
#include <boost/core/demangle.hpp>
#include <charconv>
#include <csignal>
#include <cstring>
#include <ctime>

#include "content/ApplicationSettings.h"
#include "content/BuildInfo.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Project.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "framework/services/ServiceModule.h"
#include "platform/sdk/VarnetGamesSdk.h"

namespace game {
namespace {

constexpr size_t MOST_BREADCRUMBS = 30, mostReports = 10;
constexpr std::array WATCHED{SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};

/** All that the signal handler needs, made before anything goes wrong. Never destroyed. */
struct LastWords {
    struct Module {
        uintptr_t Begin, End;
        char Name[48];
    };
    // Chosen in Start, so its name tells when the run began, not when it ended.
    std::string File;
    std::vector<Module> Modules;
    /** The report's beginning, up to the comma. The next one is written where `Beginning` does not point. */
    std::string Beginnings[2];
    // Atomic, since the handler may read it while Prepare switches it. Null until the first
    // Prepare, which therefore has to come before the handler is installed.
    std::atomic<const std::string*> Beginning = nullptr;
    // What was installed before us, at the same index as the signal in WATCHED.
    std::array<struct sigaction, WATCHED.size()> Before{};
    // Set by the first signal. A fault inside the handler then skips the report and goes straight
    // to the former handlers.
    std::atomic_flag IsSpoken;
};
LastWords* lastWords = nullptr;

/** The signal handler and all that it calls take no memory and no lock. */
void Write(int file, std::string_view text) {
    // One write may take only part of the text, so the rest is offered again. An error ends it
    // quietly; that covers a file that could not be opened, too, as every write to descriptor -1
    // fails.
    while (!text.empty()) {
        const ssize_t count = write(file, text.data(), text.size());
        if (count <= 0) return;
        text.remove_prefix(count);
    }
}
void WriteNumber(int file, uint64_t number, int base) {
    char digits[24];
    Write(file, {digits, static_cast<size_t>(std::to_chars(digits, std::end(digits), number, base).ptr - digits)});
}
// Writes the offset into the module, which does not depend on where the module was loaded: with
// Begin 0x7000, address 0x7123 of "game" gives "game+0x123". An address in no listed module is
// written whole after a bare "+0x".
void WriteFrame(int file, uintptr_t address) {
    for (const auto& module : lastWords->Modules) {
        if (address < module.Begin || address >= module.End) continue;
        Write(file, module.Name);
        address -= module.Begin;
        break;
    }
    Write(file, "+0x");
    WriteNumber(file, address, 16);
}

void Speak(int signal, siginfo_t* info, void*) {
    if (!lastWords->IsSpoken.test_and_set()) {
        const int file = open(lastWords->File.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        // This text ends in a comma, so the fields below continue the same JSON object until "]}"
        // closes it.
        Write(file, *lastWords->Beginning);
        Write(file, "\"Time\":");
        WriteNumber(file, time(nullptr), 10);
        Write(file, ",\"Signal\":");
        WriteNumber(file, signal, 10);
        Write(file, ",\"Frames\":[");
        void* frames[64];
        const int count = backtrace(frames, std::size(frames));
        for (int i = 0; i < count; ++i) {
            Write(file, i == 0 ? "\"" : ",\"");
            WriteFrame(file, reinterpret_cast<uintptr_t>(frames[i]));
            Write(file, "\"");
        }
        Write(file, "]}");
        close(file);
    }
    // What handled the signal before us gets it now.
    for (size_t i = 0; i < WATCHED.size(); ++i) sigaction(WATCHED[i], &lastWords->Before[i], nullptr);
    // A processor fault has a positive code and strikes again when the instruction is repeated
    // after the return. A signal that was sent, as by abort, has a code of 0 or less and would not
    // come back by itself.
    if (info->si_code <= 0) raise(signal);
}

int AddModule(dl_phdr_info* found, size_t, void*) {
    LastWords::Module module{found->dlpi_addr, found->dlpi_addr, "game"};
    for (int i = 0; i < found->dlpi_phnum; ++i) {
        const auto& part = found->dlpi_phdr[i];
        // The end is that of the highest segment: segments at 0x0 and 0x3000, sized 0x1000 and
        // 0x800, give Begin + 0x3800.
        if (part.p_type == PT_LOAD) module.End = std::max(module.End, module.Begin + part.p_vaddr + part.p_memsz);
    }
    const std::string_view path = found->dlpi_name;
    if (!path.empty()) {
        const std::string_view name = path.substr(path.rfind('/') + 1).substr(0, sizeof module.Name - 1);
        *std::copy(name.begin(), name.end(), module.Name) = '\0';
    }
    lastWords->Modules.push_back(module);
    return 0;
}

/** "20261223-070512-4711-1.json": they sort by time. */
std::filesystem::path NewReport(const std::filesystem::path& folder) {
    static std::atomic<int> count = 0;
    char now[32];
    const time_t seconds = time(nullptr);
    tm parts;
    std::strftime(now, sizeof now, "%Y%m%d-%H%M%S", gmtime_r(&seconds, &parts));
    // The process id and the counter keep names apart that fall into the same second.
    return folder / Format("{0}-{1}-{2}.json", now, getpid(), ++count);
}

}  // namespace

std::shared_ptr<CrashReporter> CrashReporter::Start(std::filesystem::path folder) {
    static std::shared_ptr<CrashReporter> reporter;
    if (reporter) return reporter;
    reporter = std::shared_ptr<CrashReporter>(new CrashReporter(std::move(folder)));
    const DeviceFacts& device = Device();
    reporter->known_.Attributes = {{"varnet.application.foreground", "True"},
                                   {"varnet.application.version", Project::Get().Version},
                                   {"varnet.application.build_version", BuildInfoUtils::GetComposedVersion()},
                                   {"varnet.application.id", Project::Get().Name},
                                   {"varnet.device.model", device.Model},
                                   {"varnet.device.os_version", device.OperatingSystem}};
    try {
        // MakeOwnFolder makes sure that the folder is ours, since old reports in it are deleted.
        MakeOwnFolder(reporter->folder_.parent_path(), reporter->folder_);
    } catch (const FileError& error) {
        LogError(std::string("There will be no reports of unexpected ends. ") + error.what());
    }

    lastWords = new LastWords;
    lastWords->File = NewReport(reporter->folder_);
    dl_iterate_phdr(AddModule, nullptr);
    reporter->Prepare();
    // The first call loads a library, which the signal handler must not do.
    void* frame;
    backtrace(&frame, 1);
    // An endless recursion leaves no room on the usual stack.
    static char room[64 << 10];
    const stack_t stack{.ss_sp = room, .ss_flags = 0, .ss_size = sizeof room};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_sigaction = Speak;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    // Installed last, when everything that Speak reads is in place.
    for (size_t i = 0; i < WATCHED.size(); ++i) sigaction(WATCHED[i], &action, &lastWords->Before[i]);
    return reporter;
}

// Callers hold mutex_, except Start, which has not handed out the reporter yet. Renders into the
// text that Beginning does not point to and switches when it is complete, so a signal midway still
// finds the former one. From null the index goes to 0, then 1, then 0 again.
void CrashReporter::Prepare() {
    std::string& next = lastWords->Beginnings[lastWords->Beginning == &lastWords->Beginnings[0] ? 1 : 0];
    next = ToJson(known_);
    next.back() = ',';
    lastWords->Beginning = &next;
}

void CrashReporter::LeaveBreadcrumb(const std::string& breadcrumb) {
    const std::lock_guard lock(mutex_);
    auto& breadcrumbs = known_.Breadcrumbs;
    if (breadcrumbs.size() == MOST_BREADCRUMBS) breadcrumbs.erase(breadcrumbs.begin());
    breadcrumbs.push_back(Impersonal(breadcrumb));
    Prepare();
}

void CrashReporter::AddAttribute(const std::string& key, const std::string& value) {
    const std::lock_guard lock(mutex_);
    known_.Attributes.Set(key, value);
    Prepare();
}

void CrashReporter::LogHandledException(const std::exception& exception) {
    const std::lock_guard lock(mutex_);
    // A copy, so that this exception does not turn up in a later crash report.
    Known report = known_;
    report.Exception = boost::core::demangle(typeid(exception).name()) + ": " + Impersonal(exception.what());
    try {
        WriteFile(NewReport(folder_), ToJson(report));
    } catch (const FileError& error) {
        LogError(std::string("There will be no report of a failure. ") + error.what());
    }
}

std::string CrashReporter::Impersonal(const std::string& text) {
    std::string known = text;
    const char* const home = std::getenv("HOME");
    for (const std::string& place : {GetDirectories().Persistent.string(), std::string(home ? home : "")}) {
        // The persistent folder goes first: if it lies within the home folder, it would no longer
        // match once that was removed. The size check keeps a home of "/" from taking away the
        // slashes that the loop below looks for.
        if (place.size() > 1) boost::replace_all(known, place, "");
    }
    std::string rest;
    char quote = 0;
    for (size_t i = 0; i < known.size(); ++i) {
        const char c = known[i];
        // Keeps an apostrophe from opening a quotation: "Can't open 'Mia'" becomes "Can't open
        // ...".
        const bool isInWord = i > 0 && std::isalnum(static_cast<unsigned char>(known[i - 1]));
        if (quote) {
            if (c == quote) quote = 0;
        } else if (c == '"' || (c == '\'' && !isInWord)) {
            quote = c;
            rest += "...";
        } else if (c == '/') {
            // Drops the path so far, back to the last space or bracket: "at /a/b.txt" shrinks to
            // "at " at each slash and ends as "at b.txt". With neither in the text, npos + 1 is 0,
            // and everything before the slash goes.
            rest.erase(rest.find_last_of(" (") + 1);
        } else {
            rest += c;
        }
    }
    return rest;
}

Task<> CrashReporter::HandOn(std::string address) {
    const auto listing = RunOnPool([folder = folder_] {
        std::vector<std::filesystem::path> reports;
        std::error_code error;
        for (const auto& file : std::filesystem::directory_iterator(folder, error)) {
            if (file.path().extension() == ".json") reports.push_back(file.path());
        }
        // Newest first, so pop_back takes the oldest: of 12 reports, 2 are deleted, with or
        // without an address.
        std::sort(reports.rbegin(), reports.rend());
        for (; reports.size() > mostReports; reports.pop_back()) std::filesystem::remove(reports.back(), error);
        return reports;
    });
    const auto reports = co_await listing;
    if (reports.empty()) co_return;
    if (address.empty()) {
        LogInfo(Format("The game has ended unexpectedly before. Nobody takes reports, so they stay in {0}: {1}",
                       folder_.string(), reports.size()));
        co_return;
    }
    for (const auto& report : reports) {
        try {
            HttpRequest request(address, HttpMethod::Post);
            request.Headers = {{"Content-Type", "application/json"}};
            request.Body = ReadFile(report).value_or("");
            const auto sending = SendHttp(std::move(request));
            const HttpResponse answer = co_await sending;
            if (answer.IsSuccess()) {
                std::filesystem::remove(report);
            } else {
                LogWarning("A report of an unexpected end was not taken, and stays: " + answer.StatusName());
            }
        } catch (const HttpError& error) {
            LogWarning("Reports of unexpected ends could not be sent, and stay. " + Impersonal(error.what()));
            // Ends the round at the first HttpError; the remaining reports are not tried.
            co_return;
        } catch (const std::exception& error) {
            // A report that cannot be read does not keep the others here.
            LogWarning("A report of an unexpected end stays. " + Impersonal(error.what()));
        }
    }
}

/** Hands on what earlier runs have left. */
class CrashReportsInitializer : public Component, public IInitializable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        const auto& sdk = VarnetGamesSdk::Instance();
        const auto reporter = std::dynamic_pointer_cast<CrashReporter>(sdk.CrashReportingApi);
        const std::string address = Locator::Get<ApplicationSettings>()->CrashSubmissionAddress.Value;
        // An empty address stays empty, so that HandOn can tell that nobody takes reports. The
        // cast gives null when the platform uses another kind of reporter, and then nothing is
        // handed on.
        if (reporter) reporter->HandOn(address.empty() ? "" : address + sdk.CrashProject + "/json").Forget();
    }
};
REGISTER_COMPONENT(CrashReportsInitializer)

}  // namespace game
