#pragma once

#include <QtGlobal>

// What other libraries use of this one; everything else stays hidden.
#ifdef platform_EXPORTS
#define PLATFORM_EXPORT Q_DECL_EXPORT
#else
#define PLATFORM_EXPORT Q_DECL_IMPORT
#endif
