#pragma once

#include <atomic>
#include <QTemporaryDir>
#include <QThread>

class QLocalSocket;

/// A print service with one printer, "Office". CUPS asks it in place of the machine's own, from this process only. Make
/// it before anything asks for printers.
class PrintService {
public:
    PrintService();
    ~PrintService();
    Q_DISABLE_COPY_MOVE(PrintService)

    std::atomic<bool> refusesJobs = false;
    std::atomic<int> printed = 0; ///< documents that it has taken

private:
    void serve(const QString &socket);
    void answer(QLocalSocket &client);

    QTemporaryDir m_folder;
    std::atomic<bool> m_listens = false;
    std::atomic<bool> m_ends = false;
    std::unique_ptr<QThread> m_thread;
};
