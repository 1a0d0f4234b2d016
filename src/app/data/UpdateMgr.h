#pragma once
#include <array>
#include <string>

#include "engine/core/Core.h"
#include "src/app/Services.h"

struct DispatcherAnswer;
struct UpdateArchive;

/// Downloads newer data, which then win over what the package holds.
class UpdateMgr : public Owner {
public:
  UpdateMgr();
  ~UpdateMgr() override;

  /// The data are new enough; the phone's store has newer ones; a download has them; it did not come; there is no room
  /// for it, wherever it comes from.
  enum Result { current, newBuild, patch, failed, noRoom };
  static Result isHaveUpdate(const std::string& gameVer);
  /// Tells the result. A patch ends in a restart of the client, unless another result follows: `failed`, `noRoom`, or
  /// `current` when nobody offers it.
  void checkUpdate(const DispatcherAnswer&, Callback<Result>);
  bool downloading() const { return _downloading; }
  bool installing() const { return _installation != nullptr; }
  Callback<int64_t, int64_t> onProgress;  // bytes so far, and in all
  void update();                          // the main loop calls it once a frame

  static bool traverseDir();     // forgets all that was downloaded; false: some of it is still there
  static void forgetOutdated();  // does so when the package is newer: at the start, before anything is read

private:
  void getAssetsManager();
  void download(const UpdateArchive&);
  void nextHost(const std::string& why);
  void end(Result, const std::string& why);

  std::string _gameVer;
  int _versionCount = 0;
  std::string _versionURL;                // lists the archives, with what proves them genuine
  std::array<std::string, 3> _basicHttp;  // where they are: one host after another
  size_t _host = 0;
  std::string _archive;  // by name
  int _request = 0;      // what fetches it
  Callback<Result> _callback;
  bool _downloading = false;
  double _told = 0;  // when progress was told last
  struct Installation;
  std::unique_ptr<Installation> _installation;
};
