// Only for builds with the address sanitizer: libraries stay loaded until the end, so that a leak found then can say
// which library it comes from (and tools/leaks_of_others.txt can excuse the graphics driver).

#if __has_feature(address_sanitizer)
extern "C" int dlclose(void*) { return 0; }
#endif
