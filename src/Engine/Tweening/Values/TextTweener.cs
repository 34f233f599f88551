using System.Text;

namespace Kelmo.Engine;

/// <summary>Types a text in the place of the one that was there.</summary>
internal sealed class TextTweener : ValueTweener<string>
{
    const string UpperCase = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    const string LowerCase = "abcdefghijklmnopqrstuvwxyz";
    const string Digits = "0123456789";

    readonly TextMarkup markup = new();
    readonly StringBuilder typed = new();
    string fillers = "";

    /// <summary>Tags are there from the start, so that they act on what is typed between them.</summary>
    public bool HasMarkup { get; set; }

    public void Scramble(TextScramble kind, string? characters) => fillers = kind switch
    {
        TextScramble.Any => UpperCase + LowerCase + Digits,
        TextScramble.UpperCase => UpperCase,
        TextScramble.LowerCase => LowerCase,
        TextScramble.Digits => Digits,
        TextScramble.Given => characters ?? "",
        _ => "",
    };

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        HasMarkup = false;
        fillers = "";
    }

    // A text takes the place of another: they do not add up from pass to pass.
    private protected override void Rebase(bool fromEnd)
    {
    }

    private protected override string Read(object? value) => Convert.ToString(value) ?? "";

    private protected override string Sum(string left, string right) => left + right;

    private protected override string Difference(string from, string to) => to;

    private protected override string Between(string from, string to, float fraction)
    {
        markup.Read(HasMarkup ? to : "");
        var count = Math.Round((to.Length - markup.Tags.Sum(tag => tag.End - tag.Start)) * (double)fraction);
        typed.Clear();
        for (var i = 0; i < to.Length; i++)
        {
            // A character of two units comes and stays away as a whole.
            var length = char.IsSurrogatePair(to, i) ? 2 : 1;
            if (IsTag(i) || (count -= length) >= 0)
                typed.Append(to, i, length);
            else if (fillers.Length > 0)
                typed.Append(char.IsWhiteSpace(to[i]) ? to[i] : fillers[Random.Shared.Next(fillers.Length)]);
            i += length - 1;
        }

        return typed.ToString();
    }

    private protected override double Length() => End.Length;

    bool IsTag(int index)
    {
        foreach (var (start, end) in markup.Tags)
            if (index >= start && index < end)
                return true;
        return false;
    }
}
