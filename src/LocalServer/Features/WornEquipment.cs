using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The equipment that a player wears. New roles wear the simplest equipment of their career, and have a better weapon in the bag.
/// </summary>
public sealed class WornEquipment : IFeature
{
    /// <summary>Allows every slot in <see cref="BestFor"/>.</summary>
    public const string AnySlot = "Piece";

    private const int SpareWeaponQuality = 2;

    private static readonly string[] s_slots = ["Weapon", "Necklace", "Ring", "Glove", "Helmet", "Cloth", "Pants", "Shoes", "Wing"];

    public void Register(FeatureTable features) => features.OnNewRole(GiveStartEquipment);

    /// <summary>Whether an item is equipment for this slot, and for the player's career and level.</summary>
    public static bool Fits(Player player, Item item, int slot)
    {
        if (FindPiece(player, item) is not { } piece || SlotOf(piece) != slot)
            return false;
        if (IsFor(player, piece))
            return Refusals.HasLevel(player, piece.iLimitLevel);
        Refusals.Note(player, "sys_other_career");
        return false;
    }

    /// <summary>The best piece for a slot that the player can wear; null if there is none.</summary>
    /// <param name="slot">The name of the slot, or <see cref="AnySlot"/>.</param>
    /// <param name="level">The highest level that the piece may require.</param>
    public static EquipItemInfo? BestFor(Player player, string slot, int level) => player.World.Tables.Get<EquipClientData>().GetAll()
        .Where(piece => (slot == AnySlot || piece.strEquipType == slot) && IsFor(player, piece)
            && piece.iLimitLevel <= Math.Min(level, player.Level))
        .OrderByDescending(piece => piece.iLimitLevel).ThenBy(_ => player.Random.Next()).FirstOrDefault();

    /// <summary>Creates and puts on equipment with the quality and the strengthening that suit the player's level.</summary>
    public static void GiveEquipmentForLevel(Player player)
    {
        GiveEquipment(player, player.Level switch
        {
            < 10 => ItemQuality.Green,
            < 30 => ItemQuality.Blue,
            < 60 => ItemQuality.Purple,
            _ => ItemQuality.Orange
        });
        foreach (EquipSlot slot in EquipSlot.All(player))
            slot.Level = player.Level / 3;
        Attributes.Recalculate(player);
    }

    /// <summary>Creates the best equipment of this quality for the player's level, and puts it on.</summary>
    public static void GiveEquipment(Player player, ItemQuality quality)
    {
        foreach (EquipItemInfo piece in s_slots.Select(slot => BestFor(player, slot, player.Level)).OfType<EquipItemInfo>())
            player.Container(RoleEquipDataViewId).Put(SlotOf(piece), PieceAttributes.NewPieceProperties(player, piece, (int)quality));
        UpdateLook(player);
    }

    /// <summary>Updates the weapon and the clothes that clients show, and the attributes. Call it when worn things change.</summary>
    public static void UpdateLook(Player player)
    {
        player.Set(ObjPropDefine.PropWeapon, LookOf(player, "Weapon", FashionType.FASHION_TYPE_WEAPON));
        player.Set(ObjPropDefine.PropCloth, LookOf(player, "Cloth", FashionType.FASHION_TYPE_CLOTH));
        Souls.UpdateAppearance(player);
        Attributes.Recalculate(player);
    }

    private static void GiveStartEquipment(Player player)
    {
        Container worn = player.Container(RoleEquipDataViewId, s_slots.Length);
        EquipItemInfo[] wearable = [.. player.World.Tables.Get<EquipClientData>().GetAll().Where(piece => IsFor(player, piece))];
        foreach (IGrouping<int, EquipItemInfo> slot in wearable.GroupBy(SlotOf))
        {
            worn.Put(slot.Key, Bag.NewItemProperties(slot.MinBy(piece => piece.iLimitLevel)!.strID, 1, 0));
            player.Record(EquStrengthenRecordId).Add(slot.Key, 0, "", 0, "", "", "", "");
        }
        UpdateLook(player);

        string weapon = wearable.First(piece => SlotOf(piece) == 1).strID;
        Bag.Add(player, EquipClientData.WithQuality(weapon, SpareWeaponQuality), 1, SpareWeaponQuality);
    }

    /// <summary>The model to show for a slot: that of a worn fashion, otherwise that of the piece; empty if the slot is empty.</summary>
    private static string LookOf(Player player, string slot, FashionType fashion)
        => ModelIn(player, slot) is { Length: > 0 } model ? Fashions.LookOf(player, fashion) ?? model : "";

    private static string ModelIn(Player player, string slot)
        => player.Container(RoleEquipDataViewId)[Array.IndexOf(s_slots, slot) + 1] is not { } item ? ""
            : player.World.Tables.Get<EquipClientData>().GetEquipModelPath(item.Get(ObjPropDefine.PropConfig, ""), player.Sex);

    private static EquipItemInfo? FindPiece(Player player, Item item)
        => player.World.Tables.Get<EquipClientData>().KindOf(Bag.IdOf(item));

    private static int SlotOf(EquipItemInfo piece) => Array.IndexOf(s_slots, piece.strEquipType) + 1;

    private static bool IsFor(Player player, EquipItemInfo piece) =>
        $"{piece.iClasslimit}".Contains($"{player.Career}", StringComparison.Ordinal);
}
