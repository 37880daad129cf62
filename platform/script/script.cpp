#include "platform/script/script.h"
