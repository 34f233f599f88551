using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Kelmo.Packer;

/// <summary>Ids come from the source's path and the part's name, so packing one bundle again never breaks
/// another.</summary>
internal static class AssetIds
{
    public static ulong Of(string path, string part = "") =>
        BinaryPrimitives.ReadUInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(part.Length == 0 ? path
            : $"{path}#{part}")));
}
