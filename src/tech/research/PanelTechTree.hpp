#pragma once

#include <map>

#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/tech_state.hpp"
#include "tech/research/TechnologyManager.hpp"

namespace kx {

/// The technologies of one aspect of a battle's research, joined to those that they need. It asks the server whenever
/// it is shown, and when a study has ended, and takes turns with the `PanelTechInfo` that stands beside it.
class PanelTechTree : public Component {
  COMPONENT_CLASS(PanelTechTree);

 public:
  /// For the next time that a tree is shown.
  static void CurrentAspectId(int32_t aspectId) { _aspectId = aspectId; }
  /// Whether all its levels were known when it was last drawn.
  bool IsSecondNodeFinished(int32_t nodeId) const;

 private:
  using Tree = ls::protocol::army::TechTreeRes::Data;

  void Wake() override;
  void Shown() override;
  void RequestTree();
  void OnTechTreeRes(const Tree& tree);
  void DrawNode(const TechSecondType& node, const protocol::common::TechStudyState* told);
  void DrawLinks(const TechSecondType& node);
  void DrawLine(const Vec3& from, float length, float degrees);
  Ref<Object> AddPiece(const Ref<Object>& original, const Vec3& place);

  void OnTreeNodeClick(Ref<Object> node);
  void OnBack();

  static inline auto& _aspectId = PerWorld<int32_t>();

  Ref<Object> _content, _treeLF, _protoNode, _protoLine, _protoArrow;
  Ref<ScrollArea> _treePanel;
  Ref<Label> _title;
  Vec3 _origin;  ///< of the cell 0,0, so that the tree stands in the middle
  std::map<int32_t, TechState> _secondStateMap;
};

}  // namespace kx
