#pragma once

/// Makes the classes of all component libraries known, and the windows of the questions that have their own.
void registerLibraries();
