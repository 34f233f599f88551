/*
 * Plays one client for the tests: calls such as Strike or Walk become binary messages that go out
 * through the given delegate, and what the server answers comes in through Hear, which turns it
 * into properties and lines of text to compare. Hear learns names by number from the Appear
 * messages. Later messages and the player's own blows and talks look names up there, so somebody
 * has to appear before anybody can name them.
 */
using System.Numerics;
using System.Text;
using Kelmo.Server;

namespace Kelmo.Tests.Server;

/// <summary>Somebody in a <see cref="SmallWorld"/>, who writes down what the server says.</summary>
sealed class SmallWorldPlayer(string name, Action<byte[]> send)
{
    /// <summary>
    /// Vanishing removes no entry, so the name can still be looked up afterwards; appearing again
    /// under the same number overwrites it.
    /// </summary>
    readonly Dictionary<uint, string> names = [];

    public string Name => name;

    public List<string> Heard { get; } = [];

    public int Health { get; private set; }

    public string Scene { get; private set; } = "";

    /// <summary>Where the player came in.</summary>
    public Vector2 Place { get; private set; }

    public string Bag { get; private set; } = "";

    public string Task { get; private set; } = "";

    /// <summary>Where the task leads; null for nowhere.</summary>
    public Vector2? Goal { get; private set; }

    public bool HasEcho { get; private set; }

    public void LogIn() => Send((int)GameMessage.Login, Text(name, 32));

    public void AskForEcho()
    {
        // Reset before sending, so that only an answer that is heard after this call sets it
        // again.
        HasEcho = false;
        Send((int)GameMessage.Echo);
    }

    /// <summary>
    /// The victim must have appeared to this player before, or the search for its number throws.
    /// </summary>
    public void Strike(string victim, bool withSkill = false) =>
        Send((int)WorldMessage.Strike, BitConverter.GetBytes(NumberOf(victim)), [withSkill ? (byte)1 : (byte)0]);

    public void Talk(string villager) => Send((int)WorldMessage.Talk, BitConverter.GetBytes(NumberOf(villager)));

    public void Use(string item) => Send((int)WorldMessage.Use, Text(item, 16));

    public void Walk(float x, float z) =>
        Send((int)WorldMessage.Walk, [1], BitConverter.GetBytes(x), BitConverter.GetBytes(z));

    public void Hear(ReadOnlySpan<byte> message)
    {
        var fields = new MessageReader(message);
        var kind = fields.Read<int>();
        // Two enums share one range of numbers: the echo is looked up in GameMessage, the rest in
        // WorldMessage. A kind without a case changes nothing.
        if (kind == (int)GameMessage.Echo)
            HasEcho = true;
        switch ((WorldMessage)kind)
        {
            case WorldMessage.Enter:
                // Read only to get past it: fields have no names or marks, so leaving one out
                // would shift all that follow.
                fields.Read<uint>();
                Scene = Text(fields.ReadText(16));
                Place = fields.Read<Vector2>();
                Send((int)WorldMessage.Enter);
                break;
            case WorldMessage.Appear:
                var number = fields.Read<uint>();
                fields.Read<byte>();
                fields.ReadText(16);
                // Has to be stored before SetHealth, which looks the number up.
                names[number] = Text(fields.ReadText(32));
                fields.Read<Vector2>();
                SetHealth(number, fields.Read<ushort>());
                Heard.Add($"{names[number]} appears");
                break;
            case WorldMessage.Vanish:
                Heard.Add($"{names[fields.Read<uint>()]} vanishes");
                break;
            case WorldMessage.Strike:
                var (striker, victim) = (fields.Read<uint>(), fields.Read<uint>());
                // The skill flag is read inside the text, which works because C# evaluates from
                // left to right: after both numbers and before the two fields below.
                Heard.Add($"{names[striker]} strikes {names[victim]}{(fields.Read<byte>() != 0 ? " with skill" : "")}");
                fields.Read<ushort>();
                SetHealth(victim, fields.Read<ushort>());
                break;
            case WorldMessage.Recover:
                var patient = fields.Read<uint>();
                SetHealth(patient, fields.Read<ushort>());
                if (fields.Read<byte>() != 0)
                    Heard.Add($"{names[patient]} drinks");
                break;
            case WorldMessage.Bag:
                // The first byte says how many pairs of name and count follow; two of them give
                // "gem_blue 1, gem_red 1".
                var items = new string[fields.Read<byte>()];
                foreach (ref var item in items.AsSpan())
                    item = $"{Text(fields.ReadText(16))} {fields.Read<ushort>()}";
                Bag = string.Join(", ", items);
                break;
            case WorldMessage.Task:
                // Title and two counts, as in "Beat dwarfs 1/2"; an empty title leaves " 0/0".
                Task = $"{Text(fields.ReadText(96))} {fields.Read<byte>()}/{fields.Read<byte>()}";
                // The place is in the message only if the flag before it is not zero.
                Goal = fields.Read<byte>() != 0 ? fields.Read<Vector2>() : null;
                break;
        }
    }

    static string Text(ReadOnlySpan<byte> bytes) => Encoding.UTF8.GetString(bytes);

    /// <summary>
    /// Pads by characters, not bytes, and cuts nothing off: only ASCII text of at most the given
    /// width fills the field exactly.
    /// </summary>
    static byte[] Text(string text, int width) => Encoding.UTF8.GetBytes(text.PadRight(width, '\0'));

    /// <summary>
    /// Goes by name, so the health of others is dropped.
    /// </summary>
    void SetHealth(uint number, int health)
    {
        if (names[number] == name)
            Health = health;
    }

    uint NumberOf(string other) => names.First(entry => entry.Value == other).Key;

    /// <summary>
    /// Kind and fields follow each other without separators: a walk has 4 + 1 + 4 + 4 = 13 bytes.
    /// </summary>
    void Send(int kind, params byte[][] fields) => send([.. BitConverter.GetBytes(kind), .. fields.SelectMany(static field => field)]);
}
