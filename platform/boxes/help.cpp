#include "platform/boxes/boxes.h"

void showHelp(int) { }

void closeHelp() { }
