#pragma once

#include <cstdint>

namespace kx {

/// How far a node of a battle's research is: the values of `TechStudyState::state`.
enum class TechState : int32_t {
  eOrangeOne,  ///< a level is known
  eBlue,       ///< being studied
  eOrangeAll,  ///< all levels are known
  eGray,       ///< something else has to be known first
  eGreen,      ///< can be studied
  eRed,        ///< the year or the means are lacking
};

}  // namespace kx
