/*
 * Builds the JSON text of effect files from a seed. Files goes through the names and calls Part
 * for the root and its four children, Part calls Component, and Component asks Value for a value
 * that fits the type of each field; Value calls itself for arrays, lists and records. All draws
 * come from one generator in a fixed order, so one more draw anywhere changes everything after it.
 * Files is lazy and draws as it goes: a second pass over the same instance gives other files.
 */
using System.Numerics;
using System.Reflection;
using System.Text.Json.Nodes;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Effect files of any components, with any values in their fields. Nothing in them is left to chance but they themselves.</summary>
sealed class RandomEffects(int seed, int count)
{
    /// <summary>
    /// Reflection does not show the private fields of base classes, so each class is asked only for
    /// its own members and TypeOf climbs from one to the next.
    /// </summary>
    const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly string[] parts = ["first", "second", "third", "fourth"];

    /// <summary>
    /// New subclasses of NcEffectBehaviour join by themselves. A type is drawn by its index, so any
    /// change to this list changes what a seed yields.
    /// </summary>
    static readonly Type[] types = [.. typeof(NcEffectBehaviour).Assembly.GetTypes()
        .Where(static type => !type.IsAbstract && typeof(NcEffectBehaviour).IsAssignableFrom(type)),
        typeof(EffectChangeTrans), typeof(ParticleTimeout), typeof(ChainLightingFx), typeof(MeleeWeaponTrail), typeof(ParticleAndAnimation),
        typeof(Animation), typeof(Animator), typeof(AudioSource), typeof(BoxCollider), typeof(Light), typeof(LineRenderer),
        typeof(MeshCollider), typeof(MeshFilter), typeof(MeshRenderer), typeof(ParticleRenderer), typeof(ParticleSystem),
        typeof(Projector), typeof(Rigidbody), typeof(SkinnedMeshRenderer), typeof(TrailRenderer)];

    /// <summary>What would look otherwise each time, or stay for ever because its author says so.</summary>
    static readonly Dictionary<string, JsonNode?> calm = new()
    {
        ["m_RandomRange"] = new JsonArray(0, 0, 0), ["m_bLoopRandom"] = false, ["noise"] = 0, ["Angle"] = 0, ["Radius"] = 0,
        ["Variation"] = 0, ["PlaybackSpeed"] = 1, ["StartLifetime"] = 1, ["m_fPrefabSpeed"] = 1, ["m_RatationMode"] = "NONE", ["seqType"] = "TimeLine",
    };

    readonly Random random = new(seed);

    /// <summary>
    /// Value builds references to other effects after the same pattern, from mix_0 to mix_39 for a
    /// count of 40; both have to stay alike.
    /// </summary>
    public IEnumerable<string> Names => Enumerable.Range(0, count).Select(static number => $"mix_{number}");

    public IEnumerable<(string Path, string Text)> Files()
    {
        foreach (var name in Names)
        {
            // The curve turns the child called first, which must therefore remain one of the
            // parts. Value refers to this clip by the same path.
            yield return ($"effect/{name}.turn.clip.json", """
                { "WrapMode": "Loop", "Curves": [{ "Path": "first", "Property": "LocalEulerAngles.X", "Curve": [[0, 0], [0.5, -80]] }] }
                """);
            var root = Part(name, name);
            root["children"] = new JsonArray([.. parts.Select(part => Part(name, part))]);
            yield return ($"effect/{name}.json", root.ToJsonString());
        }
    }

    JsonObject Part(string effect, string name)
    {
        var components = new JsonArray();
        // The number is drawn once, from 0 to 4, and the same type may come up more than once in a
        // part.
        for (var left = random.Next(5); left > 0; left--)
            components.Add(Component(effect, types[random.Next(types.Length)]));
        var part = new JsonObject { ["name"] = name, ["components"] = components };
        if (random.Next(2) == 0)
            (part["mesh"], part["material"]) = ("@prop/disc.glb", "@effect/ring.mat.json");
        if (random.Next(3) == 0)
            part["position"] = Numbers(3);
        // The root bears the effect's own name and is never switched off, as that would hide all
        // its children.
        if (name != effect && random.Next(3) == 0)
            part["active"] = false;
        return part;
    }

    JsonObject Component(string effect, Type type)
    {
        var description = ComponentType.Of(type);
        var component = new JsonObject { ["type"] = description.Name };
        // A field listed in calm is always written and costs no draw. Of the others one in three
        // is tried, and it stays out if Value has nothing for its type. The clone is needed
        // because a JSON node can have only one parent, while the nodes in calm serve all
        // components.
        foreach (var field in description.FieldNames)
            if (calm.TryGetValue(field, out var value) || random.Next(3) == 0 && Value(effect, TypeOf(type, field), field, out value))
                component[field] = value?.DeepClone();
        return component;
    }

