// The handshake of a message connection: a Diffie–Hellman exchange in which the client already knows the
// server's public value. The client sends a hello. The server answers with a welcome, which proves that it
// has the private value. Then each direction is encrypted with its own RC4 stream.
#pragma once

#include "Base/Crypt/Keys.h"
#include "Base/Rtl/Result.h"
#include "Net/Conn/NetError.h"
#include "Net/Msg/Msg.h"

constexpr std::array<char, 4> MSG_HELLO_SIGNATURE = {'T', 's', 'r', '1'};

struct MsgHello {
    std::array<char, 4> signature = MSG_HELLO_SIGNATURE;
    uint32_t channel = 0;  // so that one port can serve all channels
    uint32_t build = 0;
    DhNumber publicValue = {};
};
static_assert(sizeof(MsgHello) == 76);

struct MsgWelcome {
    ENetError result = NET_SUCCESS;
    TMsgBlob<32> nonce = {};  // makes it impossible to replay a recorded connection to the server
    Sha256Hash proof = {};
};
static_assert(sizeof(MsgWelcome) == 68);

struct MsgCiphers {
    CCryptKey out;
    CCryptKey in;
};

// Failures have ENetError codes.
class CClientHandshake {
public:
    CClientHandshake(EMsgChannel channel, uint32_t build, const DhNumber& serverPublic);
    ~CClientHandshake();

    const MsgHello& GetHello() const { return m_hello; }
    Result<MsgCiphers> Finish(const MsgWelcome& welcome) const;

private:
    MsgHello m_hello;
    std::optional<DhNumber> m_shared;
};

struct MsgServerHandshake {
    MsgWelcome welcome;  // also sent if it refuses the client
    MsgCiphers ciphers;
};
Result<MsgServerHandshake> MsgAnswerHello(const MsgHello& hello, const DhNumber& privateValue,
                                          uint32_t oldestBuild);
