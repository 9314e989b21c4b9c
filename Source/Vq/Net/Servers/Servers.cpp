#include "Vq/Net/Servers/Servers.h"

#include "Base/Os/Exe.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/Settings.h"
#include "Vq/Param/Param.h"

namespace {

constexpr char DEFAULT_DOMAIN[] = "tessarine.example";
constexpr uint32_t NUMBERED_SERVERS = 2;

std::string ReadSetting(std::u16string_view name) {
    return StrToUtf8(OsRegReadProgramString(ProgramGetShortName(), name));
}

std::string Read(EParamString param, std::u16string_view setting) {
    const std::u16string& given = ParamGetString(param);
    return given.empty() ? ReadSetting(setting) : StrToUtf8(given);
}

Result<uint16_t> ReadPort() {
    uint32_t port = ParamGetValue(PARAM_VALUE_PORT);
    if (!port) {
        const std::string setting = ReadSetting(u"Port");
        if (setting.empty()) return NET_DEFAULT_PORT;
        std::string_view text = setting;
        port = StrToUnsigned(text).value_or(0);
    }
    if (!port || port > UINT16_MAX) return Fail("The servers' port must be a number from 1 to 65535");
    return static_cast<uint16_t>(port);
}

// Returns `named`, or else "Auth1.domain", "Auth2.domain" and so on.
TArray<NetHost> ListHosts(const std::string& named, const char* kind, uint16_t port) {
    if (!named.empty()) return {{named, port}};
    const std::string domain = Read(PARAM_STRING_FQDN, u"Domain");
    const std::string suffix =
        ParamGetFlag(PARAM_FLAG_NOFQDN) ? "" : "." + (domain.empty() ? DEFAULT_DOMAIN : domain);
    TArray<NetHost> hosts;
    for (uint32_t number = 1; number <= NUMBERED_SERVERS; ++number)
        hosts.Add({StrPrintf("%s%u%s", kind, number, suffix), port});
    return hosts;
}

Result<std::string> ReadPortal() {
    std::string portal = Read(PARAM_STRING_PORTAL, u"Portal");
    while (portal.ends_with('/')) portal.pop_back();
    if (portal.empty() || portal.starts_with("https://")) return portal;
    if (portal.find("://") != portal.npos) return Fail("The portal '%s' must be reached by HTTPS", portal);
    return "https://" + portal;
}

}  // namespace

Result<NetServers> NetReadServers() {
    NetServers servers;
    const std::string auth = Read(PARAM_STRING_AUTHSRV, u"AuthServer");
    const std::string key = Read(PARAM_STRING_SERVERKEY, u"ServerKey");
    if (key.empty()) {
        if (auth.empty()) return servers;
        return Fail("The server '%s' can't be trusted without its key: give it with -serverkey", auth);
    }
    if (!CptFromHex(key, servers.key.emplace()))
        return Fail("The server's key must have %u hexadecimal digits", 2 * DH_BYTES);

    const uint16_t port = TRY(ReadPort());
    // A server that a switch names serves the files too, so that its data doesn't mix with the usual
    // servers'.
    const std::string file = ParamGetString(PARAM_STRING_AUTHSRV).empty() ? ReadSetting(u"FileServer") : "";
    servers.auth = ListHosts(auth, "Auth", port);
    servers.file = ListHosts(file.empty() ? auth : file, "File", port);
    servers.portal = TRY(ReadPortal());
    servers.portalAuthority = Read(PARAM_STRING_PORTALCA, u"PortalAuthority");
    return servers;
}

CNetLoop& NetGetLoop() {
    static CNetLoop loop(NET_LOOP_THREAD);
    return loop;
}
