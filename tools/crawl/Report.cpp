/*
 * Turns a finding into a picture, a copy of the script and a text under one name, unless it is
 * accepted or known. number() decides that by the patterns read at the start and by the file
 * "known", which it reads anew each time because other walks add to it.
 */
#include "tools/crawl/Report.h"

#include <fstream>
#include <iostream>

namespace fs = std::filesystem;

std::string listed(const Way& way) {
  constexpr size_t most = 40;
  std::string lines = way.size() > most ? "\n\n      …" : "\n";
  // Of 45 lines the first 5 are dropped, and the … stands for them.
  for (size_t i = way.size() > most ? way.size() - most : 0; i < way.size(); i++) lines += "\n      " + way[i];
  return lines + "\n";
}

Report::Report(const fs::path& out, const fs::path& accepted, const std::string& player) : _out(out), _player(player) {
  std::ifstream in(accepted);
  for (std::string line; std::getline(in, line);)
    if (!line.empty() && line[0] != '#') _accepted.emplace_back(line);
}

int Report::number(std::string id) const {
  if (std::ranges::any_of(_accepted, [&](auto& accepted) { return std::regex_search(id, accepted); })) return 0;
  // "known" holds one id per line, so an id with a line break would never be found again.
  std::ranges::replace(id, '\n', ' ');
  std::set<std::string> known;
  std::ifstream in(_out / "known");
  for (std::string line; std::getline(in, line);) known.insert(line);
  if (known.contains(id)) return 0;
  std::ofstream(_out / "known", std::ios::app) << id << "\n";
  // With two ids known this one becomes 3, and "003" in the file names.
  return int(known.size()) + 1;
}

void Report::add(const Finding& finding, Game& game, const Way* opened, const Way& sinceHome,
                 const fs::path& script) const {
  // Asking also enters the id, so a second call for the same finding ends here.
  int nth = number(finding.kind + " " + finding.id);
  if (!nth) return;
  char digits[20];
  std::snprintf(digits, sizeof digits, "%03d", nth);
  auto name = finding.kind + " " + digits + " " + _player;
  std::ranges::replace(name, ' ', '-');
  game.save(_out / (name + ".png"), finding.marked);
  // Hand ends each line of its script with a flush, so a copy taken during the walk has all lines
  // so far.
  fs::copy_file(script, _out / (name + ".txt"), fs::copy_options::overwrite_existing);
  std::ofstream to(_out / (name + ".md"));
  to << "## " << name << "\n" << finding.what << "\n\n  - accept with: `" << finding.kind << " " << finding.id << "`\n";
  if (opened) to << "  - " << nameOf(front()) << " opens so:" << listed(*opened) << "\n";
  to << "  - since the base:" << listed(sinceHome);
  to << "\n\n";
  std::cout << _player << ": " << finding.kind << ": " << finding.what << std::endl;
}
