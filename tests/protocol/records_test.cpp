/*
 * Checks how records become bytes and JSON and how a stream of bytes becomes packets again. The
 * first test walks the registered record types through their field tables, so a new type is
 * covered without a new test. The others pin down exact bytes, what damaged input logs and leaves
 * behind, and where a stream may be cut. Most of them hold a warning guard, so a warning that is
 * not taken fails the test.
 */
#include "gen/Protocol.h"
#include "tests/protocol/Peer.h"

/// Gives every field a value of its own, and every list two items.
static void fill(const RecordType& type, char* into, int& next) {
  for (auto& field : type.fields) {
    char* at = into + field.offset;
    switch (field.kind) {
      // Repeats a small number in all four bytes, 5 becoming 0x05050505. The multiplication is
      // unsigned because it may wrap.
      case Field::Int: *reinterpret_cast<int32_t*>(at) = int32_t(uint32_t(next++) * 0x01010101); break;
      case Field::Byte: *at = char(next++); break;
      case Field::Text: *reinterpret_cast<std::string*>(at) = "text " + std::to_string(next++); break;
      case Field::Record: fill(*field.of, at, next); break;
      // Left alone, since the count follows from the list: encoding writes 2 for two items though
      // nobody set it.
      case Field::Count: break;
      case Field::List:
        char* item = field.list->resize(at, 2);
        for (int i = 0; i < 2; i++, item += field.list->stride)
          if (field.of) fill(*field.of, item, next);
          else *reinterpret_cast<int32_t*>(item) = next++;
    }
  }
}

TEST(Records, comeBackFromBytesAndFromJson) {
  Warnings warnings;
  int walked = 0;
  // Tries each 16-bit number, as the lookup by method is the way to reach the types here.
  for (int method = 0; method < 0x10000; method++) {
    auto* type = findRecord(uint16_t(method));
    if (!type) continue;
    walked++;
    SCOPED_TRACE(type->name);
    EXPECT_EQ(type->method, method);
    auto sent = type->make(), received = type->make(), mailed = type->make();
    int next = 1;
    fill(*type, static_cast<char*>(sent.get()), next);
    auto body = encodeRecord(*type, sent.get());
    ASSERT_TRUE(decodeRecord(*type, body, received.get()));
    // Without knowing the C++ type the test cannot compare fields, so it compares the bytes that
    // two records encode to.
    EXPECT_EQ(encodeRecord(*type, received.get()), body);
    ASSERT_TRUE(recordFromJson(*type, recordToJson(*type, sent.get()), mailed.get()));
    EXPECT_EQ(encodeRecord(*type, mailed.get()), body);
  }
  // Without this the test would pass if hardly a type were registered.
  EXPECT_GT(walked, 300);
}

static std::string hex(const std::string& bytes) {
  std::string text;
  // The byte must be unsigned: a negative char shifted right would index before the digits.
  for (unsigned char c : bytes) text += "0123456789ABCDEF"[c >> 4], text += "0123456789ABCDEF"[c & 15];
  return text;
}
static std::string bytes(const std::string& hex) {  // with a blank after each
  std::string result;
  for (size_t i = 0; i < hex.size(); i += 3) result += char(std::stoi(hex.substr(i, 2), nullptr, 16));
  return result;
}

