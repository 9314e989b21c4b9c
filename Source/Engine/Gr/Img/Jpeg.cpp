// JPEG files, for screenshots: written only.
#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

#include "Engine/Gr/Img/ImageFileFormats.h"

namespace {

constexpr int QUALITY = 95;

struct ErrorManager {
    jpeg_error_mgr base;
    std::jmp_buf exit;
    char message[JMSG_LENGTH_MAX];
};

[[noreturn]] void HandleError(j_common_ptr codec) {
    auto* errors = reinterpret_cast<ErrorManager*>(codec->err);
    codec->err->format_message(codec, errors->message);
    std::longjmp(errors->exit, 1);
}

// Grows the file as the encoder fills it.
struct Destination {
    jpeg_destination_mgr base;
    ByteArray* file;
};

Destination& GetDestination(j_compress_ptr codec) { return *reinterpret_cast<Destination*>(codec->dest); }

void Grow(j_compress_ptr codec) {
    Destination& destination = GetDestination(codec);
    const size_t filled = destination.file->Count();
    destination.file->SetCountRaw(std::max<size_t>(0x10000, filled * 2));
    destination.base.next_output_byte = reinterpret_cast<JOCTET*>(destination.file->data() + filled);
    destination.base.free_in_buffer = destination.file->Count() - filled;
}

void Trim(j_compress_ptr codec) {
    Destination& destination = GetDestination(codec);
    destination.file->SetCountRaw(destination.file->Count() - destination.base.free_in_buffer);
}

// Errors leave with a jump, so nothing here may have a destructor.
bool EncodeJpeg(const ImgConstView& image, ErrorManager& errors, ByteArray& file) {
    jpeg_compress_struct codec{};
    codec.err = jpeg_std_error(&errors.base);
    errors.base.error_exit = HandleError;
    if (setjmp(errors.exit)) {
        jpeg_destroy_compress(&codec);
        return false;
    }
    jpeg_create_compress(&codec);
    Destination destination{{}, &file};
    destination.base.init_destination = Grow;
    destination.base.empty_output_buffer = [](j_compress_ptr compress) -> boolean {
        return Grow(compress), TRUE;
    };
    destination.base.term_destination = Trim;
    codec.dest = &destination.base;
    codec.image_width = image.dims.x;
    codec.image_height = image.dims.y;
    codec.input_components = 4;
    codec.in_color_space = JCS_EXT_BGRX;
    jpeg_set_defaults(&codec);
    jpeg_set_quality(&codec, QUALITY, TRUE);
    jpeg_start_compress(&codec, TRUE);
    while (codec.next_scanline < codec.image_height) {
        const std::byte* row = image.bits[0] + image.strides[0] * static_cast<ptrdiff_t>(codec.next_scanline);
        JSAMPROW samples = reinterpret_cast<JSAMPROW>(const_cast<std::byte*>(row));
        jpeg_write_scanlines(&codec, &samples, 1);
    }
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    return true;
}

}  // namespace

Result<ByteArray> ImgJpegWrite(const ImgConstView& image) {
    if (image.format != GR_FORMAT_XRGB8888) return ImageFormatFailure("JPEG", image.format);
    ErrorManager errors;
    ByteArray file;
    if (!EncodeJpeg(image, errors, file)) return Fail("JPEG: %s", std::string_view(errors.message));
    return file;
}
