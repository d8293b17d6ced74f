#pragma once
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

/// A folder of the test's own, however many tests run at once; it goes with it.
struct ScratchFolder {
    std::filesystem::path path;
    ScratchFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "test.XXXXXX").string();
        if (!mkdtemp(name.data())) std::abort();
        path = name;
    }
    ~ScratchFolder() { std::filesystem::remove_all(path); }
    ScratchFolder(const ScratchFolder &) = delete;
    ScratchFolder &operator=(const ScratchFolder &) = delete;
};
