/*
 * Adds effects to an EntityWorld: the constructor starts that world, loads the effect
 * configuration and defines script functions that play an effect in the scene or on an entity.
 * Tests then alternate between Run, which changes things through scripts, and Frames or RunUntil,
 * which let time pass. Both sides share state through global script variables: a name assigned in
 * Run can be handed to Get, NodeOf or ModelOf as an expression. Disposing it disposes the world
 * beneath.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>A started client whose scripts play effects. Each test begins with a new one.</summary>
sealed class EffectWorld : IDisposable
{
    /// <summary>
    /// The function note returns another function, so its text reaches the log only when that one
    /// is called, for instance as a callback. Keys get an m in front, so { Kind = 1 } sets mKind.
    /// The fields are applied last and therefore win over what the helper set itself.
    /// </summary>
    const string Helpers = """
        log = {}
        function note(text) return function() log[#log + 1] = text end end

        -- Plays an effect in the scene; the fields of the table are those of the parameters, without their m.
        function play(name, fields)
            local params = SceneEffectParams.New()
            params:Reset()
            params.mEffectName = name
            for key, value in pairs(fields or {}) do params['m' .. key] = value end
            local effect = SceneEffectPool.Instance():Get()
            effect:Play(params)
            return effect
        end

        -- The same on an entity.
        function add(entity, name, mode, fields, bone, offset)
            local params = EffectSpawnParams.New()
            params:Reset()
            params.mEffectName = name
            params.mAttachInfo:Set(mode, bone or '', offset or Vector3.New(0, 0, 0))
            for key, value in pairs(fields or {}) do params['m' .. key] = value end
            return entity:AddEffect(params)
        end
        """;

    readonly EntityWorld world;

    public EffectWorld(EntityGame game)
    {
        // The world comes first because the two lines below need its running client: one reaches
        // the effect manager through a static property, the other runs a script.
        world = new EntityWorld(game);
        Effects.LoadEffectConfig();
        Run(Helpers);
    }

    /// <summary>
    /// Looked up at each use and not stored, so it is whatever manager is current at that moment.
    /// </summary>
    public EffectManager Effects => EffectManager.Current;

    public ResourceWorld Files => world.Files;

    public void Dispose() => world.Dispose();

    public void Run(string script) => world.Run(script);

    public T Get<T>(string expression) => world.Get<T>(expression);

    /// <summary>Of an effect, without showing it to the scripts.</summary>
    public SceneObject NodeOf(string effect) => Get<object>(effect) switch
    {
        SceneEffect inScene => inScene.GetNode()!,
        var onEntity => ((EntityEffect)onEntity).GetNode()!,
    };

    public SceneObject ModelOf(string entity) => world.ModelOf(entity);

    public void Frames(int count) => world.Frames(count);

    public long MeasureMemory() => world.MeasureMemory();

    public void RunUntil(string condition) => world.RunUntil(condition);

    /// <summary>Loads effects, so that a test sees them at once.</summary>
    public void Load(params string[] names)
    {
        // The counter is a script global, so it has to go back to zero or an earlier Load would be
        // counted too.
        Run("loads = 0");
        foreach (var name in names)
            Run($"EffectManager.Instance():PreloadTemplate('{name}', function() loads = loads + 1 end, 1, false)");
        // Waits for equality, so each name has to report exactly once; a name given twice counts
        // twice, and with no names the condition already holds.
        RunUntil($"loads == {names.Length}");
    }
}
