using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Units;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Fashion;

/// <summary>The fashions that the player owns and wears, and the bonuses of fashions and mount skins.</summary>
public sealed class Wardrobe : RoleFeature
{
    private const int AnyNation = 12;

    public readonly FashionRecordData fashionRecordData = new();
    public readonly FashionUnLockRecordData fashionUnLockRecordData = new();

    public override void OnEnter()
    {
        Mirror(fashionRecordData);
        Mirror(fashionUnLockRecordData);
        Handle(CallbackDefine.SERVER_COSTOMMSG_FACADE, S2C_Fashion_SubMsg.S2C_FASHION_SUBMSG_VALID_TIME_END, OnMsgFashionInfoCallBack);
    }

    public static void OnLogicUnLockFashion(string id) => Send(C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_UNLOCK, id);

    /// <summary>Unlocks a fashion for good. If the player can't pay its fee, shows how to get the money.</summary>
    public static void Activate(FashionMainTpl fashion)
    {
        if (FashionPrice.Parse(fashion.UnlockFee) is not { } fee
            || ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(fee.Currency, fee.Count, jumpTo: true, showTip: true))
            OnLogicUnLockFashion(fashion.ConfigID);
    }

    public static void OnLogicEquipFashion(string id) => Send(C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_PUTON, id);

    public static void OnLogicUnloadFashion(string id) => Send(C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_TAKEOFF, id);

    /// <summary>Whether the role can try on clothes now. It must stand still, and neither fight nor ride an escort cart.</summary>
    public bool CanOpenFashionPanel()
    {
        if (Role.fightState == 1)
            return Refuse("FightingStateTip");
        if (Role.isOnEscort)
            return Refuse("OnEscortNotCollect");
        if (Role.mAnimator is null)
            return false;
        return Role.IsPlayingAnimTag(ActionName.ANIMTAG_IDLE) && Role.idleT is IdleType.NormalIdle or IdleType.RideIdle
            || Refuse("SpecialAnimatorState");
    }

    /// <summary>Whether the role may wear a fashion with these limits.</summary>
    public bool CheckFashionIsSuit(int sex, int job, int camp) =>
        FashionIsSuit(sex, Role.sex) && FashionIsSuit(job, Role.job) && (camp == AnyNation || camp == Role.Nation);

    /// <inheritdoc cref="CheckFashionIsSuit(int, int, int)"/>
    public bool CheckFashionIsSuit(FashionMainTpl fashion) => CheckFashionIsSuit(fashion.SexLimit, fashion.ClassLimit, fashion.CampLimit);

    /// <summary>Whether a number from 1 to 9 is one of a limit's digits. A limit has up to three digits.</summary>
    public static bool FashionIsSuit(int limit, int org)
    {
        for (int digit = 100; limit != 0; digit /= 10)
        {
            if (limit / digit == org)
                return true;
            limit %= digit;
        }
        return false;
    }

    public bool IsWorn(FashionMainTpl fashion) => fashionRecordData.GetInfoByType(fashion.Type).id == fashion.ConfigID;

    /// <summary>The bonus for owning a fashion; null for an unknown one.</summary>
    public static PropPackNew? GetFashionAddPackage(string id)
    {
        if (TemplateManager.GetTemplateData<FashionMainData>()?.Find(id) is not { } fashion)
            return null;
        return TemplateManager.GetTemplateData<FashionBasePackData>()?.Find(fashion.AddPackage) ?? new PropPackNew();
    }

    /// <summary>The bonus for owning a mount's skin; null if its first bonus is missing.</summary>
    /// <param name="isActive">Whether to add the skin's second bonus.</param>
    public PropPackNew? GetMountSkinPropPack(string skinID, bool isActive)
    {
        if (TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClient(skinID) is not { } skin)
            return null;
        PropPackNew? pack = Role.Get<Mounts>().GetMountPack(skin.addPackge);
        return isActive && skin.actAddPackge != 0 && Role.Get<Mounts>().GetMountPack(skin.actAddPackge) is { } more
            ? pack?.CombinePack(more)
            : pack;
    }

    /// <summary>The total bonus of all owned fashions and skins. Only the skin in use adds speed.</summary>
    /// <returns>Null when the player owns neither.</returns>
    public PropPackNew? GetFashionTotalAddPackage()
    {
        var skins = Role.Get<Mounts>().mountSkinItemDatas;
        var fashions = fashionUnLockRecordData.GetAllData();
        if (skins.Count == 0 && fashions.Count == 0)
            return null;
        var total = new PropPackNew();
        foreach (PropPackNew? pack in fashions.Keys
            .Select(GetFashionAddPackage)
            .Concat(skins.Keys.Select(skin => GetMountSkinPropPack(skin, isActive: true))))
            total = total.CombinePack(pack) ?? total;
        total.RunSpeedAdd = Role.Get<Mounts>().GetNoActiveSkin() is { } worn
            ? GetMountSkinPropPack(worn.id, isActive: true)?.RunSpeedAdd ?? 0
            : 0;
        return total;
    }

    private static void Send(C2S_Fashion_SubMsg what, string id) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FASHION, what, id);

    private static bool Refuse(string key)
    {
        SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);
        return false;
    }

    /// <summary>A rented fashion has expired: offers to buy it for good.</summary>
    private void OnMsgFashionInfoCallBack(MessageValues message)
    {
        string id = message.Text();
        SystemPrompt.ShowPlayerQuestion(
            $"fashion {id}",
            UtilTools.FormatWith(TextManager.GetUIString("FashionPromptDesc"), TextManager.GetNameString(id)),
            () =>
            {
                if (TemplateManager.GetTemplateData<FashionMainData>()?.Find(id) is { } fashion
                    && FashionPrice.Parse(fashion.UnlockItems) is { } price
                    && ObjectManager.mRole!.Get<Purse>().HaveEnoughItem(price.Item, price.Count, jumpTo: true, () => Activate(fashion)))
                    Activate(fashion);
            },
            title: TextManager.GetUIString("FashionPromptTitle"), answerSeconds: double.PositiveInfinity,
            isNeeded: () => ObjectManager.mRole?.Get<Wardrobe>().fashionUnLockRecordData.CheckFashionActive(id) != true);
    }
}
