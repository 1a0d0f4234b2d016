/*
 * Shows chat lines for the public, alliance, private and mass mail channels with one shared base
 * class. read() gathers unseen lines from chatMgr into _coming, and a timer moves them one by one
 * into _rows, which builds the widgets and lays the list out anew. Each derived class picks its
 * channel through setChatSoure and supplies say(), which sends the text. Lines the player has sent
 * are tracked in _said until they show up in the log, are refused or the login ends. The
 * translation switch sits in chatMgr, so all these layers share it.
 */
#include "engine/device/Device.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/session.h"
#include "gen/Texts.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"
#include "src/framework/RichText.h"

namespace {

/// What is said in a channel, the newest at the bottom, and a field to join in.
class ChatBasicLayer : public BasicLayer {
protected:
  ChatBasicLayer(const char* layout, size_t longest) {
    initUI(layout);
    // The three sample rows are cloned out of the list before it is emptied; afterwards these
    // copies are the only source for new rows.
    for (auto& [form, name] :
         {std::pair{&_mine, "Panel_msg_self"}, {&_theirs, "Panel_msg_other"}, {&_time, "Panel_time"}})
      *form = ui(list(), name).clone();
    list().inner().removeChildren();
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    field().maxLength = longest;
    field().onReturn = [this] { send(); };
    field().writesOn = !device().phone();  // there its keyboard covers half of the chat
    onRelease("Panel_bottom/Button_sendmsg", [this] { send(); });
    onRelease("Panel_topbar/Button_msg_type", [this] {
      chatMgr->isTranslate = !chatMgr->isTranslate;
      showLanguage();
      eventMgr->sendMessage(REFRESH_CHAT_INFO);
    });
    listen(REFRESH_CHAT_INFO, [this] { read(); });
    // A logged text need only begin with the line that was typed, because MaillAllLayer adds a
    // suffix before sending. An exact match would never find those.
    listen(onSCGetChatLogsResp, [this](const SCGetChatLogsResp& r) {
      for (auto& log : r.vChatLogs)
        if (log.pid == player().pid) _said.arrived([&log](auto& line) { return log.text.starts_with(line); });
    });
    // Acts only when the refused request was a chat message and the layer is not closing.
    listenAsleep(onSCErrorMsg, [this] {
      auto* request = networkManager->refused<CSSendChatReq>();
      if (!request || leaving) return;
      _said.arrived([request](auto& line) { return request->strText.starts_with(line); });
      _said.open(field(), {_chatType, _chatID});  // it is a draft now
    });
    listen(onSCPlayerLoginEndResp, [this] { _said.lost(); });  // the line was broken, and all that was said has come
    listen(REFRESH_CHAT_TRANLATE, [this](const ChatTranslation& t) { translated(t); });
    // At most one line per tick, so 50 waiting lines take about a second to appear.
    every(.02f, [this] { addNext(); });
  }

  virtual bool say(const std::string& text) = 0;  // false: it could not be sent
  // ChatMainLayer ignores its tabs until all waiting lines are placed.
  bool isCanChange() const { return _coming.empty(); }
  void onExit() override {
    chatMgr->leaveChat();
    _said.leave();
  }
  // Lines are dropped only when the channel changes; choosing the same one again keeps them and
  // adds what is new. _rows has to be cleared together with the list's children, since it holds
  // plain pointers to them.
  void setChatSoure(int channel, int player = -1) {
    if (channel != _chatType) {
      _rows.clear(), _coming.clear();
      list().inner().removeChildren();
      list().setInnerSize({});
    }
    _chatType = channel, _chatID = player;
    _said.open(field(), {channel, player});
    read();
  }

private:
  using Key = std::pair<int, int>;  // when it was said, and its id
  // Both widgets belong to the list. time stays null until addTimes gives the row a stamp.
  struct Row {
    ChatLog log;
    Widget* node = nullptr;
    Widget* time = nullptr;
  };

  Scroll& list() { return ui<Scroll>("ScrollView_chat"); }
  Edit& field() { return ui<Edit>("Panel_bottom/TextField_1"); }

  void onEnter() override {
    chatMgr->joinChat();
    _said.open(field(), {_chatType, _chatID});
    showLanguage();
    read();
  }
  void send() {
    auto text = field().text();
    if (!text.empty() && say(text)) _said.sent();
  }

