/*
 * Looks up texts by key through a replaceable function, falls back to the key itself, and counts
 * replacements so that callers can tell when fetched texts are outdated.
 */
#include "engine/ui/texts.hpp"

#include <set>

#include "engine/core.hpp"

namespace engine {
namespace {

auto& source = PerWorld<Texts::Source>();
auto& missed = PerWorld<std::set<std::string>>();  // each is told once
int version = 0;

}  // namespace

void Texts::SetSource(Source next) {
  source = std::move(next);
  ++version;
}

bool Texts::HasSource() { return static_cast<bool>(source); }
bool Texts::Has(std::string_view key) { return source && source(key); }

std::string Texts::Get(std::string_view key) {
  auto text = source ? source(key) : std::nullopt;
  if (text) return *std::move(text);
  // An empty key, or having no source yet, logs nothing.
  if (source && !key.empty() && missed.emplace(key).second) Log::Warning("There is no text \"{}\"", key);
  return std::string(key);
}

int Texts::Version() { return version; }

}  // namespace engine
