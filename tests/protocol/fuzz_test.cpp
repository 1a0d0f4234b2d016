// Anything at all, as a stream, as a record's body, and as a mail's JSON. The test mutates the corpus.
// For longer, with guidance and new finds for the corpus:
//   gen=build/dev/gen
//   clang++ -std=c++20 -O1 -g -fsanitize=fuzzer,address,undefined -DGUIDED -I. -I$gen/.. -o /tmp/fuzz
//     {tests/protocol/fuzz_test,common/protocolConst/PacketBuffer,$gen/{Protocol,protocol/*},engine/core/Core}.cpp
//     engine/net/{Record,Bytes,Json}.cpp
//   /tmp/fuzz tests/protocol/corpus
#include "common/protocolConst/PacketBuffer.h"
#include "gen/Protocol.h"

static void require(bool sound) {
  if (!sound) __builtin_trap();
}

/// The first byte says what the others are; for a body and for JSON the next two name the record.
static void feed(std::string_view input) {
  if (input.size() < 3) return;
  if (input[0] % 3 == 0) {
    PacketBuffer buffer;
    size_t cut = uint8_t(input[1]) % input.size();
    buffer.parsePackets(input.substr(1, cut));
    buffer.parsePackets(input.substr(std::min(1 + cut, input.size())));
    return;
  }
  auto* type = findRecord(uint16_t(uint8_t(input[1]) << 8 | uint8_t(input[2])));
  if (!type) return;
  auto record = type->make(), again = type->make();
  if (input[0] % 3 == 1 ? !decodeRecord(*type, input.substr(3), record.get())
                        : !recordFromJson(*type, input.substr(3), record.get()))
    return;
  auto body = encodeRecord(*type, record.get());  // what was understood survives another journey
  require(decodeRecord(*type, body, again.get()) && encodeRecord(*type, again.get()) == body);
}

#ifdef GUIDED
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  feed({reinterpret_cast<const char*>(data), size});
  return 0;
}
#else
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"

static void mutate(std::string& input, Random& random, const std::vector<std::string>& corpus) {
  static const std::string numbers[] = {{0, 0, 0, 0},       {0, 0, 0, 1},       "\x7F\xFF\xFF\xFF",
                                        "\xFF\xFF\xFF\xFF", "\x77\x35\x94\x01", "\xF0\x9F\x9A"};
  auto at = [&](const std::string& s) { return size_t(random.whole(0, int(s.size()))); };
  auto& other = corpus[at(std::string(corpus.size() - 1, ' '))];
  size_t place = at(input);
  switch (random.whole(0, 5)) {
    case 0: input.resize(place); break;
    case 1: input.insert(place, 1, char(random.whole(0, 255))); break;
    case 2: input.replace(place, 4, numbers[random.whole(0, 5)]); break;
    case 3: input.erase(place, size_t(random.whole(1, 9))); break;
    case 4: input.replace(place, std::string::npos, other, std::min(place, other.size())); break;
    default:
      if (place < input.size()) input[place] = char(input[place] ^ 1 << random.whole(0, 7));
  }
}

TEST(Wire, takesAnythingWithoutHarm) {
  logSink = nullptr;
  std::vector<std::string> corpus;
  for (auto& file : std::filesystem::directory_iterator("tests/protocol/corpus"))
    corpus.push_back(*readFile(file.path()));
  ASSERT_FALSE(corpus.empty());
  auto kept = std::filesystem::temp_directory_path() / ("wire-" + std::to_string(getpid()));
  std::cout << "Should this end the process, " << kept << " holds what did it, for the corpus.\n" << std::flush;
  int file = open(kept.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  auto tryIt = [&](const std::string& input) {
    ASSERT_TRUE(pwrite(file, input.data(), input.size(), 0) == ssize_t(input.size()) &&
                ftruncate(file, off_t(input.size())) == 0);
    feed(input);
  };
  for (auto& input : corpus) tryIt(input);
  Random random(std::random_device{}());
  for (int i = 0; i < 50000; i++) {
    auto input = corpus[size_t(random.whole(0, int(corpus.size()) - 1))];
    for (int times = random.whole(1, 4); times; times--) mutate(input, random, corpus);
    tryIt(input);
  }
  close(file);
  std::filesystem::remove(kept);
}
#endif
