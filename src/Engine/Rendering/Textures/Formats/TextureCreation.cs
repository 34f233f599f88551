/*
 * Flags that combine by bits; zero asks for no mip chain.
 */
namespace Kelmo.Engine;

[Flags]
public enum TextureCreation
{
    None = 0,
    MipChain = 1,
}
