/*
 * Writes the header twice: at first with a length of 0, to keep its place, and over itself in the
 * destructor, when the length is known. Both must take the same 44 bytes, or the second would
 * overwrite samples.
 */
#include "engine/audio/wav_file.h"

#include "engine/audio/synth.h"
#include "engine/base/errors.h"

namespace engine {

WavFile::WavFile(const std::string& path, int channels)
    : _file(path, std::ios::binary), _channels(uint32_t(channels)) {
  WriteHeader();
  if (!_file) throw IoError("The sound cannot be written to " + path + ".");
}
WavFile::~WavFile() {
  _file.seekp(0);
  WriteHeader();  // now its length is known
}

void WavFile::Write(const std::vector<float>& samples) {
  _file.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size() * sizeof(float)));
  _bytes += uint32_t(samples.size() * sizeof(float));
}

void WavFile::WriteHeader() {
  auto number = [&](uint32_t value, int bytes) {
    // Lowest byte first, as the format wants it on any machine.
    for (; bytes > 0; --bytes, value >>= 8) _file.put(char(value & 0xff));
  };
  constexpr uint32_t kFloats = 3, kSampleBytes = sizeof(float);
  _file << "RIFF";
  // This size leaves out the first 8 bytes: 44 - 8 = 36.
  number(36 + _bytes, 4);
  _file << "WAVEfmt ";
  number(16, 4), number(kFloats, 2), number(_channels, 2), number(kSoundRate, 4);
  number(kSoundRate * _channels * kSampleBytes, 4), number(_channels * kSampleBytes, 2);
  number(kSampleBytes * 8, 2);
  _file << "data";
  number(_bytes, 4);
}

}  // namespace engine
