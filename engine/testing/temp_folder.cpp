#include "engine/testing/temp_folder.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine::test {

TempFolder::TempFolder() : _path((std::filesystem::temp_directory_path() / "zelvorin-test-XXXXXX").string()) {
  if (!::mkdtemp(_path.data())) throw std::runtime_error("No folder for the test: " + _path);
}
TempFolder::~TempFolder() {
  std::error_code error;
  std::filesystem::remove_all(_path, error);
}

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

void WriteFile(const std::string& path, const std::string& text) {
  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
  std::ofstream(path, std::ios::binary) << text;
}

}  // namespace engine::test
