#pragma once

#include <cstdarg>
#include <dlfcn.h>
#include <linux/serial.h>
#include <sys/ioctl.h>

/// What the driver of every serial port has counted. A pseudo terminal counts nothing itself. One file of a test
/// program includes this.
inline serial_icounter_struct lineCounters = {};

extern "C" __attribute__((visibility("default"))) int ioctl(int descriptor, unsigned long request, ...) noexcept
{
    va_list arguments;
    va_start(arguments, request);
    void *argument = va_arg(arguments, void *);
    va_end(arguments);
    if (request == TIOCGICOUNT) {
        *static_cast<serial_icounter_struct *>(argument) = lineCounters;
        return 0;
    }
    static const auto real = reinterpret_cast<int (*)(int, unsigned long, ...)>(dlsym(RTLD_NEXT, "ioctl"));
    return real(descriptor, request, argument);
}
