#include <gtest/gtest.h>

#include <functional>

#include "Engine/Gr/Ddi/DdiQueue.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"

namespace {

class TextureStub : public CGrIdObject {
public:
    TextureStub() : CGrIdObject(DDI_ID_TEXTURE) {}
};
using Texture = std::unique_ptr<TextureStub>;

// Calls back into the core in the middle of a queue, as drivers do through the services.
class CallbackDriver : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t, std::span<const DdiCommand> commands) override {
        EDdiResult result = DDI_RESULT_OK;
        for (const DdiCommand& command : commands) {
            order.Add(command.index());
            result = onCommand ? onCommand(command) : DDI_RESULT_OK;
        }
        return result;
    }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t) override { return {}; }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }

    std::function<EDdiResult(const DdiCommand&)> onCommand;
    TArray<size_t> order;
};

template <class Command>
const size_t KIND = DdiCommand(Command{}).index();

}  // namespace

TEST(DdiId, FreedIdsComeBackLastFirst) {
    Texture a = std::make_unique<TextureStub>(), b = std::make_unique<TextureStub>();
    const uint32_t idA = a->GetId(), idB = b->GetId();
    EXPECT_EQ(DdiIdFind(DDI_ID_TEXTURE, idA), a.get());
    a.reset();
    EXPECT_EQ(DdiIdFind(DDI_ID_TEXTURE, idA), nullptr);
    b.reset();
    const TextureStub c, d;
    EXPECT_EQ(c.GetId(), idB);
    EXPECT_EQ(d.GetId(), idA);
    EXPECT_GT(idA, 0u);
}

TEST(DdiId, DestructionReachesExactlyTheDriversThatBuiltSomething) {
    CDdiRecorder one, two, three;
    CDdiQueue queueOne(1, one), queueTwo(2, two), queueThree(3, three);
    Texture texture = std::make_unique<TextureStub>();
    const uint32_t id = texture->GetId();
    DdiIdSetResident(1, DDI_ID_TEXTURE, id);
    DdiIdSetResident(3, DDI_ID_TEXTURE, id);
    DdiIdTouchTextures(1, std::span(&id, 1));
    texture.reset();
    for (CDdiQueue* queue : {&queueOne, &queueTwo, &queueThree}) EXPECT_TRUE(queue->Flush());

    // The frame doesn't ask for the texture any more, so nothing but its end is sent.
    ASSERT_EQ(one.GetCommands().Count(), 1u);
    EXPECT_EQ(one.Get<DdiCmdDestroyObject>()[0].id, id);
    EXPECT_TRUE(two.GetCommands().IsEmpty());
    EXPECT_EQ(three.Get<DdiCmdDestroyObject>().Count(), 1u);
}

TEST(DdiId, TouchedTexturesTravelWithOneFlush) {
    CDdiRecorder recorder;
    CDdiQueue queue(1, recorder);
    std::array<uint32_t, 40> ids;
    for (uint32_t i = 0; i < ids.size(); ++i) ids[i] = i + 1;

    DdiIdTouchTextures(1, std::span(ids).first(3), 0b101);
    queue.Flush();
    DdiIdTouchTextures(1, ids, 0);  // too many for the mask
    queue.Flush();
    queue.Flush();

    const auto sent = recorder.Get<DdiCmdUseTextures>();
    ASSERT_EQ(sent.Count(), 2u);
    EXPECT_EQ(sent[0].textureIds->GetWords()[0], 0b1010u);
    EXPECT_EQ(sent[1].textureIds->FindFirstClear(1), 41u);
}

TEST(DdiQueue, SendsDestructionThenTexturesThenDrawing) {
    CallbackDriver driver;
    CDdiQueue queue(1, driver);
    EXPECT_TRUE(queue.Flush());
    EXPECT_TRUE(driver.order.IsEmpty());

    queue.Add(DdiCmdClear{});
    queue.Add(DdiCmdUpdateTexture{});
    queue.Add(DdiCmdDestroyObject{});
    // The last queue tells the result.
    driver.onCommand = [](const DdiCommand& command) {
        return std::holds_alternative<DdiCmdClear>(command) ? DDI_RESULT_OK : DDI_RESULT_FAILED;
    };
    EXPECT_TRUE(queue.Flush());
    EXPECT_EQ(driver.order,
              (TArray<size_t>{KIND<DdiCmdDestroyObject>, KIND<DdiCmdUpdateTexture>, KIND<DdiCmdClear>}));
    queue.Add(DdiCmdUpdateTexture{});
    EXPECT_FALSE(queue.Flush());
}

TEST(DdiQueue, CommandsAddedByTheDriverWaitForTheNextQueueWithTheirMemory) {
    CallbackDriver driver;
    CDdiQueue queue(1, driver);
    const std::array planes = {Plane{{1, 2, 3}, 4}};
    driver.onCommand = [&](const DdiCommand& command) {
        if (std::holds_alternative<DdiCmdDestroyObject>(command)) queue.Add(DdiCmdDestroyObject{});
        if (std::holds_alternative<DdiCmdClear>(command))
            queue.Add(DdiCmdSetClipPlanes{.planes = queue.Copy(planes), .applyNow = true});
        return DDI_RESULT_OK;
    };
    queue.Add(DdiCmdDestroyObject{});
    queue.Add(DdiCmdClear{});
    queue.Flush();
    // The first one's went into the queue behind it; that one's waits, as does the planes.
    EXPECT_EQ(driver.order,
              (TArray<size_t>{KIND<DdiCmdDestroyObject>, KIND<DdiCmdDestroyObject>, KIND<DdiCmdClear>}));

    // What the waiting command points to isn't given away meanwhile.
    for (float& value : queue.Alloc<float>(100)) value = -1;
    std::optional<Plane> sent;
    driver.onCommand = [&](const DdiCommand& command) {
        if (const auto* set = std::get_if<DdiCmdSetClipPlanes>(&command)) sent = set->planes[0];
        return DDI_RESULT_OK;
    };
    queue.Flush();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->d, 4);
}

TEST(DdiQueue, ARepeatedFrameUsesTheSameMemory) {
    CDdiRecorder recorder;
    CDdiQueue queue(1, recorder);
    const auto frame = [&] {
        TArray<const void*> places;
        // Small pieces, and one that needs a block of its own.
        for (const size_t size : {100, 200'000, 100'000, 2'000'000, 300})
            places.Add(queue.Alloc<std::byte>(size).data());
        queue.Add(DdiCmdClear{});
        queue.Flush();
        return places;
    };
    const TArray<const void*> first = frame();
    EXPECT_EQ(frame(), first);
}
