namespace Kelmo;

/// <summary>The result of a query, whole in memory.</summary>
public sealed class DataTable
{
    readonly Dictionary<string, int> columns = [];

    internal DataTable(IReadOnlyList<string> columnNames)
    {
        ColumnNames = columnNames;
        // Of two columns with one name, the later one is found.
        for (var i = 0; i < columnNames.Count; i++)
            columns[columnNames[i]] = i;
    }

    public IReadOnlyList<string> ColumnNames { get; }

    public List<DataRow> Rows { get; } = [];

    public DataRow this[int index] => Rows[index];

    internal int IndexOf(string column) => columns.GetValueOrDefault(column, -1);
}
