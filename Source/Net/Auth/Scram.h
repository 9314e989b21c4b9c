// SCRAM-SHA-256 (RFC 5802 and 7677): client and server prove to each other that they know the password,
// without sending it. The server doesn't store it either. Any thread may call.
//
//     const ScramProof proof = ScramProve(password, exchange);                       // the client
//     const auto signature = ScramVerify(verifier, exchange, proof.proof);           // the server
//     if (signature == proof.serverSignature) ...                                    // the client
#pragma once

#include "Base/Crypt/Keys.h"
#include "Base/Crypt/Secret.h"
#include "Net/Msg/Msg.h"

// Fewer iterations would make it cheap to guess the password from recorded messages. More would let a server
// block the client.
constexpr uint32_t SCRAM_MIN_ITERATIONS = 4096;
constexpr uint32_t SCRAM_MAX_ITERATIONS = 200'000;
constexpr bool ScramAreIterationsValid(uint32_t iterations) {
    return iterations >= SCRAM_MIN_ITERATIONS && iterations <= SCRAM_MAX_ITERATIONS;
}

using ScramSalt = TMsgBlob<16>;
using ScramNonce = TMsgBlob<18>;

// What the server stores instead of a password.
struct ScramVerifier {
    ScramSalt salt = {};
    uint32_t iterations = SCRAM_MIN_ITERATIONS;
    TMsgSecret<32> storedKey = {};
    TMsgSecret<32> serverKey = {};

    bool IsValid() const { return ScramAreIterationsValid(iterations); }
};
ScramVerifier ScramMakeVerifier(const CSecret& password,
                                const ScramSalt& salt = CptRandom<sizeof(ScramSalt)>(),
                                uint32_t iterations = SCRAM_MIN_ITERATIONS);

// The parts of the exchange that both sides sign. Messages carry nonces as bytes; here they are in Base64.
struct ScramExchange {
    std::string name;
    std::string clientNonce;
    std::string serverNonce;
    ScramSalt salt;
    uint32_t iterations;
};

struct ScramProof {
    Sha256Hash proof;
    Sha256Hash serverSignature;  // must be the server's answer
};
ScramProof ScramProve(const CSecret& password, const ScramExchange& exchange);
// Returns the server's signature, or nothing if the proof is wrong.
std::optional<Sha256Hash> ScramVerify(const ScramVerifier& verifier, const ScramExchange& exchange,
                                      Sha256Hash proof);
