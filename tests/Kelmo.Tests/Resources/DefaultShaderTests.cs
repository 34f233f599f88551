/*
 * Builds each default shader from its source on the engine thread and checks that the device
 * supports it.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Packer;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class DefaultShaderTests(EngineThread engine)
{
    [Fact]
    public void The_device_takes_every_shader_that_games_are_given() => engine.Run(() =>
    {
        var defaults = Path.Combine(AppContext.BaseDirectory, "Defaults");
        var sources = new SourceReader(new SourceFolder(defaults));
        var files = Directory.GetFiles(Path.Combine(defaults, "shader"), "*.shader");
        // Without this an empty folder would pass, since a check over no files succeeds.
        Assert.NotEmpty(files);
        Assert.All(files, file =>
        {
            // The source folder is passed along as well as the path within it.
            var text = ShaderText.Build($"shader/{Path.GetFileName(file)}", sources);
            Assert.True(Shader.Read(System.Text.Encoding.UTF8.GetString(text), file).IsSupported);
        });
    });
}
