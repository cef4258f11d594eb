#include <unistd.h>

extern "C" bool Greet();

int main()
{
    return chdir("/") == 0 && Greet() ? 0 : 1; // as many programs do when they start
}
