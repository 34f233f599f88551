/*
 * Names the three recorder states; Off is 0, the default value.
 */
namespace Kelmo.Engine;

public enum RecorderMode
{
    Off,
    Playback,
    Recording,
}
