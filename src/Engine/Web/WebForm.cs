using System.Security.Cryptography;
using System.Text;

namespace Kelmo.Engine;

/// <summary>
/// Fields and then files for an HTTP POST, each in the order in which they were added. Encoded like the form of a web
/// page, or as multipart data once it holds a file.
/// </summary>
public sealed class WebForm
{
    readonly List<(string Name, string Value)> fields = [];
    readonly List<(string Headers, byte[] Content)> parts = [];
    readonly List<(string Headers, byte[] Content)> files = [];
    readonly string boundary = RandomNumberGenerator.GetString(
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", 40);

    /// <summary>Multipart also without a file.</summary>
    public bool IsMultipart { get; set; }

    public string ContentType => IsMultipart
        ? $"multipart/form-data; boundary=\"{boundary}\""
        : "application/x-www-form-urlencoded";

    public void AddField(string name, string? value)
    {
        value ??= "";
        fields.Add((name, value));
        AddPart(parts, "text/plain; charset=\"utf-8\"", $"name=\"{Quoted(name)}\"", Encoding.UTF8.GetBytes(value));
    }

    public void AddFile(string name, byte[] content, string fileName, string mimeType = "application/octet-stream")
    {
        IsMultipart = true;
        AddPart(files, OneLine(mimeType), $"name=\"{Quoted(name)}\"; filename=\"{Quoted(fileName)}\"", content);
    }

    public byte[] ToBytes()
    {
        if (!IsMultipart)
            return Encoding.ASCII.GetBytes(ToQuery());
        var body = new MemoryStream();
        foreach (var (headers, content) in parts.Concat(files))
        {
            body.Write(Encoding.UTF8.GetBytes($"--{boundary}\r\n{headers}\r\n\r\n"));
            body.Write(content);
            body.Write("\r\n"u8);
        }

        body.Write(Encoding.ASCII.GetBytes($"--{boundary}--\r\n"));
        return body.ToArray();
    }

    /// <summary>The fields as they stand behind the question mark of an address.</summary>
    public string ToQuery() => string.Join('&', fields.Select(
        field => $"{Uri.EscapeDataString(field.Name)}={Uri.EscapeDataString(field.Value)}"));

    static void AddPart(List<(string Headers, byte[] Content)> to, string type, string disposition, byte[] content) =>
        to.Add(($"Content-Type: {type}\r\nContent-disposition: form-data; {disposition}", content));

    // As browsers write them: a name can't end its quotes or its line.
    static string Quoted(string text) => OneLine(text).Replace("\"", "%22");

    static string OneLine(string text) => text.Replace("\r", "%0D").Replace("\n", "%0A");
}