  // Can run any number of times: keys already shown are skipped, and emplace ignores those already
  // waiting.
  void read() {
    for (auto& log :
         _chatType == CHAT_TYPE_USR ? chatMgr->getUsrChatByID(_chatID) : chatMgr->getChatListByType(_chatType))
      if (Key key{log.nCreateTime, log._id}; !_rows.contains(key)) _coming.emplace(key, log);
    ui("Text_nothing").visible = _rows.empty() && _coming.empty();
    list().scrollTo({0, 100});
  }

  /// One after another, the newest first.
  void addNext() {
    if (_coming.empty()) return;
    // The last key has the latest time and, among equal times, the highest id. extract hands over
    // the log without copying it.
    auto next = _coming.extract(std::prev(_coming.end()));
    auto& row = _rows[next.key()];
    row.log = std::move(next.mapped());
    row.node = &place(row.log.pid == player().pid ? *_mine : *_theirs);
    ui<Text>(*row.node, "Text_name").setText(row.log.sender);
    utils::loadPlayerIcon(ui<Image>(*row.node, "Panel_headimg/Image_headicon"), row.log.nIconID);
    // The order matters: the text sets the row's height, addTimes may add a widget, and the layout
    // needs both.
    refeshContent(row);
    addTimes();
    computeCellPos();
  }
  Widget& place(const Widget& form) {
    auto& node = list().inner().add(form.clone());
    node.opacity = 0;
    node.run(fadeIn(.3f));
    return node;
  }

  /// What they wrote is shown as it stands. The bubble follows its words, and the row its bubble.
  void refeshContent(Row& row) {
    auto& bubble = ui(*row.node, "Panel_bubble");
    auto& text = ui<RichText>(bubble, "Text_msg");
    bool translate = chatMgr->isTranslate;
    // The message is passed as an argument and not as the format, so a percent sign in it is not
    // taken for a placeholder. A line without a translation falls back to its original text.
    text.setString(translate ? getText("chatTextColor") : "%s",
                   {translate && !row.log.textTranslated.empty() ? row.log.textTranslated : row.log.text});
    text.adapterRenderSize();
    Vec2 size = text.size + Vec2{40, 20};
    // Adds only the difference to the bubble's present height, so it must come before the bubble
    // is resized. A row of 80 with a bubble of 50 that needs 90 becomes 120; a second pass adds 90
    // - 90 = 0.
    row.node->resize({row.node->size.x, row.node->size.y + size.y - bubble.size.y});
    bubble.resize(size);
    text.pos = size * .5f;
  }

  /// The newest row tells its time, and every one that was said a minute after the one before.
  void addTimes() {
    constexpr int apart = 60;  // seconds
    // Starts at the second row, which is valid because addNext has just inserted one. The oldest
    // row shown gets its stamp only after an older one appears above it.
    for (auto row = std::next(_rows.begin()); row != _rows.end(); ++row) {
      auto& [key, line] = *row;
      int before = std::prev(row)->first.first;
      // Lines still waiting count as neighbours too. With 100 and 300 shown and 290 waiting, the
      // gap before 300 is 10 seconds and not 200, so no stamp is added that the arriving line
      // would make needless.
      if (auto coming = _coming.lower_bound(key); coming != _coming.begin())
        before = std::max(before, std::prev(coming)->first.first);
      // A gap of 60 gets no stamp, one of 61 does. A stamp once placed stays, even when its row is
      // no longer the newest.
      if (line.time || (std::next(row) != _rows.end() && int64_t(key.first) - before <= apart)) continue;
      line.time = &place(*_time);
      utils::doLabelTime(ui<Text>(*line.time, "Text_Date"), ui<Text>(*line.time, "Text_Time"), key.first);
    }
  }

  void computeCellPos() {
    // Stacks upwards from the bottom, newest first, with each stamp above its line. Positions are
    // centres: a first row 60 high sits at 10 + 30 = 40, and the next starts from 70.
    constexpr float gap = 10;
    float y = 0;
    auto stack = [&](Widget* node) {
      if (!node) return;
      node->pos = {list().size.x / 2, y + gap + node->size.y / 2};
      y += gap + node->size.y;
    };
    for (auto row = _rows.rbegin(); row != _rows.rend(); ++row) stack(row->second.node), stack(row->second.time);
    list().setInnerSize({list().size.x, y});
    list().scrollTo({0, 100});
  }

