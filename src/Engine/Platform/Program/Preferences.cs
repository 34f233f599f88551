/*
 * Gives typed access to the runtime's PreferenceFile, where each value is a text: SetInt with 5 is
 * read by GetText as "5".
 */
namespace Kelmo.Engine;

/// <summary>Small values that outlive the program, by key.</summary>
public static class Preferences
{
    static PreferenceFile File => Runtime.Current.Preferences;

    public static bool Has(string key) => File.Find(key) != null;

    /// <summary>
    /// A missing key and a text that is no int, such as "abc", both give the fallback.
    /// </summary>
    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(File.Find(key), out var value) ? value : fallback;

    public static string GetText(string key, string fallback = "") => File.Find(key) ?? fallback;

    public static void SetInt(string key, int value) => File.Set(key, value.ToString());

    public static void SetText(string key, string value) => File.Set(key, value);

    public static void Remove(string key) => File.Set(key, null);
}
