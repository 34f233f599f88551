namespace Kelmo.Engine;

/// <summary>Choices that are handed over together.</summary>
public class DropdownOptionList
{
    public List<DropdownOption>? Options { get; set; } = [];
}
