#include <gtest/gtest.h>

#include "gen/Protocol.h"

/// Gives every field a value of its own, and every list two items.
static void fill(const RecordType& type, char* into, int& next) {
  for (auto& field : type.fields) {
    char* at = into + field.offset;
    switch (field.kind) {
      case Field::Int: *reinterpret_cast<int32_t*>(at) = int32_t(uint32_t(next++) * 0x01010101); break;
      case Field::Byte: *at = char(next++); break;
      case Field::Text: *reinterpret_cast<std::string*>(at) = "text " + std::to_string(next++); break;
      case Field::Record: fill(*field.of, at, next); break;
      case Field::Count: break;
      case Field::List:
        char* item = field.list->resize(at, 2);
        for (int i = 0; i < 2; i++, item += field.list->stride)
          if (field.of) fill(*field.of, item, next); else *reinterpret_cast<int32_t*>(item) = next++;
    }
  }
}

TEST(Records, comeBackAsTheyWent) {
  int walked = 0;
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
    EXPECT_EQ(encodeRecord(*type, received.get()), body);
    ASSERT_TRUE(recordFromJson(*type, recordToJson(*type, sent.get()), mailed.get()));
    EXPECT_EQ(encodeRecord(*type, mailed.get()), body);
  }
  EXPECT_GT(walked, 300);
}

TEST(Records, standInBytesAsTheServerReadsThem) {
  EXPECT_EQ(encode(CSSetCountryReq{.country = "US"}), std::string("\0\0\0\2US", 6));
}
