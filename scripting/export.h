#pragma once

#include <QtGlobal>

// What other libraries use of this one; everything else stays hidden.
#ifdef scripting_EXPORTS
#define SCRIPTING_EXPORT Q_DECL_EXPORT
#else
#define SCRIPTING_EXPORT Q_DECL_IMPORT
#endif
