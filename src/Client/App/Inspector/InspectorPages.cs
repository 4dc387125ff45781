using System.Globalization;
using System.Linq;
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Objects;

namespace Orrin.Client.App.Inspector;

/// <summary>What the inspector can show: each page has a name and the lines that hold now.</summary>
public static class InspectorPages
{
    public static IReadOnlyList<(string Name, Func<IEnumerable<InspectorLine>> Lines)> All { get; } =
    [
        ("Role", Role),
        ("Tables", Tables),
        ("Containers", () => CRoleObject.ContainerViews.SelectMany(Contents)),
        ("Around", () => ObjectManager.mObjects.Values.OrderBy(DistanceToRole).Select(Describe)),
        ("Messages", () => MessageMemory.Lines),
    ];

    private static IEnumerable<InspectorLine> Role() => ObjectManager.mRole is { mDataObject: { } data } role
        ? [Describe(role), .. data.GetGameProps().OrderBy(property => property.Key).Select(Describe)]
        : [];

    private static IEnumerable<InspectorLine> Tables() =>
        ObjectManager.GetRoleDataObj()?.GetGameTables().OrderBy(table => table.Key).SelectMany(table => Rows(table.Key, table.Value)) ?? [];

    private static IEnumerable<InspectorLine> Rows(string name, GameTable table)
    {
        yield return new(name, $"{table.GetRowCount()} rows", IsHeading: true);
        for (int row = 0; row < table.GetRowCount(); row++)
            yield return new($"{row}", PacketLog.Describe(table.GetRow(row)));
    }

    private static IEnumerable<InspectorLine> Contents(DataViewListener container)
    {
        List<IGameObject> objects = container.View?.GetObjectList() ?? [];
        yield return new(container.GetType().Name, $"container {container.ViewId}: {objects.Count}", IsHeading: true);
        foreach (IGameObject obj in objects)
        {
            foreach ((int index, KeyValuePair<string, Framework.Values.Value> property) in obj.GetGameProps().Index())
                yield return new($"{(index == 0 ? obj.GetIdent() : ""),-4}{property.Key}", PacketLog.Describe(property.Value));
        }
    }

    private static InspectorLine Describe(KeyValuePair<string, Framework.Values.Value> property) =>
        new(property.Key, PacketLog.Describe(property.Value));

    private static InspectorLine Describe(CGameObject one)
    {
        (string name, string kind) = one is CNpcObject { mNpcInfo: { } row } ? (row.ID, row.Script) : (one.Name, one.GetType().Name);
        return new(name, string.Create(CultureInfo.InvariantCulture, $"{one.Position:F1}  {kind}  {one.mstrModel}"));
    }

    private static float DistanceToRole(CGameObject one) => Vector3.Distance(one.Position, ObjectManager.mRole?.Position ?? default);
}
