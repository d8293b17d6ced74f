// Copies a shipped file into the install folder: texts stand there in code page 1251.
//   install-file FROM TO
#include "platform/files/codepage.h"
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

int main(int argc, char **argv) {
    if (argc != 3) return std::cerr << "install-file FROM TO\n", 2;
    std::filesystem::path from = argv[1], to = argv[2];
    std::filesystem::create_directories(to.parent_path());
    std::stringstream bytes;
    bytes << std::ifstream(from, std::ios::binary).rdbuf();
    std::string text = bytes.str();
    if (from.extension() != ".bmp") text = to1251(text);
    std::ofstream out(to, std::ios::binary);
    out << text;
    return out.flush() ? 0 : 1;
}
