/*
 * Turns the live state of the client into trees of name and value lines for the inspector.
 * InspectorPanel calls the Lines function of the chosen page again at each refresh, and the
 * overloads of Describe turn tables, containers, world objects and red dots into one line apiece.
 * Children are lazy sequences built by iterators, so their cost arises only when InspectorOutline
 * walks into them. A line without anything below it gets null instead of an empty sequence, which
 * is how the panel knows that it can't be expanded.
 */
using System.Globalization;
using System.Numerics;
using System.Reflection;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.App.Inspector;

/// <summary>A page of the inspector: its name and its current lines.</summary>
/// <param name="IsLog">New lines are added at the top. The page isn't refreshed while somebody is reading in it.</param>
public sealed record InspectorPage(string Name, Func<IEnumerable<InspectorLine>> Lines, bool IsLog = false);

/// <summary>The pages of the inspector. The children of a line are only computed when it is expanded or searched.</summary>
public static class InspectorPages
{
    /// <summary>
    /// The position of a page is its number: InspectorPanel uses it for the outline, for the nodes
    /// Tab0 to Tab5 and for the page to open with. Adding or moving a page means changing the
    /// layout too.
    /// </summary>
    public static IReadOnlyList<InspectorPage> All { get; } =
    [
        new("Role", () => ObjectManager.mRole?.mDataObject is { } role ? Contents(role, withTables: false) : []),
        new("Tables", Tables),
        new("Containers", () => Instance.Get<ViewSystem>()!.Mirrors.OrderBy(container => container.ViewId).Select(Describe)),
        new("Around", () => ObjectManager.mObjects.Values.OrderBy(DistanceToRole).Select(Describe)),
        new("Messages", () => MessageMemory.Lines, IsLog: true),
        new("Red dots", () => RedPointTiperManager.mainViewTipper?.Children.Select(Describe) ?? []),
    ];

    /// <summary>All views, and the tables without one. Those with rows come first.</summary>
    private static IEnumerable<InspectorLine> Tables()
    {
        if (ObjectManager.mRole is not { mDataObject: { } data } role)
            return [];
        // GetTable may find nothing for a view; Describe then shows the table as empty.
        var viewed = role.RecordViews.Select(view => Describe(view.TableName, data.GetTable(view.TableName), view));
        var others = data.GetGameTables().ExceptBy(role.RecordViews.Select(view => view.TableName), table => table.Key)
            .Select(table => Describe(table.Key, table.Value));
        // False sorts before true, so lines with children, which are the tables with rows, come
        // first.
        return viewed.Concat(others).OrderBy(line => line.Children == null).ThenBy(line => line.Name, StringComparer.OrdinalIgnoreCase);
    }

    /// <summary>
    /// With 5 rows and a view that holds 3 of them, the value starts with "5 rows, 2 left out".
    /// Without a view the comparison with null is false and nothing counts as left out. The Id
    /// omits the row count, so an expanded table stays expanded while rows come and go.
    /// </summary>
    private static InspectorLine Describe(string name, GameTable? table, IRecordView? view = null)
    {
        int rows = table?.GetRowCount() ?? 0;
        string leftOut = view?.Count < rows ? $", {rows - view.Count} left out" : "";
        string reader = view == null ? "" : $"  ·  {view.GetType().Name}";
        return new(name, $"{Count(rows, "row")}{leftOut}{reader}", rows == 0 ? null : Rows(table!, view)) { Id = $"{name} {view}" };
    }

    /// <summary>Each row as the server sent it. Its children are the values that the view reads.</summary>
    private static IEnumerable<InspectorLine> Rows(GameTable table, IRecordView? view)
    {
        // The view's items are keyed by their row, so a row without an entry is one that the view
        // left out. It gets no children, since there is no item to read.
        Dictionary<ValueList, object>? items = view?.Items.ToDictionary();
        for (int index = 0; index < table.GetRowCount(); index++)
        {
            // The row's index serves as its Id, so after an insertion the expanded state stays
            // with the index, not with the row.
            ValueList row = table.GetRow(index)!;
            object? item = items?.GetValueOrDefault(row);
            yield return new(view != null && item == null ? $"{index} (left out)" : $"{index}", PacketLog.Describe(row),
                item == null ? null : Columns(item));
        }
    }

