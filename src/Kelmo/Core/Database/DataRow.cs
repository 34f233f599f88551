namespace Kelmo;

/// <summary>One row of a query's result.</summary>
public sealed class DataRow(DataTable table, object?[] values)
{
    /// <summary>
    /// An int, double, string or byte array; null for an empty field and for a column that is not there.
    /// </summary>
    public object? this[string column] => table.IndexOf(column) is var index and >= 0 ? values[index] : null;
}
