#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/draw/image.hpp"
#include "engine/space/painter/view.hpp"
#include "engine/space/particles.hpp"
#include "engine/space/renderer_list.hpp"
#include "engine/space/scenery.hpp"

namespace engine {

/// All that a camera sees, gathered into as few draw calls as there can be and put in order. It knows no OpenGL.
class DrawList {
 public:
  /// One place at which a mesh is drawn, as the shaders read it.
  struct Instance {
    Vec3 position;  ///< from the camera
    float light;
    Quaternion rotation;
    Vec3 scale;
    Color color, tintColor, highlight;
  };
  /// The instances of one mesh whose materials differ in nothing but what an Instance holds.
  struct Batch {
    const Mesh* mesh;
    const Material* material;
    Shadow shadow;
    bool isMirrored;
    std::optional<int> quarterTurns;  ///< of standing things that are turned by right angles or not at all
    int queue;
    std::vector<Instance> instances;
  };
  /// A corner of a particle or a line.
  struct Corner {
    Vec3 position;  ///< from the camera
    Vec2 uv;
    Pixel color;  ///< alpha multiplied in, and none for what adds its light
  };
  /// One draw call: instances of a batch, or without one triangles of corners.
  struct Step {
    int queue;
    const Batch* batch;
    const Texture* texture;  ///< of corners; none is a round puff
    uint32_t first, count;
  };

  void Begin(const View& view);
  void Add(RendererList& renderers, const Scenery& scenery);
  void Add(const Mesh& mesh, const Material& material);
  void Add(const ParticleSystem& system);
  void Add(const LineRenderer& line);
  void End();

  std::span<const Batch> Batches() const { return std::span(_batches).first(_batchCount); }
  std::span<const Corner> Corners() const { return _corners; }
  std::span<const Step> Steps() const { return _steps; }

 private:
  /// Something that shows what is behind it, and so has to wait for that.
  struct Pane {
    int queue;
    float depth;
    uint32_t batch;  // or NO_BATCH
    const Texture* texture;
    uint32_t first, count;
  };
  static constexpr uint32_t NO_BATCH = ~0u;

  void Add(const Mesh& mesh, const Material& material, Shadow shadow, const Instance& instance, float depth,
           uint32_t& batchHint);
  uint32_t BatchFor(const Batch& wanted);
  void AddQuad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
  void AddPane(const Texture* texture, size_t firstCorner, float depth);
  void OrderPanes();

  const View* _view = nullptr;
  Vec3 _lastSun;  // what the balls around shadows were found for
  float _lastGround = 0;

  // All are kept from frame to frame for their memory.
  std::vector<const RendererList::Entry*> _inView;
  std::vector<Batch> _batches;
  size_t _batchCount = 0;
  std::unordered_multimap<size_t, uint32_t> _batchesByHash;
  std::vector<Pane> _panes;
  std::vector<Corner> _corners, _unorderedCorners;
  std::vector<Instance> _unorderedInstances;
  std::vector<ParticleSystem::Seen> _particles;
  std::vector<Step> _steps;
};

}  // namespace engine
