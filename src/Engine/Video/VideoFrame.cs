/*
 * Carries one decoded picture, four bytes a pixel, bottom row first.
 */
namespace Kelmo.Engine;

internal readonly record struct VideoFrame(int Width, int Height, byte[] Pixels);
