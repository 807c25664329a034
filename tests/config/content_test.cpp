/*
 * Tests how table files are read, then checks the game's real tables and texts against each other.
 * The first tests write small files to a temporary folder and look at the rows or faults that come
 * out. The others share two stores, Rows and Texts, which are loaded once on first use and then
 * only read. Most of them walk these rows to see that texts, icons and ids named in one table
 * exist where they should, and report the place of a fault. Paths are relative, so the tests must
 * run where the assets folder is.
 */
#include "config/content.hpp"

#include <fstream>
#include <map>
#include <regex>
#include <set>

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include "base/text.hpp"
#include "base/translations.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/random_price.hpp"
#include "config/store.hpp"
#include "net/json.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace kx {
namespace {

using Json = nlohmann::ordered_json;
using base::Split;

class ReadTablesTest : public testing::Test {
 protected:
  // The stream lasts only for this statement, so the file is closed and complete before Read opens
  // it. Writing a table again replaces its file.
  void Write(const std::string& table, const std::string& rows) { std::ofstream(_folder / (table + ".json")) << rows; }
  // Reads the whole folder into a new set on each call, so nothing stays from an earlier Read.
  // What ReadTables throws passes through to the test, which FaultsAreToldWithFileRowAndField
  // needs.
  Json Read(const std::string& table) {
    ConfigSets sets;
    ReadTables(_folder, sets);
    return Json::parse(ToJson(sets._mapTable.At(table).GetType(), sets._mapTable.At(table).Get()));
  }

 private:
  const engine::TempFolder _temporary;
  // Refers into _temporary, which therefore has to be declared before it.
  const std::filesystem::path& _folder = _temporary.path;
};

// The group stands for 2 battlefields times 2 levels, so four rows, with the battlefields changing
// fastest. A row's own field wins over the group's: level 2 has a moneyRate of 6, not 5. A field
// given nowhere, like the first row's level, is 0. The comment inside the JSON must be accepted
// too.
TEST_F(ReadTablesTest, GroupsGiveTheirFieldsToAllRows) {
  Write("tcity_product_rate", R"([
    {"battlefieldId": 1, "buildingId": 7, "moneyRate": 2},
    // two battlefields, two levels
    {"battlefieldId": [2, 3], "moneyRate": 5, "rows": [
      {"buildingId": 8, "rows": [{"level": 1}, {"level": 2, "moneyRate": 6}]}
    ]}
  ])");
  std::vector<std::string> rows;
  for (const Json& row : Read("tcity_product_rate")) {
    std::string text;
    for (const char* field : {"battlefieldId", "buildingId", "level", "moneyRate"}) text += row[field].dump() + " ";
    rows.push_back(text);
  }
  EXPECT_THAT(rows, testing::ElementsAre("1 7 0 2 ", "2 8 1 5 ", "3 8 1 5 ", "2 8 2 6 ", "3 8 2 6 "));
}

