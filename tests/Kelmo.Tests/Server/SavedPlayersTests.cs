/*
 * Checks that a server whose players' file cannot be written keeps taking logins, and writes the
 * file once the obstacle is gone. A client talks to a sample server over loopback, and its
 * callback collects each message as hex in one shared list. The client has to be updated for
 * answers to come in, so waiting goes through Pump, which updates it before it looks at the
 * condition.
 */
using System.Net;
using Kelmo.Server;
using Kelmo.Tests.Net;

namespace Kelmo.Tests.Server;

[Collection(nameof(NetworkState))]
public sealed class SavedPlayersTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly ConnectionManager client = new();
    readonly List<string> received = [];

    public SavedPlayersTests()
    {
        ResourceWorld.Put(folder["package/res/world.json"], ResourceWorld.Bytes("""
            { "firstScene": "yard", "scenes": { "yard": { "start": [3, 4], "residents": [], "gates": [] } } }
            """));
        client.Received = (_, message) => received.Add(Convert.ToHexString(message));
        client.Start();
    }

    public void Dispose()
    {
        client.Stop();
        folder.Dispose();
    }

    [Fact]
    public void A_folder_that_cannot_be_written_ends_no_game_and_players_are_saved_when_it_can()
    {
        // A directory takes this name, so no file can be opened for writing under it until it is
        // deleted.
        var obstacle = Directory.CreateDirectory(folder["players.json.new"]);
        using var server = new SampleServer(folder.Root);
        LogIn(server, "Ana");
        LogIn(server, "Ben");
        Assert.False(File.Exists(folder["players.json"]));

        // Nobody ends the server properly.
        obstacle.Delete();
        // The server still runs here, as its using ends with the method, so the file comes from
        // its own saving. Ben came last, so his entry shows that the later login was kept too.
        Assert.True(Pump(() => File.Exists(folder["players.json"])
            && File.ReadAllText(folder["players.json"]).Contains("\"Ben\":{\"Scene\":\"yard\"")));
    }

    /// <summary>Who logs in under a new name leaves under the old one.</summary>
    void LogIn(SampleServer server, string name)
    {
        var connection = client.Connect(IPAddress.Loopback, (ushort)server.Game.Port, 5000);
        // Kind 1 in four little-endian bytes, then the name filled up with zeros to 32: 36 bytes
        // for "Ana".
        byte[] message = [1, 0, 0, 0, .. ResourceWorld.Bytes(name.PadRight(32, '\0'))];
        Assert.True(client.Send(connection, message));
        Assert.True(Pump(() => received.Exists(static answer => answer.StartsWith("0100000001"))));
        // Otherwise the next login would take this answer for its own and not wait.
        received.Clear();
        client.Disconnect(connection);
    }

    bool Pump(Func<bool> condition) => Patience.Until(
        () =>
        {
            client.Update();
            return condition();
        });
}
