/*
 * Turns three script tables into a RegionMap that the route search reads. Regions come first,
 * because their count sets how many route nodes exist and the map checks each route and link
 * against it. Cost rows and link rows follow, each read inside Try, so a bad row costs only
 * itself. Table references are disposed as soon as their values are copied out.
 */
using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Reads the scripts' tables of jump regions. An entry that cannot be read is logged and passed over; a region keeps its
/// number all the same.
/// </summary>
internal static class RegionMapReader
{
    /// <summary>Region ids of cells are bytes.</summary>
    const int LargestId = 255;

    /// <param name="regions">{special, entry, exit}, the points with x and z.</param>
    /// <param name="costs">By route nodes from and to: {cost, segments = {{startPos, endPos, type, regionIndex}}}.</param>
    /// <param name="links">By regions from and to: {{from, to, cost}}, or region numbers when both are the same.</param>
    public static RegionMap Read(LuaTableRef? regions, LuaTableRef? costs, LuaTableRef? links)
    {
        var map = new RegionMap();
        if (regions == null)
            return map;
        // A failed read still adds Missing, since the map finds region n at index n - 1 and a gap
        // would shift later numbers.
        for (var number = 1; number <= regions.Length; number++)
            map.Regions.Add(Try(() => ReadRegion(regions, number)) ?? JumpRegion.Missing);
        // Entries and exits both count as nodes: with 3 regions the rows run from 1 to 6, and row
        // 5 is the exit of region 2.
        for (var from = 1; costs != null && from <= 2 * map.Regions.Count; from++)
            Try(() => ReadRoutes(map, costs, from));
        // Starts at 0, the id of cells outside any region.
        for (var from = 0; links != null && from <= LargestId; from++)
            Try(() => ReadLinks(map, links, from));
        return map;
    }

    static T? Try<T>(Func<T> read)
    {
        try
        {
            return read();
        }
        catch (Exception exception)
        {
            ClientLog.Info("A region entry was passed over: {0}", exception.Message);
            // Null for a region, which Read replaces; false for a row, which Read ignores.
            return default;
        }
    }

    static JumpRegion ReadRegion(LuaTableRef regions, int number)
    {
        using var region = Table(regions, number) ?? throw new InvalidDataException($"region {number} is missing");
        return new JumpRegion(CellAt(region, "entry"), CellAt(region, "exit"), region.Get<bool>("special"));
    }

    static Vector2 CellAt(LuaTableRef table, string key)
    {
        var point = table.Get<Vector3>(key);
        // Cuts towards zero to whole cells: x 12.7 and z 8.2 give (12, 8).
        return new Vector2(MathF.Truncate(point.X), MathF.Truncate(point.Z));
    }

    /// <summary>
    /// An exception ends the row, but routes added before it stay in the map. The result only
    /// satisfies Try.
    /// </summary>
    static bool ReadRoutes(RegionMap map, LuaTableRef costs, int from)
    {
        using var row = Table(costs, from);
        for (var to = 1; row != null && to <= 2 * map.Regions.Count; to++)
        {
            using var route = Table(row, to);
            if (route == null)
                continue;
            // Without a segments table the route is still added, with its cost and an empty list.
            using var segments = Table(route, "segments");
            map.AddRoute(from, to, new RegionRoute(route.Get<float>("cost"), ReadSegments(segments)));
        }

        return true;
    }

    static List<PathSegment> ReadSegments(LuaTableRef? segments)
    {
        var list = new List<PathSegment>();
        for (var i = 1; i <= (segments?.Length ?? 0); i++)
        {
            using var segment = Table(segments!, i) ?? throw new InvalidDataException("a segment is missing");
            list.Add(new PathSegment(
                PointAt(segment, "startPos"), PointAt(segment, "endPos"),
                (PathSegmentType)segment.Get<int>("type"), segment.Get<int>("regionIndex")));
        }

        return list;
    }

    /// <summary>
    /// Unlike CellAt, reads x and y and keeps fractions.
    /// </summary>
    static Vector2 PointAt(LuaTableRef table, string key)
    {
        using var point = Table(table, key) ?? throw new InvalidDataException($"{key} is missing");
        return new Vector2(point.Get<float>("x"), point.Get<float>("y"));
    }

    static bool ReadLinks(RegionMap map, LuaTableRef links, int from)
    {
        using var row = Table(links, from);
        for (var to = 0; row != null && to <= LargestId; to++)
        {
            using var list = Table(row, to);
            // A missing list counts as empty, so the pair simply gets no links.
            for (var i = 1; i <= (list?.Length ?? 0); i++)
                map.AddLink(from, to, ReadLink(list!, i, from == to));
        }

        return true;
    }

    static RegionLink ReadLink(LuaTableRef list, int index, bool isWithinRegion)
    {
        if (isWithinRegion)
        {
            // The list holds plain region numbers here. The link costs 0 because the router takes
            // the jump's cost from the map's routes instead.
            var region = list.Get<int>(index);
            return new RegionLink(region, region, 0);
        }

        using var link = Table(list, index) ?? throw new InvalidDataException("a link is missing");
        return new RegionLink(link.Get<int>("from"), link.Get<int>("to"), link.Get<float>("cost"));
    }

    static LuaTableRef? Table(LuaTableRef table, object key) => table.Get<LuaTableRef>(key);
}
