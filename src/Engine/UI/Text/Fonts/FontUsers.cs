namespace Kelmo.Engine;

/// <summary>Which labels show which font: they are told when its characters move.</summary>
internal sealed class FontUsers
{
    /// <summary>Once for places in a larger picture, and once more whenever letters get coarser.</summary>
    const int MostRounds = 8;

    readonly List<(Font Font, List<TextLabel> Labels)> users = [];

    public void Add(Font font, TextLabel label)
    {
        if (LabelsOf(font) is { } labels)
            labels.Add(label);
        else
            users.Add((font, [label]));
    }

    public void Remove(Font font, TextLabel label)
    {
        if (LabelsOf(font) is not { } labels)
            return;
        labels.Remove(label);
        if (labels.Count == 0)
            users.RemoveAll(user => ReferenceEquals(user.Labels, labels));
    }

    public void Tell(Font font)
    {
        if (LabelsOf(font) is { } labels)
            Tell(labels);
    }

    /// <summary>Labels build with the new places at once; that may move characters a second time.</summary>
    public void FollowMoves()
    {
        for (var i = 0; i < users.Count; i++)
        {
            var (font, labels) = users[i];
            if (!font.IsAlive)
                continue;
            for (var round = 0; round < MostRounds && font.ReportMoves(); round++)
                Tell(labels);
            font.UpdateTexture();
        }
    }

    static void Tell(List<TextLabel> labels)
    {
        for (var i = 0; i < labels.Count; i++)
            Guard.Run(labels[i], static label => label.FontTextureChanged());
    }

    List<TextLabel>? LabelsOf(Font font)
    {
        foreach (var (known, labels) in users)
            if (ReferenceEquals(known, font))
                return labels;
        return null;
    }
}
