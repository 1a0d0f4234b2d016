#pragma once
#include <random>

#include "tools/crawl/Walker.h"

/// Tries what has not been tried yet, as people do who wait for nothing.
class Trials {
public:
  Trials(Walker& walker, unsigned seed) : _walker(walker), _random(seed) {}
  std::mt19937& random() { return _random; }

  bool tryNew();  // what lies here, or else nearest to home. False: nothing is left
  void hurry();   // somebody who does not wait, and goes by chance

  // What the server was asked since the last look.
  void askedTwice(const std::string& line);   // by a double tap, and both count
  void overcharged(const std::string& line);  // more or fewer credits than the screen said

private:
  struct Led {  // what a tap has led to
    std::string to;
    std::set<std::string> asked;
  };
  Led led() const;
  const Notebook::Todo* next() const;
  bool reach(const Notebook::Todo&);
  void tryIt(const Notebook::Todo&, const std::string& line);
  void planAnew(const Notebook::Todo&, const std::string& line, bool isButton);
  void tapAgain(const Way&, const std::string& path, std::optional<Led> once);
  std::optional<Led> tapThere(const Way&, const std::string& line);
  void goElsewhere(const std::string& line);

  Walker& _walker;
  Notebook& _notebook = _walker.notebook;
  Hand& _hand = _walker.hand;
  Heard& _heard = _walker.heard;
  std::mt19937 _random;
};
