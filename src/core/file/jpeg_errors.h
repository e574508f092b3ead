#pragma once

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

// Makes libjpeg jump back when it fails. Nothing between the setjmp and the library may need a destructor.
struct JpegErrors {
    JpegErrors() {
        jpeg_std_error(&base);
        base.error_exit = [](j_common_ptr jpeg) {
            auto* errors = reinterpret_cast<JpegErrors*>(jpeg->err);
            errors->base.format_message(jpeg, errors->message);
            longjmp(errors->back, 1);
        };
    }

    jpeg_error_mgr base;
    jmp_buf back;
    char message[JMSG_LENGTH_MAX];
};
