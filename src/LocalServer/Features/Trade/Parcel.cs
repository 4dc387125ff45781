using System.Linq;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Trade;

/// <summary>A thing on its way from one player to another, with all that is special about this piece. Clients read the same text.</summary>
public static class Parcel
{
    private static readonly string[] s_own = [ObjPropDefine.PropConfig, "Amount", "UniqueID", "BindStatus"];

    public static string Pack(Item item) => Pack(item.Properties.Select(static property => (property.Key, property.Value)), item.Records);

    /// <summary>The same for a piece that nobody has had yet.</summary>
    public static string Pack(IEnumerable<(string Name, object Value)> properties, IEnumerable<Record>? records = null) => new JsonObject
    {
        ["props"] = new JsonObject(properties
            .Where(static property => !s_own.Contains(property.Name))
            .Select(static property => KeyValuePair.Create(property.Name, JsonSerializer.SerializeToNode(property.Value)))),
        ["records"] = new JsonObject(
            (records ?? []).Select(static record => KeyValuePair.Create(record.Name, JsonSerializer.SerializeToNode(record.Rows)))),
    }.ToJsonString();

    /// <summary>Puts it into a player's bag, or where rewards wait while that is full; false when neither has room.</summary>
    public static bool Unpack(Player player, string id, int count, string package)
    {
        JsonNode? content = package.Length == 0 ? null : JsonNode.Parse(package);
        if (Bag.Row(player, id) is not { } row)
            return false;
        if (row is not (EquipItemInfo or BianstoneInfo))
            return Awards.TryGive(player, $"{id}:{count}", notice: null);
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
        {
            Container place = player.Container(view);
            if (place.FreeSlot() is not (> 0 and var slot) || slot > place.Capacity - place.Get("LockedSize", 0))
                continue;
            (string, object)[] properties = [.. Bag.Describe(id, 1, row.iColorLevel),
                .. (content?["props"]?.AsObject() ?? []).Select(static property => (property.Key, Read(property.Value!)))];
            Item item = place.Put(slot, properties);
            foreach (var (name, rows) in content?["records"]?.AsObject() ?? [])
                foreach (JsonNode? line in rows!.AsArray())
                    item.Record(name).Add([.. line!.AsArray().Select(static cell => Read(cell!))]);
            return true;
        }
        return false;
    }

    private static object Read(JsonNode value) => value.GetValueKind() == JsonValueKind.String ? value.GetValue<string>()
        : value.AsValue().TryGetValue(out int whole) ? whole
        : value.AsValue().TryGetValue(out long large) ? large
        : (object)value.GetValue<float>();
}
