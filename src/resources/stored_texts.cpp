// What the texts of records stand for: a key, or a template with its values.

#include "base/format.hpp"
#include "base/text.hpp"
#include "engine/data/json.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

/// Puts the values into their places in one go, so that a value with braces in it stays as it is.
std::string TryMerge(std::string_view mainKey, std::string_view source, const std::vector<std::string>& parameters) {
  if (parameters.empty()) return std::string(source);
  std::string text;
  for (size_t at = 0; at < source.size();) {
    const size_t end = source[at] == '{' ? source.find('}', at) : source.npos;
    const auto place = end == source.npos ? std::nullopt : TryParse<int32_t>(source.substr(at + 1, end - at - 1));
    if (place && *place >= 0 && static_cast<size_t>(*place) < parameters.size()) {
      text += parameters[*place];
      at = end + 1;
    } else {
      text += source[at++];
    }
  }
  if (mainKey != "##message_msg_m_di2" && mainKey != "##message_msg_m_di3") return text;
  const auto number = TryParse<int32_t>(parameters[0]);
  if (!number) return text;
  return Replace(text, Format("#{0}", *number), Format("{0}{1}", *number, OrdinalSuffix(*number)));
}

std::string PrintParameter(const Json& value) {
  if (value.is_string()) return value.get<std::string>();
  if (value.is_number_float()) return ToText(value.get<double>());
  return value.is_null() ? "" : value.dump();
}

}  // namespace

std::string Localization::TryParse(const std::string& key) {
  const bool isKey = key.starts_with("##"), isTemplate = key.starts_with("@@");
  if (!isKey && !isTemplate) return key;
  const auto self = instance();
  if (!self->HasLookups()) return key;
  const std::string_view rest = std::string_view(key).substr(2);
  if (isTemplate) return self->GetWithParams(rest).value_or(key);
  const std::string* text = self->Find(rest);
  return text ? *text : key;
}

/// None when something in it can't be translated: the text is then shown as it is stored.
std::optional<std::string> Localization::GetWithParams(std::string_view json) const {
  Json stored;
  if (!Guard("Localization", [&] { stored = ParseJson(json); })) {
    Log::Error("{}", json);
    return {};
  }
  const auto mainKey = FindJson<std::string>(stored, "mainKey");
  const std::string* source = mainKey && mainKey->size() > 2 ? Find(std::string_view(*mainKey).substr(2)) : nullptr;
  if (!source) return {};

  std::vector<std::string> parameters;
  if (const auto list = stored.find("parameters"); list != stored.end() && list->is_array()) {
    for (const Json& value : *list) parameters.push_back(PrintParameter(value));
  }
  const auto showValue = [](const std::string& value) {
    return value.starts_with("##") || value.starts_with("@@") ? TryParse(value) : Verbatim(value);
  };
  const std::string* cityWord = Find("ARMYTYPE_CITY");
  for (size_t i = 0; i < parameters.size(); ++i) {
    const std::string stored = parameters[i];
    const std::string_view rest = std::string_view(stored).substr(std::min<size_t>(stored.size(), 2));
    if (stored.starts_with("@@")) {
      auto nested = GetWithParams(rest);
      if (!nested) return {};
      parameters[i] = *std::move(nested);
    } else if (stored.starts_with("##")) {
      const std::string* text = Find(rest);
      if (!text) return {};
      parameters[i] = *text;
      // A city is best known by its name, which comes last.
      const bool isCity = !_noOne && cityWord && text->find(*cityWord) != std::string::npos;
      if (isCity && i + 1 < parameters.size() && !parameters.back().empty()) return showValue(parameters.back());
    } else {
      parameters[i] = Verbatim(stored);  // it may be a name, or anything else that a player wrote
    }
  }
  return TryMerge(*mainKey, *source, parameters);
}

}  // namespace kx
