#include "platform/windows/windows.h"
