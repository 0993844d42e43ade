// Frees the locks of programs that were killed. The engines of all programs on one computer share locks in
// memory. Debian builds its engine without robust locks, which report that their owner has died: after one
// program was killed, all others and every new start would wait for ever.
//
// The engine finds the functions in this file before the system's. They make its shared locks robust, and let
// it go on with those of a dead program. What that program left half done, the engine repairs by itself.
#include <qsystemdetection.h>

#ifdef Q_OS_LINUX
#include <dlfcn.h>
#include <pthread.h>

#include <cerrno>

namespace {

// Returns the system's own function. It is looked up at the first call, because libraries already lock before
// main() begins.
template <class Function>
Function* system(const char* name) {
  return reinterpret_cast<Function*>(::dlsym(RTLD_NEXT, name));
}

int inherit(int result, pthread_mutex_t* lock) {
  return result == EOWNERDEAD ? ::pthread_mutex_consistent(lock) : result;
}

}  // namespace

extern "C" {

int pthread_mutexattr_setpshared(pthread_mutexattr_t* kind, int shared) noexcept {
  static auto* const set = system<int(pthread_mutexattr_t*, int)>("pthread_mutexattr_setpshared");
  const int error = set(kind, shared);
  return error == 0 && shared == PTHREAD_PROCESS_SHARED
             ? ::pthread_mutexattr_setrobust(kind, PTHREAD_MUTEX_ROBUST)
             : error;
}

int pthread_mutex_lock(pthread_mutex_t* lock) noexcept {
  static auto* const take = system<int(pthread_mutex_t*)>("pthread_mutex_lock");
  return inherit(take(lock), lock);
}

int pthread_mutex_trylock(pthread_mutex_t* lock) noexcept {
  static auto* const take = system<int(pthread_mutex_t*)>("pthread_mutex_trylock");
  return inherit(take(lock), lock);
}

int pthread_cond_wait(pthread_cond_t* event, pthread_mutex_t* lock) {
  static auto* const wait = system<int(pthread_cond_t*, pthread_mutex_t*)>("pthread_cond_wait");
  return inherit(wait(event, lock), lock);
}

int pthread_cond_timedwait(pthread_cond_t* event, pthread_mutex_t* lock, const timespec* until) {
  static auto* const wait =
      system<int(pthread_cond_t*, pthread_mutex_t*, const timespec*)>("pthread_cond_timedwait");
  return inherit(wait(event, lock, until), lock);
}
}
#endif
