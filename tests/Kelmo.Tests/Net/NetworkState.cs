namespace Kelmo.Tests.Net;

/// <summary>The message codec and the client connection are one per process: their tests take turns.</summary>
[CollectionDefinition(nameof(NetworkState))]
public sealed class NetworkState : ICollectionFixture<NetworkState>, IDisposable
{
    public static readonly byte[] Key = [.. Enumerable.Range(0, 16).Select(i => (byte)i)];

    readonly string formerRoot = ClientPaths.PersistentRoot;

    public NetworkState()
    {
        MessageCipher.SetKey(Key);
        ClientPaths.PersistentRoot = Storage.FullName;
    }

    public DirectoryInfo Storage { get; } = Directory.CreateTempSubdirectory("kelmo-net");

    public void Dispose()
    {
        MessageCipher.SetKey(FixedKeys.Message);
        ClientPaths.PersistentRoot = formerRoot;
        Storage.Delete(recursive: true);
    }
}
