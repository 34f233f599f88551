namespace Kelmo.Engine;

/// <summary>What something asks for along one axis.</summary>
internal readonly record struct LayoutSize(float Min, float Preferred, float Flexible);
