#pragma once

#include "analytics/Monitor.hpp"
