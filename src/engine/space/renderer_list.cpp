/*
 * Keeps the entries packed by moving the last one into a gap, while each renderer remembers its
 * index and a watched object holds a pointer to its entry's stale flag.
 */
#include "engine/space/renderer_list.hpp"

namespace engine {
namespace {

/// Tells the object where its entry is now.
void Watch(RendererList::Entry& entry) {
  if (entry.isWatching) entry.object->SetMoveFlag(&entry.isStale);
}

}  // namespace

void RendererList::Add(MeshRenderer& renderer) {
  Object& object = renderer.GetObject();
  // A push beyond the capacity moves the whole array, so the flags' addresses have to be given out
  // again.
  const bool isMoving = _entries.size() == _entries.capacity();
  renderer._listIndex = static_cast<uint32_t>(_entries.size());
  _entries.push_back({.renderer = &renderer, .object = &object, .isWatching = !object.HasMoveFlag()});
  for (Entry& entry : Entries().last(isMoving ? _entries.size() : 1)) Watch(entry);
}

void RendererList::Remove(MeshRenderer& renderer) {
  const uint32_t index = std::exchange(renderer._listIndex, MeshRenderer::Unlisted);
  Entry& entry = _entries[index];
  // Has to come before the entry is overwritten, which forgets whose flag it was.
  if (entry.isWatching) entry.object->SetMoveFlag(nullptr);
  if (&entry != &_entries.back()) {
    entry = _entries.back();
    entry.renderer->_listIndex = index;
    Watch(entry);
  }
  _entries.pop_back();
}

void RendererList::Changed(const MeshRenderer& renderer) { _entries[renderer._listIndex].isStale = true; }

}  // namespace engine
