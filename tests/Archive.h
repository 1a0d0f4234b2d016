/*
 * Packs zip archives and writes the signed line that vouches for one: name, SHA-256 digest and
 * Ed25519 signature, the last two in hex. Each Publisher generates its own key pair, so a line
 * verifies only against key() of the same object.
 */
#pragma once
#include <openssl/evp.h>
#include <sys/stat.h>
#include <zip.h>

#include <filesystem>
#include <string>
#include <vector>

/// Makes updates and signs them, with a key that nobody else has.
class Publisher {
public:
  struct Entry {
    std::string name, text;
    bool link = false;
  };

  Publisher() : _key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free) {}
  // The raw public key of 32 bytes, as 64 hex digits.
  std::string key() const {
    std::string bytes(32, 0);
    size_t length = bytes.size();
    EVP_PKEY_get_raw_public_key(_key.get(), data(bytes), &length);
    return hex(bytes);
  }
  static void pack(const std::filesystem::path& file, const std::vector<Entry>& entries) {
    std::filesystem::create_directories(file.parent_path());
    auto* zip = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (auto& e : entries) {
      // The 0 leaves the buffer with the caller: libzip reads it only in zip_close, so `entries`
      // must live until then.
      auto index =
          zip_file_add(zip, e.name.c_str(), zip_source_buffer(zip, e.text.data(), e.text.size(), 0), ZIP_FL_ENC_UTF_8);
      // A link's text is its target; the Unix mode belongs in the upper 16 bits of the attributes.
      if (e.link)
        zip_file_set_external_attributes(zip, zip_uint64_t(index), 0, ZIP_OPSYS_UNIX,
                                         zip_uint32_t(S_IFLNK | 0777) << 16);
    }
    zip_close(zip);
  }
  /// The line of the version file.
  std::string line(const std::string& name, const std::string& bytes) const {
    std::string digest(32, 0), signature(64, 0);
    EVP_Digest(bytes.data(), bytes.size(), data(digest), nullptr, EVP_sha256(), nullptr);
    auto text = name + " " + hex(digest);
    size_t length = signature.size();
    auto* context = EVP_MD_CTX_new();
    // Ed25519 hashes for itself, so no digest may be named, and the message is signed in one call.
    EVP_DigestSignInit(context, nullptr, nullptr, nullptr, _key.get());
    EVP_DigestSign(context, data(signature), &length, data(text), text.size());
    EVP_MD_CTX_free(context);
    return text + " " + hex(signature) + "\n";
  }

private:
  static unsigned char* data(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
  static std::string hex(const std::string& bytes) {
    std::string text;
    // Unsigned, so that the shift yields 0 to 15: byte 0xAF becomes "af".
    for (unsigned char c : bytes) text += {"0123456789abcdef"[c >> 4], "0123456789abcdef"[c & 15]};
    return text;
  }
  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> _key;
};
