/*
 * Checks the parts of the chat that need neither a window nor a server. Message text is split into
 * faces, goods, places and plain text, and face words get their dots. A ChatLog is filled by hand
 * to see which messages and what span of time it keeps.
 */
#include <gtest/gtest.h>

#include "chat/service/ChatLog.hpp"
#include "chat/text/PanelNewChat_FaceMap.hpp"
#include "chat/text/chat_markup.hpp"

namespace kx {
namespace {

TEST(ChatMarkup, FindsTagsAndLeavesAllElseAsText) {
  const ChatFace smiley{"001-smiley"};
  // Brackets that do not parse stay text: 99999999999 is too large a number, a place takes +120
  // but not -45, and [joy] differs from [Joy] by case.
  const std::pair<const char*, std::vector<ChatSymbol>> cases[] = {
      {"hi [smiley] there", {"hi ", smiley, " there"}},
      {"[s.m.i.l.e.y][smile]", {smiley, "[smile]"}},
      {"[a [Joy][joy]", {"[a ", ChatFace{"017-Joy"}, "[joy]"}},
      {"[m:12][g:5]", {EmbedGood{EmbedGoodType::Medal, 12}, EmbedGood{EmbedGoodType::Good, 5}}},
      {"[pos3,7:+120,45]", {ChatPlace{.battleId = 7, .battleProtoId = 3, .x = 120, .y = 45}}},
      {"[pos3,7:120,-45]", {"[pos3,7:120,-45]"}},
      {"[m:99999999999][][ff0000]red[-][", {"[m:99999999999][][ff0000]red[-]["}},
      {"", {}}};
  for (const auto& [text, symbols] : cases) EXPECT_TRUE(ParseSymbol(text) == symbols) << text;
}

TEST(ChatMarkup, DotsFaceWordsOnlyInTextsWithBrackets) {
  EXPECT_EQ("ok", PanelNewChat_FaceMap::DotFaceWords("ok"));
  EXPECT_EQ("[h.e.a.r.t.s.e.y.e.s] o.k", PanelNewChat_FaceMap::DotFaceWords("[heartseyes] ok"));
}

TEST(ChatLogs, KeepEachMessageOnceAndCutALongTalk) {
  const auto said = [](int64_t who, int64_t time) {
    return std::make_shared<RecvMessageBean>(RecvMessageBean{.fromRoleId = who, .createTime = time});
  };
  ChatLog log;
  EXPECT_TRUE(log.Merge(1, said(7, 1000)));
  EXPECT_FALSE(log.Merge(1, said(7, 1000)));
  EXPECT_TRUE(log.Merge(1, said(8, 1000))) << "another's, of the same millisecond";
  for (int64_t time = 2; time < 300; ++time) log.Merge(1, said(7, time));
  EXPECT_EQ(300u, log.GetCurMessageList(1).size());
  // The two messages at 1000 and the 298 at 2 to 299 make 300. One more cuts the list to 200, and
  // as time 1 is the oldest it is dropped itself, so Merge returns false.
  EXPECT_FALSE(log.Merge(1, said(7, 1)));
  EXPECT_EQ(200u, log.GetCurMessageList(1).size());
  EXPECT_EQ(8, log.GetLatestMsg(1)->fromRoleId);

  const ChatMessages kept = log.GetCurMessageList(1);
  EXPECT_TRUE(ChatLog::CheckHasOwnMsg(kept.front(), kept));
  EXPECT_FALSE(ChatLog::CheckHasOwnMsg(kept.back(), kept));
}

TEST(ChatLogs, KnowTheSpanOfTimeThatWasSeen) {
  ChatLog log;
  // For an unseen channel the maximum reads INT64_MAX, yet time 0 is news, so IsNews cannot rest
  // on a plain comparison with it.
  EXPECT_EQ(INT64_MAX, log.GetMaxMessageTimestamp(1));
  EXPECT_EQ(INT64_MIN, log.GetMinMessageTimestamp(1));
  EXPECT_TRUE(log.IsNews(1, 0));
  for (const int64_t time : {50, 90, 20, 70}) log.UpdateMessageTimestamp(1, time);
  EXPECT_EQ(90, log.GetMaxMessageTimestamp(1));
  EXPECT_EQ(20, log.GetMinMessageTimestamp(1));
  EXPECT_FALSE(log.IsNews(1, 90));
}

}  // namespace
}  // namespace kx
