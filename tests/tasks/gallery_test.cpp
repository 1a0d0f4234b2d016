#include "src/app/data/TaskMgr.h"
#include "tests/Gallery.h"

class TasksGallery : public Gallery {
protected:
  void open(const std::string& name) {
    play(1);
    shot(name);
  }
  Widget& on(const std::string& path) { return dynamic_cast<Widget&>(*findByPath(utils::screens().top()->widget(), path)); }
};

TEST_F(TasksGallery, quests) {
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  std::vector<TaskMgr::Quest> quests;
  std::set<int> types;
  for (auto& row : tables::task_task)
    if (types.insert(row.Type).second || row.id % 40 == 3)
      quests.push_back({.nCurrentTaskId = row.id, .nTaskStatus = row.id % 40 == 3, .nCurrentValue = row.id % 40 == 3 ? row.Y : row.Y / 2, .nEndValue = row.Y,
                        .nTaskType = quests.empty() ? TaskMgr::recommended : TaskMgr::normal});
  networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {quests}});
  utils::pushLayer<TaskLayer>();
  open("quests");
  tap(on("Panel_recommend/FileNode_task"));
  open("quest");
}

TEST_F(TasksGallery, bag) {
  utils::createView1<PackageLayer>();
  open("bag");
  tap(on("ScrollView_item/Panel_row#4/Panel_cell2"));
  open("bag_item");
  tap(on("Panel_lable/Button_shop"));
  tap(on("Panel_shop/Button_res"));
  open("shop");
}
