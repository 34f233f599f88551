/*
 * Checks the script bindings of the client's core types on a bare Lua state: shared values, the
 * log, and the descriptor and request objects. The constructor registers the bindings, and each
 * test then runs one script whose asserts do most of the checking. The scripts mix proper calls
 * with wrong ones wrapped in pcall, which fixes what a binding converts, what it ignores and what
 * it raises as an error.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class CoreBindingTests : IDisposable
{
    readonly LuaVmState scripts = new();

    public CoreBindingTests() => LuaBindingRegistrar.RegisterAll(scripts);

    public void Dispose() => scripts.Dispose();

    /// <summary>
    /// Values are converted to the field's type: 3.7 is cut to 3, nil becomes false, and 0.1 comes
    /// back as the nearest single-precision number, off by less than 1e-8. A number for a flag, a
    /// table for an integer or text for the builder raises an error. BatchCompletionsPerFrame is
    /// put back because its value outlives the script.
    /// </summary>
    [Fact]
    public void Shared_values_are_read_and_written()
    {
        scripts.DoString("""
            assert(GameDefines.LayerDistortionMask == -1 and GameDefines.LayerUI9 == 10)
            local kept = GameDefines.BatchCompletionsPerFrame
            GameDefines.BatchCompletionsPerFrame = 3.7
            assert(GameDefines.BatchCompletionsPerFrame == 3)
            GameDefines.BatchCompletionsPerFrame = kept
            GameDefines.ScriptFlag2 = nil
            assert(GameDefines.ScriptFlag2 == false)
            assert(not pcall(function() GameDefines.ScriptFlag2 = 1 end))
            assert(not pcall(function() GameDefines.ScriptInt1 = {} end))
            GameDefines.ScriptFloat1 = 0.1
            assert(GameDefines.ScriptFloat1 ~= 0.1 and math.abs(GameDefines.ScriptFloat1 - 0.1) < 1e-8)
            assert(GameDefines.AttachNodeNames.Length == 5)
            GameDefines.SharedTextBuilder = GameDefines.SharedTextBuilder
            assert(not pcall(function() GameDefines.SharedTextBuilder = 'text' end))
            """);
        // The numbers scripts see must agree with the engine's own tables: LayerUI9 is 10 above,
        // and so is the id of sorting layer "UI9".
        Assert.Equal("LayerGround", Layers.Name(GameDefines.Current.LayerGround));
        Assert.Equal(10, SortingLayers.Id("UI9"));
    }

    /// <summary>
    /// A trailing nil counts as an argument, so '{0} {1}' with 1 and nil passes, while '{1}' with 1
    /// alone raises an error. Text without arguments may contain braces. A table or a number in
    /// place of the text is an error, not a dropped line.
    /// </summary>
    [Fact]
    public void Scripts_log_at_every_level()
    {
        using var folder = new TemporaryFolder();
        using var run = new ClientRun(folder.Root);
        scripts.DoString("""
            ClientLog.Write(6, 'dropped')
            ClientLog.Info('braces {0}')
            ClientLog.Info('{0} {1}', 1, nil)
            ClientLog.StatLog('text')
            ClientLog.StatLog(4, '{0}', {})
            ClientLog.StatLog('{0}', 5)
            ClientLog.DebugFormat(5, 'LuaLog', 'a')
            ClientLog.Debug('{0}', 1)
            assert(not pcall(ClientLog.StatLog, {}))
            assert(not pcall(ClientLog.StatLog, 5))
            assert(not pcall(ClientLog.Info, '{1}', 1))
            assert(not pcall(ClientLog.LuaLog, 1))
            assert(ClientLog.LogEnabled and not ClientLog.RemoteLogEnabled)
            assert(ClientLog.New())
            """);
    }

    /// <summary>
    /// Merge copies the entries into "other", whose text shows the rules: 'Key' is written in lower
    /// case, and nil names or values are left out. Merging into nil does nothing, but an entry
    /// without a key raises an error. A request accepts a nil field name, answers '' for an unknown
    /// file and stays a non-post even with fields set. PostFile on a missing file must not raise an
    /// error at the call.
    /// </summary>
    [Fact]
    public void Descriptors_and_requests_are_made_and_filled()
    {
        scripts.DoString("""
            local d = KeyedStringDescriptor.New()
            d:AddEntry('Key', 'v', nil)
            d:SetNames('1', nil)
            local other = KeyedStringDescriptor.New()
            KeyedStringDescriptor.Merge(other, d)
            KeyedStringDescriptor.Merge(nil, d)
            KeyedStringDescriptor.IgnoreArray({ 'a' })
            assert(KeyedStringDescriptor.NullList() == nil)
            assert(other:Serialize() == '{first=1;key[]=v;}')
            assert(not pcall(d.AddEntry, d, nil, 'v', 'x'))

            local request = HttpFormRequest.New()
            request:SetUrl('http://127.0.0.1:1/')
            request:SetField('a', '1')
            request:SetField(nil, '1')
            request:SetTimeout(2.7)
            request:SetCallback(function() end)
            request:SetCallback(nil)
            request:SetFile('f', '/x')
            assert(request:GetFile('f') == '/x' and request:GetFile('g') == '')
            assert(request:GetUrl() == 'http://127.0.0.1:1/' and not request:IsPost())
            local transfer = WwwTransfer.New()
            transfer:SetField('a', '1')
            transfer:SetBinaryField('f', 'n', 'm')
            transfer:PostFile('http://127.0.0.1:1/', '/missing', function() end)
            assert(HttpFormRequest.New(false) and not pcall(HttpFormRequest.New, true, 1))
            """);
    }
}
