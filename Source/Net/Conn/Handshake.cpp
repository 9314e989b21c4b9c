#include "Net/Conn/Handshake.h"

#include "Base/Rtl/ByteCursor.h"

namespace {

constexpr std::string_view LABEL_PROOF = "proof";
constexpr std::string_view LABEL_TO_SERVER = "to server";
constexpr std::string_view LABEL_TO_CLIENT = "to client";

// Each key depends on both complete messages, so any change on the way breaks the connection.
Sha256Hash Derive(const DhNumber& shared, std::string_view label, const MsgHello& hello,
                  const MsgWelcome& welcome) {
    ByteWriter said;
    said.WriteString(label);
    said.Write(hello);
    said.Write(welcome.result);
    said.Write(welcome.nonce);
    return CptHmac(shared, said.Bytes());
}

CCryptKey MakeCipher(Sha256Hash key) {
    CCryptKey cipher(key);
    MemWipe(key);
    // The beginning of an RC4 stream reveals information about its key.
    std::array<std::byte, 3072> dropped = {};
    cipher.Crypt(dropped);
    return cipher;
}

}  // namespace

CClientHandshake::CClientHandshake(EMsgChannel channel, uint32_t build, const DhNumber& serverPublic) {
    DhNumber privateValue = CptRandom<DH_BYTES>();
    m_hello = {.channel = channel, .build = build, .publicValue = CptDhGetPublic(privateValue)};
    m_shared = CptDhAgree(privateValue, serverPublic);
    MemWipe(privateValue);
}

CClientHandshake::~CClientHandshake() {
    if (m_shared) MemWipe(*m_shared);
}

Result<MsgCiphers> CClientHandshake::Finish(const MsgWelcome& welcome) const {
    if (!m_shared || !CptIsEqual(welcome.proof, Derive(*m_shared, LABEL_PROOF, m_hello, welcome)))
        return FailCode(NET_ERR_SERVER_NOT_TRUSTED, "the server has another key than the one that is set");
    if (welcome.result == NET_ERR_OLD_BUILD)
        return FailCode(NET_ERR_OLD_BUILD, "the server wants a newer build");
    if (welcome.result != NET_SUCCESS)
        return FailCode(NET_ERR_PROTOCOL, "refused with error %u", welcome.result);
    return MsgCiphers{.out = MakeCipher(Derive(*m_shared, LABEL_TO_SERVER, m_hello, welcome)),
                      .in = MakeCipher(Derive(*m_shared, LABEL_TO_CLIENT, m_hello, welcome))};
}

Result<MsgServerHandshake> MsgAnswerHello(const MsgHello& hello, const DhNumber& privateValue,
                                          uint32_t oldestBuild) {
    if (hello.signature != MSG_HELLO_SIGNATURE)
        return FailCode(NET_ERR_PROTOCOL, "not a client of this game");
    const std::optional<DhNumber> shared = CptDhAgree(privateValue, hello.publicValue);
    if (!shared) return FailCode(NET_ERR_PROTOCOL, "the client's public value is no good");

    MsgWelcome welcome = {.result = hello.build < oldestBuild ? NET_ERR_OLD_BUILD : NET_SUCCESS};
    CptRandom(welcome.nonce);
    welcome.proof = Derive(*shared, LABEL_PROOF, hello, welcome);
    return MsgServerHandshake{welcome,
                              {.out = MakeCipher(Derive(*shared, LABEL_TO_CLIENT, hello, welcome)),
                               .in = MakeCipher(Derive(*shared, LABEL_TO_SERVER, hello, welcome))}};
}
