/*
 * Compares versions, fetches the archive that leads from this one to the wanted one, and has it
 * installed. `checkUpdate` starts the chain: version file, archive, then a worker whose end
 * `update` looks for once a frame. Most faults lead through `nextHost`, which begins again with
 * the version file, until the last host has failed; `end` tells the final result. Success is not
 * told: the new version is saved and the client restarts. Apart from the installation, which works
 * on copies, all state is this object's own.
 */
#include "src/app/data/UpdateMgr.h"

#include <future>

#include "common/Texts.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/net/Http.h"
#include "src/app/data/SavedTable.h"
#include "src/app/data/UpdateArchive.h"
#include "src/app/data/Version.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/Dispatcher.h"

static constexpr double patience = 3;  // seconds without a byte
// Progress is told at most 25 times a second, apart from the end.
static constexpr double progressPause = .04;

/// On a worker: a large archive takes longer than a frame.
struct UpdateMgr::Installation {
  std::filesystem::path file;
  std::future<std::string> fault;  // its end waits for the worker
};

UpdateMgr::UpdateMgr() = default;
// Both are defined here because the header only declares `Installation`, and unique_ptr needs the
// whole type to delete it.
UpdateMgr::~UpdateMgr() = default;

UpdateMgr::Result UpdateMgr::isHaveUpdate(const std::string& gameVer) {
  auto mine = utils::parseVersion(GlobalVar->Version), wanted = utils::parseVersion(gameVer);
  if (!wanted) warn("update", "the dispatcher names no version");
  if (!mine || !wanted || *mine >= *wanted) return current;
  return (*mine)[0] != (*wanted)[0] || (*mine)[1] != (*wanted)[1] ? newBuild : patch;
}

/// An address that names a host and nothing else; empty otherwise.
static std::string address(const std::string& pattern, const std::string& host) {
  // A port may follow the host, but a slash, space or @ makes it empty. The characters are
  // unsigned because isalnum is undefined for negative values.
  bool good = !host.empty() && std::ranges::all_of(host, [](unsigned char c) {
    return std::isalnum(c) || c == '.' || c == '-' || c == ':';
  });
  return good ? texts::fill(pattern, {host}) : "";
}

void UpdateMgr::checkUpdate(const DispatcherAnswer& answer, Callback<Result> callback) {
  _gameVer = answer.GameVer;
  _versionCount = answer.GameVerCounter;
  _versionURL = address("http://%s/update/version.html", answer.CheckIP);
  for (size_t i = 0; auto* host : {&answer.FileIP, &answer.FileIP2, &answer.FileIP3})
    _basicHttp[i++] = address(GlobalVar->updateHttp, *host);
  _callback = std::move(callback);
  _host = 0;

  auto result = isHaveUpdate(_gameVer);
  // Set before the callback, so that `downloading` already answers rightly inside it. For a patch
  // the callback may be called a second time, by `end`.
  _downloading = result == patch;
  _callback(result);
  if (result == patch) getAssetsManager();
}

void UpdateMgr::getAssetsManager() {
  _archive = GlobalVar->Version + "_" + _gameVer + "_" + std::to_string(_versionCount) + ".zip";
  http().get(_versionURL, patience, Callback<const HttpReply&>(this, [this](const HttpReply& reply) {
               if (!reply.ok()) return nextHost("the version file did not come");
               if (auto archive = UpdateArchive::find(reply.body, _archive))
                 return archive->isGenuine(GlobalVar->updateKey) ? download(*archive)
                                                                 : nextHost("it is not signed by us");
               // No other host is tried: they all go by this same version file.
               end(current, "nobody offers it");
             }));
}

/// As `download` calls it: a player's own files may lie beside.
static bool isArchive(const std::string& name) {
  auto middle = name.find('_'), end = name.find(".zip");
  return middle < end && end != name.npos && utils::parseVersion(name.substr(0, middle)) &&
         utils::parseVersion(name.substr(middle + 1, end - middle - 1));
}

/// What an update has left that was stopped half way: the next one may need its room.
static void clearAway() {
  std::error_code ignored;
  auto& folder = files().writable();
  std::filesystem::remove_all(folder / UpdateArchive::unpackedIn, ignored);
  for (auto& left : std::filesystem::directory_iterator(folder, ignored))
    if (isArchive(left.path().filename().string())) std::filesystem::remove(left.path(), ignored);
}

