namespace Kelmo.Engine;

/// <summary>Which labels show which font: they are told when its characters move.</summary>
internal sealed class FontUsers
{
    const int MostRounds = 2;

    readonly List<(Font Font, List<TextLabel> Labels)> users = [];

    public void Add(Font font, TextLabel label)
    {
        foreach (var (known, labels) in users)
        {
            if (!ReferenceEquals(known, font))
                continue;
            labels.Add(label);
            return;
        }

        users.Add((font, [label]));
    }

    public void Remove(Font font, TextLabel label)
    {
        for (var i = 0; i < users.Count; i++)
        {
            if (!ReferenceEquals(users[i].Font, font) || !users[i].Labels.Remove(label))
                continue;
            if (users[i].Labels.Count == 0)
                users.RemoveAt(i);
            return;
        }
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
                for (var n = 0; n < labels.Count; n++)
                    Guard.Run(labels[n], static label => label.FontTextureChanged());
            font.UpdateTexture();
        }
    }
}
