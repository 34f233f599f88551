namespace UILib;

/// <summary>On a field that <see cref="UIViewBinder.BindFields"/> fills with the bound object of its name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BinderUIFieldAttribute : Attribute;
