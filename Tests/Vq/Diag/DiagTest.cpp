#include "Vq/Diag/Diag.h"

#include <gtest/gtest.h>

#include "Sandbox/Server/File/FileServer.h"

TEST(Diag, TellsWhichServersAnswer) {
    CNetLoop loop(NET_LOOP_THREAD);
    std::unique_ptr<CServerPort> port;
    std::optional<CFileServer> files;
    std::optional<TMsgServer<CServerPeer>> auth;
    NetHost nobody;
    loop.Call([&] {
        port = *CServerPort::Open(loop);
        files.emplace(*port, FileServerContent{});
        auth.emplace(*port, MSG_CHANNEL_AUTH);
        nobody = (*CServerPort::Open(loop))->GetHost();
    });
    const NetHost host = port->GetHost();
    NetServers servers = {
        {host}, {host, nobody}, port->GetPublicKey(), StrPrintf("https://%s:%u/x", host.name, host.port), ""};
    DiagReport report = DiagTestServers(servers);
    EXPECT_EQ(report.serverCount, 4u);
    EXPECT_EQ(report.reachedCount, 3u) << report.text;
    EXPECT_NE(report.text.find("keys exchanged in"), std::string::npos) << report.text;

    servers.key = CptDhGetPublic(CptRandom<DH_BYTES>());
    report = DiagTestServers(servers);
    EXPECT_EQ(report.reachedCount, 1u);
    EXPECT_NE(report.text.find("another key"), std::string::npos) << report.text;
    loop.Call([&] {
        files.reset();
        auth.reset();
        port.reset();
    });
}
