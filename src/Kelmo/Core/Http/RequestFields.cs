using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The fields that scripts give a request, in the order in which they were first set.</summary>
internal sealed class RequestFields
{
    readonly OrderedDictionary<string, string?> values = [];

    /// <summary>Adds a field or changes its value in place.</summary>
    public void Set(string? name, string? value)
    {
        if (name == null)
            ClientLog.Info("A form field needs a name.");
        else
            values[name] = value;
    }

    public void Clear() => values.Clear();

    public WebForm ToForm()
    {
        var form = new WebForm();
        foreach (var (name, value) in values)
            form.AddField(name, value);
        return form;
    }

    /// <summary>
    /// Names and values stand as they are, so that callers may escape them; what would end the query is escaped here.
    /// </summary>
    public string AddTo(string url)
    {
        var whole = new StringBuilder(url);
        var separator = url.Contains('?') ? '&' : '?';
        foreach (var (name, value) in values)
        {
            whole.Append(separator).Append($"{name}={value}".Replace("#", "%23"));
            separator = '&';
        }

        return whole.ToString();
    }
}
