/*
 * Lists the models one by one, people first, then mushrooms, the stag, and what Props, Houses and
 * Plants supply. The list is lazy: a model is built when the caller reaches it, and built again on
 * each new pass.
 */
namespace Kelmo.Makers;

/// <summary>Every model of the sample game.</summary>
internal static class Catalogue
{
    public static IEnumerable<Model> Models()
    {
        // One rig serves the three shapes and the model, because vertices store bone numbers that
        // must match the joints written from the model's rig.
        var rig = Person.MakeRig();
        yield return new Model("m_hero", "character",
            [
                Person.Body("m_hero", rig, new Look(Ink.Hair, Ink.Teal, Ink.Gold, Ink.Navy)),
                Person.Cape("m_hero_cape", rig, Ink.Red),
                Person.Armour("m_hero_armour", rig),
            ], rig, PersonMoves.All);
        yield return Villager("m_farmer",
            new Look(Ink.HairPale, Ink.Cream, Ink.LeafGold, Ink.Leather, HasHat: true, HasBeard: true));
        yield return Villager("m_baker", new Look(Ink.Red, Ink.Pink, Ink.Cream, Ink.Navy, HasSkirt: true));
        yield return Mushroom.Make("m_mushroom", Ink.Cap, Ink.White);
        yield return Mushroom.Make("m_gloomcap", Ink.Violet, Ink.Glow);
        yield return Stag.Make();
        foreach (var model in Props.All().Concat(Houses.All()).Concat(Plants.All()))
            yield return model;
    }

    static Model Villager(string name, Look look)
    {
        // The body must be built on the very rig that goes into the model.
        var rig = Person.MakeRig();
        return new Model(name, "character", [Person.Body(name, rig, look)], rig, PersonMoves.All);
    }
}
