#pragma once
#include <ranges>

#include "gen/protocol/alliance.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/util/Lists.h"
#include "src/app/util/Names.h"

/// What several screens about alliances share.
namespace alliance {

/// Badge, name, leader, power and members, in a row or an Include of alliance_head.xml.
void show(Widget& panel, const GangSearchItem&);
/// An Include of alliance_player.xml.
void showPlayer(Widget& card, const std::string& name, int portrait, int power);
/// The alliance's own word for one of its ranks.
std::string rankName(int alliance, int rank);
/// For what the player's rank, or the moment, does not allow.
void refuse(const std::string& why);

/// The store is stocked for the alliance's points, and sells for its members' honor.
int balance(UnionMgr::PaidWith);
const char* iconOf(UnionMgr::PaidWith);

/// A field for a new name or tag, with marks that tell whether it is free.
class NameField {
public:
  void bind(Widget& panel, UnionMgr::Name kind);  // it has TextField_1, Image_valid and Image_invalid
  Edit& field() const { return *_field; }
  const std::string& text() const { return _field->text(); }
  void clear() { _field->setText(""); }
  void check();  // wipes what can be no name, and asks the server about any other
  void answered(const SCGangCheckDunNameResp&);
  void mark();  // as far as it can be told here

private:
  Edit* _field = nullptr;
  Widget *_valid = nullptr, *_invalid = nullptr;
  UnionMgr::Name _kind = UnionMgr::Name::alliance;
};

/// What has happened, in the order in which it is told. Older entries come by pages when the list is pulled at its top,
/// and stand below; what comes unasked has just happened. Each row is as high as its text.
template <class Entry>
class Annals {
public:
  /// Answers how high the row has to be.
  using Fill = std::function<float(Widget& row, const Entry&, size_t index)>;

  void bind(List& list, const char* row, Fill fill, std::function<void(int skip)> ask) {
    _list = &list, _measure = loadLayout(row), _fill = std::move(fill), _ask = std::move(ask);
    list.onScroll = [this](ScrollEvent event) {
      if (event == ScrollEvent::toTop) askFrom(int(_rows.size()));
    };
    show();
  }
  void update() {  // something may have happened since
    _news = true;
    askFrom(0);
  }
  void add(const std::vector<Entry>& page) {
    bool onTop = _news || !_awaited;
    _news = _awaited = false;
    if (onTop) std::erase_if(_rows, [&](auto& row) { return std::ranges::count(page, row.entry); });
    std::vector<Row> rows;
    for (auto& entry : page)
      if (!std::ranges::count(_rows, entry, &Row::entry)) rows.push_back({entry, _fill(*_measure, entry, 0)});
    _rows.insert(onTop ? _rows.begin() : _rows.end(), rows.begin(), rows.end());
    show();
  }
  const Entry* newest() const { return _rows.empty() ? nullptr : &_rows[0].entry; }

private:
  struct Row {
    Entry entry;
    float height;
  };
  void askFrom(int skip) {
    _awaited = true;
    _ask(skip);
  }
  void show() {
    _list->setRows(
        _rows.size(), [this](Widget& row, size_t index) { _fill(row, _rows[index].entry, index); },
        [this](size_t index) { return _rows[index].height; });
  }
  List* _list = nullptr;
  std::shared_ptr<Widget> _measure;  // a row that nobody sees
  Fill _fill;
  std::function<void(int)> _ask;
  std::vector<Row> _rows;
  bool _news = false;     // the next page comes on top
  bool _awaited = false;  // a page has been asked for
};

}  // namespace alliance
