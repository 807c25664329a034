#pragma once

#include "protocol/ls/globallist.hpp"
#include "server/battle/commander.hpp"

/// What comes into an alliance's cities and goes out of them. Members read it beside each city in home affairs, and in
/// the alliance's log. Nothing is noted of what concerns single commanders alone.
namespace server {

/// The numbers of the texts "Country_ResourcesLogTemplete_{0}".
enum class GangExpense : int32_t { Building = 701, Upgrade = 702, Weapons = 704 };

/// `building` is one whose city has paid.
void NoteGangExpense(const Commander& spender, const Unit& building, GangExpense expense, const Amounts& price);
/// Goods have reached a city. The sender may be null.
void NoteGangConvoy(const Commander* sender, const Unit& from, const Unit& to, const Amounts& goods);

/// Of his alliance, the newest first.
kxio::List<kx::ls::protocol::globallist::GangLogInfo> GangAccountsOf(const Commander& commander);
/// As these entries name it. Clients show the name alone, and find a city and its entries by all of it.
kxio::Text NameInAccounts(const Unit& centre);
/// Its entries follow it to its new name.
void RenameInAccounts(const Unit& centre, const kxio::Text& formerName);

}  // namespace server
