#include "tests/loading/windowless.h"
