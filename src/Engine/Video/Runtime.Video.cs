/*
 * Holds the video system where players register once their film opens.
 */
namespace Kelmo.Engine;

internal sealed partial class Runtime
{
    public VideoSystem Videos { get; } = new();
}
