// The helper that decodes one picture file for the program, and may die of it.

#include "core/file/decoder_process.h"

int main(int argc, char** argv) {
    return ServeDecoding(argc, argv);
}
