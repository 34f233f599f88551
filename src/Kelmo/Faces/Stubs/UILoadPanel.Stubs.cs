namespace Kelmo;

public partial class UILoadPanel
{
    /// <summary>What is hidden stays hidden, and what is shown stays shown.</summary>
    public void HideProgressWidgets()
    {
    }
}
