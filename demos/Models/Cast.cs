/*
 * Makes entities from models built in code. Each model is registered as a template under a name,
 * and the entity is then created by that same name, so no model file is needed.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Entities whose models are made here, not loaded.</summary>
public static class Cast
{
    /// <summary>Runs on the spot.</summary>
    public static SceneEntity Swordsman()
    {
        var swordsman = Enter("swordsman", Demos.Swordsman.Add(Paint()).SceneObject);
        swordsman.GetModelNode()!.FindComponent<Animator>()!.SetFloat("speed", 1);
        return swordsman;
    }

    public static SceneEntity Farmer()
    {
        var farmer = Figure.Add("farmer", Figure.BuildMesh(hasHat: true), Paint(), Colour.White);
        // Removes only the component that Figure.Add returns; its object stays and becomes the
        // template.
        EngineObject.DestroyNow(farmer);
        return Enter("farmer", farmer.SceneObject);
    }

    static Material Paint() => new(ShaderHost.ReadEmbedded(typeof(Cast).Assembly, "Lit.shader"));

    static SceneEntity Enter(string name, SceneObject model)
    {
        var templates = TemplateFactoryManager.Current;
        templates.Add(name, model);
        EngineObject.DestroyNow(model);
        var entity = EntityManager.Current.CreateEntity(1, EntityKind.OtherRole, name, null)!;
        // Swordsman asks for the model node as soon as this returns, so the templates get their
        // tick here and not in a later frame.
        templates.Tick();
        return entity;
    }
}
