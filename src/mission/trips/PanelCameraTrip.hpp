#pragma once

#include <string>
#include <vector>

#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "mission/trips/PathFly.hpp"

namespace kx {

namespace path {
struct CameraTripBean;
struct CameraTripNode;
}  // namespace path

/// Flies the camera through a trip, shows its caption and lines between two black bars, and hands the camera back where
/// the flight ends.
class PanelCameraTrip : public Component {
  COMPONENT_CLASS(PanelCameraTrip);

 public:
  struct Subtitle {
    float seconds = 0;
    std::string line;
  };
  /// "anything@4@The first line@3.5@The second".
  static std::vector<Subtitle> ParseSubtitles(const std::string& text);
  static MyTransform PoseOf(const path::CameraTripNode& node);

  void PlayCameraTrip(const path::CameraTripBean& bean);
  /// Flies to the end at once, and shows the last line. Does nothing when the trip is ending anyway.
  void SkipCameraTrip();
  float PlayTime() const;

 private:
  void Wake() override;
  void Frame() override;
  void ShowSkipButton() { _skipBtn->SetActive(!_isEnding); }
  void LookAround();
  void ShowCaption(const path::CameraTripBean& bean);
  Task StartPlaying();
  void Fly(const std::vector<MyTransform>& keys);
  /// The pose over a node of the path in which the camera rests: at the height and pitch of the nearest zoom layer.
  MyTransform GerCameraTrans(size_t pathIndex) const;
  static int32_t GetCameraLayer(float posY);
  Task TweenText(std::vector<Subtitle> subtitles);
  Task FadeText(float step);
  Task StopPlay();
  void HandCameraBack();

  Ref<Label> _globalInfo, _info;
  Ref<Object> _skipBtn;
  Ref<TweenAlpha> _curtain;  ///< opens by itself

  Ref<PathFly> _path;
  std::vector<MyTransform> _nodes;
  std::vector<Subtitle> _subtitles;
  double _time = 0;  ///< game time at which the flight began
  bool _isTextMoving = false;
  bool _isPlayAnimation = false;
  bool _isEnding = false;  ///< it was skipped, or is fading out
};

}  // namespace kx
