using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// What the player does to the slots of his equipment, and how the server answers. What he asks for is in Forge.Requests.cs.
/// </summary>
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

    /// <summary>The level of the furnace.</summary>
    public int smeltLevel => Role.IntOf(ObjPropDefine.PropSmeltLevel, 0);

    /// <summary>
    /// What came of the last refining, until it is saved or dropped. It has been paid for, so it waits in the next scene
    /// and after a new start, too.
    /// </summary>
    public static UnsavedResult Refined => Session.Get<Results>().Refined;

    /// <inheritdoc cref="Refined"/>
    public static UnsavedResult Recasted => Session.Get<Results>().Recasted;

    /// <summary>Tells that pieces have been melted down.</summary>
    public Listeners<Forge> Smelted { get; } = new();

    public override void OnEnter()
    {
        Mirror(Instance.Get<RoleEquipDataView>()!);
        Mirror(equipRecordData);
        Mirror(refineApplyRecordData);
        Mirror(recastRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STRENTHEN, StrengthenCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_SMELT, OnSmelted);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_FORGING, S2C_FORGING_SUBMSG.S2C_FORGING_SUBMSG_SUCCESS,
            static _ => Tell("CastPanel_Tip"));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT, OnTempRefineData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, OnRecastMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STARUPGRADE, OnStarUpgradeMessageCallback);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SOUL_INLAY, OnMsgEnchanting);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ITEM_COMPOSE, static _ => Tell("sys_info_tool_box_022"));
    }

    /// <summary>Which properties of a slot the player has locked against refining.</summary>
    public RefineApplyRecordItem GetRefineItemByEquipIndex(int equipIndex) => refineApplyRecordData.GetValue(equipIndex);

    /// <summary>Which properties of a slot the player has locked against recasting.</summary>
    public RecastRecordItem GetRecastItemByEquipIndex(int equipIndex) => recastRecordData.GetValue(equipIndex);

    /// <summary>How far a piece of that quality can be strengthened.</summary>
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

    /// <summary>Feeds the souls of all slots.</summary>
    public static EnchantingInfo? CommonSoul =>
        TemplateManager.GetTemplateData<EnchantingData>()?.GetAll().FirstOrDefault(static soul => soul.strSoulType == 1);

    /// <summary>The soul with which a slot begins.</summary>
    public static EnchantingInfo? GetFirstEnchantInfo(int equipIndex) => TemplateManager.GetTemplateData<EnchantingData>()?.GetAll()
        .FirstOrDefault(soul => soul is { iSoulClass: 1, iLevel: 1 } && UtilsProp.GetEquipPosition(soul.strEquipType) == equipIndex);

    /// <summary>Whether the player has all that forging from a drawing takes.</summary>
    public bool CheckCastCost(EquipForging castData) => castData.castCostDic.All(cost => OwnedOf(cost.Key) >= cost.Value);

    /// <summary>How many the player has of a thing, or how much of the smelting silver.</summary>
    public long OwnedOf(string id)
        => id == "CapitalSmelt" ? Role.Get<Money.Purse>().moneyData.MSmelt : Role.Get<Bag>().GetItemCountByItemId(id);

    /// <summary>
    /// Tells of luck: of one step how many levels it gained, of several steps how many they were and how many levels came besides.
    /// </summary>
    private static void StrengthenCallBack(MessageValues read)
    {
        int first = read.Int();
        if (!read.HasMore && first >= 2)
            Tell("StrengthenPanel_Crit", first);
        else if (read.HasMore && read.Int() is >= 1 and var lucky)
            Tell("StrengthenPanel_Crit2", lucky, first);
    }

    /// <summary>
    /// What the pieces have left comes as an id, a quality and a number each; the player hears how many there are of each kind.
    /// </summary>
    private void OnSmelted(MessageValues read)
    {
        var gained = new List<(string Id, int Quality)>();
        for (read.Skip().Skip(); read.HasMore; read.Skip())
            gained.Add((read.Text(), read.Int()));
        if (Role.mItemPickPanel.OrNull() is { } notices)
        {
            foreach (var kind in gained.GroupBy(static thing => thing.Id))
                notices.AddItem(kind.Key, kind.Count(), kind.First().Quality);
        }
        Smelted.Raise(this);
    }

    /// <summary>The new amounts of the attributes that the piece has.</summary>
    private void OnTempRefineData(MessageValues read)
    {
        List<int> amounts = read.List(read.Int);
        List<RefineData> now = UtilsProp.GetEquipExtraPropClient(RoleEquipmentInfo.GetEquipDataByIndex(Refined.Slot)?.itemInfo);
        Refined.Arrive(
            [.. now.Zip(amounts, static (property, amount) => new RefineData { refineClient = property.refineClient, curNum = amount })]);
    }

    private void OnRecastMessageCallback(MessageValues read)
    {
        var result = (S2C_RECAST_RESULT)read.Int();
        if (result == S2C_RECAST_RESULT.S2C_RECAST_SUBMSG_SUCCESS)
            Recasted.Arrive(UtilsProp.GetEquipExtraPropClient(read.HasMore ? read.Text() : ""));
        else
            SystemText.ShowNoneSystemText(TextManager.GetSysString($"{result}"), isSystem: true);
    }

    private static void OnStarUpgradeMessageCallback(MessageValues read)
    {
        var result = (S2C_STARUPGRADE_RESULT)read.Int();
        if (result != S2C_STARUPGRADE_RESULT.S2C_STARUPGRADE_RESULT_SUCCESS)
            SystemText.ShowNoneSystemText(TextManager.GetSysString($"{result}"), isSystem: true);
    }

    private static void OnMsgEnchanting(MessageValues read)
    {
        var about = (MSGTYPE)read.Int();
        if (s_soulSounds.TryGetValue(about, out int sound))
            SoundControl.PlayUIAudio(sound);
        if (about == MSGTYPE.EQUIP_SOUL_LEARN_SKILL)
            Tell("EnchantPanel_SkillSuccess");
    }

    private static void Tell(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values), isSystem: true);

    private sealed class Results
    {
        public UnsavedResult Refined { get; } = new(nameof(Refined));

        public UnsavedResult Recasted { get; } = new(nameof(Recasted));
    }
}
