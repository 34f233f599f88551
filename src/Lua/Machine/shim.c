/* The half of the host that must be C: Lua raises errors with a jump, and a jump must never cross managed frames.
   Managed code is only ever entered through host_call, and it only ever enters Lua through host_pcall. */
#define _GNU_SOURCE
#include <fcntl.h>
#include <pthread.h>
#include <stddef.h>
#include <stdint.h>
#include <stdlib.h>
#include <sys/resource.h>
#include <unistd.h>

typedef struct lua_State lua_State;
typedef int (*lua_CFunction)(lua_State *);
typedef void *(*lua_Alloc)(void *, void *, size_t, size_t);
typedef void (*lua_Hook)(lua_State *, void *);

extern lua_State *luaL_newstate(void);
extern lua_Alloc lua_getallocf(lua_State *, void **);
extern void lua_setallocf(lua_State *, lua_Alloc, void *);
extern void lua_close(lua_State *);
extern int lua_gc(lua_State *, int, int);
extern int lua_sethook(lua_State *, lua_Hook, int, int);
extern lua_Hook lua_gethook(lua_State *);
extern int lua_gethookmask(lua_State *);
extern int lua_gethookcount(lua_State *);
extern int lua_checkstack(lua_State *, int);
extern int lua_gettop(lua_State *);
extern void lua_settop(lua_State *, int);
extern void lua_insert(lua_State *, int);
extern void lua_remove(lua_State *, int);
extern void lua_pushvalue(lua_State *, int);
extern int lua_type(lua_State *, int);
extern void *lua_touserdata(lua_State *, int);
extern lua_CFunction lua_tocfunction(lua_State *, int);
extern double lua_tonumber(lua_State *, int);
extern void lua_pushnumber(lua_State *, double);
extern void lua_pushboolean(lua_State *, int);
extern void lua_pushlstring(lua_State *, const char *, size_t);
extern void lua_pushlightuserdata(lua_State *, void *);
extern void lua_pushcclosure(lua_State *, lua_CFunction, int);
extern void lua_createtable(lua_State *, int, int);
extern void *lua_newuserdata(lua_State *, size_t);
extern int lua_getmetatable(lua_State *, int);
extern int lua_setmetatable(lua_State *, int);
extern void lua_gettable(lua_State *, int);
extern void lua_settable(lua_State *, int);
extern void lua_rawget(lua_State *, int);
extern void lua_rawset(lua_State *, int);
extern void lua_rawgeti(lua_State *, int, int);
extern void lua_rawseti(lua_State *, int, int);
extern void lua_setfield(lua_State *, int, const char *);
extern void lua_concat(lua_State *, int);
extern int lua_pcall(lua_State *, int, int, int);
extern int lua_cpcall(lua_State *, lua_CFunction, void *);
extern lua_State *lua_newthread(lua_State *);
extern int lua_resume(lua_State *, int);
extern int lua_error(lua_State *);
extern void luaL_where(lua_State *, int);
extern int luaL_error(lua_State *, const char *, ...);
extern void luaL_traceback(lua_State *, lua_State *, const char *, int);
extern int luaJIT_setmode(lua_State *, int, int);

enum { REGISTRY = -10000, UPVALUE = -10002, NUMBER = 3, STRING = 4, TABLE = 5, USERDATA = 7 };
enum { GC_RESTART = 1, GC_STEP = 5, GC_SET_PAUSE = 6, GC_SET_STEP = 7, HOOK_COUNT = 8 };
enum { USUAL_STEP = 200, LONG_STEP = 1600, NO_PAUSE = 100, LONG_PAUSE = 1000, AFTER_PAUSE = -1, FRAME_SHARE = 1024,
       FIRST_STRIDE = 4096, LITTLE = 1 << 16 };
enum { COMPILER = 0, COMPILER_OFF = 0, COMPILER_ON = 0x100, FORGET_COMPILED = 0x200 };
enum { MAX_VALUE_KINDS = 16, MAX_FIELDS = 4, ENTRY_SLOTS = 60, MOST_EXCESS = 4, TIDY_STEPS = 20, PATIENCE = 4 };
enum { RAISE_WITH_PLACE = -1, RUNTIME_ERROR = 2 };

typedef struct {
    int meta;
    int count;
    int keys[MAX_FIELDS];
} ValueKind;

