#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "engine/ui/meaning.hpp"

namespace kx {

/// Tells records apart, so that a tap on a row isn't taken for the record that has come into it since; 0 for those that
/// bear no name.
template <class T>
size_t IdentityOf(const T& item) {
  if constexpr (requires { item.id; }) {
    return IdentityOf(item.id);
  } else if constexpr (requires { item.Id(); }) {
    return IdentityOf(item.Id());
  } else if constexpr (requires { item.roleId; }) {
    return IdentityOf(item.roleId);
  } else if constexpr (requires { item.gangId; }) {
    return IdentityOf(item.gangId);
  } else if constexpr (requires { item.techId; }) {
    return IdentityOf(item.techId);
  } else if constexpr (requires { item.chestId; }) {
    return IdentityOf(item.chestId);
  } else if constexpr (requires { item.owner + item.instance; }) {
    return Meaning::Join(IdentityOf(item.owner), IdentityOf(item.instance));
  } else if constexpr (requires { item ? IdentityOf(*item) : 0; }) {
    return item ? IdentityOf(*item) : 0;
  } else if constexpr (requires { item.first; }) {
    return IdentityOf(item.first);
  } else if constexpr (requires { item.Stored(); }) {
    return IdentityOf(item.Stored());
  } else if constexpr (requires { std::hash<T>()(item); }) {
    return std::hash<T>()(item);
  } else {
    return 0;
  }
}

/// Which row something stands in: the row itself or anything inside it, such as its button. None outside of rows.
std::optional<size_t> RowOf(Ref<Object> inside);
/// Makes an object a row with this number.
void NumberRow(const Ref<Object>& row, size_t index);

/// The rows of a container for `count` things, named "0", "1", …; those of the last time are used again, and what is
/// too many is hidden. The template row may stand in the container itself.
std::vector<Ref<Object>> MakeRows(const Ref<Object>& container, const Ref<Object>& rowTemplate, size_t count);

/// Writes the label of this name, however deep it lies in the row, and gives it.
///
///     WriteIn(row, "Price", std::to_string(price))->SetColor(UIManager::ColorRed());
Ref<Label> WriteIn(const Ref<Object>& row, std::string_view label, const std::string& text);

/// Lays out the rows of a grid or table anew, after some were shown, hidden or have changed their size.
void ArrangeRows(const Ref<Object>& container);

/// Shows a row for each thing in a list, made after a template row. `fill` gets the row, or its component of class
/// `Row`, and what it shows.
///
///     FillRows(_grid, _row, mails, [](const Ref<Object>& row, const LobbyMail& mail) {
///       WriteIn(row, "Title", mail.title);
///     });
///     FillRows<PanelConstructItem>(_grid, _row, kinds, [&](PanelConstructItem& row, const CreateUnitInfo& kind) {
///       row.SetData(kind, held);
///     });
///
/// A button in a row asks for its place by `RowOf`. For long lists that scroll there is `PanelScrollView`, which makes
/// only what is seen.
template <class Row = Object, class Items, class Fill>
void FillRows(const Ref<Object>& container, const Ref<Object>& rowTemplate, const Items& items, const Fill& fill) {
  const auto rows = MakeRows(container, rowTemplate, static_cast<size_t>(std::distance(items.begin(), items.end())));
  size_t index = 0;
  for (const auto& item : items) {
    const Ref<Object>& row = rows[index++];
    StandFor(*row, IdentityOf(item));
    Guard("row", [&] {
      if constexpr (std::same_as<Row, Object>) {
        fill(row, item);
      } else {
        fill(*row->GetOrAdd<Row>(), item);
      }
    });
  }
  ArrangeRows(container);
}
template <class Row = Object, class Items, class Fill>
void FillRows(const Ref<Grid>& grid, const Ref<Object>& rowTemplate, const Items& items, const Fill& fill) {
  FillRows<Row>(Ref<Object>(&grid->GetObject()), rowTemplate, items, fill);
}

}  // namespace kx
