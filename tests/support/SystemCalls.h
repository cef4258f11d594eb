#pragma once

#include <gtest/gtest.h>

#include <atomic>
#include <cstddef>
#include <functional>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>
#include <vector>

// Lets a test see what a program leaves behind when it dies or loses its disk in the midst of
// something.
class SystemCalls {
public:
    // Runs the work on a thread of its own, and stops at each of its calls to the system. The guard
    // hears its number, looks around as after a sudden end of the program, and answers the error
    // that the call fails with, or 0.
    static void Guard(std::function<void()> const& work, std::function<int(int call)> const& guard)
    {
        std::atomic<int> listener{0};
        std::atomic<bool> isDone{false};
        std::thread thread([&] {
            listener = Listen();
            if (listener > 0)
                work();
            isDone = true;
        });
        while (listener == 0)
            std::this_thread::yield();
        for (pollfd call{listener, POLLIN, 0}; listener > 0 && !(call.revents & POLLHUP);) {
            poll(&call, 1, -1);
            seccomp_notif request = {};
            if (!(call.revents & POLLIN)
                || ioctl(listener, SECCOMP_IOCTL_NOTIF_RECV, &request) != 0)
                continue;
            seccomp_notif_resp answer = {};
            answer.id = request.id;
            answer.error = isDone ? 0 : -guard(request.data.nr);
            answer.flags = answer.error ? 0 : SECCOMP_USER_NOTIF_FLAG_CONTINUE;
            ioctl(listener, SECCOMP_IOCTL_NOTIF_SEND, &answer);
        }
        thread.join();
        EXPECT_GT(listener, 0) << "The system lets nobody watch its calls.";
        close(listener);
    }

private:
    // From now on the calls of this thread wait for an answer, except for those about memory,
    // threads, signals and chance, which have no disk.
    static int Listen()
    {
        std::vector<sock_filter> filter = {
            BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr))};
        for (unsigned const call :
            {SYS_futex, SYS_mmap, SYS_munmap, SYS_mprotect, SYS_madvise, SYS_brk, SYS_sched_yield,
                SYS_sigaltstack, SYS_rt_sigprocmask, SYS_getrandom, SYS_exit_group}) {
            filter.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, call, 0, 1));
            filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
        }
        filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_USER_NOTIF));
        sock_fprog const program = {static_cast<unsigned short>(filter.size()), filter.data()};
        prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
        return static_cast<int>(syscall(
            SYS_seccomp, SECCOMP_SET_MODE_FILTER, SECCOMP_FILTER_FLAG_NEW_LISTENER, &program));
    }
};
