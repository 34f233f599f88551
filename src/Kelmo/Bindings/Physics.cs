using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(Physics), Numbers = true)]
[assembly: LuaMember(typeof(Physics), nameof(Physics.RayCast), Numbers = true, NilOnFalse = true)]
[assembly: LuaClass("Engine", typeof(Rigidbody))]
[assembly: LuaClass("Engine", typeof(Collider))]
[assembly: LuaMember(typeof(Collider), nameof(Collider.RayCast), NilOnFalse = true)]
[assembly: LuaClass("Engine", typeof(BoxCollider))]
