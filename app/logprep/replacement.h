#pragma once

#include <QFile>
#include <string>
#include <string_view>

/// What a file is to hold from now on. It takes the file's place in one step: until then the file stays as it is, and
/// what was written is thrown away unless it comes to that.
class Replacement {
public:
    /// The prefix names the scratch file.
    explicit Replacement(const QString &prefix);
    ~Replacement();
    Q_DISABLE_COPY_MOVE(Replacement)

    void write(std::string_view bytes);
    void writeLine(std::string_view line);

    /// Takes over what another file holds from where it stands up to an offset.
    void copy(QFile &file, qint64 end);

    qint64 size() const;

    /// Throws away what was written in front of one place and behind another.
    void keepOnly(qint64 begin, qint64 end);

    void takePlaceOf(const QString &path);

private:
    void flush();

    QFile m_file;
    std::string m_buffer;
};