/* One for each Lua state. Managed code reads the first fields by position. */
typedef struct {
    lua_State *running; /* the thread of Lua whose call managed code is serving; null while Lua itself runs */
    size_t used, limit;
    int id, handler, trace, objects;
    int *freed;
    int freed_count, freed_capacity;
    ValueKind kinds[MAX_VALUE_KINDS];
    void *relieve; /* the managed entry that looks for garbage on both sides */
    size_t tolerated; /* what may be used before the next error: beyond the limit while a script tidies up after the last */
    lua_State *main;
    lua_Hook hook;
    int hook_mask, hook_count, is_ending, is_full, never_compiles, patience, pause, full_text, steps_to_error;
    size_t search_at, stride; /* what is used when all is searched through again, and how much more the time after that */
    size_t most; /* beyond it memory is refused */
    size_t object_size; /* what the machine takes for the userdata of an object */
    uintptr_t secret;
    lua_Alloc alloc;
    void *alloc_data;
    char *stack_floor;
    pthread_t thread;
} Host;

typedef struct {
    uint32_t magic, kind;
    union {
        struct { int32_t state, slot; } object;
        int64_t integer;
    };
    uintptr_t seal;
} Box;

static const uint32_t MAGIC = 0x4b4c4d4f;
static __thread Host *active;
static int (*dispatch)(lua_State *, void *);

static void end_for_memory(lua_State *, void *);

static void settle_memory(Host *host) {
    lua_State *L = host->main;
    host->is_ending = 0;
    lua_gc(L, GC_SET_STEP, host->is_full ? LONG_STEP : USUAL_STEP);
    lua_gc(L, GC_SET_PAUSE, host->is_full ? NO_PAUSE : host->pause);
    lua_gc(L, GC_RESTART, AFTER_PAUSE);
    if (lua_gethook(L) == end_for_memory) lua_sethook(L, host->hook, host->hook_mask, host->hook_count);
}

/* A search through all of a full memory takes longer than any frame, so the collector goes on in small steps, most of them
   between frames. Errors come at once meanwhile: nothing is compiled, and plain code is asked where it stands. Their handlers,
   which nobody asks, are refused what would fill yet more. */
static void begin_full(Host *host, lua_State *L) {
    host->is_full = 1;
    host->most = host->used + host->limit / 4;
    lua_gc(L, GC_SET_PAUSE, NO_PAUSE);
    lua_gc(L, GC_SET_STEP, LONG_STEP);
    luaJIT_setmode(L, 0, COMPILER | COMPILER_OFF);
    luaJIT_setmode(L, 0, COMPILER | FORGET_COMPILED);
}

static void end_full(Host *host, lua_State *L) {
    host->is_full = 0;
    host->most = MOST_EXCESS * host->limit;
    lua_gc(L, GC_SET_PAUSE, host->pause);
    lua_gc(L, GC_SET_STEP, USUAL_STEP);
    if (!host->never_compiles) luaJIT_setmode(L, 0, COMPILER | COMPILER_ON);
}

/* After an error there is some room to let go of what is held, but only so often. Answers whether there is. */
static int make_room(Host *host) {
    size_t share = host->limit / 8, most = host->limit + 2 * share, wanted = host->used + share;
    host->tolerated = wanted <= host->limit ? host->limit : wanted < most ? wanted : most;
    return wanted <= most;
}

/* The machine would run the error's handler as a part of the hook, where none could end it in turn, and replace an error in
   a handler by another. A coroutine that fails makes it forget the hook, and a call that does the handler. In a full memory
   the hook stays: there the handler, which only reports, would not get far. */
static void raise_error(Host *host, lua_State *L) {
    host->running = L; /* what this takes is no reason for another error */
    if (!host->is_full) {
        lua_State *thread = lua_newthread(L);
        lua_pushcclosure(thread, lua_error, 0);
        lua_pushboolean(thread, 0);
        lua_resume(thread, 1);
    }
    lua_cpcall(L, lua_error, NULL);
    host->running = NULL;
    lua_rawgeti(L, REGISTRY, host->full_text);
    lua_error(L);
}

/* Only code that has come to another instruction is searched again at once, and gets a little however full the memory is: it
   may be letting go of all. */
static void allow_step(Host *host) {
    host->search_at = host->stride = 0;
    if (host->most < host->used + LITTLE && host->used < MOST_EXCESS * host->limit) host->most = host->used + LITTLE;
}

static void end_for_memory(lua_State *L, void *event) {
    Host *host = active;
    allow_step(host);
    if (--host->steps_to_error > 0) return;
    settle_memory(host);
    if (!host->is_full) {
        host->running = L;
        dispatch(L, host->relieve);
        host->running = NULL;
        if (!make_room(host)) begin_full(host, L);
        if (host->tolerated == host->limit) return;
    }
    raise_error(host, L);
}

