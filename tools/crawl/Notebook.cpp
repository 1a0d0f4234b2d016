#include "tools/crawl/Notebook.h"

#include <algorithm>
#include <sstream>

Notebook::Notebook(const std::filesystem::path& file) {
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);) read(line);
  std::erase_if(todo, [&](auto& todo) { return _tried.contains(todo.key); });
  std::erase_if(toCompare, [&](auto& was) { return _tried.contains(was.key); });
  // Known from here on, so that uncovered() does not write them again. The file gets its "tried"
  // line only by tried(), and until then each start offers them for comparison.
  for (auto& was : toCompare) _tried.insert(was.key);
  _file.open(file, std::ios::app);
}

void Notebook::read(const std::string& line) {
  std::vector<std::string> part;
  std::istringstream pieces(line);
  for (std::string piece; std::getline(pieces, piece, '\t');) part.push_back(piece);
  if (part.size() < 2) return;
  if (part[0] == "tried") _tried.insert(line.substr(6));
  if (part[0] == "again" && part.size() > 5) {
    toCompare.push_back({part[1], part[2], {part.begin() + 5, part.end()}, part[3]});
    covers[part[2]][part[4]] = part[3];
  }
  if (part[0] == "change") noteChange({part.begin() + 1, part.end()});
  if (part[0] == "failed")
    for (auto& todo : todo) todo.failed += todo.key == part[1];
  if (part[0] == "screen") _screens.insert(part[1]), ways[part[1]] = {part.begin() + 2, part.end()};
  if (part[0] == "todo" && part.size() > 2) {
    // An empty piece parts `way` from `full`: a, b, "", c gives {a, b} and {c}. With an empty
    // `full` the line ends in a tab, after which getline yields no piece, so `middle` is the end.
    auto middle = std::find(part.begin() + 3, part.end(), "");
    todo.push_back(
        {part[1], part[2], {part.begin() + 3, middle}, {middle == part.end() ? middle : middle + 1, part.end()}});
  }
}

void Notebook::write(const std::string& what, const std::vector<std::string>& pieces) {
  _file << what;
  for (auto& piece : pieces) _file << "\t" << piece;
  _file << std::endl;
}

void Notebook::plan(Todo next) {
  if (_tried.contains(next.key)) return;
  if (auto known = std::ranges::find(todo, next.key, &Todo::key); known != todo.end()) {
    // Only in memory; the file keeps the way it was first planned with.
    if (next.way.size() < known->way.size()) known->way = next.way;
    return;
  }
  std::vector pieces{next.key, next.line};
  pieces.insert(pieces.end(), next.way.begin(), next.way.end());
  pieces.emplace_back();
  pieces.insert(pieces.end(), next.full.begin(), next.full.end());
  write("todo", pieces);
  todo.push_back(std::move(next));
}

void Notebook::failed(const std::string& key) {
  write("failed", {key});
  auto known = std::ranges::find(todo, key, &Todo::key);
  // Failures read from the file count too, so one in an earlier walk and one now are enough.
  if (known != todo.end() && ++known->failed == 2) forget(key);
}

void Notebook::forget(std::string key) {
  tried(key);
  std::erase_if(todo, [&](auto& todo) { return todo.key == key; });
}

void Notebook::tried(const std::string& key) {
  _tried.insert(key);
  write("tried", {key});
}

void Notebook::uncovered(const Uncovered& now, const std::string& by) {
  if (!_tried.insert(now.key).second) return;
  covers[now.name][by] = now.cover;
  std::vector pieces{now.key, now.name, now.cover, by};
  pieces.insert(pieces.end(), now.way.begin(), now.way.end());
  write("again", pieces);
}

void Notebook::changed(const Way& way) {
  write("change", way);
  noteChange(way);
}

void Notebook::noteChange(Way way) {
  // Each rest of the way is filed under the screen its first line names: "tap Home/shop", "tap
  // Shop/buy" goes whole under Home, and its last line alone under Shop. Three different ways per
  // screen are kept.
  for (; !way.empty(); way.erase(way.begin())) {
    auto& all = changes[way[0].substr(0, way[0].find('/')).substr(way[0].find(' ') + 1)];
    if (all.size() < 3 && std::ranges::find(all, way) == all.end()) all.push_back(way);
  }
}

bool Notebook::sees(const std::string& screen, const Way& way) {
  if (!_screens.insert(screen).second) return false;
  std::vector pieces{screen};
  pieces.insert(pieces.end(), way.begin(), way.end());
  write("screen", pieces);
  return true;
}

void Notebook::later(const std::string& line) { write("later", {line}); }
