/*
 * Builds an item with a count of 1 from an item id and a JSON text. HandlePropJson looks the item
 * up at quality 0, Parse turns the text into an object or null, and Apply copies over the values
 * that belong to equipment or to a bian stone; other kinds keep just the looked-up data.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Orrin.Client.Features.Character;

/// <summary>Reads items whose properties come as one JSON text, such as offers in the auction house.</summary>
public static class ItemParcel
{
    /// <summary>An item with these properties, as far as they can be read.</summary>
    public static PackDataViewBaseItem HandlePropJson(string package, string itemId)
    {
        var item = new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(itemId, 0), stackNumber = 1 };
        // An unknown id gives an item whose itemInfo is null. A text that is empty, malformed or
        // not a JSON object leaves the item at quality 0.
        if (item.itemInfo is null || Parse(package) is not { } content)
            return item;
        try
        {
            // Values are written one after another, so if one has the wrong type, those set before
            // it stay.
            Apply(item, content);
        }
        catch (Exception error) when (error is InvalidOperationException or FormatException or OverflowException)
        {
            LogSystem.LogWarning($"The properties of {itemId} can't be read: {error.Message}");
        }
        return item;
    }

    private static JsonObject? Parse(string package)
    {
        try
        {
            return package.Length == 0 ? null : JsonNode.Parse(package) as JsonObject;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static void Apply(PackDataViewBaseItem item, JsonObject content)
    {
        var props = content["props"] as JsonObject;
        int quality = (int?)props?["ColorLevel"] ?? 0;
        // The lookup by quality has to come first, because it replaces the object that the later
        // values are written to. If it finds no equipment, the first piece is kept.
        if (item.itemInfo is EquipItemInfo piece)
        {
            // The quality is a part of the id of equipment.
            item.itemInfo = piece = UtilsProp.GetItemInfo(piece.strID, quality) as EquipItemInfo ?? piece;
            (piece.AddPackageModify, piece.SpecialPackage) =
                ((string?)props?["AddPackageModify"] ?? "", (string?)props?["SpecialPackage"] ?? "");
            (piece.StarLevel, piece.iColorLevel) = ((int?)props?["EquipStarLevel"] ?? 0, quality);
        }
        else if (item.itemInfo is BianstoneInfo stone)
        {
            stone.iColorLevel = quality;
            foreach (JsonNode? pair in content["records"]?["random_pak_rec"] as JsonArray ?? [])
            {
                // The group is the second element: the pairs [7, 1] and [9, 1] give group 1 the
                // list 7, 9.
                int group = (int)pair![1]!;
                if (!item.packageDic.TryGetValue(group, out var numbers))
                    item.packageDic.Add(group, numbers = []);
                numbers.Add((int)pair[0]!);
            }
        }
    }
}
