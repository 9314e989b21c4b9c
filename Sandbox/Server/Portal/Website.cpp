#include "Sandbox/Server/Portal/Website.h"

#include <httplib.h>

#include "Base/Os/Thread.h"
#include "Base/Rtl/Format.h"

namespace {

constexpr char PAGE[] =
    R"(<!doctype html>
<html lang="%s">
<meta charset="utf-8">
<title>Tessarine</title>
<style>
body { background: #101830; color: #f0f0f0; font: 1.2em/1.5 sans-serif; margin: 15vh auto; max-width: 32em; }
h1 { color: #ffeab8; }
</style>
<h1>Tessarine</h1>
<p>%s</p>
)";
constexpr char ENGLISH[] =
    "The game has opened a page of its operator&rsquo;s website. You play in the sandbox, which has none: "
    "there is nothing more to read here. The guide in the game&rsquo;s Help goes on without it.";
constexpr char GERMAN[] =
    "Das Spiel hat eine Seite der Website seines Betreibers geöffnet. Du spielst in der Sandbox, und die hat "
    "keine: Hier gibt es nichts weiter zu lesen. Der Leitfaden in der Hilfe des Spiels kommt ohne sie aus.";

}  // namespace

struct CWebsite::Web {
    httplib::Server server;
    std::atomic<bool> hasEnded = false;
    std::jthread thread;
};

CWebsite::CWebsite() : m_web(std::make_unique<Web>()) {
    constexpr time_t patienceSeconds = 2;
    httplib::Server& server = m_web->server;
    server.new_task_queue = [] { return new httplib::ThreadPool(1); };
    server.set_keep_alive_max_count(1);
    server.set_read_timeout(patienceSeconds);
    server.set_write_timeout(patienceSeconds);
    server.Get(".*", [](const httplib::Request& request, httplib::Response& response) {
        const bool isGerman = request.path.starts_with("/de/");
        response.set_content(StrPrintf(PAGE, isGerman ? "de" : "en", isGerman ? GERMAN : ENGLISH),
                             "text/html");
    });
}

Result<std::unique_ptr<CWebsite>> CWebsite::Start() {
    std::unique_ptr<CWebsite> website(new CWebsite);
    Web& web = *website->m_web;
    const int port = web.server.bind_to_any_port("127.0.0.1");
    if (port <= 0) return Fail("The website can't listen");
    // Browsers take this name, and all below it, for this machine.
    website->m_address = StrPrintf("http://localhost:%d", port);
    web.thread = ExeThreadCreate("Website", [&web](std::stop_token) {
        web.server.listen_after_bind();
        web.hasEnded = true;
    });
    return website;
}

CWebsite::~CWebsite() {
    if (!m_web->thread.joinable()) return;
    // Stopping it does nothing until it runs.
    while (!m_web->hasEnded && !m_web->server.is_running()) std::this_thread::yield();
    m_web->server.stop();
    m_web->thread.join();
}
