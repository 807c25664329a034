/*
 * Fills a list with a row for each fact, translating the first half of the pair as a caption and
 * writing the second half as it is.
 */
#include "alliance/widgets/GangFacts.hpp"

#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(GangFacts) { Bind<&Self::_row>(type); }

void GangFacts::Show(const std::vector<std::pair<const char*, std::string>>& facts) {
  FillRows(&GetObject(), _row, facts, [](const Ref<Object>& row, const auto& fact) {
    WriteIn(row, "caption", Localization::Get(fact.first));
    WriteIn(row, "value", fact.second);
  });
}

}  // namespace kx
