#pragma once

#include "tests/support/fixturefile.h"

#include <initializer_list>

/// A marked LOG file with these sections: {{"TID", "REQ TID\nSYS ID: 4711"}}
class MarkedLog : public FixtureFile {
public:
    struct Section {
        QByteArray name;
        QByteArray lines;
    };

    explicit MarkedLog(std::initializer_list<Section> sections)
        : FixtureFile(contentOf(sections))
    {
    }

private:
    static QByteArray contentOf(std::initializer_list<Section> sections)
    {
        QByteArray content;
        for (const Section &section : sections)
            content += "***LOGEXTRACT##" + section.name + "***\n" + section.lines + '\n';
        content += "***LOGEXTRACT##\n~~~ Last line ~~~\n";
        return content.replace('\n', "\r\n");
    }
};

/// A file without marks, as the switch's answers are captured.
class Capture : public FixtureFile {
public:
    explicit Capture(QByteArray lines)
        : FixtureFile(lines.replace('\n', "\r\n"))
    {
    }
};
