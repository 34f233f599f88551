using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EntityScriptTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EntityWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_crowd_of_five_models_loads_each_once()
    {
        world.Run("""
            names = { 'hero', 'baker', 'farmer', 'gloomcap', 'stag' }
            for i = 1, 300 do spawn(names[i % 5 + 1], i % 3 + 1, i, i % 2 == 0) end
            assert(entities:Count() == 300 and #ready == 0)
            """);
        world.RunUntil("#ready == 300");
        Assert.Equal(5, TemplateFactoryManager.CurrentInstance.Templates.Count(static template => template.UserCount == 60));
        Assert.Equal(
            5, ModelResourceManager.CurrentInstance.Entries.Keys.Count(static key => key.resType == ModelResourceType.ObjectType));
        world.Run("""
            for _, entity in ipairs(ready) do
                entity:SetPositionXYZ(entity:GetGameId(), 0, 0)
                assert(entity:GetModelNode() ~= nil and not entity:UsesDefaultModel())
                assert(entity:GetModelTransform().Position.x == entity:GetGameId())
                entity:Release()
            end
            assert(entities:Count() == 0 and ready[1]:GetGameId() == -1 and ready[1]:GetModelNode() == nil)
            """);
    }
}
