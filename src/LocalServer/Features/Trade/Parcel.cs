/*
 * Turns an item's properties and record rows into JSON text, and builds an item from that text
 * again. Pack writes an object with "props" and "records", Unpack passes the stored props after
 * those of a new item, and AttributesOf reads three props without creating anything. Both readers
 * accept an empty package, which means that nothing was stored.
 */
using System.Linq;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Trade;

/// <summary>Stores the properties of an item as text while it is in a letter or on sale. Clients read the same format.</summary>
public static class Parcel
{
    /// <summary>
    /// Left out of the text, so an unpacked item never gets these four from its package.
    /// </summary>
    private static readonly string[] s_excluded = [ObjPropDefine.PropConfig, "Amount", "UniqueID", "BindStatus"];

    public static string Pack(Item item) => Pack(item.Properties.Select(static property => (property.Key, property.Value)), item.Records);

    public static string Pack(IEnumerable<(string Name, object Value)> properties, IEnumerable<Record>? records = null) => new JsonObject
    {
        ["props"] = new JsonObject(properties
            .Where(static property => !s_excluded.Contains(property.Name))
            .Select(static property => KeyValuePair.Create(property.Name, JsonSerializer.SerializeToNode(property.Value)))),
        ["records"] = new JsonObject(
            (records ?? []).Select(static record => KeyValuePair.Create(record.Name, JsonSerializer.SerializeToNode(record.Rows)))),
    }.ToJsonString();

    /// <summary>Adds the items to the player's bag, or to the temporary one if that is full. False when neither has room.</summary>
    public static bool Unpack(Player player, string id, int count, string package)
    {
        JsonNode? content = package.Length == 0 ? null : JsonNode.Parse(package);
        // An unknown id fails too, so false doesn't only mean a lack of room.
        if (Bag.FindRow(player, id) is not { } row)
            return false;
        // Other kinds are given by id and count alone, without their package. From here on it is
        // the other way round: one item is created, whatever the count.
        if (row is not (EquipItemInfo or BianstoneInfo))
            return Awards.TryGive(player, $"{id}:{count}", notice: null);
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
        {
            Container container = player.Container(view);
            // Locked slots are the last ones: with a capacity of 100 and a LockedSize of 20, slot
            // 80 is used, but slot 81 moves the search to the next container.
            if (container.FreeSlot() is not (> 0 and var slot) || slot > container.Capacity - container.Get("LockedSize", 0))
                continue;
            (string, object)[] properties = [.. Bag.NewItemProperties(id, 1, row.iColorLevel),
                .. (content?["props"]?.AsObject() ?? []).Select(static property => (property.Key, Read(property.Value!)))];
            Item item = container.Put(slot, properties);
            foreach (var (name, rows) in content?["records"]?.AsObject() ?? [])
                foreach (JsonNode? line in rows!.AsArray())
                    item.Record(name).Add([.. line!.AsArray().Select(static cell => Read(cell!))]);
            return true;
        }
        return false;
    }

    /// <summary>The attributes and stars of a piece of equipment, as letters show them: "refined|special|stars".</summary>
    public static string AttributesOf(string package)
    {
        JsonNode? piece = package.Length == 0 ? null : JsonNode.Parse(package)?["props"];
        // A missing attribute leaves its part empty and missing stars become 0, so an empty
        // package gives "||0".
        return $"{piece?["AddPackageModify"]}|{piece?["SpecialPackage"]}|{piece?["EquipStarLevel"] ?? 0}";
    }

    /// <summary>
    /// JSON keeps no .NET type, so the number itself decides: 5 becomes an int, 5000000000 a long
    /// and 0.5 a float.
    /// </summary>
    private static object Read(JsonNode value) => value.GetValueKind() == JsonValueKind.String ? value.GetValue<string>()
        : value.AsValue().TryGetValue(out int whole) ? whole
        : value.AsValue().TryGetValue(out long large) ? large
        : (object)value.GetValue<float>();
}
