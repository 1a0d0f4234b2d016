#pragma once
#include "src/framework/ScreenStack.h"

struct itemData;

enum class NoticeKind;  // util/Toast.h
SCREEN(NoticeLayer, std::string /*icon*/, std::string /*text*/, Vec2 /*offset from the middle*/, NoticeKind,
       bool /*dims*/);
SCREEN(NoticeLayerShip, Vec2 /*offset*/, int /*slot*/);
SCREEN(MessageBoxView, std::string /*text*/, Callback<> /*ok*/, std::optional<Color>,
       std::optional<Vec2> /*size of the text*/);
SCREEN(CommonConfirmView, std::string /*text*/, Callback<> /*confirmed*/, std::string /*label*/);
SCREEN(DailyRewardInfoLayer, std::string /*text*/, bool /*grows and shrinks*/);
SCREEN(ServerErrorView, std::string /*text*/);
enum class Locked { merchant, comingSoon };
SCREEN(MerchantLock, Locked);
SCREEN(UpdateNoticeLayer, Callback<> /*download*/);
SCREEN(TranBlockLayer, std::function<bool()> /*is the wait over?*/);
SCREEN(AwardView, int /*experience gained*/, int /*now*/, int /*needed*/, int /*level*/, int /*power gained*/);
SCREEN(TaskResult, std::vector<itemData>);
SCREEN(ItemAnimationView, Vec2 /*from*/, int /*item*/, int /*count*/);
SCREEN(RewardBoxLayer, std::vector<itemData>, std::optional<Callback<>> /*claim*/,
       std::function<bool()> /*claimable?*/);
SCREEN(GetRewardAnimationLayer, std::shared_ptr<Node> /*the item's picture*/, Vec2 /*from*/);
