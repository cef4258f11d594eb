// Opens each plug-in on a thread of its own and closes it again, as a program does that knows
// nothing of the library.
#include <dlfcn.h>

#include <cstdio>
#include <thread>

int main(int count, char** names)
{
    bool greeted = true;
    for (int i = 1; i < count; ++i) {
        std::thread([&, name = names[i]] {
            void* const plugin = dlopen(name, RTLD_NOW | RTLD_LOCAL);
            auto* const greet = plugin ? dlsym(plugin, "Greet") : nullptr;
            if (!greet)
                std::puts(dlerror());
            greeted = greeted && greet && reinterpret_cast<bool (*)()>(greet)();
            if (plugin)
                dlclose(plugin);
            if (dlopen(name, RTLD_NOW | RTLD_NOLOAD)) {
                std::printf("%s stays\n", name);
                greeted = false;
            }
        }).join();
    }
    return greeted ? 0 : 1;
}
