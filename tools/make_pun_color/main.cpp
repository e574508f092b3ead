// Makes the ink tables of the program: make_pun_color <profile of the print> <folder>
// 256 files, one for each red. In each, the row of a green lies 1025 bytes after the one before it, greens 1
// and 2 share a row, and every blue has four bytes: cyan, magenta, yellow, black (255 = full ink).

#include <lcms2.h>

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

namespace {

// The last of the 255 rows begins at 254 * 1025 = 260350 and ends at 261374, so the table fits and
// 770 bytes are left over.
constexpr int kFileSize = 262144;
// 256 blues of four bytes are 1024; the one byte more after each row stays 0, as the table begins
// filled with zeros.
constexpr int kRowStep = 1025;

std::vector<char> Table(cmsHTRANSFORM toInk, int red) {
    std::vector<char> table(kFileSize);
    std::vector<uint8_t> colors(256 * 3);
    for (int row = 0; row < 255; ++row) {
        // Row 0 is green 0, row 1 is green 2 and row 254 is green 255. From 2 on, a green is found
        // in the row one below its number.
        const int green = row == 0 ? 0 : row + 1;
        for (int blue = 0; blue < 256; ++blue) {
            colors[blue * 3] = static_cast<uint8_t>(red);
            colors[blue * 3 + 1] = static_cast<uint8_t>(green);
            colors[blue * 3 + 2] = static_cast<uint8_t>(blue);
        }
        // Turns 256 colours of three bytes into 1024 bytes of ink, written straight into the row.
        cmsDoTransform(toInk, colors.data(), table.data() + row * kRowStep, 256);
    }
    return table;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "make_pun_color <CMYK profile> <folder>\n");
        return 2;
    }
    const std::filesystem::path folder = argv[2];
    cmsHPROFILE srgb = cmsCreate_sRGBProfile();
    cmsHPROFILE print = cmsOpenProfileFromFile(argv[1], "r");
    // The check for null must come first, as the second test reads the profile.
    if (!print || cmsGetColorSpace(print) != cmsSigCmykData) {
        std::fprintf(stderr, "%s: no CMYK profile\n", argv[1]);
        return 1;
    }
    // All threads use this one transform at once, so it must go without the cache that would be
    // changed while colours are converted.
    cmsHTRANSFORM toInk = cmsCreateTransform(srgb, TYPE_RGB_8, print, TYPE_CMYK_8, INTENT_PERCEPTUAL,
                                             cmsFLAGS_BLACKPOINTCOMPENSATION | cmsFLAGS_NOCACHE);
    if (!toInk) {
        std::fprintf(stderr, "%s: no way from sRGB\n", argv[1]);
        return 1;
    }

    std::error_code error;
    // The error is not looked at here: when the folder is absent, opening the files fails and sets
    // `failed`.
    std::filesystem::create_directories(folder, error);
    std::atomic<int> next{0};
    std::atomic<bool> failed{false};
    const auto work = [&] {
        // The atomic counter gives each red to one thread only, and a thread ends when it draws
        // 256 or more. Every red has its own table and file, so no lock is needed.
        for (int red = next++; red < 256; red = next++) {
            const std::vector<char> table = Table(toInk, red);
            std::ofstream file(folder / (std::to_string(red) + ".pun"), std::ios::binary);
            file.write(table.data(), static_cast<std::streamsize>(table.size()));
            // Closing writes out what is still buffered, so the test after it also sees a failure
            // at that point, such as a full disk. The other files are still made.
            file.close();
            if (!file) failed = true;
        }
    };
    // hardware_concurrency may give 0 when the number is unknown; one thread then does all the
    // work.
    std::vector<std::thread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::thread& thread : threads) thread = std::thread(work);
    // The threads use the transform and the variables above by reference, so all must end before
    // anything is released.
    for (std::thread& thread : threads) thread.join();

    cmsDeleteTransform(toInk);
    cmsCloseProfile(print);
    cmsCloseProfile(srgb);
    if (failed) std::fprintf(stderr, "%s: cannot write\n", argv[2]);
    return failed ? 1 : 0;
}
