namespace Kelmo.Engine.Tests;

/// <summary>Tests that share the one engine run after each other.</summary>
[CollectionDefinition("Engine")]
public sealed class EngineCollection : ICollectionFixture<EngineThread>;