void UpdateMgr::download(const UpdateArchive& archive) {
  // This also removes what the host before has left, as the room is measured below.
  clearAway();
  auto file = files().writable() / (GameData->version + "_" + _gameVer + ".zip");
  auto progress = [this, folder = files().writable()](int64_t now, int64_t total) {
    std::error_code unknown;  // then there is room enough
    auto room = std::filesystem::space(folder, unknown).available;
    constexpr uintmax_t copies = 2;  // the archive itself, and what comes out of it
    // What has arrived already takes up room: of 100 MB with 40 MB here, 200 - 40 = 160 MB must
    // still be free. If the room cannot be found out, `space` gives the largest number and the
    // download goes on.
    if (now < total && copies * uintmax_t(total) - uintmax_t(now) > room) {
      end(noRoom, "there is no room for it");
      return http().cancel(_request);  // and this function with it
    }
    double time = gameClock().seconds();
    if (now < total && time - _told < progressPause) return;
    _told = time;
    onProgress(now, total);
  };
  _request = http().download(
      _basicHttp[_host] + _gameVer + "/" + _archive, file, patience, UpdateArchive::longest,
      Callback<int64_t, int64_t>(this, progress),
      Callback<const HttpReply&>(this, [this, archive, file](const HttpReply& reply) {
        // Asked before `ok`: another host would not help when the device cannot write.
        if (reply.fileFailed) return end(noRoom, "it could not be written");
        if (!reply.ok()) return nextHost("it did not come");
        _installation = std::make_unique<Installation>();
        _installation->file = file;
        // The policy must be named: a deferred task would never become ready for the poll in
        // `update`. The worker gets copies of all it needs and so never reads this object.
        _installation->fault = std::async(
            std::launch::async, [file, archive, folder = files().writable(), version = _gameVer,
                                 key = GlobalVar->updateKey] { return archive.install(file, folder, version, key); });
      }));
}

void UpdateMgr::update() {
  // Waiting for 0 seconds only asks, so the frame is not held up.
  if (!_installation || _installation->fault.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  // Taken out first, so that `installing` is false by the time a result is told and the next host
  // finds the place empty.
  auto work = std::move(_installation);
  auto fault = work->fault.get();
  std::error_code ignored;
  std::filesystem::remove(work->file, ignored);
  if (fault.starts_with(UpdateArchive::unwritten)) return end(noRoom, "it " + fault);
  if (!fault.empty()) return nextHost("it " + fault);
  info("update", "now at " + _gameVer);
  // Saved only after the files have been moved, so the stored version does not run ahead of the
  // data.
  GameData->version = _gameVer;
  GameData->versionCount = _versionCount;
  GameData->save();
  restart();
}

void UpdateMgr::nextHost(const std::string& why) {
  // `_host` counts from 0 and the log from 1: when host 0 fails, the increment both names it as 1
  // and moves on to the second.
  if (_host + 1 == _basicHttp.size()) return end(failed, why);
  info("update", _archive + " from host " + std::to_string(++_host) + ": " + why);
  getAssetsManager();
}

void UpdateMgr::end(Result result, const std::string& why) {
  info("update", _archive + " from host " + std::to_string(_host + 1) + ": " + why);
  // Cleared before the callback, which may ask `downloading`.
  _downloading = false;
  _callback(result);
}

void UpdateMgr::forgetOutdated() {
  auto version = [](const std::optional<std::filesystem::path>& settings) {
    return utils::parseVersion(settings ? UpdateArchive::versionIn(*settings) : "");
  };
  // With nothing downloaded both lookups can find the same file; equal versions, like unreadable
  // ones, leave everything as it is.
  auto installed = version(files().findPackaged("client.json")), downloaded = version(files().find("client.json"));
  if (!installed || !downloaded || *installed <= *downloaded) return;
  info("update", "what was downloaded is older than this version");
  traverseDir();
}

bool UpdateMgr::traverseDir() {
  clearAway();
  std::error_code failed;
  // A folder that does not exist is no error, so clearing twice still answers true.
  std::filesystem::remove_all(files().writable() / "res", failed);
  if (failed) warn("update", "old downloads stay: " + failed.message());
  files().purge();
  return !failed;
}
