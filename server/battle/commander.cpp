#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"

namespace server {

using kx::client::protocol::SynCityList;
using kx::ls::protocol::login::CityInfo;
using kx::ls::protocol::login::SynRoleInfo;

static SynRoleInfo::Data Describe(const Commander& commander) {
  const Role& role = commander.role;
  SynRoleInfo::Data info{.roleId = role.id, .roleName = role.name, .level = 1, .maxXp = 100};
  info.capitalId = commander.capital;
  info.money = commander.money;
  info.diamond = role.gem;
  info.crystal = role.crystal;
  info.haveTers = commander.capital != 0;
  info.vip = role.vip;
  info.campId = commander.camp;
  info.maxArmyNum = 100;
  info.maxLeaderPower = 10;
  CityInfo* city = nullptr;
  for (const auto& [id, unit] : commander.battle.units) {
    if (id.owner != role.id || unit->IsBeaten()) continue;
    if (id.instance == commander.capital) {
      info.capitalName = unit->seen.name;
      city = &info.cities.Add({.id = id, .type = unit->kind.id, .name = unit->seen.name, .level = unit->seen.level});
    } else if (unit->IsBuilding()) {
      if (city) city->affiliatedBuilds.Add(id.instance);
    } else {
      ++info.curArmyNum;
    }
  }
  return info;
}

static SynCityList::Data ListCities(const Commander& commander) {
  SynCityList::Data list{.roleId = commander.role.id};
  if (const Unit* city = commander.battle.Find({commander.role.id, commander.capital}); city && !city->IsBeaten()) {
    list.cities.Add({.id = city->Id(), .type = city->kind.id, .pos = city->seen.curpos, .name = city->seen.name});
  }
  return list;
}

void Commander::TellOwnState() const {
  Send<SynRoleInfo>(Describe(*this));
  Send<SynCityList>(ListCities(*this));
}

void Commander::Leave() {
  if (link) {
    link->commander = nullptr;
    link->isOver = true;
  }
  link = nullptr;
  isOnMap = false;
  _inView.Clear();
}

bool Commander::CanSee(const Vector2D& place) const {
  const Vector2D &from = view.bottomLeft, &size = view.viewSize;
  return place.x >= from.x && place.y >= from.y && place.x <= from.x + size.x && place.y <= from.y + size.y;
}

void Commander::LookAround(kxio::List<EnterAttr>& entered, kxio::List<MapObjId>& left) {
  for (const auto& [id, unit] : battle.units) {
    const bool isSeen = _inView.Contains(id), canSee = CanSee(unit->seen.curpos);
    if (canSee && !isSeen) {
      entered.Add(unit->seen);
      _inView.Add(id);
    } else if (isSeen && !canSee) {
      left.Add(id);
      _inView.Remove(id);
    }
  }
}

void Commander::Watch(const Unit& unit) {
  if (!isOnMap) return;
  const bool isSeen = _inView.Contains(unit.Id()), canSee = CanSee(unit.seen.curpos);
  if (canSee && !isSeen) {
    _inView.Add(unit.Id());
    Send<kx::client::protocol::MoveToEnter>({.enterList = {unit.seen}});
  } else if (isSeen && !canSee) {
    _inView.Remove(unit.Id());
    Send<kx::client::protocol::MoveToLeave>({.leaveList = {unit.Id()}});
  }
}

}  // namespace server
