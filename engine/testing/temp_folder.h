#pragma once
// A fresh folder for one test, removed at its end. Other tests run at the same time and have their own.

#include <string>

namespace engine::test {

class TempFolder {
 public:
  TempFolder();
  ~TempFolder();
  TempFolder(const TempFolder&) = delete;
  TempFolder& operator=(const TempFolder&) = delete;
  const std::string& Path() const { return _path; }
  std::string operator/(const std::string& name) const { return _path + '/' + name; }

 private:
  std::string _path;
};

std::string ReadFile(const std::string& path);
void WriteFile(const std::string& path, const std::string& text);  // makes the folders it needs

}  // namespace engine::test
