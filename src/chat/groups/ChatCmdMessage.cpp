/*
 * Turns group commands and lists of groups into JSON text and back. The readers expect text of any
 * shape: parsing doesn't throw, missing numbers become 0, and what doesn't fit is skipped or ends
 * in an empty result. There are three forms: a command with a whole channel in it, an array of
 * objects with members and manager, and a flat array of ids and names.
 */
#include "chat/groups/ChatCmdMessage.hpp"

#include "base/numbers.hpp"
#include "base/utf.hpp"
#include "engine/data/json.hpp"

namespace kx {
namespace {

using engine::FindJson;
using engine::Json;

constexpr size_t LONGEST_COMMAND = 4096, LONGEST_GROUP_NAME = 32;

/// No value of any kind when the text is no JSON.
Json ReadLeniently(std::string_view text) { return Json::parse(text, nullptr, false); }

// Can't tell a missing number from a real 0.
int64_t NumberIn(const Json& object, std::string_view key) { return FindJson<int64_t>(object, key).value_or(0); }

std::vector<int64_t> MembersIn(const Json& object) {
  std::vector<int64_t> members;
  if (!object.contains("members") || !object["members"].is_array()) return members;
  for (const Json& member : object["members"]) {
    // Skips entries that aren't integers and keeps the others in their order.
    if (member.is_number_integer()) members.push_back(member.get<int64_t>());
  }
  return members;
}

}  // namespace

std::string ChatCmdMessage::ToJson() const {
  // Writes the whole bean, though FromJson doesn't read chanelType, unReadNum and isLoadHistory
  // back.
  const Json group = {{"channelId", info.channelId},   {"channelName", info.channelName},
                      {"chanelType", info.chanelType}, {"orderId", info.orderId},
                      {"members", info.members},       {"unReadNum", info.unReadNum},
                      {"manageID", info.manageID},     {"isLoadHistory", info.isLoadHistory}};
  return engine::WriteJson({{"type", type}, {"channelType", channelType}, {"info", group}});
}

std::optional<ChatCmdMessage> ChatCmdMessage::FromJson(std::string_view text) {
  // Counts bytes, and comes before parsing so that an overlong text costs no work.
  if (text.size() > LONGEST_COMMAND) return {};
  const Json json = ReadLeniently(text);
  if (!json.contains("info")) return {};
  const Json& group = json["info"];
  // A command may only speak of group channels; an id of the lobby or an alliance gives no command
  // at all.
  if (!IsGroupId(NumberIn(group, "channelId"))) return {};
  const std::string name = FindJson<std::string>(group, "channelName").value_or("");
  // The channel is always a small group, whatever kind the text gives. The unread count and the
  // history mark keep their defaults, since they describe the state at the sender.
  return ChatCmdMessage{static_cast<ChatCmdType>(NumberIn(json, "type")),
                        static_cast<ChatChannel>(NumberIn(json, "channelType")),
                        {.channelId = NumberIn(group, "channelId"),
                         .channelName = base::CutUnits(name, 0, LONGEST_GROUP_NAME),
                         .chanelType = ChatChannel::CHAT_CHANNEL_SMALL_GROUP,
                         .orderId = NumberIn(group, "orderId"),
                         .members = MembersIn(group),
                         .manageID = NumberIn(group, "manageID")}};
}

std::string LocalChatData::ToJson(const std::vector<LocalChatData>& groups) {
  Json json = Json::array();
  for (const LocalChatData& group : groups) {
    json.push_back({{"channelId", group.channelId}, {"members", group.members}, {"managerId", group.managerId}});
  }
  return engine::WriteJson(json);
}

std::vector<LocalChatData> LocalChatData::FromJson(std::string_view text) {
  std::vector<LocalChatData> groups;
  const Json json = ReadLeniently(text);
  // Text that isn't JSON ends here as well, because the value it leaves is no array.
  if (!json.is_array()) return groups;
  for (const Json& group : json) {
    // Ids aren't checked against the range of groups here, and one that is missing comes out as 0.
    groups.push_back({NumberIn(group, "channelId"), MembersIn(group), NumberIn(group, "managerId")});
  }
  return groups;
}

std::string WriteChannelList(const std::vector<ChannelInfoBean>& groups) {
  // Id and name alternate without any nesting, both as strings, so two groups make four entries.
  // GetChannelListByString relies on this order.
  Json json = Json::array();
  for (const ChannelInfoBean& group : groups) {
    json.push_back(std::to_string(group.channelId));
    json.push_back(group.channelName);
  }
  return engine::WriteJson(json);
}

std::vector<ChannelInfoBean> GetChannelListByString(std::string_view data) {
  std::vector<ChannelInfoBean> groups;
  const Json json = ReadLeniently(data);
  // Steps by pairs. The test of i + 1 leaves out a last id without a name: of five entries the
  // first four are read.
  for (size_t i = 0; json.is_array() && i + 1 < json.size(); i += 2) {
    const auto id = json[i].is_string() ? base::TryParse<int64_t>(json[i].get<std::string>()) : std::nullopt;
    // After a broken pair it is unclear which entries are ids, so reading stops and the groups
    // before it are kept.
    if (!id || !json[i + 1].is_string()) break;
    // A readable id outside the range of groups only loses its own pair; the next ones are still
    // read.
    if (IsGroupId(*id)) groups.push_back({*id, json[i + 1].get<std::string>(), ChatChannel::CHAT_CHANNEL_SMALL_GROUP});
  }
  return groups;
}

}  // namespace kx
