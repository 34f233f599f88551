/*
 * Checks two converters: JsonHelper, which turns objects into JSON text and back, and StructBytes,
 * which does the same for records and raw bytes. The JSON tests make a round trip, then feed in
 * text that must be converted, refused or searched for a key. The record test compares exact
 * bytes, so it also fixes the order of fields and bytes.
 */
using System.Text.Json;

namespace Kelmo.Tests;

public class JsonAndRecordTests
{
    sealed class Manifest
    {
        public string? label;
        public int version;
        public Dictionary<string, Manifest>? parts;
        public List<string> Names { get; set; } = [];
    }

    record struct Header(uint Magic, int Version, uint Size);

    [Fact]
    public void Objects_travel_as_json_by_their_public_members()
    {
        var text = JsonHelper.ToJson(new Manifest
        {
            label = "/res/\"你好\"", version = 3, parts = new() { ["a"] = new() { Names = ["x"] } },
        });

        var copy = JsonHelper.ToObjectFromReader<Manifest>(new StringReader(text));

        Assert.Contains("\n  \"label\": \"/res/\\\"你好\\\"\",\n  \"version\": 3,", text);
        Assert.Equal(("/res/\"你好\"", 3, "x"), (copy.label, copy.version, copy.parts!["a"].Names[0]));
    }

    [Fact]
    public void Numbers_fill_texts()
    {
        // A long cannot hold this number and a double would round it, so its digits must reach the
        // string unchanged.
        var read = JsonHelper.ToObject<Dictionary<string, string>>("""{"offset": 18446744073709551615, "key": "7"}""");

        Assert.Equal(("18446744073709551615", "7"), (read["offset"], read["key"]));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("")]
    [InlineData("{\"version\": \"x\"}")]
    [InlineData("{\"version\": 1")]
    public void Text_that_does_not_fit_is_refused(string text) =>
        Assert.Throws<JsonException>(() => JsonHelper.ToObject<Manifest>(text));

    /// <summary>
    /// A key whose value is null still counts as present, while an equal array element or bare
    /// string does not.
    /// </summary>
    [Theory]
    [InlineData("{\"a\": null}", true)]
    [InlineData("{\"b\": 1}", false)]
    [InlineData("[\"a\"]", false)]
    [InlineData("\"a\"", false)]
    [InlineData("null", false)]
    public void Only_an_object_has_keys(string text, bool found) =>
        Assert.Equal(found, JsonHelper.HasKey(JsonHelper.ToData(text), "a"));

    [Fact]
    public void A_key_given_twice_is_refused_at_once() =>
        Assert.ThrowsAny<JsonException>(() => JsonHelper.ToData("""{"a": 1, "a": 2}"""));

    [Fact]
    public void Records_are_read_from_the_start_of_enough_bytes()
    {
        var header = new Header(0x53464441, -2, 5);

        var bytes = StructBytes.StructToBytes(header);

        // The lowest byte comes first, so -2 gives FE FF FF FF. Three 4-byte fields make 12 bytes:
        // 13 are enough, the 11 left after skipping one give null.
        Assert.Equal([0x41, 0x44, 0x46, 0x53, 0xFE, 0xFF, 0xFF, 0xFF, 5, 0, 0, 0], bytes);
        Assert.Equal(header, StructBytes.BytesToStruct<Header>([.. bytes, 9]));
        Assert.Null(StructBytes.BytesToStruct<Header>(bytes.AsSpan(1)));
    }
}