    private static IEnumerable<InspectorLine> Columns(object item)
    {
        const BindingFlags Visible = BindingFlags.Public | BindingFlags.Instance;
        foreach (PropertyInfo column in item.GetType().GetProperties(Visible).Where(column => IsPlain(column.PropertyType)))
            yield return new(column.Name, PacketLog.Describe(column.GetValue(item)));
        foreach (FieldInfo column in item.GetType().GetFields(Visible).Where(column => IsPlain(column.FieldType)))
            yield return new(column.Name, PacketLog.Describe(column.GetValue(item)));

        // Numbers, strings, enums and dates have a type code of their own. Lists, other classes,
        // most structs and nullable values count as Object and are left out.
        static bool IsPlain(Type type) => Type.GetTypeCode(type) != TypeCode.Object;
    }

    /// <summary>
    /// Shows the container's own properties and tables first, then its objects in slot order.
    /// </summary>
    private static InspectorLine Describe(DataViewListener container)
    {
        string name = $"{container.ViewId}  {container.GetType().Name}";
        if (container.View is not { } view)
            return new(name, "not there");
        List<IGameObject> slots = view.GetObjectList();
        var objects = slots
            .OrderBy(DataViewListener.IndexOf)
            .Select(obj => new InspectorLine($"slot {obj.GetIdent()}", Summary(obj), Contents(obj)));
        // Only objects are counted, so a container with three properties and no objects reads
        // "empty" and can still be expanded.
        return new(name, Count(slots.Count, "object"),
            slots.Count + view.GetGameProps().Count == 0 ? null : Contents(view).Concat(objects));

        // An amount of 5 adds " × 5"; 1, 0 or less adds nothing.
        static string Summary(IGameObject obj) => obj.Text("Config") + (obj.Int("Amount") is > 1 and var amount ? $" × {amount}" : "");
    }

    /// <summary>
    /// An NPC with a table row is shown by the row's ID and script, anything else by its name and
    /// class. The Id is the object's identifier, because names can repeat and the order changes
    /// with the distance.
    /// </summary>
    private static InspectorLine Describe(CGameObject obj)
    {
        (string name, string kind) = obj is CNpcObject { mNpcInfo: { } row } ? (row.ID, row.Script) : (obj.Name, obj.GetType().Name);
        string where = string.Create(CultureInfo.InvariantCulture,
            $"{DistanceToRole(obj):F0} away, at {obj.Position.X:F0}, {obj.Position.Z:F0}");
        return new(name, $"{where}  ·  {kind}", obj.mDataObject is { } data ? Contents(data, withTables: false) : null) {
            Id = obj.mstrIdent };
    }

    private static InspectorLine Describe(RPTTreeNode dot)
    {
        string state =
            $"{(dot.ShowRed ? "shines" : "dark")}{(dot.IsRedItself ? ", by itself" : "")}{(dot.NeedsUpdate ? ", waits for a look" : "")}";
        // Only the telling part of the class name remains: RedPointMailTipper would become Mail.
        string name = dot.GetType().Name.Replace("RedPoint", "").Replace("Tipper", "");
        return new($"{dot.Index}  {name}", state, dot.Children.Any() ? dot.Children.Select(Describe) : null);
    }

    /// <summary>
    /// Properties are sorted by name, tables keep the order of the object. The Role page passes
    /// false for the tables because the Tables page lists them.
    /// </summary>
    private static IEnumerable<InspectorLine> Contents(IGameObject obj, bool withTables = true)
    {
        foreach (var (name, value) in obj.GetGameProps().OrderBy(property => property.Key, StringComparer.OrdinalIgnoreCase))
            yield return new(name, PacketLog.Describe(value));
        foreach (var (name, table) in obj.GetGameTables().Where(_ => withTables))
            yield return Describe(name, table);
    }

    private static string Count(int count, string thing) => count switch
    {
        0 => "empty",
        1 => $"1 {thing}",
        _ => $"{count} {thing}s",
    };

    /// <summary>
    /// Without a role the distance is measured from the origin, so the Around page can still be
    /// sorted.
    /// </summary>
    private static float DistanceToRole(CGameObject obj) => Vector3.Distance(obj.Position, ObjectManager.mRole?.Position ?? default);
}
