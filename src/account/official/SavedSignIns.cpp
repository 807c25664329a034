/*
 * Keeps two things on the device: the last sign-in, for doing it again automatically, and short
 * lists of names for phones and mail addresses. Each list is a single encrypted string, which Get
 * splits and unescapes and SaveList writes anew as a whole. Remember and Forget both read the list
 * without the given name first, so a name appears at most once after either.
 */
#include "account/official/SavedSignIns.hpp"

#include "account/SecretPreference.hpp"
#include "base/text.hpp"

namespace kx {
namespace {

// -1 means that nothing was saved, and GetAutoLogin turns it into an empty result.
const Preference<int32_t> autoLoginType{"auto_login_type_aes", -1};
const SecretPreference autoLoginName{"auto_login_name_aes"}, autoLoginPassword{"auto_login_password_aes"};

/// "phone|phone|", or "mail,password|mail,password|".
SecretPreference SavedList(OfficialLoginType type) {
  return SecretPreference(type == OfficialLoginType::Mail ? "saved_mail" : "saved_phone");
}

// Passwords may hold the list's own separators.
std::string EscapeEntry(std::string_view text) {
  // The percent sign has to go first, or it would escape the escapes again. "a,b%" becomes
  // "a,b%25" and then "a%2Cb%25".
  return Replace(Replace(Replace(text, "%", "%25"), ",", "%2C"), "|", "%7C");
}
std::string UnescapeEntry(std::string_view text) {
  // Undone in reverse order, with the percent sign last. A typed "%2C" is stored as "%252C" and
  // comes back whole; with the percent sign first it would end as a comma.
  return Replace(Replace(Replace(text, "%7C", "|"), "%2C", ","), "%25", "%");
}

void SaveList(OfficialLoginType type, std::vector<SavedSignIns::Entry> entries) {
  constexpr size_t MOST = 5;
  // The minimum keeps resize from padding a short list with empty entries. The newest stand in
  // front, so a sixth entry pushes out the oldest.
  entries.resize(std::min(entries.size(), MOST));
  std::string text;
  for (const auto& [name, password] : entries) {
    text += EscapeEntry(name) + (type == OfficialLoginType::Mail ? "," + EscapeEntry(password) : "") + "|";
  }
  SavedList(type).Set(text);
}

std::vector<SavedSignIns::Entry> SavedWithout(OfficialLoginType type, const std::string& name) {
  auto entries = SavedSignIns::Get(type);
  std::erase_if(entries, [&](const auto& entry) { return entry.name == name; });
  return entries;
}

bool IsFirstTime(const char* key) {
  const Preference<bool> hasHappened{key};
  if (hasHappened) return false;
  // Asking is what uses the flag up: the second call gives false, whatever the caller did after
  // the first.
  hasHappened = true;
  return true;
}

}  // namespace

std::optional<SavedSignIns::AutoLogin> SavedSignIns::GetAutoLogin() {
  const int32_t type = autoLoginType;
  // Also rejects numbers outside the enum, so the cast below can't give an unknown type.
  if (type < 0 || type > static_cast<int32_t>(OfficialLoginType::Guest)) return {};
  return AutoLogin{static_cast<OfficialLoginType>(type), autoLoginName.Get(), autoLoginPassword.Get()};
}

void SavedSignIns::SaveAutoLogin(const AutoLogin& login) {
  autoLoginName.Set(login.name);
  autoLoginPassword.Set(login.password);
  // Written last because GetAutoLogin goes by it: on a first save, name and password are in place
  // before the type makes them count.
  autoLoginType = static_cast<int32_t>(login.type);
}

std::vector<SavedSignIns::Entry> SavedSignIns::Get(OfficialLoginType type) {
  std::vector<Entry> entries;
  for (const std::string& entry : SplitFilled(SavedList(type).Get(), "|")) {
    // Split before unescaping, so that a comma inside a password, stored as "%2C", doesn't divide
    // it. Mail entries without a password part are skipped.
    const auto pieces = Split(entry, ",");
    if (type != OfficialLoginType::Mail) {
      entries.push_back({UnescapeEntry(entry), ""});
    } else if (pieces.size() >= 2) {
      entries.push_back({UnescapeEntry(pieces[0]), UnescapeEntry(pieces[1])});
    }
  }
  return entries;
}

void SavedSignIns::Remember(OfficialLoginType type, const Entry& entry) {
  if (entry.name.empty()) return;
  // Removing the name before inserting it moves a known one to the front with its new password: B
  // remembered in A, B, C gives B, A, C.
  auto entries = SavedWithout(type, entry.name);
  entries.insert(entries.begin(), entry);
  SaveList(type, std::move(entries));
}

void SavedSignIns::Forget(OfficialLoginType type, const std::string& name) { SaveList(type, SavedWithout(type, name)); }

bool SavedSignIns::IsFirstOpen() { return IsFirstTime("official_is_first"); }
bool SavedSignIns::GetIsFirtGuest() { return IsFirstTime("isguest"); }

}  // namespace kx
