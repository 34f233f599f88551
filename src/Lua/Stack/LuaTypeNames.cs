/*
 * Spells a type for messages by recursion through array elements and generic arguments: a list of
 * int arrays becomes List<Int32[]>.
 */
namespace Kelmo.Lua;

/// <summary>How messages spell a type.</summary>
static class LuaTypeNames
{
    internal static string Of(Type type)
    {
        if (type.IsArray)
            return $"{Of(type.GetElementType()!)}[]";
        if (!type.IsGenericType)
            return type.Name;
        var name = type.Name.Split('`')[0];
        return $"{name}<{string.Join(", ", type.GetGenericArguments().Select(Of))}>";
    }
}
