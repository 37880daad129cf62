#include "platform/boxes/boxes.h"
