/*
 * Keeps a camera's command buffers in one list, each paired with its moment, and adds, finds and
 * removes them by comparing those numbers. A buffer may stand there several times.
 */
namespace Kelmo.Engine;

public sealed partial class Camera
{
    readonly List<(int Moment, CommandBuffer Buffer)> commands = [];

    public int CommandBufferCount => commands.Count;

    /// <param name="moment">Any number: when the buffer would be drawn.</param>
    public void ClearCommandBuffers(int moment) => commands.RemoveAll(entry => entry.Moment == moment);

    public void ClearAllCommandBuffers() => commands.Clear();

    public void AddCommandBuffer(int moment, CommandBuffer? buffer)
    {
        if (buffer != null)
            commands.Add((moment, buffer));
    }

    /// <summary>
    /// The queue makes no difference: the buffer joins the same list.
    /// </summary>
    public void AddAsyncCommandBuffer(int moment, CommandBuffer? buffer, int queue) => AddCommandBuffer(moment, buffer);

    public void RemoveCommandBuffer(int moment, CommandBuffer? buffer) =>
        commands.RemoveAll(entry => entry.Moment == moment && entry.Buffer == buffer);

    /// <summary>
    /// A new array in the order of adding, empty when nothing matches.
    /// </summary>
    public CommandBuffer[] GetCommandBuffers(int moment) =>
        [.. commands.Where(entry => entry.Moment == moment).Select(static entry => entry.Buffer)];
}