// An object with a text key and a list of values becomes one string: "@@" and then JSON with the
// key as mainKey. EveryTextIsThere takes such strings apart again.
TEST_F(ReadTablesTest, TextsTakeValues) {
  Write("tclient_config", R"([{"enumName": "a", "value": {"##KEY": [5, "+1"]}}])");
  EXPECT_EQ(Read("tclient_config")[0]["value"], R"(@@{"mainKey":"##KEY","parameters":[5,"+1"]})");
}

// Unit 5 is only in weaponinfo and still gets a row in tcombat_weapon_info. Unit 6 is in both
// files, and its row joins the name from one with the strength from the other.
TEST_F(ReadTablesTest, UnitsStandInBothTables) {
  Write("weaponinfo", R"({"weapons": [{"id": 5, "name": "a", "serviceType": 3}, {"id": 6, "name": "b"}]})");
  Write("tcombat_weapon_info", R"([{"id": 6, "armyStrength": 9}])");
  const Json units = Read("tcombat_weapon_info");
  ASSERT_EQ(units.size(), 2u);
  EXPECT_EQ(units[0]["name"], "a");
  EXPECT_EQ(units[1]["name"], "b");
  EXPECT_EQ(units[1]["armyStrength"], 9);
}

// A wrong type, a repeated key and broken JSON all have to arrive as std::invalid_argument.
// Another exception type would leave the loop and fail the test before the remaining cases are
// tried.
TEST_F(ReadTablesTest, FaultsAreToldWithFileRowAndField) {
  const std::pair<const char*, const char*> cases[] = {
      {R"([{"id": 7, "price": "5"}])", R"(tgoods.json: [0].price: is no whole number in {"id":7,"price":"5"})"},
      {R"([{"id": 7}, {"id": 7}])", "tgoods.json: a row's key is there already: 7"},
      {R"([{"id": 7)", "parse error at line 1"},
  };
  for (const auto& [rows, fault] : cases) {
    Write("tgoods", rows);
    try {
      Read("tgoods");
      ADD_FAILURE() << rows;
    } catch (const std::invalid_argument& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(fault));
    }
  }
}

// From here on: what people write in assets/tables and assets/texts. Every fault is told with table, row and field.

/// The rows of all tables by table, or by table and map where it has maps: "tgoods", "weaponinfo.weapons".
const std::map<std::string, std::vector<Json>>& Rows() {
  // Runs once, at the first call, and the result is kept for all later tests. If ReadTables
  // throws, nothing is kept and the next caller tries again.
  static const auto all = [] {
    ConfigSets sets;
    ReadTables("assets/tables", sets);
    std::map<std::string, std::vector<Json>> rows;
    for (auto& [name, table] : sets._mapTable) {
      const Json json = Json::parse(ToJson(table.GetType(), table.Get()));
      // A table that is a plain list keeps its own name. One that is an object gives a list for
      // each of its members, hence names such as "drops.drops".
      if (json.is_array()) rows[name] = json;
      if (!json.is_object()) continue;
      for (const auto& [member, map] : json.items()) {
        std::vector<Json>& values = rows[name + "." + member];
        // A map may be written as a list of [key, value] pairs, of which only the value at 1 is a
        // row, or as an object, where iterating gives the values themselves.
        for (const Json& value : map) values.push_back(map.is_array() ? value.at(1) : value);
      }
    }
    return rows;
  }();
  return all;
}

// Only the first 60 bytes of the row are shown, enough to find it as its first fields come first.
std::string Place(const std::string& table, const Json& row, const std::string& field) {
  return table + ", " + row.dump().substr(0, 60) + "…, " + field;
}

/// Calls `check(table, row, field, value)` for every field of every row.
template <class Check>
void ForEachField(Check check) {
  for (const auto& [table, rows] : Rows()) {
    for (const Json& row : rows) {
      // Some maps hold plain values instead of rows with fields. They are passed over here, so a
      // test that cares about them must go through Rows itself, as EveryTextIsThere does for the
      // duties.
      if (!row.is_object()) continue;
      for (const auto& [field, value] : row.items()) check(table, row, field, value);
    }
  }
}

/// All texts by key.
const std::map<std::string, base::Translation>& Texts() {
  static const auto all = [] {
    std::map<std::string, base::Translation> texts;
    for (const auto& entry : std::filesystem::directory_iterator("assets/texts")) {
      std::ifstream file(entry.path());
      const std::string text(std::istreambuf_iterator<char>(file), {});
      // Faults are noted without stopping, so one run tells them all. They count against whichever
      // test calls Texts first, since the files are read only then.
      const auto onFault = [&](int line, const std::string& fault) {
        ADD_FAILURE() << entry.path() << ", line " << line << ": " << fault;
      };
      for (const base::Translation& translation : base::ReadTranslations(text, onFault)) {
        // One map takes the texts of all files, so a key repeated in another file is found as
        // well. The first text stays, and the fault names the line of the second.
        const bool isNew = texts.emplace(translation.key, translation).second;
        if (!isNew) onFault(translation.line, translation.key + " is there already");
      }
    }
    return texts;
  }();
  return all;
}

TEST(Content, EveryTableHasRows) {
  for (const auto& [table, rows] : Rows()) EXPECT_FALSE(rows.empty()) << table;
  // At least 102 and not exactly, because a table with several maps counts once for each.
  EXPECT_GE(Rows().size(), 102u);
}

TEST(Content, EveryTextIsThere) {
  const auto check = [](const std::string& key, const std::string& place) {
    // Tables write a key with a two-character "##" in front, which Texts leaves out: "##KEY" is
    // looked up as "KEY".
    EXPECT_TRUE(Texts().contains(key.substr(2))) << place << ": there is no text " << key;
  };
  ForEachField([&](const std::string& table, const Json& row, const std::string& field, const Json& value) {
    if (!value.is_string()) return;
    const std::string text = value;
    if (text.starts_with("##")) check(text, Place(table, row, field));
    // Behind "@@" stands JSON whose mainKey is again a key with "##", so it goes through the same
    // check. The parameters are not looked at.
    if (text.starts_with("@@")) check(Json::parse(text.substr(2)).at("mainKey"), Place(table, row, field));
  });
  // The duties are themselves keys and not rows with fields, so ForEachField has skipped them.
  for (const Json& duty : Rows().at("tgangduty.duties")) check(duty, "tgangduty");
}

/// Both languages, with the same places for values and the same parts.
TEST(Content, TextsAreTranslatedAlike) {
  for (const auto& [key, translation] : Texts()) {
    const auto shapeIn = [&](const char* language) {
      const std::string* text = translation.texts.Find(language);
      if (!text) return std::string("missing");
      // A multiset, because languages may order the places differently but must have equally many:
      // "{0} of {1}" gives {0} and {1}, just as "{1}: {0}" does. The separators "|" and "#" are
      // counted in the same way.
      std::multiset<std::string> shape;
      for (size_t i = 0; i < text->size(); ++i) {
        const char letter = (*text)[i];
        if (letter == '{') shape.insert(text->substr(i, text->find('}', i) + 1 - i));
        if (letter == '|' || letter == '#') shape.insert({letter});
      }
      return testing::PrintToString(shape);
    };
    EXPECT_EQ(shapeIn("en"), shapeIn("tc")) << key;
  }
}

/// What a text has in quotes is to be pressed: players look for just these words.
TEST(Content, ButtonsAreNamedAsTheyAreLabelled) {
  // One English label can have several Chinese ones, so all pairs are kept and any of them will
  // do.
  std::multimap<std::string, std::string> labels;  // in English, and in Chinese
  for (const auto& [key, text] : Texts()) labels.emplace(text.In("en"), text.In("tc"));
  // The optional "=" is captured rather than left out of the match. A link's quotes are thus used
  // up as a pair, and its closing quote cannot be taken for the start of a name.
  const std::regex quoted(R"re((=?)"([^"]*)")re");  // behind "=" stands a link's
  for (const auto& [key, translation] : Texts()) {
    if (key.ends_with("_STORY")) continue;
    const std::string text = translation.In("en"), other = translation.In("tc");
    for (std::sregex_iterator match(text.begin(), text.end(), quoted), end; match != end; ++match) {
      const std::string name = (*match)[2];
      // A name with a "{" gets its value only when shown, so it cannot be found among the labels.
      if ((*match)[1].length() > 0 || name.find('{') != name.npos) continue;
      const auto [first, last] = labels.equal_range(name);
      const auto isNamed = [&](const auto& label) { return other.find("「" + label.second + "」") != other.npos; };
      // With no label of that name the range is empty and any_of is false, so a button that was
      // renamed or removed fails here too.
      EXPECT_TRUE(std::any_of(first, last, isNamed)) << key << ": " << name;
    }
  }
}

TEST(Content, EveryIconIsThere) {
  // The style files are joined into one string and searched as plain text below. A sprite is found
  // only if name is its first attribute, one space behind the tag.
  std::string style;  // portraits, badges and insignia
  for (const auto& file : std::filesystem::directory_iterator("assets/style")) {
    std::ifstream stream(file.path());
    if (file.path().extension() == ".xml") style.append(std::istreambuf_iterator<char>(stream), {});
  }
  const std::set<std::string> fields = {"icon", "iconState1", "iconState2"};
  ForEachField([&](const std::string& table, const Json& row, const std::string& field, const Json& value) {
    // In these two tables a field with an ordinary name holds the icon.
    const bool isName = table == "tlobby_role_head" && field == "name";
    const bool isBadge = table == "tlobby_gang_badge_enum" && field == "enumName";
    if (!fields.contains(field) && !isName && !isBadge) return;
    const std::string icon = value;
    if (icon.empty() || icon == "0" || icon.starts_with("campaign-")) return;  // the packer draws those
    // One of the four places is enough.
    const bool isDrawn = std::filesystem::exists("assets/icons/" + icon + ".svg") ||
                         std::filesystem::exists("assets/icons/icon_weapon/" + icon + "_b.png") ||
                         std::filesystem::exists("assets/icons/icon_policy/" + icon + ".svg") ||
                         style.find("<Sprite name=\"" + icon + "\"") != style.npos;
    EXPECT_TRUE(isDrawn) << Place(table, row, field) << ": there is no icon " << icon;
  });
}

/// The ids in a value: a number, or a text of entries that begin with one, such as "13,100|24,20".
std::vector<int> IdsIn(const Json& value, const char* entries, const char* parts) {
  // A 0 means that nothing is named, as a number or as the text "0". Inside an array it is not
  // left out and must exist like any other id.
  if (value.is_number()) return value == 0 ? std::vector<int>() : std::vector<int>{value};
  std::vector<int> ids;
  if (value.is_array()) {
    for (const Json& id : value) ids.push_back(id);
  } else if (const std::string text = value; text != "0") {
    for (const std::string& entry : base::SplitFilled(text, entries)) {
      // Only the part before the first separator is the id: "13,100|24,20" with "|" and "," gives
      // 13 and 24. What is no number becomes -1, so that the lookup fails and the place is
      // reported instead of the entry being dropped.
      const auto id = base::TryParse<int32_t>(Split(entry, parts)[0]);
      ids.push_back(id.value_or(-1));
    }
  }
  return ids;
}

// Collects a table's ids at the first question and keeps them, as the same tables are asked for
// thousands of rows.
bool Has(const std::string& table, int id) {
  static std::map<std::string, std::set<int>> ids;
  std::set<int>& known = ids[table];
  if (known.empty()) {
    // The id is whatever field comes first in the row. This needs the ordered JSON type, which
    // keeps fields as written; the usual one sorts them by name, and front would give another
    // field.
    for (const Json& row : Rows().at(table)) known.insert(row.front().get<int>());
  }
  return known.contains(id);
}

// Says that the ids in some fields of one table must exist in another. EveryIdIsThere works
// through the list, with the separators telling IdsIn how to take a text apart.
struct Reference {
  const char* from;
  std::vector<const char*> fields;
  const char* to;
  const char* entries = "|;#";  ///< part the entries of a list
  const char* parts = ",";      ///< part an entry, which begins with an id
};

// Names as Rows makes them: the table alone, or table and map with a dot between. A wrong one
// makes Rows().at throw.
const char* const GOODS = "tgoods";
const char* const UNITS = "weaponinfo.weapons";
const char* const BATTLES = "tbattlefield_legacy.battlefieldMap";
const char* const KINDS = "tcombatarmytype.armyTypeMap";
const char* const COMMANDS = "tcommand_type";
const char* const POLICIES = "tpolicy";
const char* const DROPS = "drops.drops";

// A field listed with two targets must be found in both, as tweapon_product_cost's goodsId is in
// units and goods. Two tables that name each other, as tlobby_tech_info and tlobby_tech_cost do by
// weaponId, must have the same ids. Where the separators differ from the usual, they are given: a
// policy's cost such as "24|100,25|5" is parted by "," and then "|", for ids 24 and 25.
const Reference REFERENCES[] = {
    {UNITS, {"armyType"}, KINDS},
    {KINDS, {"armyGroup"}, "tcombat_army_group"},
    {KINDS, {"defenceType"}, "tcombat_defence_type"},
    {KINDS, {"cmdNormal", "cmdExecuting1", "cmdState1", "cmdExecuting2", "cmdState2"}, COMMANDS},
    {"taudio_effect_cmd", {"id"}, KINDS},
    {"tcombat_weapon_skin", {"weaponId"}, UNITS},
    {"tcomponent_enhance", {"comptId"}, GOODS},
    {"trecommend_troops", {"buildingId"}, UNITS},
    {"trecommend_troops", {"recommendtroops"}, UNITS, "#", "|"},

    {"tbuilding_cost", {"buildingId"}, UNITS},
    {"tbuilding_cost", {"resIdKey1", "resIdKey2", "resIdKey3", "resIdKey4", "resIdKey5", "rebuildResCost"}, GOODS},
    {"tbuilding_cost", {"dropId"}, DROPS},
    {"tcity_product_rate", {"buildingId"}, UNITS},
    {"tarmy_product_cost", {"weaponId"}, UNITS},
    {"tarmy_product_cost", {"goodsId"}, GOODS},
    {"tweapon_product_cost", {"goodsId"}, UNITS},
    {"tweapon_product_cost", {"goodsId", "resId1", "resId2", "resId3", "resId4", "resId5"}, GOODS},
    {"tweapon_lock_cost", {"goodsId", "resId1", "resId2", "resId3"}, GOODS},
    {"tsupply_product", {"supplyId", "resId1", "resId2"}, GOODS},
    {"tkill_rewards", {"weaponId"}, UNITS},
    {"tkill_rewards", {"dropId"}, DROPS},
    {DROPS, {"dropContent"}, GOODS, "#", "_"},

    {BATTLES, {"armyProduceList", "airProduceList", "navyProduceList"}, UNITS},
    {BATTLES, {"level"}, "tlobby_role_battlescore_level", "|", ","},
    {"tbattlefield", {"initGoodsOfFirstCity"}, GOODS},
    {"tbattlefield_camp_stage_prize", {"rewardGoods"}, GOODS},
    {"tbattlefield_day_reward", {"goods"}, GOODS},
    {"tbattlefield_giftpackage", {"itemId", "goods"}, GOODS},
    {"tbattlefield_giftpackage", {"itemId"}, "tlobby_shop"},
    {"tbattlefield_giftpackage", {"sceneId"}, BATTLES},
    {"tbattlefield_giftpackage_info", {"id"}, "tbattlefield_giftpackage"},
    {"tbattlefield_giftpackage_info", {"prize"}, GOODS},
    {"tbattlefield_giftpackagenew", {"giftId"}, "tbattlefield_giftpackage"},
    {"tbattlefield_cup", {"battleId"}, BATTLES},

    {"tmission", {"rewardId1", "rewardId2", "rewardId3", "rewardId4"}, GOODS},
    {"tmission", {"useGuideId"}, "tguide_config"},
    {"tmission", {"operateGuide"}, "tinput_guide"},
    {"tmission", {"frontId", "nextId"}, "tmission"},
    {"tactivity_info", {"taskId"}, "tactivity_task"},
    {"tactivity_task", {"reward"}, GOODS},

    {POLICIES, {"cost"}, GOODS, ",", "|"},
    {POLICIES, {"buff"}, "tbuff"},
    {"tpolicy_info", {"id"}, POLICIES},
    {"tpolicy_info", {"itemId"}, GOODS},
    {"tlobby_tech_info", {"weaponId"}, "tcombat_weapon_info"},
    {"tlobby_tech_info", {"weaponId"}, "tlobby_tech_cost"},
    {"tlobby_tech_info", {"itemId"}, GOODS},
    {"tlobby_tech_info", {"defenceType"}, "tcombat_defence_type"},
    {"tlobby_tech_cost", {"weaponId"}, "tlobby_tech_info"},
    {"tlobby_tech_cost", {"cost"}, GOODS, ",", "|"},
    {"tech.techInfos", {"secondType"}, "tech.secondTechTypes"},
    {"tech.techInfos", {"preRequisites"}, "tech.techInfos"},
    {"tech.techInfos", {"resId_key1"}, GOODS},
    {"tbuilding_cost", {"techId"}, "tech.techInfos"},
    {"tech.secondTechTypes", {"firstType"}, "tech.firstTechTypes"},
    {"tech.secondTechTypes", {"preSecondType"}, "tech.secondTechTypes"},

    {"tlobby_achievement", {"awardMetalId"}, "tlobby_achievement_metal"},
    {"tlobby_achievement_steps", {"id"}, "tlobby_achievement"},
    {"tlobby_achievement_metal", {"designationId"}, "tarmy_designation"},
    {"tlobby_achievement_head", {"headIds"}, "tlobby_role_head"},

    {"tlobby_shop", {"id", "goodsId"}, GOODS},
    {"tlobby_giftbag", {"goodsIds"}, GOODS},
    {"tdaily_sign", {"goodsId"}, GOODS},
    {"trandomshop_info", {"goodsId"}, GOODS},
    {"trandomshop_storage", {"dropIds"}, "trandomshop_info"},
    {"tvip_level", {"specialGiftBag", "dailyGiftBag"}, GOODS, ",", "|"},
    {"tlobbyrandom.randomMap", {"reward"}, GOODS},
    {"tlobbyrandom.randomMap", {"id"}, BATTLES},
    {"tgang_member_share_goods", {"goodsId"}, GOODS},
    {"tlobby_gang_award_level", {"awardGoodsId"}, GOODS},

    {"tofficer.officerMap", {"born_skills"}, "tofficer_skill.officerSkillMap"},
    {"tofficerequiment.officerEquimentMap", {"id"}, GOODS},
    {"tofficerrank.officerRankMap",
     {"slot_weapon", "slot_dress", "slot_decorate", "slot_medal", "slot_flag", "slot_book"},
     "tofficerequiment.officerEquimentMap"},
    {"tofficer_info_new", {"propertyType"}, "tofficer_property_new", ","},
    {"tofficer_info_new", {"expType"}, "tofficer_level_new"},
    {"tMilitaryTraining", {"goodsid"}, GOODS},

    {"tlobby_gang_techinfo", {"preRequisites"}, "tlobby_gang_techinfo"},
    {"tlobbytechlevel.techLevel", {"policy"}, POLICIES},
    {"tlobbygangbuildlevel.buildLevelMap", {"id"}, "tlobbygangbuild.buildMap"},
    {"tlobby_gang_refit_tech", {"armyGroup"}, "tcombat_army_group"},
    {"tlobby_gang_refit_tech_level", {"armyGroup"}, "tlobby_gang_refit_tech"},
    {"tgangprivilege.privileges", {"firstFunction"}, "tgangfirstfunction.functions"},
};

TEST(Content, EveryIdIsThere) {
  const auto check = [](const std::string& from, const Json& row, const std::string& field, const char* to, int id) {
    EXPECT_TRUE(Has(to, id)) << Place(from, row, field) << ": " << to << " has no " << id;
  };
  for (const Reference& reference : REFERENCES) {
    for (const Json& row : Rows().at(reference.from)) {
      for (const char* field : reference.fields) {
        // A field the row lacks makes at() throw, so a renamed column fails the test rather than
        // going unchecked.
        for (int id : IdsIn(row.at(field), reference.entries, reference.parts)) {
          check(reference.from, row, field, reference.to, id);
        }
      }
    }
  }
  // The same names mean the same in all tables of battles.
  ForEachField([&](const std::string& table, const Json& row, const std::string& field, const Json& value) {
    // A 0 names no battle, and texts are left to REFERENCES, which knows their separators.
    if ((field != "battlefieldId" && field != "battleId") || !value.is_number() || value == 0) return;
    check(table, row, field, BATTLES, value);
  });
  for (const Json& tech : Rows().at("tlobby_gang_techinfo")) {
    // The type decides where the id belongs: goods for 1, policies for the rest.
    check("tlobby_gang_techinfo", tech, "effectId", tech["effectType"] == 1 ? GOODS : POLICIES, tech["effectId"]);
  }
}

/// What the first parameter of a mission's target names.
const char* NamedBy(int target) {
  // The keys are pointers, so the order of the tables is not fixed. The answer is still definite
  // because no number stands in two sets; keep it so when adding one. Target 40 gives tgoods, and
  // a number in none of them gives null.
  static const std::map<const char*, std::set<int>> kinds = {
      {BATTLES, {11, 14, 15}},
      {"tofficer.officerMap", {19}},
      {"tcombat_army_group", {33, 37}},
      {KINDS, {34, 38, 54, 213, 214}},
      {UNITS, {35, 39, 42, 43, 44, 45, 49, 51, 55, 56, 70, 72, 75, 76, 77, 96, 103, 104, 105}},
      {GOODS, {40, 48, 74, 83, 84, 91, 95, 155}},
      {POLICIES, {109}},
      {"tcombat_defence_type", {157}},
  };
  for (const auto& [table, targets] : kinds) {
    if (targets.contains(target)) return table;
  }
  return nullptr;
}

TEST(Content, TargetsNameWhatIsThere) {
  const auto check = [](const std::string& table, const char* kind, const char* parameter) {
    for (const Json& row : Rows().at(table)) {
      const char* to = NamedBy(row.at(kind));
      // Without a table to look in there is nothing to check. The message is built only on
      // failure, and then `to` is not null. A target of 35 with parameter 5 passes if unit 5
      // exists.
      EXPECT_TRUE(!to || Has(to, row.at(parameter))) << Place(table, row, parameter) << ": " << to << " lacks it";
    }
  };
  check("tmission", "tOne", "tOnePOne");
  check("tmission", "tTwo", "tTwoPOne");
  check("tmission", "tThree", "tThreePOne");
  check("tactivity_task", "tTaskLogicId", "tValue1");
}

/// The training ground's missions make one chain, in which each names its neighbours.
TEST(Content, TheTrainingLeadsFromTheFirstMissionToTheLast) {
  // Keyed by the id as text, since frontId and nextId are texts as well and can then be used as
  // keys directly.
  std::map<std::string, Json> missions;
  std::string next, last;
  for (const Json& mission : Rows().at("tmission")) {
    if (!mission["isTutorial"]) continue;
    missions[mission["id"].dump()] = mission;
    // The mission with no predecessor starts the chain. If there were two, only one chain would be
    // walked and the count at the end would fall short.
    if (mission["frontId"] == "") next = mission["id"].dump();
  }
  size_t count = 0;
  for (; !next.empty(); ++count) {
    // Stops at a successor outside the training, and also at a ring: three missions that lead
    // round in a circle end here when count reaches 3.
    ASSERT_TRUE(missions.contains(next) && count < missions.size()) << next;
    // `last` is still empty at the first mission, which matches its empty frontId.
    EXPECT_EQ(missions[next]["frontId"], last);
    last = next;
    next = missions[next]["nextId"];
  }
  // Missions that no other leads to are not counted and show up here. The next line keeps an empty
  // table from passing.
  EXPECT_EQ(count, missions.size());
  EXPECT_GT(count, 0u);
}

/// Rows that are read by their place, or for every value of something.
TEST(Content, NothingIsMissingInBetween) {
  // Row by row the field must go up by one from `first`, so a gap, a repeated number or a wrong
  // order fails: after 1, 2, 4 the third row is expected to be 3.
  const auto levels = [](const std::string& table, const char* field, int first) {
    for (const Json& row : Rows().at(table)) EXPECT_EQ(row.at(field), first++) << Place(table, row, field);
  };
  levels("tvip_level", "level", 0);
  levels("tleader_ship_point_level", "level", 0);
  levels("tcurrency_cost", "id", 1);
  levels("tlobby_gold", "num", 1);
  levels("tdaily_sign", "id", 1);
  EXPECT_EQ(Rows().at("tdaily_sign").size(), 31u);
  for (const Json& battle : Rows().at(BATTLES)) {
    // These tables have the battlefield's id as their first field, which is what Has compares.
    for (const char* table : {"tbattlefield", "tinit_g_config", "trole_level", "tarmy_organization"}) {
      EXPECT_TRUE(Has(table, battle["id"])) << Place(table, battle, "id");
    }
  }
  for (const Json& unit : Rows().at(UNITS)) {
    // Units of kind 17 and of the kinds above 300 need no rows in the tables below.
    if (unit["armyType"] > 300 || unit["armyType"] == 17) continue;
    for (const char* table :
         {GOODS, "tarmy_product_cost", "tweapon_product_cost", "tweapon_lock_cost", "tlobby_tech_info"}) {
      EXPECT_TRUE(Has(table, unit["id"])) << Place(UNITS, unit, "id") << ": not in " << table;
    }
  }
}

/// Around each kind of centre that has the command for it. The tutorial knows only cities.
TEST(Content, WhereBuildingsCanBeOrderedThereAreSomeAndRoomForThem) {
  constexpr int32_t CONSTRUCT = 55, TUTORIAL = 10;
  std::vector<std::string> plots, queues;
  for (const Json& setting : Rows().at("tclient_config")) {
    if (setting["enumName"] == "eNumberOfBuildingPositions") plots.push_back(setting["value"]);
  }
  for (const Json& battle : Rows().at("tinit_g_config")) {
    // The tutorial's setting would fail the check below, which asks for every kind of centre.
    if (battle["battlefieldId"] != TUTORIAL) queues.push_back(battle["eDistrictBuildNum"]);
  }
  std::set<std::string> sites;
  for (const Json& row : Rows().at("tbuilding_cost")) {
    // One building may belong to several centres, listed with commas. The set holds each centre
    // around which at least one building can stand.
    for (const std::string& id : Split(row["centerBuildingIds"].get<std::string>(), ",")) sites.insert(id);
  }
  // A unit can build if its kind has the construct command among its normal ones. The kind is used
  // without a check, so armyType must name a row of KINDS.
  const auto canBuild = [&](const Json& unit) {
    const auto& kinds = Rows().at(KINDS);
    const auto kind = std::ranges::find(kinds, unit["armyType"], [](const Json& row) { return row["id"]; });
    return std::ranges::count(kind->at("cmdNormal"), Json(CONSTRUCT)) > 0;
  };
  for (const Json& centre : Rows().at(UNITS)) {
    if (!canBuild(centre)) continue;
    const std::string id = centre["id"].dump();
    EXPECT_TRUE(sites.contains(id)) << id;
    // Settings list a centre as its id followed by "|", and each setting collected above has to
    // mention this one.
    EXPECT_THAT(plots, testing::Each(testing::HasSubstr(id + "|")));
    EXPECT_THAT(queues, testing::Each(testing::HasSubstr(id + "|")));
  }
}

/// The random store calls its goods bargains. The dearest piece is the last that a player may buy.
TEST(Content, TheRandomStoreIsCheaperThanTheOthers) {
  constexpr int32_t FOR_GOLD = 2;
  ConfigSets sets;
  ReadTables("assets/tables", sets);
  const auto& goods = sets.GetConfig<path::TGoods>();
  // Brings both currencies to diamonds. Were gold worth 0.5, an offer of 10 gold would count as 5;
  // other cost types are taken as diamonds already.
  const auto inDiamonds = [&](int32_t costType, int32_t price) {
    return static_cast<float>(price) * (costType == FOR_GOLD ? goods.Get(Good::GOLD)->diamondprice : 1);
  };
  // The price of one piece outside the random store: the shop's special price if it is above 0,
  // else its original one. Goods the shop does not have are taken at their own diamond price.
  const auto elsewhere = [&](int32_t id) {
    const auto* line = sets.GetConfig<path::TLobbyShop>().Get(id);
    if (!line) return goods.Get(id)->diamondprice;
    return inDiamonds(line->costType, line->specialPrice > 0 ? line->specialPrice : line->originalPrice);
  };
  for (const auto& offer : sets.GetConfig<path::TRandomshopInfo>()) {
    // With a limit of 5, the price is asked for after 4 purchases, which is what the fifth and
    // last one costs.
    const int32_t dearest =
        GetOriginaPrice(offer.originalPrice, offer.limitBuycount - 1, 1, offer.priceSetting.Stored()).newPrice;
    // An offer is a bundle, so it is held against as many single pieces: 10 at 3 diamonds
    // elsewhere must cost less than 30, and exactly 30 fails.
    EXPECT_LT(inDiamonds(offer.costType, dearest), elsewhere(offer.goodsId) * static_cast<float>(offer.goodsCount))
        << offer.goodsId;
  }
}

}  // namespace
}  // namespace kx
