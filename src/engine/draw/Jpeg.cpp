#include "engine/draw/Jpeg.h"

#include <csetjmp>
#include <cstdio>
// After the two above, which it needs.
#include <jerror.h>
#include <jpeglib.h>

namespace engine {
namespace {

/** The library reports errors by a jump back to us: nothing with a destructor may be made on the way. */
struct Reader {
    jpeg_decompress_struct Info{};
    jpeg_error_mgr Errors{};
    std::jmp_buf Back;
    char Problem[JMSG_LENGTH_MAX] = "";

    Reader() {
        Info.err = jpeg_std_error(&Errors);
        Info.client_data = this;
        Errors.error_exit = &Fail;
        Errors.emit_message = [](j_common_ptr info, int level) {
            // These warnings mean that the file ends too early: the rest of the picture would be made up.
            const int code = info->err->msg_code;
            if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER)) Fail(info);
        };
    }
    ~Reader() { jpeg_destroy_decompress(&Info); }

    [[noreturn]] static void Fail(j_common_ptr info) {
        Reader& reader = *static_cast<Reader*>(info->client_data);
        info->err->format_message(info, reader.Problem);
        std::longjmp(reader.Back, 1);
    }

    bool ReadHeader(std::string_view file) {
        if (setjmp(Back)) return false;
        jpeg_create_decompress(&Info);
        jpeg_mem_src(&Info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
        jpeg_read_header(&Info, TRUE);
        Info.out_color_space = JCS_EXT_RGBA;
        return true;
    }

    bool ReadPixels(Color32* pixels) {
        if (setjmp(Back)) return false;
        jpeg_start_decompress(&Info);
        while (Info.output_scanline < Info.output_height) {
            auto* row = reinterpret_cast<JSAMPROW>(pixels + size_t(Info.output_scanline) * Info.output_width);
            jpeg_read_scanlines(&Info, &row, 1);
        }
        jpeg_finish_decompress(&Info);
        return true;
    }
};

}  // namespace

Picture DecodeJpeg(std::string_view file) {
    Reader reader;
    if (!reader.ReadHeader(file)) throw PictureError(reader.Problem);
    Picture picture(static_cast<int>(reader.Info.image_width), static_cast<int>(reader.Info.image_height));
    if (!reader.ReadPixels(picture.Pixels().data())) throw PictureError(reader.Problem);
    return picture;
}

}  // namespace engine
