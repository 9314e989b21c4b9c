#include "Vq/Param/Param.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct Parsed {
    explicit Parsed(std::vector<std::string> words) : arguments(std::move(words)) {
        ParamReset();
        std::vector<char*> pointers;
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        result = ParamParse(pointers);
    }
    ~Parsed() { ParamReset(); }

    std::vector<std::string> arguments;
    Result<void> result;
};

}  // namespace

TEST(Param, ReadsSwitchesOfAllKinds) {
    const Parsed parsed(
        {"-windowed", "--FPS", "30", "-email", "-odd@example.com", "-map", "0x10", "-fps", "60"});
    ASSERT_TRUE(parsed.result) << parsed.result.Error();
    EXPECT_TRUE(ParamGetFlag(PARAM_FLAG_WINDOWED));
    EXPECT_FALSE(ParamGetFlag(PARAM_FLAG_NOUI));
    EXPECT_EQ(ParamGetValue(PARAM_VALUE_FPS), 60u);
    EXPECT_EQ(ParamGetValue(PARAM_VALUE_MAP), 16u);
    EXPECT_EQ(ParamGetString(PARAM_STRING_EMAIL), u"-odd@example.com");
    EXPECT_EQ(ParamGetString(PARAM_STRING_MOCK), u"");
}

TEST(Param, NamesWhatIsWrongInOneLine) {
    const struct {
        std::vector<std::string> arguments;
        const char* message;
    } cases[] = {
        {{"-window"}, "There is no switch '-window'."},
        {{"windowed"}, "There is no switch 'windowed'."},
        {{"---windowed"}, "There is no switch '---windowed'."},
        {{""}, "There is no switch ''."},
        {{"-"}, "There is no switch '-'."},
        {{"-email"}, "The switch '-email' lacks its value."},
        {{"-fps", "fast"}, "The switch '-fps' takes a number, not 'fast'."},
        {{"-fps", "60x"}, "The switch '-fps' takes a number, not '60x'."},
        {{"-fps", "4294967296"}, "The switch '-fps' takes a number, not '4294967296'."},
    };
    for (const auto& [arguments, message] : cases) {
        const Parsed parsed(arguments);
        ASSERT_FALSE(parsed.result) << message;
        EXPECT_TRUE(parsed.result.Error().starts_with(message)) << parsed.result.Error();
        EXPECT_EQ(parsed.result.Error().find('\n'), std::string::npos);
    }
}

TEST(Param, LeavesNoSecretBehind) {
    const Parsed parsed({"-password", "open sesame", "-noui", "-record", "here", "-email", "a@example.com"});
    EXPECT_EQ(ParamGetString(PARAM_STRING_PASSWORD), u"open sesame");
    EXPECT_EQ(parsed.arguments[1], std::string(11, '\0'));
    EXPECT_EQ(ParamGetArguments(), (std::vector<std::string>{"-email", "a@example.com", "-noui"}));
}
