using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// Gems for the player's equipment. The sockets of a slot are numbered from 1, and unlock with the role's level. A kind of gem fits one
/// socket of certain slots.
/// </summary>
public sealed class Gems : RoleFeature
{
    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_JEWEL_INLAY, OnMsgGemComposeResult);

    /// <summary>The gems in the bag that fit a slot and the role's level, by their unique ids.</summary>
    /// <param name="gemIndex">The socket; -1 for any.</param>
    public DictionaryEx<string, PackDataViewBaseItem> GetCertainJewel(int JewelPos, int gemIndex)
    {
        var fitting = new DictionaryEx<string, PackDataViewBaseItem>();
        foreach (var (id, gem) in Role.Get<Bag>().GetCertainKindOfItems(ItemInfoType.Jewel))
        {
            int socket = SocketFor(gem.itemInfo!.iItemType, JewelPos);
            if (Role.mLevel >= gem.itemInfo.iLimitLevel && socket > 0 && (gemIndex == -1 || gemIndex == socket))
                fitting.Add(id, gem);
        }
        return fitting;
    }

    /// <summary>Whether the role's level unlocks a socket.</summary>
    public bool IsGemUnlock(int equipIndex, int gemIndex) => GetUnLockGemIndex(equipIndex).Contains(gemIndex);

    /// <summary>The unlocked sockets of a slot.</summary>
    public List<int> GetUnLockGemIndex(int equipIndex) =>
    [
        .. (TemplateManager.GetTemplateData<GemLockData>()?.GetAll() ?? [])
            .Where(row => row.EquipIndex == equipIndex && Role.mLevel >= row.UnLockLevel).Select(row => row.GemIndex),
    ];

    /// <summary>Whether a socket is unlocked, and the bag has a better gem for it.</summary>
    public bool IsOwnGemByIndex(int JewelPos, int gemIndex) => GetBetterGems(JewelPos, gemIndex).Any();

    /// <summary>Whether a socket is unlocked, the bag has a better gem for it, and the player can pay for inserting that.</summary>
    public bool CanUpgradeSocket(int slot, int socket) =>
        GetBetterGems(slot, socket).Any(gem => Role.Get<Purse>().moneyData.MCopper >= gem.iMountCost);

    private IEnumerable<JewelItemInfo> GetBetterGems(int slot, int socket)
    {
        if (!IsGemUnlock(slot, socket))
            return [];
        int currentLevel = LevelOf(RoleEquipmentInfo.GetBoxGemItemId(slot, socket));
        return GetCertainJewel(slot, socket).Values.Select(static gem => (JewelItemInfo)gem.itemInfo!)
            .Where(gem => gem.iLevel > currentLevel);
    }

    /// <summary>A socket for which the bag has a better gem, or else the first unlocked one. -1 if none is unlocked.</summary>
    public int GetOwnGemIndex(int equipIndex) => GetUnLockGemIndex(equipIndex) is { Count: > 0 } unlocked
        ? GetCertainJewel(equipIndex, -1).Values.Select(gem => SocketFor(gem.itemInfo!.iItemType, equipIndex))
            .FirstOrDefault(socket => IsOwnGemByIndex(equipIndex, socket), unlocked[0])
        : -1;

    /// <summary>The table's first gem that fits a socket, or null.</summary>
    public JewelItemInfo? GetFirstGemId(int equipIndex, int gemIndex)
    {
        var fitting = TemplateManager.GetTemplateData<JewelUsePosData>()?.GetAll()
            .FirstOrDefault(row => SocketFor(row.ID, equipIndex) == gemIndex);
        return fitting is null ? null
            : TemplateManager.GetTemplateData<JewelData>()?.GetAll().FirstOrDefault(gem => gem.iItemType == fitting.ID);
    }

    /// <summary>Whether nothing can be composed from the item.</summary>
    public bool GetRidOfItem(PackDataViewBaseItem packItem) => packItem.itemInfo is JewelItemInfo gem
        ? TemplateManager.GetTemplateData<JewelData>()?.GetAll()
            .Any(next => next.iItemType == gem.iItemType && next.iLevel == gem.iLevel + 1) != true
        : TemplateManager.GetTemplateData<ItemComposeData>()?.Find(packItem.itemInfo!.strID) is not { } recipe
            || UtilsProp.GetItemInfo(recipe.ID, 0) is null;

    private static int LevelOf(string gemId) => TemplateManager.GetTemplateData<JewelData>()?.Find(gemId)?.iLevel ?? -1;

    /// <summary>The socket of a slot for a kind of gem; 0 for none.</summary>
    private static int SocketFor(int kind, int slot) =>
        TemplateManager.GetTemplateData<JewelUsePosData>()?.Find(kind) is { } row && row.UseEquipPosList.IndexOf(slot) is var index and >= 0
            ? row.UseJewelPosList.ElementAtOrDefault(index)
            : 0;

    /// <summary>Shows a notice of the composed gems.</summary>
    private void OnMsgGemComposeResult(MessageValues message)
    {
        if (message.Int() == 1)
            Role.mItemPickPanel.OrNull()?.AddItem(message.Text(), message.Int(), color: -1);
    }
}
