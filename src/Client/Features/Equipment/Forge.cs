using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Equipment;

/// <summary>Forges, upgrades and smelts the player's equipment. Forge.Requests.cs has the requests.</summary>
public sealed partial class Forge : RoleFeature
{
    public readonly EquipRecordData equipRecordData = new();
    public readonly RefineApplyRecordData refineApplyRecordData = new();
    public readonly RecastRecordData recastRecordData = new();

    private static readonly Dictionary<MSGTYPE, int> s_soulSounds = new()
    {
        [MSGTYPE.EQUIP_SOUL_INLAY] = 131,
        [MSGTYPE.EQUIP_SOUL_UP] = 136,
        [MSGTYPE.EQUIP_SOUL_ADVANCE] = 137,
    };

    public int smeltLevel => Role.IntOf(ObjPropDefine.PropSmeltLevel, 0);

    /// <summary>
    /// The result of the last refining, until it is saved or discarded. It has been paid for, so it is kept in the next scene and after a
    /// restart.
    /// </summary>
    public static UnsavedResult Refined => Session.Get<Results>().Refined;

    /// <summary>The result of the last recasting, which is kept in the same way.</summary>
    public static UnsavedResult Recasted => Session.Get<Results>().Recasted;

    /// <summary>Raised after pieces have been smelted.</summary>
    public Listeners<Forge> Smelted { get; } = new();

    public override void OnEnter()
    {
        Mirror(Instance.Get<RoleEquipDataView>()!);
        Mirror(equipRecordData);
        Mirror(refineApplyRecordData);
        Mirror(recastRecordData);
        Observe(ObjPropDefine.PropName, static () =>
        {
            Refined.FollowName();
            Recasted.FollowName();
        });
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STRENTHEN, StrengthenCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_SMELT, OnSmelted);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, S2C_FORGING_SUBMSG.S2C_FORGING_SUBMSG_SUCCESS,
            static _ => ShowMessage("CastPanel_Tip"));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT, OnTempRefineData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, OnRecastMessageCallback);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, OnStarUpgradeMessageCallback);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, OnMsgEnchanting);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, static _ => ShowMessage("sys_info_tool_box_022"));
    }

    /// <summary>The properties of a slot that are locked while refining.</summary>
    public RefineApplyRecordItem GetRefineItemByEquipIndex(int equipIndex) => refineApplyRecordData.GetValue(equipIndex);

    /// <summary>The properties of a slot that are locked while recasting.</summary>
    public RecastRecordItem GetRecastItemByEquipIndex(int equipIndex) => recastRecordData.GetValue(equipIndex);

    /// <summary>The highest strengthening level that a piece allows, by its level and quality.</summary>
    public static int GetEquipStrenMaxLv(string equipItemId, int quality)
        => TemplateManager.GetTemplateData<BuildStrLevelConfigData>()?.Find(UtilsProp.GetItemInfo(equipItemId, 0)?.iLimitLevel ?? 0)
            is not { } caps ? 0
            : quality switch
            {
                1 => caps.Green,
                2 => caps.Blue,
                3 => caps.Purple,
                4 => caps.Orange,
                5 => caps.Red,
                _ => 0,
            };

    /// <summary>The soul that can be fed to the souls of all slots.</summary>
    public static EnchantingInfo? CommonSoul =>
        TemplateManager.GetTemplateData<EnchantingData>()?.GetAll().FirstOrDefault(static soul => soul.strSoulType == 1);

    /// <summary>The first soul for a slot.</summary>
    public static EnchantingInfo? GetFirstEnchantInfo(int equipIndex) => TemplateManager.GetTemplateData<EnchantingData>()?.GetAll()
        .FirstOrDefault(soul => soul is { iSoulClass: 1, iLevel: 1 } && UtilsProp.GetEquipPosition(soul.strEquipType) == equipIndex);

    /// <summary>Whether the player has the materials and the ember dust for forging from a drawing.</summary>
    public bool CheckCastCost(EquipForging castData) => castData.castCostDic.All(cost => OwnedOf(cost.Key) >= cost.Value);

    /// <summary>The number of an item that the player has, or the amount of ember dust, the currency from smelting.</summary>
    public long OwnedOf(string id)
        => id == "CapitalSmelt" ? Role.Get<Money.Purse>().moneyData.MSmelt : Role.Get<Bag>().GetItemCountByItemId(id);

    /// <summary>
    /// Reports lucky results: for one step the levels gained, for several steps the number of steps and the extra levels.
    /// </summary>
    private static void StrengthenCallBack(MessageValues message)
    {
        int value = message.Int();
        if (!message.HasMore && value >= 2)
            ShowMessage("StrengthenPanel_Crit", value);
        else if (message.HasMore && message.Int() is >= 1 and var extraLevels)
            ShowMessage("StrengthenPanel_Crit2", extraLevels, value);
    }

    /// <summary>
    /// The message lists each product by itself: its id, its quality and a value that isn't needed. Equal ones are counted for one notice.
    /// </summary>
    private void OnSmelted(MessageValues message)
    {
        var products = new List<(string Id, int Quality)>();
        for (message.Skip().Skip(); message.HasMore; message.Skip())
            products.Add((message.Text(), message.Int()));
        if (Role.mItemPickPanel.OrNull() is { } notices)
        {
            foreach (var group in products.GroupBy(static product => product.Id))
                notices.AddItem(group.Key, group.Count(), group.First().Quality);
        }
        Smelted.Raise(this);
    }

    /// <summary>The message has the new values of the piece's attributes.</summary>
    private void OnTempRefineData(MessageValues message)
    {
        List<int> values = message.List(message.Int);
        List<RefineData> current = UtilsProp.GetEquipExtraPropClient(RoleEquipmentInfo.GetEquipDataByIndex(Refined.Slot)?.itemInfo);
        Refined.SetResult(
            [.. current.Zip(values, static (property, value) => new RefineData { refineClient = property.refineClient, curNum = value })]);
    }

    private void OnRecastMessageCallback(MessageValues message)
    {
        var result = (S2C_RECAST_RESULT)message.Int();
        if (result == S2C_RECAST_RESULT.S2C_RECAST_SUBMSG_SUCCESS)
            Recasted.SetResult(UtilsProp.GetEquipExtraPropClient(message.HasMore ? message.Text() : ""));
        else
            SystemText.ShowNoneSystemText(TextManager.GetSysString($"{result}"), isSystem: true);
    }

    private static void OnStarUpgradeMessageCallback(MessageValues message)
    {
        var result = (S2C_STARUPGRADE_RESULT)message.Int();
        if (result != S2C_STARUPGRADE_RESULT.S2C_STARUPGRADE_RESULT_SUCCESS)
            SystemText.ShowNoneSystemText(TextManager.GetSysString($"{result}"), isSystem: true);
    }

    private static void OnMsgEnchanting(MessageValues message)
    {
        var type = (MSGTYPE)message.Int();
        if (s_soulSounds.TryGetValue(type, out int sound))
            SoundControl.PlayUIAudio(sound);
        if (type == MSGTYPE.EQUIP_SOUL_LEARN_SKILL)
            ShowMessage("EnchantPanel_SkillSuccess");
    }

    private static void ShowMessage(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values), isSystem: true);

    private sealed class Results
    {
        public UnsavedResult Refined { get; } = new(nameof(Refined));

        public UnsavedResult Recasted { get; } = new(nameof(Recasted));
    }
}