    /// <summary>
    /// Climbs from the type itself to its bases, so the nearest member of that name wins, be it
    /// field or property. Null means that no class has it, and Value then leaves the field alone.
    /// </summary>
    static Type? TypeOf(Type? owner, string field)
    {
        for (; owner != null; owner = owner.BaseType)
            if ((owner.GetField(field, Any)?.FieldType ?? owner.GetProperty(field, Any)?.PropertyType) is { } type)
                return type;
        return null;
    }

    /// <summary>False when the field is to keep what it has.</summary>
    bool Value(string effect, Type? type, string field, out JsonNode? value)
    {
        // The order of cases matters. Null goes first since the others ask the type. Enums and
        // arrays come before the test of the namespace, because an array reports the namespace of
        // its elements and would be taken for a record. One whole number in six is -1 or an
        // extreme of its range, and a reference to an effect may lead back to the effect itself.
        value = type switch
        {
            null => null,
            _ when type == typeof(float) || type == typeof(double) => Number(),
            _ when type == typeof(int) => random.Next(6) > 0 ? random.Next(6) : new[] { -1, int.MaxValue, int.MinValue }[random.Next(3)],
            _ when type == typeof(bool) => random.Next(2) == 0,
            _ when type.IsEnum => type.GetEnumNames()[random.Next(type.GetEnumNames().Length)],
            _ when type == typeof(Vector2) => Numbers(2),
            _ when type == typeof(Vector3) => Numbers(3),
            _ when type == typeof(Vector4) || type == typeof(Rect) => Numbers(4),
            _ when type == typeof(Quaternion) => Numbers(3),
            _ when type == typeof(Colour) => $"#{random.Next():X8}",
            _ when type == typeof(AnimationCurve) => new JsonArray([.. Enumerable.Range(0, random.Next(4)).Select(i => new JsonArray(i / 2f, Number()))]),
            _ when type == typeof(SceneObject) => random.Next(4) > 0 ? "@:" + parts[random.Next(parts.Length)] : $"@effect/mix_{random.Next(count)}.json",
            _ when type == typeof(Texture) || type == typeof(Texture2D) => "@effect/flow.tex.png",
            _ when type == typeof(Material) => random.Next(2) == 0 ? "@effect/glyph.mat.json" : "@effect/blade.mat.json",
            _ when type == typeof(Mesh) => "@prop/disc.glb",
            _ when type == typeof(AudioClip) => random.Next(2) == 0 ? "@sound/click.wav" : "@sound/open.wav",
            _ when type == typeof(AnimationClip) => $"@effect/{effect}.turn.clip.json",
            { IsArray: true } => Items(type.GetElementType()!),
            { IsGenericType: true } when type.GetGenericTypeDefinition() == typeof(List<>) => Items(type.GetGenericArguments()[0]),
            _ when type.Namespace == nameof(Kelmo) || type == typeof(ParticleBurst) => Record(type),
            _ => null,
        };
        return value != null;

        // Draws up to three items and skips those without a value, so the array may be shorter or
        // empty. Even empty it is written and replaces what the field had.
        JsonArray Items(Type item)
        {
            var items = new JsonArray();
            for (var left = random.Next(4); left > 0; left--)
                if (Value(effect, item, field, out var one))
                    items.Add(one);
            return items;
        }

        JsonObject? Record(Type kind)
        {
            // Engine objects are given by reference and cannot be written out as a record.
            if (typeof(EngineObject).IsAssignableFrom(kind))
                return null;
            var record = new JsonObject();
            // About half of the public fields are tried, each by its own type, which may be a
            // record again. An empty record is still written.
            foreach (var member in kind.GetFields())
                if (!member.IsStatic && random.Next(2) == 0 && Value(effect, member.FieldType, member.Name, out var one))
                    record[member.Name] = one;
            return record;
        }
    }

    /// <summary>
    /// Each number is drawn by itself, so one vector may mix ordinary values with senseless ones.
    /// Number parses the overflowing ones from text, because the serialiser refuses an infinite
    /// float but writes 1e999 back as it was read.
    /// </summary>
    JsonArray Numbers(int length) => new([.. Enumerable.Range(0, length).Select(_ => Number())]);

    /// <summary>Mostly between 0 and 1, seldom what makes no sense.</summary>
    JsonNode Number() => random.Next(10) switch
    {
        0 => JsonNode.Parse(new[] { "0", "-1", "1e-9", "1e999", "-1e999" }[random.Next(5)])!,
        1 => random.Next(20),
        _ => MathF.Round(random.NextSingle(), 2),
    };
}
