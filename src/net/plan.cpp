/*
 * Works out from a record's description where its fields stand in memory and how its numbers group
 * on the wire. MakePlan walks the parts, while AddToStretches lays nested records flat through
 * their own plans. The finished plan is published through the record's atomic pointer, where
 * PlanOf finds it.
 */
#include "net/plan.hpp"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "net/record.hpp"

namespace kxio {

size_t LeastSize(const Type& type) {
  if (type.kind == Type::Record) return PlanOf(type).leastSize;
  if (type.kind == Type::Table) return 4;
  return std::max(WidthOf(type.kind), size_t(1));
}

namespace {

void AddToStretches(Plan& plan, const Type& type, size_t offset) {
  if (type.kind == Type::Record) {
    for (const Plan::Field& field : PlanOf(type).fields) AddToStretches(plan, *field.type, offset + field.offset);
    return;
  }
  // A stretch is closed by its `then`, so two texts in a row give a second stretch without runs.
  if (plan.stretches.empty() || plan.stretches.back().then) plan.stretches.emplace_back();
  Plan::Stretch& stretch = plan.stretches.back();
  const size_t width = WidthOf(type.kind);
  if (!width) {
    stretch.then = &type;
    stretch.thenOffset = offset;
    return;
  }
  stretch.size += width;
  const auto alike = [&](const Plan::Run& run) {
    // Int32 at 0 and Float at 4 share a run, as 0 + 1 * 4 == 4; Bool and Byte stay apart despite
    // their equal width.
    return (run.kind == Type::Bool) == (type.kind == Type::Bool) && WidthOf(run.kind) == width &&
           run.offset + run.count * width == offset;
  };
  if (!stretch.runs.empty() && alike(stretch.runs.back())) {
    ++stretch.runs.back().count;
  } else {
    stretch.runs.push_back({type.kind, 1, offset});
  }
}

}  // namespace

const Plan& MakePlan(const Type& record) {
  auto plan = std::make_unique<Plan>();
  size_t offset = 0;
  std::string_view names = record.names ? record.names : "";
  for (uint32_t i = 0; i < record.partCount; ++i) {
    const Type& type = *record.parts[i];
    // Rounds up to the field's alignment: 5 with alignment 4 gives (5 + 3) / 4 * 4 = 8.
    offset = (offset + type.align - 1) / type.align * type.align;
    const size_t comma = names.find(',');
    plan->fields.push_back({&type, offset, names.substr(0, comma)});
    names.remove_prefix(comma + 1);
    plan->leastSize += LeastSize(type);
    AddToStretches(*plan, type, offset);
    offset += type.size;
  }
  if (offset > 0 && (offset + record.align - 1) / record.align * record.align != record.size) {
    throw std::logic_error(NameOf(record) + " holds more than its fields");  // a base class, an alignment
  }
  const Plan* before = nullptr;
  // The loser's plan dies with its unique_ptr; the winner's is released and stays, since
  // references to it are handed out.
  if (!record.plan->compare_exchange_strong(before, plan.get())) return *before;  // another thread was quicker
  return *plan.release();
}

size_t SizeOf(const Type& type, const void* collection) {
  if (!As<void*>(collection)) return 0;
  return type.entry ? type.entry->links(collection).Size() : As<ListBody*>(collection)->size;
}

void* Refill(const Type& list, void* value, size_t count) {
  // Drops the old elements first, so a `count` of 0 leaves a newly made list.
  list.destroy(value, 1);
  list.create(value, 1);
  if (count == 0) return nullptr;
  const Type& item = *list.parts[0];
  ListBody* body = ListBody::New(count, item.size);
  As<ListBody*>(value) = body;
  item.create(body->items, count);
  body->size = static_cast<uint32_t>(count);
  return body->items;
}

}  // namespace kxio
