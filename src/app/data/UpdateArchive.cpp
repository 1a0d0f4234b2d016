/*
 * Checks an update archive, unpacks it aside and moves its files over the older data. `find` reads
 * the archive's line from the version file, and `install` then goes from signature to digest, to
 * unpacking, to the version, to moving, and stops at the first fault. Nothing below res/ is
 * touched before all the checks have passed. Faults are text that continues a sentence such as "it
 * is damaged", and an empty text means success.
 */
#include "src/app/data/UpdateArchive.h"

#include <openssl/evp.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/core/Files.h"
#include "src/framework/GlobalTools.h"

namespace fs = std::filesystem;

namespace {
// A list of what may come in, matched exactly and with case: one file with any other ending makes
// `unpack` refuse the whole archive.
constexpr const char* dataEndings[] = {".csv", ".json", ".xml", ".plist", ".png", ".jpg", ".fnt",
                                       ".tmx", ".ttf",  ".txt", ".ogg",   ".mp3", ".wav"};
constexpr const char* settings = "res/client.json";  // names the version
constexpr uint64_t mostBytes = 1 << 30;
constexpr int64_t mostFiles = 20'000;

using Bytes = std::vector<unsigned char>;
// Text that is not hexadecimal gives no bytes. That cannot equal a digest of 32 bytes, nor serve
// as a key or signature, so the checks fail without a case of their own.
Bytes fromHex(const std::string& text) {
  long length = 0;
  std::unique_ptr<unsigned char, void (*)(void*)> bytes(OPENSSL_hexstr2buf(text.c_str(), &length),
                                                        [](void* p) { OPENSSL_free(p); });
  return bytes ? Bytes(bytes.get(), bytes.get() + length) : Bytes();
}

Bytes sha256(const fs::path& path) {
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(context.get(), EVP_sha256(), nullptr);
  std::ifstream in(path, std::ios::binary);
  // The last, short read fails but still has bytes to hash, so gcount decides and not the stream's
  // state: 100,000 bytes come as 65,536, then 34,464, then 0.
  for (char part[1 << 16]; in.read(part, sizeof part), in.gcount() > 0;)
    EVP_DigestUpdate(context.get(), part, size_t(in.gcount()));
  Bytes digest(32);
  EVP_DigestFinal_ex(context.get(), digest.data(), nullptr);
  return digest;
}

bool isSigned(const std::string& text, const Bytes& signature, const Bytes& key) {
  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> who(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, key.data(), key.size()), EVP_PKEY_free);
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // Ed25519 hashes by itself, so no digest is named here and the text is verified in one call. A
  // key of the wrong length leaves `who` null, which counts as not signed.
  return who && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, who.get()) == 1 &&
         EVP_DigestVerify(context.get(), signature.data(), signature.size(),
                          reinterpret_cast<const unsigned char*>(text.data()), text.size()) == 1;
}

/// Data below res/, by a plain path that leads nowhere else.
bool isWelcome(const std::string& name) {
  // A path that is its own normal form and begins with res has no ".." left to climb out by:
  // "res/../x.png" would become "x.png". An absolute path begins with its root and fails as well.
  fs::path path(name);
  return name.find('\\') == name.npos && path.lexically_normal() == path && *path.begin() == "res" &&
         std::ranges::count(dataEndings, path.extension());
}

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

std::string unpackFile(zip_t* zip, zip_uint64_t index, uint64_t size, const fs::path& to) {
  std::unique_ptr<zip_file_t, decltype(&zip_fclose)> in(zip_fopen_index(zip, index, 0), zip_fclose);
  std::error_code ignored;
  fs::create_directories(to.parent_path(), ignored);
  std::ofstream out(to, std::ios::binary);
  // `taken` guards against an entry that unpacks to more than it declares: the loop stops once
  // `size` is exceeded, before that part is written, and `got` is then not 0.
  uint64_t taken = 0;
  char part[1 << 16];
  zip_int64_t got = in ? 0 : -1;
  while (in && out && (got = zip_fread(in.get(), part, sizeof part)) > 0 && (taken += uint64_t(got)) <= size)
    out.write(part, got);
  // Closing flushes, so a full disk may show only now. It is asked before the archive's own
  // faults, since the caller treats `unwritten` differently.
  out.close();
  if (!out) return std::string(UpdateArchive::unwritten);
  return got == 0 && taken == size ? "" : "cannot be unpacked";
}