/* A script that had an error may just be letting go of what it holds, which can take a little memory itself. But what
   goes on failing, or takes much at once, would fill the memory with such gifts. */
static int count_steps(Host *host) {
    if (host->tolerated == host->limit) return 1;
    return host->is_full && host->patience-- <= 0 ? 1 : TIDY_STEPS;
}

/* Compiled code does not survive a refusal, so memory beyond the limit is granted and the error follows at one of the next
   instructions. A collection in one step makes compiled code return to where instructions are counted, or a second one when
   the collector was halfway. For what does much in one instruction, such as reading a text, others come ever less often. */
static void end_soon(Host *host) {
    lua_State *L = host->main;
    if (!host->is_ending) {
        host->is_ending = 1;
        host->hook = lua_gethook(L);
        host->hook_mask = lua_gethookmask(L);
        host->hook_count = lua_gethookcount(L);
        host->steps_to_error = count_steps(host);
        lua_sethook(L, end_for_memory, HOOK_COUNT, 1);
        if (!host->is_full) host->pause = lua_gc(L, GC_SET_PAUSE, LONG_PAUSE);
        allow_step(host);
    }
    if (host->is_full || host->used < host->search_at) return;
    host->search_at = host->used + host->stride;
    host->stride = host->stride ? host->stride * 16 : FIRST_STRIDE;
    lua_gc(L, GC_SET_STEP, 0);
    lua_gc(L, GC_RESTART, 0);
}

/* No text or table of a script can look like an object: scripts may know where their memory lies, but not the secret. */
static uintptr_t seal(const Host *host, const Box *box) {
    return (uintptr_t)box ^ host->secret;
}

/* A finaliser would run on the stack of whatever allocates, and fail where that ends. Neither compiled nor managed code
   survives its error, so the memory itself tells which object scripts have let go of. */
static void note_freed(Host *host, Box *box) {
    if (box->seal != seal(host, box)) return;
    box->seal = 0;
    if (host->freed_count == host->freed_capacity) {
        int capacity = host->freed_capacity ? host->freed_capacity * 2 : 256;
        int *grown = realloc(host->freed, capacity * sizeof(int));
        if (!grown) return;
        host->freed = grown;
        host->freed_capacity = capacity;
    }
    host->freed[host->freed_count++] = box->object.slot;
}

/* Lua may run out of its share, the host may not: an error raised inside a managed call would end the process. */
static void *allocate(void *data, void *block, size_t before, size_t after) {
    Host *host = data;
    if (after > before && !host->running && active == host && host->used + (after - before) > host->tolerated) {
        end_soon(host);
        if (after - before > host->limit / 64) host->steps_to_error = 1;
        if (host->used + (after - before) > host->most) return NULL;
    }
    if (!after && before == host->object_size) note_freed(host, (Box *)((char *)block + before) - 1);
    void *result = host->alloc(host->alloc_data, block, before, after);
    if (result || !after) host->used += after - before;
    return result;
}

/* Half the stack is left to what nobody counts: sorting, formatting and requiring call scripts too, which may nest as
   deep as Lua's own stack goes. */
static void find_stack_floor(Host *host) {
    pthread_attr_t attributes;
    void *start;
    size_t size;
    host->thread = pthread_self();
    host->stack_floor = NULL;
    if (pthread_getattr_np(host->thread, &attributes)) return;
    if (!pthread_attr_getstack(&attributes, &start, &size)) host->stack_floor = (char *)start + size / 2;
    pthread_attr_destroy(&attributes);
}

static int is_stack_deep(const Host *host) {
    char here;
    return &here < host->stack_floor;
}

static void refuse_deep_stack(lua_State *L) {
    if (active && is_stack_deep(active)) luaL_error(L, "stack overflow");
}

/* Stands in front of library functions that call back into Lua and spend machine stack that Lua does not count. */
static int guarded(lua_State *L) {
    refuse_deep_stack(L);
    return ((lua_CFunction)lua_touserdata(L, UPVALUE - 1))(L);
}

static int guard(lua_State *L) {
    lua_CFunction function = lua_tocfunction(L, 1);
    if (!function) return luaL_error(L, "not a library function");
    lua_pushlightuserdata(L, (void *)function);
    lua_pushcclosure(L, guarded, 1);
    return 1;
}

static int never_compile(lua_State *L) {
    active->never_compiles = 1;
    return 0;
}

static int may_compile(lua_State *L) {
    lua_pushboolean(L, !active->never_compiles && !active->is_full);
    return 1;
}

