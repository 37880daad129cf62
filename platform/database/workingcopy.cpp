#include "platform/database/database.h"
