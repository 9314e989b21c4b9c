extern "C" {
#include <libavcodec/avcodec.h>
}
#include <mpg123.h>

#include <memory>

#include "Benchmarks/Bench.h"
#include "Engine/Sound/Mp3/Mp3Decoder.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

namespace {

constexpr double SECONDS = 60;

void DecodeOurs(const std::vector<std::byte>& bytes) {
    static auto decoder = std::make_unique<CMp3Decoder>();
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    decoder->Open(bytes);
    while (decoder->DecodeFrame(frame).result != MP3_END) BenchKeep(frame);
}

void DecodeMpg123(const std::vector<std::byte>& bytes) {
    mpg123_handle* handle = mpg123_new(nullptr, nullptr);
    mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_QUIET, 0);
    mpg123_open_feed(handle);
    mpg123_feed(handle, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    static unsigned char block[65536];
    size_t done;
    int result;
    do result = mpg123_read(handle, block, sizeof(block), &done);
    while (result == MPG123_OK || result == MPG123_NEW_FORMAT);
    mpg123_delete(handle);
}

// The frames lie back to back, each as long as its header says.
void DecodeAvcodec(const std::vector<std::byte>& bytes) {
    AVCodecContext* context = avcodec_alloc_context3(avcodec_find_decoder_by_name("mp3float"));
    avcodec_open2(context, nullptr, nullptr);
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    for (size_t at = 0; at + 4 <= bytes.size();) {
        const auto header = Mp3HeaderParse(reinterpret_cast<const uint8_t*>(bytes.data() + at));
        if (!header) break;
        packet->data = const_cast<uint8_t*>(reinterpret_cast<const uint8_t*>(bytes.data() + at));
        packet->size =
            static_cast<int>(header->HeaderBytes() + header->sideInfoBytes + header->mainDataBytes);
        at += static_cast<size_t>(packet->size);
        if (at > bytes.size()) break;
        avcodec_send_packet(context, packet);
        while (avcodec_receive_frame(context, frame) == 0) av_frame_unref(frame);
    }
    av_frame_free(&frame);
    packet->data = nullptr;
    av_packet_free(&packet);
    avcodec_free_context(&context);
}

}  // namespace

int main() {
    av_log_set_level(AV_LOG_QUIET);
    for (const int kbps : {128, 192}) {
        const auto bytes = Mp3Encode({44100, 2, kbps, JOINT_STEREO}, SECONDS);
        const double ours = BenchSeconds([&] { DecodeOurs(bytes); });
        const double mpg123 = BenchSeconds([&] { DecodeMpg123(bytes); });
        const double avcodec = BenchSeconds([&] { DecodeAvcodec(bytes); });
        const std::string name = "Decode MP3, 44.1 kHz stereo, " + std::to_string(kbps) + " kbit/s";
        BenchReport(name, SECONDS / ours, "times real time", mpg123 / ours, "times the speed of mpg123");
        BenchReport(name, SECONDS / ours, "times real time", avcodec / ours,
                    "times the speed of libavcodec's float decoder");
    }
}
