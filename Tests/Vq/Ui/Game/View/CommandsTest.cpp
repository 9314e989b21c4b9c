#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"

namespace {

// Lies below all and hears the commands that nobody else wants.
class CLeftOver final : public CFrameClass {
    std::set<uint32_t>* m_commands = nullptr;

public:
    void OnFrameCreate(std::set<uint32_t>* commands) {
        m_commands = commands;
        FrameSetPosSize(m_frame, {}, {1, 1});
        FrameSetLayer(m_frame, -1);
        for (const ConstCommand& command : CONST_COMMANDS)
            FrameRegisterHotKey(m_frame, command.code, FRAME_KEY_ANY_MODIFIERS);
    }
    void OnFrameKeyDown(const FrameMsgKey& key) override { m_commands->insert(key.key); }
};
constinit const TFrameProc<std::set<uint32_t>*> LeftOverProc = FrameProcOf<CLeftOver>("LeftOver");

}  // namespace

TEST(Commands, EachHasSomebodyWhoActs) {
    CPlayStage stage;
    std::set<uint32_t> leftOver;
    FrameCreate({}, 0, 0, LeftOverProc(&leftOver));
    for (const ConstCommand& command : CONST_COMMANDS) {
        stage.Command(command.code);
        stage.ui.Key(KEY_ESCAPE);
    }
    EXPECT_EQ(leftOver, std::set<uint32_t>());
}
