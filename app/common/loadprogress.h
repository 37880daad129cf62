#pragma once

#include <QString>

/// The error number of work that the user has stopped. It ends without a word.
inline constexpr int UserAbort = 1;

/// The wait panel, as long work sees it. This one shows nothing and never stops the work.
class LoadProgress {
public:
    virtual ~LoadProgress() = default;
    virtual void status(const QString &) { }
    virtual void bar(int /*value*/, int /*maximum*/) { }

    /// Whether the user has asked to stop.
    virtual bool aborted() { return false; }
};
