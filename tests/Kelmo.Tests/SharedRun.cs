using Xunit.v3;

namespace Kelmo.Tests;

/// <summary>Tests that take seconds, most of them with whole clients: a run begins with them and takes them one by one.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class LongTestsAttribute : Attribute;

/// <summary>What ./test runs in several programs at once. In any other run one does everything.</summary>
static class SharedRun
{
    static readonly string? folder = Environment.GetEnvironmentVariable("KELMO_SHARED_RUN");

    /// <summary>What one program takes at a time: a class, or a long test.</summary>
    public static (string Name, bool IsLong) PartOf(IXunitTestCase test)
    {
        var testClass = test.TestClass.Class;
        var isLong = testClass.IsDefined(typeof(LongTestsAttribute), false);
        return (isLong ? test.UniqueID : testClass.FullName!, isLong);
    }

    /// <summary>Whether a part is this program's: a file that only one of them can create says so.</summary>
    public static bool Take(string part)
    {
        if (folder == null)
            return true;
        var file = Path.Combine(folder, part);
        try
        {
            File.Open(file, FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException) when (File.Exists(file))
        {
            return false;
        }
    }
}
