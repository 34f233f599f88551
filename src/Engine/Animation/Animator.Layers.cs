/*
 * Answers questions about the layers and looks up states for the methods that play and fade.
 * Nearly everything goes through Player, which turns a layer number into its LayerPlayer, gives
 * null when there are no layers at all and throws for a number out of range. The callers turn that
 * null into an empty or zero answer. Find adds the search across layers and reports a state that
 * is missing.
 */
namespace Kelmo.Engine;

// What the layers play. Without a controller there is nothing to tell; a layer that the controller lacks is an error.
public partial class Animator
{
    public int LayerCount => layers.Length;

    public object[] GetBehaviours(int fullPathHash, int layer) => [];

    public string LayerName(int layer) => Player(layer)?.Layer.Name ?? "";

    /// <summary>-1 when there is none.</summary>
    public int LayerIndex(string name) => Array.FindIndex(layers, player => player.Layer.Name == name);

    public float GetLayerWeight(int layer) => Player(layer)?.Weight ?? 0;

    public void SetLayerWeight(int layer, float weight)
    {
        // The weight is checked only if there is a player. Clamping brings 1.5 to 1, while NaN and
        // infinities throw.
        if (Player(layer) is { } player)
            player.Weight = Math.Clamp(Finite(weight, nameof(weight)), 0, 1);
    }

    public StateInfo CurrentState(int layer) =>
        Player(layer) is { } player ? Describe(player, player.Current) : default;

    /// <summary>What the layer fades to; all 0 when it does not fade.</summary>
    public StateInfo NextState(int layer) =>
        Player(layer) is { IsFading: true } player ? Describe(player, player.Next) : default;

    public TransitionInfo Transition(int layer) => Player(layer)?.Transition ?? default;

    public int CurrentClipCount(int layer) => Player(layer)?.Current.State!.Clip == null ? 0 : 1;

    /// <summary>
    /// Next may have no state, hence the question mark, whereas a layer's current state is taken to
    /// be there.
    /// </summary>
    public int NextClipCount(int layer) => Player(layer)?.Next.State?.Clip == null ? 0 : 1;

    public ClipWeight[] CurrentClips(int layer) => CurrentClip(layer) is { } clip ? [clip] : [];

    public void CurrentClips(int layer, List<ClipWeight> into) => Fill(into, CurrentClip(layer));

    public ClipWeight[] NextClips(int layer) => NextClip(layer) is { } clip ? [clip] : [];

    public void NextClips(int layer, List<ClipWeight> into) => Fill(into, NextClip(layer));

    public bool InTransition(int layer) => Player(layer) is { IsFading: true };

    /// <summary>
    /// Asks the layer directly and not through Find, so a miss leaves no warning in the log.
    /// </summary>
    public bool HasState(int layer, int hash) => Player(layer)?.Layer.Find(hash) != null;

    /// <summary>
    /// The caller's list is emptied even when there is no clip to put in.
    /// </summary>
    static void Fill(List<ClipWeight> into, ClipWeight? clip)
    {
        into.Clear();
        if (clip is { } one)
            into.Add(one);
    }

    /// <summary>
    /// The two sides of a fade share a weight of 1: at a fraction of 0.25 this clip counts 0.75 and
    /// the next one 0.25.
    /// </summary>
    ClipWeight? CurrentClip(int layer) => Player(layer) is { } player && player.Current.State!.Clip is { } clip
        ? new ClipWeight(clip, 1 - player.Fraction)
        : null;

    ClipWeight? NextClip(int layer) => Player(layer) is { } player && player.Next.State?.Clip is { } clip
        ? new ClipWeight(clip, player.Fraction)
        : null;

    StateInfo Describe(LayerPlayer player, in PlayingState playing) =>
        new(player.Layer, playing, Repeats(playing.State!));

    /// <summary>
    /// The cast makes negative numbers huge, so one comparison covers both ends of the range.
    /// </summary>
    LayerPlayer? Player(int layer)
    {
        if ((uint)layer < (uint)layers.Length)
            return layers[layer];
        return layers.Length == 0
            ? null
            : throw new ArgumentOutOfRangeException(nameof(layer), layer, $"{Name} has {layers.Length} layers");
    }

    (LayerPlayer Player, ControllerState State)? Find(int hash, string? name, int layer)
    {
        // AnyLayer is -1 and must not reach Player, which would throw for it. The search then goes
        // from layer 0 upwards, and the first layer with the state wins.
        if (layer != AnyLayer)
        {
            if (Player(layer) is { } player && player.Layer.Find(hash) is { } state)
                return (player, state);
        }
        else
        {
            foreach (var player in layers)
                if (player.Layer.Find(hash) is { } state)
                    return (player, state);
        }

        Miss("state", hash, name);
        return null;
    }
}
