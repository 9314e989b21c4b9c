#include "Net/Auth/Scram.h"

#include <gtest/gtest.h>

TEST(Scram, PassesTheExampleOfRfc7677) {
    ScramExchange exchange = {"user", "rOprNGfwEbeRWgbNEkqO", "%hvYDpWUa2RaTCAfuxFIlj)hNlF$k0", {}, 4096};
    ASSERT_TRUE(CptFromHex("5b6d99689d12358eeca04b141236fa81", exchange.salt));
    ASSERT_EQ(CptToBase64(exchange.salt), "W22ZaJ0SNY7soEsUEjb6gQ==");

    const CSecret password(u"pencil");
    const ScramProof proof = ScramProve(password, exchange);
    EXPECT_EQ(CptToBase64(proof.proof), "dHzbZapWIk4jUhN+Ute9ytag9zjfMHgsqmmiz7AndVQ=");
    EXPECT_EQ(CptToBase64(proof.serverSignature), "6rriTRBi23WpRR/wtup+mMhUZUn/dB5nLTJRsjl95G4=");

    const ScramVerifier verifier = ScramMakeVerifier(password, exchange.salt, exchange.iterations);
    EXPECT_EQ(ScramVerify(verifier, exchange, proof.proof), proof.serverSignature);
    exchange.serverNonce += '1';
    EXPECT_FALSE(ScramVerify(verifier, exchange, proof.proof));
}