/// The order and width of fields, where they are easy to get wrong.
TEST(Records, standInBytesAsTheServerReadsThem) {
  // The length 0006 counts the body alone, 4 bytes of text length and 2 of text. After it come the
  // method 000B and four zero bytes, which end the header of 10.
  EXPECT_EQ(hex(PacketBuffer::createPacket(CSSetCountryReq{.country = "US"})), "000A0006000B00000000000000025553");
  EXPECT_EQ(hex(encode(SC_HEARTBEAT{.m_iHeartBeat = 1, .nTimeStamp = 2})), "0000000100000002");
  EXPECT_EQ(hex(encode(CSSearchGangReq{.nStartPos = -1, .sName = "A"})), "FFFFFFFF0000000141");
  // Skips 56 digits, the 28 bytes before nType. Then bRead takes one byte between two numbers of
  // four.
  EXPECT_EQ(hex(encode(ChatLog{.nType = 1, .bRead = 2, .pid = 3})).substr(56), "000000010200000003");
  // The count of vItems stands between nOk and nType, away from the items, which follow at the end
  // with 12 bytes each.
  EXPECT_EQ(hex(encode(SCUseItemResp{.nOk = 1, .nType = 7, .vItems = {{.nItemID = 8}, {.nItemID = 9}}})),
            "000000010000000200000007"
            "000000080000000000000000000000090000000000000000");
  EXPECT_EQ(hex(encode(SCGetGangPointAndHonorRankResp{.nNextRefreshTime = 5})), "0000000000000005");
  EXPECT_EQ(encode(SCGangCDListChange{}), std::string(12, '\0'));
  EXPECT_EQ(encode(EnhanceItem{}).size(), 23u);
  EXPECT_EQ(encode(GMUserItem{}).size(), 17 * 4u);  // its count of resources stands inside
}

TEST(Records, takeWhatAMailSaysAndMissNothing) {
  Warnings warnings;
  // A true becomes 1, a number where text belongs leaves the text empty, and an unknown key is
  // passed over, all without a warning.
  auto report = fromJson<CFightResultInfo>(
      R"({"isWin":true,"mineInfo":{"killNum":7,"name":5},"battleDetail":{"vFormation":[{"name":"Ann"}]},"new":{}})");
  ASSERT_TRUE(report);
  EXPECT_EQ(report->isWin, 1);
  EXPECT_EQ(report->mineInfo.killNum, 7);
  EXPECT_EQ(report->mineInfo.name, "");
  EXPECT_EQ(report->battleDetail.vFormation.at(0).name, "Ann");
  // Nothing but a complete JSON object is taken, and a refusal is not logged either.
  for (auto* text : {"", "[]", "{\"isWin\":1", "7", "\xff"}) EXPECT_FALSE(fromJson<CFightResultInfo>(text)) << text;
}

// Each bad packet is followed by a good one, which must arrive whatever the first one held. A body
// that ends too early is lost: 5 bytes of heartbeat leave one for nTimeStamp. One with a byte too
// many, or with bad UTF-8, is logged and still delivered. A negative count passes without a
// warning.
TEST(Packets, thatAreBadAreLoggedAndTheNextOneArrives) {
  struct {
    const char* what;
    uint16_t method;
    const char* body;
    const char* warning;
    bool arrives = false;
  } cases[] = {
      {"unknown command", 9999, "00 01 02", "nobody knows command 9999; 3 bytes skipped"},
      {"count of two thousand million", SCAddItemResp::method, "77 35 94 00 00 00 00 01",
       "SCAddItemResp (2304) of 8 bytes ends in nCnt"},
      {"count below zero", SCAddItemResp::method, "FF FF FF FF", "", true},
      {"length of two thousand million", CSSetCountryReq::method, "77 35 94 00 55 53", "ends in country"},
      {"end in a number", SC_HEARTBEAT::method, "00 00 00 01 00", "ends in nTimeStamp"},
      {"end in a list", SCServerListResp::method,
       "00 00 00 01 00 00 00 01 00 00 00 01 00 00 00 0F 41 42 43 44 45 46 47 48", "ends in sName"},
      {"no body", SCUserData::method, "", "ends in country"},
      {"more than the record", SC_HEARTBEAT::method, "00 00 00 01 00 00 00 02 03", "has 1 more than its fields", true},
      {"no UTF-8", CSSetCountryReq::method, "00 00 00 02 55 FF", "is no UTF-8 in country", true},
  };
  for (auto& bad : cases) {
    SCOPED_TRACE(bad.what);
    Warnings warnings;
    auto body = bytes(bad.body);
    auto stream = bytes("00 0A 00 00 00 00 00 00 00 00") + body + PacketBuffer::createPacket(SCJoinGangResp{.nOK = 1});
    // Only the low byte of the length is set, so a body in the table must stay below 256 bytes.
    stream[3] = char(body.size());
    stream[4] = char(bad.method >> 8);
    stream[5] = char(bad.method);
    auto packets = PacketBuffer().parsePackets(stream);
    auto log = warnings.take();
    EXPECT_NE(log.find(bad.warning), log.npos) << log;
    EXPECT_EQ(log.empty(), std::string_view(bad.warning).empty()) << log;
    ASSERT_FALSE(packets.empty());
    EXPECT_TRUE(packets.back().as<SCJoinGangResp>());
    // A packet counts as arrived only if it is there and has a body; an unreadable one may be
    // missing or come with a null body.
    EXPECT_EQ(packets.size() == 2 && packets[0].body, bad.arrives);
  }
}

