// A text context with string files on disk.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <optional>
#include <thread>

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Text/Text.h"
#include "Sandbox/Content/Text/TextContent.h"

class TextTest : public testing::Test {
protected:
    TextTest() : m_folder(testing::TempDir() + "/texts-" + std::to_string(getpid())) {
        std::filesystem::create_directories(m_folder);
        TextContextRegister();
        m_context.emplace(true);
        m_scope.emplace(&*m_context);
        m_sink =
            LogAddSink([this](ELogSeverity, std::string_view line) { m_log += std::string(line) + '\n'; });
    }
    ~TextTest() override {
        LogRemoveSink(m_sink);
        m_scope.reset();
        m_context.reset();
        std::filesystem::remove_all(m_folder);
    }

    FilePath GetPath(uint32_t fileIndex, ETextLanguage language = TEXT_LANGUAGE_ENGLISH) const {
        return FilePath::FromDisk(StrPrintf("%s/%u-%u", m_folder, language, fileIndex));
    }
    // Registers one string file for English: texts 0, 1, 2 ...
    void SetTexts(std::initializer_list<std::u16string_view> texts) {
        ByteArray file;
        for (const std::u16string_view text : texts) file.Append(TextContentBuildRecord(text));
        SetFile(file, static_cast<uint32_t>(texts.size()));
    }
    void SetFile(std::span<const std::byte> file, uint32_t textCount) {
        const FilePath path = GetPath(0);
        EXPECT_TRUE(FileWrite(path, file));
        TextSetDownloadFunc([](FileId) {}, textCount);
        TextSetLanguageFiles(TEXT_LANGUAGE_ENGLISH, std::span(&path, 1));
    }

    // Meanwhile all that is decoded has to wait.
    void HideFile() const { std::filesystem::rename(GetFileName(), GetFileName() + "-hidden"); }
    void ShowFile() const { std::filesystem::rename(GetFileName() + "-hidden", GetFileName()); }

    // The text, when nothing has to be loaded for it.
    static std::optional<std::u16string> DecodeNow(CodedView coded) {
        std::optional<std::u16string> result;
        TextDecodeAsync(coded, StoreText, &result);
        TextDecodeCancel(StoreText, &result);
        return result;
    }
    // Waits until it is there; "(pending)" when it doesn't come.
    static std::u16string Decode(CodedView coded) {
        std::optional<std::u16string> result;
        TextDecodeAsync(coded, StoreText, &result);
        WaitFor([&] { return result.has_value(); });
        TextDecodeCancel(StoreText, &result);
        return result.value_or(u"(pending)");
    }
    template <class Condition>
    static void WaitFor(Condition&& isDone) {
        for (int frames = 30'000; frames && !isDone(); --frames) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            TextCacheAdvance(1);
        }
    }
    static void StoreText(std::optional<std::u16string>* result, std::u16string_view text) { *result = text; }

    std::string m_log;

private:
    std::string GetFileName() const { return GetPath(0).GetDiskPath(); }

    std::string m_folder;
    std::optional<PropContext> m_context;
    std::optional<CPropScope> m_scope;
    int m_sink;
};