static int check_depth(lua_State *L) {
    refuse_deep_stack(L);
    return 0;
}

/* The process ends when it can open no file any more. The system gives the lowest free number, which tells how many are
   open; the caller says which it can use. */
static int may_open(lua_State *L) {
    struct rlimit limit = {0};
    int next = open("/dev/null", O_RDONLY | O_CLOEXEC);
    if (next >= 0) close(next);
    getrlimit(RLIMIT_NOFILE, &limit);
    lua_pushboolean(L, next >= 0 && next < lua_tonumber(L, 1) && (rlim_t)next < limit.rlim_cur / 2);
    return 1;
}

static int keep_traceback(lua_State *L) {
    active->running = L; /* what the error's own text takes is no reason for another one */
    luaL_traceback(L, L, NULL, 1);
    lua_rawseti(L, REGISTRY, active->trace);
    lua_settop(L, 1);
    active->running = NULL;
    return 1;
}

static int host_call(lua_State *L) {
    Host *host = active;
    if (!lua_checkstack(L, ENTRY_SLOTS)) luaL_error(L, "stack overflow");
    host->running = L;
    int results = dispatch(L, lua_touserdata(L, UPVALUE - 1));
    host->running = NULL;
    if (results >= 0) return results;
    if (results == RAISE_WITH_PLACE) {
        luaL_where(L, 1);
        lua_insert(L, -2);
        lua_concat(L, 2);
    }
    return lua_error(L);
}

static int get_index(lua_State *L) {
    lua_gettable(L, 1);
    return 1;
}

static int set_index(lua_State *L) {
    lua_settable(L, 1);
    return 0;
}

static int reference(lua_State *L) {
    extern int luaL_ref(lua_State *, int);
    return luaL_ref(L, REGISTRY);
}

Host *host_open(lua_State **state, int id, size_t limit, int (*managed_dispatch)(lua_State *, void *), void *relieve) {
    Host *host = calloc(1, sizeof(Host));
    lua_State *L = luaL_newstate();
    if (!host || !L || getentropy(&host->secret, sizeof host->secret)) return NULL;
    dispatch = managed_dispatch;
    host->relieve = relieve;
    host->id = id;
    host->main = L;
    host->limit = host->tolerated = limit;
    host->most = MOST_EXCESS * limit;
    host->alloc = lua_getallocf(L, &host->alloc_data);
    lua_setallocf(L, allocate, host);
    lua_newuserdata(L, sizeof(Box));
    host->object_size = host->used;
    lua_settop(L, 0);
    lua_pushcclosure(L, keep_traceback, 0);
    host->handler = reference(L);
    lua_pushboolean(L, 0);
    host->trace = reference(L);
    lua_pushlstring(L, "not enough memory", 17);
    host->full_text = reference(L);
    *state = L;
    return host;
}

void host_close(Host *host, lua_State *L) {
    lua_setallocf(L, host->alloc, host->alloc_data); /* the machine frees its arena only through its own allocator */
    lua_close(L);
    free(host->freed);
    free(host);
}

Host *host_of(lua_State *L) {
    void *data;
    lua_getallocf(L, &data);
    return data;
}

void host_push_tools(lua_State *L) {
    static const struct { const char *name; lua_CFunction function; } tools[] = {
        {"guard", guard}, {"checkDepth", check_depth}, {"get", get_index}, {"set", set_index},
        {"mayOpen", may_open}, {"neverCompile", never_compile}, {"mayCompile", may_compile},
    };
    lua_createtable(L, 0, 7);
    for (size_t i = 0; i < sizeof tools / sizeof *tools; i++) {
        lua_pushcclosure(L, tools[i].function, 0);
        lua_setfield(L, -2, tools[i].name);
    }
}

void host_push_entry(lua_State *L, void *code, double value, int with_value) {
    lua_pushlightuserdata(L, code);
    if (with_value) lua_pushnumber(L, value);
    lua_pushcclosure(L, host_call, with_value ? 2 : 1);
}

void host_register(lua_State *L, int table, const char *name, size_t length, void *code) {
    lua_rawgeti(L, REGISTRY, table);
    lua_pushlstring(L, name, length);
    if (code) host_push_entry(L, code, 0, 0);
    else lua_pushboolean(L, 0);
    lua_rawset(L, -3);
    lua_settop(L, -2);
}

static int grow_stack(lua_State *L) {
    int count = *(int *)lua_touserdata(L, 1);
    return lua_checkstack(L, count) ? 0 : luaL_error(L, "stack overflow");
}

