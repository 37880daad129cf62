#include "platform/components/components.h"
