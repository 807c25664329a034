/*
 * Reads an arrow's settings and then runs one coroutine that waits for its moment, grows it and
 * destroys the object.
 */
#include "battlefield/map/decorations/BattleFieldStaticDeco.hpp"

#include "base/numbers.hpp"
#include "engine/core/tinted.hpp"
#include "engine/draw/color.hpp"
#include "engine/motion/motions.hpp"
#include "mission/trips/CameraTripManage.hpp"

namespace kx {

COMPONENT(BattleFieldStaticDeco) { Bind<&Self::m_Arrow>(type); }

void BattleFieldStaticDeco::InitActiveDeco(const Map<Text, Text>& attributes, const path::Vec3& scale) {
  // Nearly nothing, so that there is something to grow from; the real scale is kept for later.
  m_Arrow->SetScale({0.01f, 0.01f, 0.01f});
  m_wocao = {scale.x, scale.y, scale.z};
  for (const auto& [key, value] : attributes) {
    if (key.Stored() == "start_time") {
      m_StartTime = ParseOr(value.Stored(), 0.0f);
    } else if (key.Stored() == "end_time") {
      m_EndTime = ParseOr(value.Stored(), 0.0f);
    } else if (key.Stored() == "anim_id") {
      m_AnimID = ParseOr(value.Stored(), NO_TRIP);
    } else {
      Log::Error("arrow Dictionary value is wrong");
    }
  }
  // Comes last, because the coroutine waits on the fields read above.
  Run(execute());
}

bool BattleFieldStaticDeco::IsDue() const {
  const auto trips = CameraTripManage::Instance();
  // Time advances in steps and may leap over the exact start, hence not an equality.
  return trips && trips->AnimId == m_AnimID && trips->AnimTime >= m_StartTime;
}

Task BattleFieldStaticDeco::execute() {
  constexpr float GROWING = 1.5f, STAYING = 1;
  co_await Until([this] { return IsDue(); });
  m_Arrow->SetActive(true);
  ScaleTo(m_Arrow, m_wocao, {.seconds = GROWING});
  // Lasts as long as the growing, which runs alongside.
  co_await Seconds(GROWING);
  if (const auto paint = m_Arrow->Get<Tinted>()) paint->SetColor(WithAlpha(paint->GetColor(), 1));
  // An "end_time" of 2 makes 3 seconds at full size, 4.5 with the growing.
  co_await Seconds(STAYING + m_EndTime);
  GetObject().Destroy();
}

}  // namespace kx