TEST(Text, becomesUtf8) {
  struct {
    const char* given;
    const char* result;
  } cases[] = {{"plain, and longer than eight", "plain, and longer than eight"},
               {"h\xC3\xA9 \xE4\xB8\xAD \xF0\x9F\x9A\x80", "h\xC3\xA9 \xE4\xB8\xAD \xF0\x9F\x9A\x80"},
               {"cut \xE4\xB8", "cut \uFFFD"},
               {"\xC0\xAF", "\uFFFD\uFFFD"},
               {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},
               {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
               {"\xE4\xB8\x41", "\uFFFD\x41"}};
  // A sequence that starts well and breaks off becomes one U+FFFD, so E4 B8 41 gives one mark and
  // keeps the A. Bytes that cannot begin or continue a valid sequence get one each: the surrogate
  // ED A0 80 gives three.
  for (auto& c : cases) {
    auto sent = PacketBuffer::createPacket(CSSetCountryReq{.country = c.given});
    logSink = nullptr;
    EXPECT_EQ(PacketBuffer().parsePackets(sent).at(0).as<CSSetCountryReq>()->country, c.result);
  }
}

TEST(Stream, isCutIntoPacketsWhereverItBreaks) {
  Warnings warnings;
  std::string stream;
  for (int i = 0; i < 3; i++)
    stream += PacketBuffer::createPacket(CSSetCountryReq{.country = std::string(size_t(i), 'x')});
  for (size_t first = 0; first <= stream.size(); first++) {
    PacketBuffer buffer;
    auto packets = buffer.parsePackets(stream.substr(0, first));
    // The packets have 14, 15 and 16 bytes, a header of 10, a text length of 4 and 0 to 2 letters,
    // so they end at 14, 29 and 45.
    EXPECT_EQ(packets.size(), first < 14 ? 0u : first < 29 ? 1u : first < 45 ? 2u : 3u);
    for (auto& packet : buffer.parsePackets(stream.substr(first))) packets.push_back(packet);
    ASSERT_EQ(packets.size(), 3u) << first;
    for (size_t i = 0; i < 3; i++) EXPECT_EQ(packets[i].as<CSSetCountryReq>()->country.size(), i);
  }
}

TEST(Stream, forgetsAtANewConnectionAndSendsNoRecordThatDoesNotFit) {
  Warnings warnings;
  PacketBuffer buffer;
  auto packet = PacketBuffer::createPacket(CSSetCountryReq{.country = "US"});
  // The 12 bytes are the header and two of the body. Without init() the whole packet that follows
  // would be read as the rest of this one.
  EXPECT_TRUE(buffer.parsePackets(packet.substr(0, 12)).empty());
  buffer.init();
  EXPECT_EQ(buffer.parsePackets(packet).size(), 1u);
  // The length field has 16 bits: 65531 letters and their 4 bytes of length make 65535, the
  // longest body, and the header adds 10. One letter more gives an empty string and a warning.
  EXPECT_EQ(PacketBuffer::createPacket(CSSetCountryReq{.country = std::string(65531, 'x')}).size(), 65545u);
  EXPECT_EQ(warnings.take(), "");
  EXPECT_EQ(PacketBuffer::createPacket(CSSetCountryReq{.country = std::string(65532, 'x')}), "");
  EXPECT_EQ(warnings.take(), "net: CSSetCountryReq of 65536 bytes is too long to send\n");
}
