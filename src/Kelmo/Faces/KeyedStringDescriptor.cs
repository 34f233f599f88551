using System.Text;

namespace Kelmo;

/// <summary>
/// Three texts, a list of entries and three flags that scripts put together and render into one text. Nothing is
/// escaped, and the host gives it no meaning.
/// </summary>
public partial class KeyedStringDescriptor
{
    readonly List<(string Key, string? Value, string? Extra)> entries = [];
    string? firstText = "";
    string? secondText = "";
    string? thirdText = "";
    bool flagA;
    bool flagB;
    bool flagC;

    /// <summary>
    /// Adds the source's entries whose keys the target lacks, and its first two texts when the target has no first.
    /// </summary>
    public static void Merge(KeyedStringDescriptor? target, KeyedStringDescriptor? source)
    {
        if (target == null || source == null)
            return;
        if (string.IsNullOrEmpty(target.firstText) && !string.IsNullOrEmpty(source.firstText))
            target.SetNames(source.firstText, source.secondText);
        foreach (var (key, value, extra) in source.entries.ToArray())
        {
            if (!target.entries.Exists(entry => entry.Key == key))
                target.AddEntry(key, value, extra);
        }
    }

    /// <summary>The key is stored in lower case and need not be unique.</summary>
    public void AddEntry(string key, string? value, string? extra) =>
        entries.Add((key.ToLowerInvariant(), value, extra));

    public void SetFirst(string? first) => firstText = first;

    public void SetNames(string? first, string? second) => (firstText, secondText) = (first, second);

    public void SetThird(string? third) => thirdText = third;

    public void SetFlagA(bool value) => flagA = value;

    public bool GetFlagA() => flagA;

    public void SetFlagC(bool value) => flagC = value;

    public bool GetFlagC() => flagC;

    public void EnableFlagB() => flagB = true;

    public void LogEntries()
    {
        foreach (var (key, value, extra) in entries)
            ClientLog.Info("{0} = {1} ({2})", key, value, extra);
        ClientLog.Info("texts: {0}, {1}, {2}", firstText, secondText, thirdText);
        ClientLog.Info("flags: {0}, {1}, {2}", flagC, flagA, flagB);
    }

    /// <summary>The texts that are not empty, with the entries before the third.</summary>
    public string Serialize()
    {
        var text = new StringBuilder("{");
        Append(text, "first=", firstText);
        Append(text, "second=", secondText);
        foreach (var (key, value, extra) in entries)
            text.Append(key).Append('[').Append(extra).Append("]=").Append(value).Append(';');
        Append(text, "third=", thirdText);
        return text.Append('}').ToString();
    }

    static void Append(StringBuilder text, string opener, string? part)
    {
        if (!string.IsNullOrEmpty(part))
            text.Append(opener).Append(part).Append(';');
    }
}
