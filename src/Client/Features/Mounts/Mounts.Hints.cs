using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>What the player can do for the mounts now, for red dots, and the power that mounts give.</summary>
public sealed partial class Mounts
{
    /// <summary>The last step of a mount's growth.</summary>
    public static int MaxStep => GameConfigManager.GetIntVal("MountMaxStep");

    /// <summary>What mounts eat.</summary>
    public static ItemInfo[] Feeds =>
        [.. (TemplateManager.GetTemplateData<MountFeedingConfigData>()?.GetAll() ?? [])
            .Select(static feed => UtilsProp.GetItemInfo(feed.itemId, 0)).OfType<ItemInfo>()];

    public MountSkinItemData? GetNoRemoteSkinDataByID(string skinID) => mountSkinItemDatas.GetValueOrDefault(skinID);

    /// <summary>The skin that the mount wears, or null.</summary>
    public MountSkinClientTpl? GetNoActiveSkin() =>
        mountSkinItemDatas.Values.FirstOrDefault(skin => skin.state >= (int)MountSkinState.Using) is { } worn ? FindSkin(worn.skinID)
            : null;

    /// <summary>The attributes of a mount or skin by their number; null and a line in the log for an unknown one.</summary>
    public PropPackNew? GetMountPack(int strPropKey)
    {
        if (TemplateManager.GetTemplateData<MountAttributePackData>()?.Find(strPropKey) is { } pack)
            return pack;
        LogSystem.LogError(" Dont Have Mount Package!  ID:", strPropKey);
        return null;
    }

    /// <summary>The attributes of a mount with a step and a number of stars.</summary>
    public void GetMountPropPack(string mountID, int level, int stepLevel, out PropPackNew? propPack)
    {
        var mount = TemplateManager.GetTemplateData<MountClientData>()?.GetMountClient(mountID);
        if (mount is null)
            LogSystem.LogError("MountManager Dont Have MountClient!   ID：", mountID);
        propPack = mount is null ? new PropPackNew() : GetMountPack(UtilTools.IntParse(mount.baseAddPackge) + (stepLevel * 1000) + level);
    }

    /// <summary>The power from the active mount and from the "addPackge" of the skin that it wears.</summary>
    public int GetMountFight()
    {
        if (MountData.GetActiveRemoteMount() is not { } mount)
            return 0;
        GetMountPropPack(mount.mountId, mount.rideStar, mount.stepLevel, out PropPackNew? pack);
        if (pack is not null && GetNoActiveSkin() is { } skin && GetMountPack(skin.addPackge) is { } skinPack)
            pack = pack.CombinePack(skinPack);
        return UtilsProp.GetBattleAbility(pack, 1);
    }

    /// <summary>The power from a skin's "addPackge". What its "actAddPackge" adds isn't counted.</summary>
    public int GetMountFight(MountSkinClientTpl? tpl) => tpl is null ? 0 : UtilsProp.GetBattleAbility(GetMountPack(tpl.addPackge), 1);

    /// <summary>How many more meals of a colour the mount takes today, and how many it takes per day; null without a limit.</summary>
    public (int Left, int Most)? MealsToday(int colour)
    {
        string right = $"vip_mount_feed_num{colour}";
        if (TemplateManager.GetTemplateData<VipRightData>() is not { } rights || rights.Find(right) is null)
            return null;
        int max = rights.GetVipMaxTimes(right, Role.IntOf(ObjPropDefine.PropVipLevel, 0));
        return (Math.Max(0, max - rideFeedRecordData.GetFeedNumByColor(colour)), max);
    }

    public bool CanFeed() => Array.Exists(Feeds, CanFeed);

    /// <summary>Whether the player has this food, and the mount still takes it today.</summary>
    public bool CanFeed(ItemInfo feed) => MountData.GetActiveRemoteMount() is { } mount && mount.stepLevel < MaxStep
        && Role.Get<Bag>().GetItemCountByItemId(feed.strID) > 0 && MealsToday(feed.iColorLevel) is not { Left: 0 };

