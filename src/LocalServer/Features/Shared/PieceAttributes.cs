/*
 * Rolls attributes when a piece is created and turns them back into bonuses while it is worn.
 * NewPieceProperties writes the rolls into two text properties of the item: "AddPackageModify" as
 * "id:amount,id:amount" and "SpecialPackage" as a single id. PacksOf parses the same texts for
 * each item in the equipment container, so writer and reader must keep to one format.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Draws the extra attributes of a single piece of equipment. A higher quality has more of them.</summary>
internal sealed class PieceAttributes : IFeature
{
    private const int MinSpecialQuality = (int)ItemQuality.Purple;

    public void Register(FeatureTable features)
        => features.AddAttributes(player => player.Container(RoleEquipDataViewId).Items.SelectMany(item => PacksOf(player, item)));

    /// <summary>The properties of a new piece for a player, with attributes drawn for it.</summary>
    public static (string Property, object Value)[] NewPieceProperties(Player player, EquipItemInfo piece, int quality) =>
        NewPieceProperties(player.World.Tables, player.Random, piece, quality);

    /// <summary>The same without a player.</summary>
    public static (string Property, object Value)[] NewPieceProperties(TableSource tables, Random random, EquipItemInfo piece, int quality)
    {
        // Quality 4 draws three attributes; 1 and below draw none.
        int count = Math.Max(0, quality - 1);
        EquipAddPackTpl[] possible =
            [.. tables.Get<EquipAddPackData>().GetAll().Where(row => row.EquipLevel == piece.iLimitLevel)];
        // Shuffles a fresh array, not the table. Taking from its front then gives different rows,
        // and fewer if the level has too few.
        random.Shuffle(possible);
        // The upper bound of Next is exclusive, so the + 1 lets oriMax itself be drawn.
        string refined = string.Join(',', possible.Take(count).Select(row => $"{row.ID}:{random.Next(row.oriMin, row.oriMax + 1)}"));
        int[] specialIds = [.. tables.Get<EquipSpecialPackData>().GetAll().Select(row => row.ID)];
        string specialAttribute = quality >= MinSpecialQuality ? $"{specialIds[random.Next(specialIds.Length)]}" : "";
        (string Property, object Value)[] properties = Bag.NewItemProperties(EquipClientData.WithQuality(piece.strID, quality), 1, quality);
        // Only these two entries are replaced; the others stay as Bag made them.
        return [.. properties.Select(entry => entry.Property switch
        {
            "AddPackageModify" => (entry.Property, refined),
            "SpecialPackage" => (entry.Property, specialAttribute),
            _ => entry
        })];
    }

    private static IEnumerable<PropPackNew> PacksOf(Player player, Item item)
    {
        TableSource tables = player.World.Tables;
        var refined = new PropPackNew();
        foreach (string entry in item.Get("AddPackageModify", "").Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            // Entries that aren't a pair, or whose id has no row, are skipped.
            if (entry.Split(':') is [var id, var amount] && tables.Get<EquipAddPackData>().Find(id) is { } row)
                refined.SetAmount(row.PropName, int.Parse(amount, CultureInfo.InvariantCulture));
        }
        // The refined attributes share one pack, which is returned even if it got no amounts; a
        // special pack follows if its id is found.
        yield return refined;
        if (int.TryParse(item.Get("SpecialPackage", ""), out int specialId)
            && tables.Get<EquipSpecialPackData>().Find(specialId) is { } pack)
            yield return pack;
    }
}
