#pragma once
// Writes sound into a .wav file of 32-bit floats.

#include <fstream>
#include <string>
#include <vector>

namespace engine {

class WavFile {
 public:
  WavFile(const std::string& path, int channels);  // IoError when it cannot be written
  ~WavFile();
  void Write(const std::vector<float>& samples);  // those of all channels in turn

 private:
  void WriteHeader();
  std::ofstream _file;
  uint32_t _channels, _bytes = 0;
};

}  // namespace engine