  // A translation may arrive while its line still waits, so both maps are searched. It is stored
  // even with translation switched off, ready for when it is turned on.
  void translated(const ChatTranslation& translation) {
    for (auto& [key, log] : _coming)
      if (key.second == translation.id) log.textTranslated = translation.text;
    for (auto& [key, row] : _rows)
      if (key.second == translation.id) {
        row.log.textTranslated = translation.text;
        if (!chatMgr->isTranslate) return;
        refeshContent(row);
        return computeCellPos();
      }
  }
  void showLanguage() {
    ui<Button>("Panel_topbar/Button_msg_type").setFrame(chatMgr->isTranslate ? "chat_an08a.png" : "chat_an08b.png");
    // Switching the language changes the length of the texts, so every bubble is measured again
    // before the rows are placed.
    for (auto& [key, row] : _rows) refeshContent(row);
    computeCellPos();
  }

  std::shared_ptr<Widget> _mine, _theirs, _time;  // what rows are copied from
  utils::Lines _said;
  int _chatType = 0, _chatID = -1;
  std::map<Key, Row> _rows;
  std::map<Key, ChatLog> _coming;  // not shown yet
};

}  // namespace

/// What everybody says, and what the alliance says.
class ChatMainLayer : public ChatBasicLayer {
public:
  ChatMainLayer() : ChatBasicLayer("res/ui/Layer/chat_main.xml", 500) {
    for (auto& [tab, channel] : tabs)
      onRelease(tab, [this, channel] {
        if (isCanChange()) choose(channel);
      });
    // Without an alliance the remembered channel is ignored, as the alliance tab would lead away
    // to the search.
    choose(playerDataMgr->isHaveUnion() ? chatMgr->_curChatType : CHAT_TYPE_WORLD);
  }

private:
  static constexpr std::pair<const char*, int> tabs[] = {{"Button_zonechannel", CHAT_TYPE_WORLD},
                                                         {"Button_alliancechannel", CHAT_TYPE_UNION}};
  void choose(int channel) {
    // Returns before the channel is remembered, so _curChatType keeps its former value.
    if (channel == CHAT_TYPE_UNION && !playerDataMgr->isHaveUnion()) {
      utils::clearViews();
      return utils::createView1<SearchUnionLayer>();
    }
    chatMgr->_curChatType = channel;
    for (auto& [tab, of] : tabs) ui<Button>(tab).setFrame(channel == of ? "shop_button01.png" : "shop_button02.png");
    setChatSoure(channel);
    eventMgr->sendMessage(REFRESH_CHAT_INFO);  // the lines on the base and the map follow
  }
  bool say(const std::string& text) override { return chatMgr->sendChat(chatMgr->_curChatType, -1, text); }
};
OPENS(ChatMainLayer);

/// A private conversation.
class ChatUserLayer : public ChatBasicLayer {
public:
  ChatUserLayer(int player, const std::string& title)
      : ChatBasicLayer("res/ui/Layer/alliance_mailall.xml", 500), _player(player) {
    // An empty title leaves the one from the layout.
    if (!title.empty()) ui<Text>("Panel_topbar/Text_title").setText(title);
    setChatSoure(CHAT_TYPE_USR, player);
  }

private:
  bool say(const std::string& text) override { return chatMgr->sendChat(CHAT_TYPE_USR, _player, text); }
  const int _player;
};
OPENS(ChatUserLayer);

/// Mail to all members of the alliance.
class MaillAllLayer : public ChatBasicLayer {
public:
  // The limit of 120 applies to the typed text; the suffix is added later and does not count.
  explicit MaillAllLayer(const std::string& alliance) : ChatBasicLayer("res/ui/Layer/alliance_mailall.xml", 120) {
    ui<Text>("Panel_topbar/Text_title").setText(alliance);
    for (auto* part : {"Button_msg_type", "Image_msg_type"}) ui(ui("Panel_topbar"), part).visible = false;
    setChatSoure(SEND_EMIAL_TYPE_MASS);
  }

private:
  bool say(const std::string& text) override {
    return chatMgr->sendChat(SEND_EMIAL_TYPE_MASS, -1, text + "\n (To All)");
  }
};
OPENS(MaillAllLayer);
