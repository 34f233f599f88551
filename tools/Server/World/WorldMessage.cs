namespace Kelmo.Server;

/// <summary>What the sample game says beyond <see cref="GameMessage"/>. Actors go by numbers; places are x and z.</summary>
public enum WorldMessage
{
    /// <summary>To the client: own number (I), scene (s16), place (ff). Back, without fields, when that scene stands.</summary>
    Enter = 10,

    /// <summary>Number (I), kind (C), model (s16), name (s32), place (ff), health and its most (HH), riding (C).</summary>
    Appear = 11,

    /// <summary>Number (I).</summary>
    Vanish = 12,

    /// <summary>
    /// Number (I), metres a second (f), count (C), corners of the way (ff each). To the server without the first two.
    /// </summary>
    Walk = 13,

    /// <summary>
    /// To the server: victim (I), with skill (C). Back: striker, victim (II), with skill (C), damage, health left (HH).
    /// </summary>
    Strike = 14,

    /// <summary>
    /// Number (I), health (H), by a potion (C): else it was time. Who stands up again appears anew.
    /// </summary>
    Recover = 15,

    /// <summary>To the server: text (s240). Back: number (I), name (s32), text (s240).</summary>
    Say = 16,

    /// <summary>To the server: 1 or 0 (C). Back: number (I), riding (C).</summary>
    Ride = 17,

    /// <summary>Count (C), then item (s16) and how many (H) each.</summary>
    Bag = 18,

    /// <summary>To the server: item (s16).</summary>
    Use = 19,

    /// <summary>To the server: villager (I), who answers with <see cref="Say"/>.</summary>
    Talk = 20,

    /// <summary>
    /// What to do next (s96), how often it is done and must be (CC), where: with a place (C), the place (ff). It is done when
    /// both numbers are the same, but not 0; another one follows.
    /// </summary>
    Task = 21,

    /// <summary>What stands written over a place of the scene (s48), the place (ff).</summary>
    Sign = 22,

    /// <summary>How late it is in the world, in seconds (f).</summary>
    Clock = 23,
}