/* At the end of the stack the machine raises an error instead of answering. */
int host_reserve(lua_State *L, int count) {
    if (!lua_cpcall(L, grow_stack, &count)) return 1;
    lua_settop(L, -2);
    return 0;
}

/* Between frames: answers whether all of a full memory was looked through once more. */
int host_tidy(Host *host) {
    host->patience = PATIENCE;
    if (!host->is_full || !lua_gc(host->main, GC_STEP, FRAME_SHARE)) return 0;
    if (make_room(host)) end_full(host, host->main);
    return 1;
}

/* Leaves handler and function on the stack and answers the height that end of call restores. */
int host_begin_call(Host *host, lua_State *L, int function) {
    int top = lua_gettop(L);
    lua_rawgeti(L, REGISTRY, host->handler);
    lua_rawgeti(L, REGISTRY, function);
    return top;
}

int host_pcall(Host *host, lua_State *L, int arguments, int results, int handler) {
    Host *outer = active;
    lua_State *running = host->running;
    if (!pthread_equal(host->thread, pthread_self())) find_stack_floor(host);
    if (is_stack_deep(host)) {
        lua_settop(L, -arguments - 2);
        lua_pushlstring(L, "stack overflow", 14);
        return RUNTIME_ERROR;
    }
    active = host;
    host->running = NULL;
    int status = lua_pcall(L, arguments, results, handler);
    if (host->is_ending) settle_memory(host);
    host->running = running;
    active = outer;
    return status;
}

/* Foreign userdata is larger than the magic number that is read here: scripts cannot make empty ones. */
Box *host_box(lua_State *L, int index) {
    if (lua_type(L, index) != USERDATA) return NULL;
    Box *box = lua_touserdata(L, index);
    return box->magic == MAGIC ? box : NULL;
}

int host_push_known(Host *host, lua_State *L, int slot) {
    lua_rawgeti(L, REGISTRY, host->objects);
    lua_rawgeti(L, -1, slot);
    lua_remove(L, -2);
    if (lua_type(L, -1) == USERDATA) return 1;
    lua_settop(L, -2);
    return 0;
}

void host_push_new(Host *host, lua_State *L, int slot, int meta) {
    Box *box = lua_newuserdata(L, sizeof(Box));
    box->magic = MAGIC;
    box->kind = 0;
    box->object.state = host->id;
    box->object.slot = slot;
    box->seal = seal(host, box);
    lua_rawgeti(L, REGISTRY, meta);
    lua_setmetatable(L, -2);
    lua_rawgeti(L, REGISTRY, host->objects);
    lua_pushvalue(L, -2);
    lua_rawseti(L, -2, slot);
    lua_settop(L, -2);
}

void host_push_integer(lua_State *L, int kind, int64_t value, int meta) {
    Box *box = lua_newuserdata(L, sizeof(Box));
    box->magic = MAGIC;
    box->kind = kind;
    box->integer = value;
    box->seal = 0;
    lua_rawgeti(L, REGISTRY, meta);
    lua_setmetatable(L, -2);
}

/* The number that a value table's class carries at index 1, or 0 for anything else. */
int host_value_kind(lua_State *L, int index) {
    int kind = 0;
    if (lua_type(L, index) != TABLE || !lua_getmetatable(L, index)) return 0;
    lua_rawgeti(L, -1, 1);
    if (lua_type(L, -1) == NUMBER) kind = (int)lua_tonumber(L, -1);
    lua_settop(L, -3);
    return kind;
}

void host_push_value(Host *host, lua_State *L, int kind, const float *fields) {
    const ValueKind *value = &host->kinds[kind];
    lua_createtable(L, 0, value->count);
    for (int i = 0; i < value->count; i++) {
        lua_rawgeti(L, REGISTRY, value->keys[i]);
        lua_pushnumber(L, fields[i]);
        lua_rawset(L, -3);
    }
    lua_rawgeti(L, REGISTRY, value->meta);
    lua_setmetatable(L, -2);
}

int host_read_value(Host *host, lua_State *L, int index, int kind, float *fields) {
    const ValueKind *value = &host->kinds[kind];
    if (lua_type(L, index) != TABLE) return 0;
    if (index < 0) index += lua_gettop(L) + 1;
    for (int i = 0; i < value->count; i++) {
        lua_rawgeti(L, REGISTRY, value->keys[i]);
        lua_rawget(L, index);
        int is_number = lua_type(L, -1) == NUMBER;
        fields[i] = (float)lua_tonumber(L, -1);
        lua_settop(L, -2);
        if (!is_number) return 0;
    }
    return 1;
}
