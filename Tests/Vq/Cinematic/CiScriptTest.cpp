#include "Vq/Cinematic/CiScript.h"

#include <gtest/gtest.h>

#include "Tests/LogCapture.h"

static ByteArray Bytes(std::initializer_list<uint8_t> values) {
    return ByteArray(std::as_bytes(std::span(values)));
}

TEST(CiScript, IsStoredAsTheServersToolsStoreIt) {
    CineScript script;
    script.statements = {{CINE_POINT_ON_GROUND, 0, 0, 2, 100, uint32_t(-50)},
                         {CINE_ANGLE, 1, 0x0304, 300, 0xFFA6, 20, CINE_GLIDE},
                         {CINE_CAPTION, 2, 5, script.AddText(u"A"), 4}};
    const ByteArray plain = Bytes({0,                                                   //
                                   9,  2, 100, 0, 0, 0, 0xCE, 0xFF, 0xFF, 0xFF,         //
                                   23, 1, 4,   3, 0, 0, 44,   1,    0xA6, 0xFF, 20, 1,  //
                                   34, 2, 5,   0, 0, 0, 'A',  0,    0,    0,    4});
    EXPECT_EQ(CiScriptWrite(script), plain);
    EXPECT_EQ(CiScriptParse(plain).statements, script.statements);
    EXPECT_EQ(CiScriptParse(plain).texts, script.texts);

    // One trigger gives each statement a byte for it, but for the points.
    script.statements[2].trigger = 5;
    const ByteArray triggered = CiScriptWrite(script);
    EXPECT_EQ(triggered.Count(), plain.Count() + 2);
    EXPECT_EQ(CiScriptParse(triggered).statements, script.statements);
}

TEST(CiScript, KeepsWhatCameBeforeAFault) {
    for (const ByteArray& fault :
         {Bytes({2}), Bytes({95}), Bytes({10, 0, 0, 0, 0, 0, 1}), Bytes({34, 0, 0, 0, 0, 0, 'A', 0})}) {
        CLogCapture log;
        ByteArray bytes = Bytes({0, 28, 0, 0, 0, 0, 0});
        bytes.Append(fault);
        EXPECT_EQ(CiScriptParse(bytes).statements.Count(), 1u);
        EXPECT_EQ(log.Take(), "Invalid cinematic script received\n");
    }
}
