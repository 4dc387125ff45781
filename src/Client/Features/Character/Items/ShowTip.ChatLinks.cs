using System.Text.Json;
using Orrin.Client.Features.Chat;

namespace Orrin.Client.Features.Character;

// Chat links, which contain what other players' clients need to show the item.
public static partial class ShowTip
{
    /// <summary>Replaces the text in the chat input by a link to the item.</summary>
    public static void ShowItem(PackDataViewBaseItem bagItem)
    {
        ItemInfo item = bagItem.itemInfo!;
        if (item.IsEquip)
            AddItemUrl(UrlType.Equip, bagItem, bagItem.battleAbility);
        else
            AddItemUrl(item.IsBianStone ? UrlType.BianStone : UrlType.Item, item.strID, item.IsBianStone ? bagItem.index : 0);
        UIManager.HidePanel<CharacterMainPanel>();
        ObjectManager.mRole?.HideTip(true);
    }

    /// <param name="intParam">The power of the piece.</param>
    public static void AddItemUrl(UrlType type, PackDataViewBaseItem equip, int intParam)
    {
        if (type != UrlType.Equip || equip.itemInfo is not EquipItemInfo piece)
            return;
        var link = new ChatUrlForEquip(
            piece.strID, ObjectManager.mRole?.sex ?? 1,
            piece.iColorLevel, piece.StarLevel, piece.AddPackageModify, piece.SpecialPackage, intParam);
        AddLink(type, $"{(int)type},{JsonSerializer.Serialize(link)}", piece);
    }

    /// <param name="intParam">The slot of a bian stone in the bag.</param>
    public static void AddItemUrl(UrlType type, string itemID, int intParam)
    {
        if (UtilsProp.GetItemInfo(itemID, 0) is not { } item)
            return;
        if (type == UrlType.Item)
            AddLink(type, $"{(int)type},{itemID}", item);
        else if (type == UrlType.BianStone && Instance.Get<PackageDataView>()!.GetPackItemByIndex(intParam) is { } stone)
            AddLink(type,
                string.Join(',', (int)type, itemID, stone.level, stone.bianStoneExp, Attributes(stone, 0), Attributes(stone, 1)),
                stone.itemInfo ?? item);
    }

    private static string Attributes(PackDataViewBaseItem stone, int group) =>
        string.Join(':', stone.packageDic.GetValueOrDefault(group) ?? []);

    private static void AddLink(UrlType type, string link, ItemInfo item)
        => ChatModule.AddUrl(UrlAddWay.AddToChatInput, type, "", link, UtilsProp.GetName(item), item.nameColorNoAlpha, ChatType.None);
}
