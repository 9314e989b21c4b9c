#include "Sandbox/Server/Portal/Website.h"

#include <httplib.h>

#include "Base/Os/Thread.h"
#include "Base/Rtl/Format.h"
#include "Sandbox/Server/Portal/Guide.h"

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
        response.set_content(GuideWrite(request.path, request.get_param_value("search")),
                             "text/html; charset=utf-8");
    });
}

Result<std::unique_ptr<CWebsite>> CWebsite::Start(uint16_t wantedPort) {
    std::unique_ptr<CWebsite> website(new CWebsite);
    Web& web = *website->m_web;
    const char host[] = "127.0.0.1";
    const int port = wantedPort && web.server.bind_to_port(host, wantedPort)
                         ? wantedPort
                         : web.server.bind_to_any_port(host);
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