    /// <summary>Whether a skill of the mount can be learned or raised. Skills after the first unlearned one don't count.</summary>
    public bool CanUpgradeMountSkill()
    {
        if (MountData.GetActiveRemoteMount() is not { } mount
            || TemplateManager.GetTemplateData<MountClientData>()?.GetMountClient(mount.mountId) is not { } row)
            return false;
        foreach (MountSkill skill in row.skills)
        {
            if (CanLearn(skill))
                return true;
            if (LevelOf(skill) == 0)
                return false;
        }
        return false;
    }

    /// <summary>Whether a skill of the mount can be learned or raised now.</summary>
    public bool CanLearn(MountSkill skill)
    {
        int step = MountData.GetActiveRemoteMount()?.stepLevel ?? 0, level = LevelOf(skill);
        return level == 0 ? CanUnlock(skill, step) : level < step && CanUpgrade(skill, level);
    }

    /// <summary>Whether there is a skin that the player hasn't looked at.</summary>
    public bool CanHaveNewSkin() => mountSkinItemDatas.Values.Any(skin => skin.IsNew);

    /// <inheritdoc cref="CanHaveNewSkin()"/>
    public void CanHaveNewSkin(out bool normalSkin, out bool advanceSkin) =>
        (normalSkin, advanceSkin) = BySource(mountSkinItemDatas.Values.Where(skin => skin.IsNew).Select(skin => FindSkin(skin.skinID)));

    /// <summary>Whether a skin can be unlocked now.</summary>
    public bool CanHaveUnlockMount() => UnlockableSkins().Any();

    /// <inheritdoc cref="CanHaveUnlockMount()"/>
    public void CanHaveUnlockMount(out bool normal, out bool advance) => (normal, advance) = BySource(UnlockableSkins());

    /// <summary>Whether the player could unlock a skin now.</summary>
    public bool CanHaveUnLockMountSkin(string skinid)
    {
        if (mountSkinItemDatas.ContainsKey(skinid)
            || TemplateManager.GetTemplateData<MountSkinUnlockData>()?.GetUnlockSkin(skinid) is not { unlockFee.Length: > 0 } unlock
            || unlock.unlockFee.Split(':') is not [_, var fee, ..]
            || Role.Get<Purse>().moneyData.MCopper <= UtilTools.LongParse(fee))
            return false;
        string[] item = unlock.unlockItems.Split(':');
        bool isNextInLine = unlock.preSkinId.Length > 0 ? mountSkinItemDatas.ContainsKey(unlock.preSkinId) : item.Length == 2;
        return isNextInLine && item.Length >= 2 && Role.Get<Purse>().HaveEnoughItem(item[0], UtilTools.IntParse(item[1]));
    }

    private static MountSkinClientTpl? FindSkin(string skinId) =>
        TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClient(skinId);

    private static (bool Normal, bool Advanced) BySource(IEnumerable<MountSkinClientTpl?> skins)
    {
        int[] sources = [.. skins.Select(skin => skin?.source ?? -1)];
        return (sources.Contains(0), sources.Contains(1));
    }

    private IEnumerable<MountSkinClientTpl> UnlockableSkins() =>
        (TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClients() ?? [])
            .Where(skin => CanHaveUnLockMountSkin(skin.id));

    private int LevelOf(MountSkill skill) => Role.Get<Skills>().passiveSkillRecordData.IsActiveMountSkill(skill.SkillId);

    private bool CanUnlock(MountSkill skill, int step) =>
        TemplateManager.GetTemplateData<MountSkillUnlockData>()?.GetMountSkillUnlockConfig(skill.SkillId) is { } unlock
        && step >= unlock.unlockStep && Role.Get<Bag>().GetItemCountByItemId(unlock.itemId) >= unlock.needNum;

    private bool CanUpgrade(MountSkill skill, int level) =>
        TemplateManager.GetTemplateData<MountSkillConfigData>()?.GetMountSkillConfig(skill.SkillId + level) is { } price
        && Role.Get<Bag>().GetItemCountByItemId(price.itemId) >= price.needNum && Role.Get<Purse>().moneyData.MCopper >= price.needGoldCoin;
}
