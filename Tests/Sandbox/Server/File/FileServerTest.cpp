// The server's side alone. Tests/Net/FileCli has both together.
#include <gtest/gtest.h>

#include "Base/Services/Riff.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Model/Format/ModelRead.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Sandbox/Server/File/FileContent.h"

TEST(FileServer, FindsWhatModelsAndMapsName) {
    const auto list = [](std::initializer_list<FileId> fileIds) {
        ModelNames names = {u"on/disk"};
        for (const FileId fileId : fileIds) names.Add(FilePath(fileId).GetCoded());
        ByteArray chunk(std::as_bytes(std::span(&MODEL_CHUNK_VERSION, 1)));
        chunk.Append(ModelWriteNames(names));
        return chunk;
    };
    CRiffWriter model(RIFF_TYPE_MODEL);
    model.Set(MODEL_CHUNK_COMPACT_TEXTURES, list({300, 100}));
    model.Set(MODEL_CHUNK_COMPACT_ANIMATION_FILES, list({200, 100}));
    model.Set(MODEL_CHUNK_COMPACT_SOUNDS, {std::byte(1)});
    EXPECT_EQ(FileServerFindDependencies(model.Save()), (TArray<FileId>{100, 200, 300}));

    CRiffWriter map(RIFF_TYPE_MAP_BLOATED);
    map.Set(0x11000002, MapPathWrite(std::array{FilePath(500), FilePath(400)}));
    map.Set(0x10000002, MapPathWrite(std::array{FilePath(600)}));  // a layer's data, whatever it looks like
    EXPECT_EQ(FileServerFindDependencies(map.Save()), (TArray<FileId>{400, 500}));
}

TEST(FileServer, KeepsWhatOnlyServersRead) {
    CCatalog catalog(testing::TempDir() + "/kept");
    const auto make = [] { return ByteArray(); };
    catalog.Add(100, "Map", make);
    catalog.Add(101, "Paths", make, CATALOG_FOR_SERVERS);
    const auto index = FileServerGetContent(catalog).index;
    ASSERT_EQ(index.Count(), 1u);
    EXPECT_EQ(index[0].fileId, 100u);
}

TEST(FileServer, AGreedyClientThatNeverReadsCostsLittle) {
    constexpr FileId FIRST = 100;
    CNetLoop loop(NET_LOOP_STEPPED);
    const auto port = *CServerPort::Open(loop);
    std::atomic<size_t> readCount = 0;
    FileServerContent content = {{}, [&](FileId) {
                                     ++readCount;
                                     ByteArray bytes;
                                     bytes.SetCount(100'000);
                                     return Result<ByteArray>(std::move(bytes));
                                 }};
    for (FileId i = 0; i < 2 * FILE_REQUESTS_MAX; ++i)
        content.index.Add({FIRST + i, FILE_STAGE_ON_REQUEST, 1});
    CFileServer server(*port, std::move(content));

    bool isClosed = false;
    const auto skip = [](std::span<const std::byte> stream) {
        return MsgExtent{MSG_OK, static_cast<uint32_t>(stream.size())};
    };
    CMsgConn client(loop, NetConnect(loop, port->GetHost()),
                    {.onMessage = skip, .onClose = [&](ENetError) { isClosed = true; }});
    client.StartClient(MSG_CHANNEL_FILE, port->GetPublicKey());
    loop.Settle();
    client.SetPaused(true);
    for (FileId i = 0; i < FILE_REQUESTS_MAX; ++i)
        MsgConnSend(client, FileMsgRequest{FIRST + i, FILE_PRIORITY_LOW, 0});
    loop.Advance(1000);
    EXPECT_LT(readCount, 300 + 128 * std::thread::hardware_concurrency());

    for (FileId i = FILE_REQUESTS_MAX; i < 2 * FILE_REQUESTS_MAX; ++i)
        MsgConnSend(client, FileMsgRequest{FIRST + i, FILE_PRIORITY_LOW, 0});
    loop.Advance(1000);
    client.SetPaused(false);
    loop.Advance(1000);
    EXPECT_TRUE(isClosed);
}
