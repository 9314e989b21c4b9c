#include "Vq/Net/Servers/Servers.h"

#include <gtest/gtest.h>

#include <sstream>

#include "Vq/Param/Param.h"

namespace {

// KEY stands for a good one.
std::string Describe(const std::string& switches) {
    setenv("TESSARINE_HOME", testing::TempDir().c_str(), true);
    std::vector<std::string> words;
    std::istringstream stream(switches);
    for (std::string word; stream >> word;)
        words.push_back(word == "KEY" ? std::string(2 * DH_BYTES, 'a') : word);
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    ParamReset();
    EXPECT_TRUE(ParamParse(arguments));

    const Result<NetServers> servers = NetReadServers();
    if (!servers) return "refused";
    std::string text;
    for (const auto& hosts : {servers->auth, servers->file})
        for (const NetHost& host : hosts) StrAppendf(text, "%s:%u ", host.name, host.port);
    return text + servers->portal;
}

TEST(NetServers, FollowTheSwitches) {
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"-serverkey KEY -fqdn a.test",
         "Auth1.a.test:7480 Auth2.a.test:7480 File1.a.test:7480 File2.a.test:7480 "},
        {"-serverkey KEY -nofqdn -port 80", "Auth1:80 Auth2:80 File1:80 File2:80 "},
        {"-serverkey KEY -authsrv here -portal there:8/", "here:7480 here:7480 https://there:8"},
        {"-serverkey KEY -portal http://there", "refused"},
        {"-serverkey KEY -port 65536", "refused"},
        {"-serverkey 12", "refused"},
        {"-authsrv here", "refused"},
    };
    for (const auto& [switches, expected] : cases) EXPECT_EQ(Describe(switches), expected) << switches;
}

}  // namespace
