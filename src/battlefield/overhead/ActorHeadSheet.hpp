#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/draw/text.hpp"
#include "engine/ui/widget.hpp"

namespace kx {

class Actor;
class PanelActorHead;

/// Draws the heads of all actors, in one call to the card. Its place is the bottom left corner of the screen.
///
/// Where troops crowd, their plates would hide each other and the models. So a few times a second it decides which
/// heads get room: those with a progress bar first, then the selected ones, then those that have it already, then the
/// others; the more there are, the further apart they have to be. A building with a progress bar always gets room. Only
/// those chosen cost time in a frame.
class ActorHeadSheet : public Widget {
  COMPONENT_CLASS(ActorHeadSheet);

 public:
  /// A new head, without an actor.
  Ref<Object> AddHead();
  /// Decides anew in this frame.
  void ChooseSoon() { _nextChoice = 0; }
  /// Those that have room, from the back to the front.
  std::vector<Ref<PanelActorHead>> ShownHeads() const;

  void Draw(Canvas& canvas) const override;

 private:
  struct Entry {
    Ref<PanelActorHead> head;
    bool isShown = false;
    bool hasIcons = true;          ///< in a crowd only the player's own and the selected ones
    float rise = 0;                ///< of a building site, over the bars of its neighbours
    mutable std::string progress;  ///< the text that `progressText` holds
    mutable TextLayout progressText;
  };
  struct Candidate;
  class Painter;

  void Late() override;
  void Choose();
  std::vector<Candidate> TakeCandidates();

  Ref<Object> _heads;  ///< outside of the tree of widgets, which is walked for every picture and every touch
  std::vector<Entry> _entries;
  std::vector<size_t> _shown;  ///< places in `_entries`
  double _nextChoice = 0;
};

}  // namespace kx
