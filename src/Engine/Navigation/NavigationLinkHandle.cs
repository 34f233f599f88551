namespace Kelmo.Engine;

/// <summary>Stands for a link that was added. The default value is none.</summary>
public readonly record struct NavigationLinkHandle(int Id)
{
    /// <summary>False when the link was removed or its scene has ended.</summary>
    public bool IsValid => Runtime.Current.Navigation.HasLink(Id);
}