std::string unpack(const fs::path& archive, const fs::path& aside, std::vector<std::string>& names) {
  int error = 0;
  Zip zip(zip_open(archive.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, &error), zip_discard);
  if (!zip) return "is no archive";
  if (zip_get_num_entries(zip.get(), 0) > mostFiles) return "holds too many files";
  uint64_t bytes = 0;
  for (zip_int64_t i = 0; i < zip_get_num_entries(zip.get(), 0); i++) {
    zip_stat_t entry;
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_stat_index(zip.get(), zip_uint64_t(i), 0, &entry) != 0 ||
        (entry.valid & (ZIP_STAT_NAME | ZIP_STAT_SIZE)) != (ZIP_STAT_NAME | ZIP_STAT_SIZE))
      return "is damaged";
    std::string name = entry.name;
    if (name.ends_with('/')) continue;  // folders come with their files
    zip_file_get_external_attributes(zip.get(), zip_uint64_t(i), 0, &system, &attributes);
    // Archives made on Unix keep the file mode in the upper 16 bits. A link could point outside
    // the folder, so it is refused.
    bool link = system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
    if (link || !isWelcome(name)) return "holds what is no data of ours: " + name;
    // Each size is compared before it is added, so a huge declared size cannot wrap the sum around
    // and pass.
    if (entry.size > mostBytes || (bytes += entry.size) > mostBytes) return "is too large";
    if (auto fault = unpackFile(zip.get(), zip_uint64_t(i), entry.size, aside / name); !fault.empty()) return fault;
    names.push_back(name);
  }
  return "";
}

/// The file that names the version comes last: whoever is stopped half way still has the old one, and gets the update
/// again.
std::string move(std::vector<std::string>& names, const fs::path& from, const fs::path& to) {
  // Only the order matters here: res/client.json, res/a.png becomes res/a.png, res/client.json.
  // The sync then has the unpacked bytes written before any old file is replaced.
  std::ranges::stable_partition(names, [](auto& name) { return name != settings; });
  ::sync();
  for (auto& name : names) {
    std::error_code error;
    fs::create_directories((to / name).parent_path(), error);
    // Replaces the old file in one step. This needs both paths on one file system, which is why
    // the archive is unpacked inside the target folder.
    fs::rename(from / name, to / name, error);
    if (error) return std::string(UpdateArchive::unwritten) + ": " + name + ": " + error.message();
  }
  return "";
}
}  // namespace

std::optional<UpdateArchive> UpdateArchive::find(std::string_view versionFile, std::string_view name) {
  // The first line with exactly three words and this name counts; others are passed over.
  for (auto& line : split(versionFile, "\r\n"))
    if (auto words = split(line, " "); words.size() == 3 && words[0] == name)
      return UpdateArchive{words[0], words[1], words[2]};
  return std::nullopt;
}

std::string UpdateArchive::versionIn(const fs::path& settings) {
  // Parsing without exceptions: a missing or broken file gives no object, and so an empty version.
  auto all = nlohmann::json::parse(readFile(settings).value_or(""), nullptr, false);
  return all.is_object() && all["version"].is_string() ? all["version"] : "";
}

bool UpdateArchive::isGenuine(const std::string& key) const {
  // The name is signed together with the digest, so a line cannot offer a signed digest under
  // another archive's name.
  return isSigned(name + " " + digest, fromHex(signature), fromHex(key));
}

std::string UpdateArchive::install(const fs::path& file, const fs::path& folder, const std::string& version,
                                   const std::string& key) const {
  if (!isGenuine(key)) return "is not signed by us";
  // The digest can be relied on only because the signature that covers it was checked just before.
  if (sha256(file) != fromHex(digest)) return "is damaged";
  auto aside = folder / unpackedIn;
  std::error_code ignored;
  // Leftovers must go first: an old client.json lying there could answer the version check for an
  // archive that brings none.
  fs::remove_all(aside, ignored);
  std::vector<std::string> names;
  auto fault = unpack(file, aside, names);
  if (fault.empty() && versionIn(aside / settings) != version) fault = "does not bring version " + version;
  if (fault.empty()) fault = move(names, aside, folder);
  fs::remove_all(aside, ignored);
  return fault;
}
