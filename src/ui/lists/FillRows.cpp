/*
 * Makes numbered rows from a template and finds the number again from anything inside a row. The
 * number sits in a component on the row's object, which also tells rows from other children of the
 * container. Rows are hidden rather than destroyed, so a later call can use them again.
 */
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

/// Marks a row. Where what is around rows is copied, the copies are rows, too, and are used again.
class RowNumber : public Component {
  COMPONENT_CLASS(RowNumber);

 public:
  int32_t index = 0;
};

COMPONENT(RowNumber) { Bind<&Self::index>(type); }

}  // namespace

std::optional<size_t> RowOf(Ref<Object> inside) {
  // Goes upwards from the object itself and stops at the first row, so in nested lists the inner
  // row counts.
  for (; inside; inside = inside->Parent()) {
    if (const auto number = inside->Get<RowNumber>()) return static_cast<size_t>(number->index);
  }
  return {};
}

void NumberRow(const Ref<Object>& row, size_t index) {
  row->GetOrAdd<RowNumber>()->index = static_cast<int32_t>(index);
}

std::vector<Ref<Object>> MakeRows(const Ref<Object>& container, const Ref<Object>& rowTemplate, size_t count) {
  std::vector<Ref<Object>> rows;
  for (auto& child : container->Children()) {
    if (child == rowTemplate || !child->Get<RowNumber>()) continue;
    // With five rows and a count of 3, the first three are shown and the last two hidden.
    child->SetActive(rows.size() < count);
    if (rows.size() < count) rows.push_back(child);
  }
  rowTemplate->SetActive(false);
  // Copies are made only for what is lacking; each takes the next free number as its name and
  // index.
  while (rows.size() < count) {
    const auto row = Object::Copy(rowTemplate, container);
    row->name = std::to_string(rows.size());
    NumberRow(row, rows.size());
    row->SetActive(true);
    rows.push_back(row);
  }
  return rows;
}

Ref<Label> WriteIn(const Ref<Object>& row, std::string_view label, const std::string& text) {
  const auto found = row->FindDeep(label)->Get<Label>();
  found->SetText(text);
  return found;
}

void ArrangeRows(const Ref<Object>& container) {
  if (const auto grid = container->Get<Grid>()) grid->Reposition();
  if (const auto table = container->Get<Table>()) table->Reposition();
}

}  // namespace kx
