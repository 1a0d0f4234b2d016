#pragma once
#include <memory>

#include "tools/crawl/Hand.h"
#include "tools/crawl/Heard.h"
#include "tools/crawl/Notebook.h"
#include "tools/crawl/Report.h"

extern const std::string home;  // the screen where every way begins and ends
bool atHome();

/// Goes through the client, finds home from anywhere, and looks at each screen that it comes to.
class Walker {
public:
  struct Options {
    std::filesystem::path out, accepted, folder;  // folder: the player's
    std::string player;
    unsigned seed;
    int64_t time;  // when it begins
  };
  explicit Walker(const Options&);

  bool reachHome();  // from the start of the client
  bool goHome();
  bool goBack(const std::string& to);  // back, cross, beside the dialog, whatever is there
  bool follow(const Way&);
  void settle();
  void look();  // whether anything is wrong here, and what can be tried
  void report(const Finding&);

  Heard heard;
  Notebook notebook;
  Game game;
  Hand hand;
  bool hurries = false;   // the ways that it finds can't be gone again
  bool compares = false;  // and finds nothing new
  bool over = false;

private:
  struct Opened {
    std::weak_ptr<const Owner> life;
    Way way;                // as short as it may be
    std::string cover, by;  // the line that opened the next one, and which that is
  };
  void arrived();
  void hear();
  void opens(BasicLayer*, const Node* before);
  void compareLater(const std::string& name, const Way&, const std::string& by, const std::string& cover);
  void judge(BasicLayer*);

  const std::filesystem::path _folder;
  const Report _report;
  std::map<const Node*, Opened> _opened;  // the screens that are there
  const Node* _last = nullptr;            // the foremost one at the last look
  std::set<size_t> _seen;
};

int leadsOut(const Item&);  // how much it looks like the way out; 0: not at all
