using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>
/// The player's three meridians. Their passive skills open one after the other, and some of these open an acupoint, which holds a stone;
/// the stones themselves are in <see cref="MeridianDataView"/>.
/// </summary>
public sealed class Meridians : RoleFeature
{
    public const int Types = 3;

    public readonly UseMeridianItemRecordData useMeridianItem = new();

    private Interruptions.Request? _reminder;

    /// <summary>What keeps the player from learning the next level of a passive skill.</summary>
    public enum Obstacle
    {
        None = 0,
        SkillPoints = 1,
        Copper = 2,
        RoleLevel = 4,
        PrecedingSkill = 5,
        Gold = 7,

        /// <summary>There is no further level.</summary>
        LastLevel = 8,
    }

    public int Level => Role.IntOf(ObjPropDefine.PropMeridianLevel, 0);

    public int Exp => Role.IntOf(ObjPropDefine.MeridianExp, 0);

    public bool IsAtLastLevel => Level >= GameConfigManager.GetIntVal("MeridianMaxLevel");

    /// <summary>The experience that the next level needs.</summary>
    public int NeedExp => TemplateManager.GetTemplateData<MeridianLevelData>()?.Find(Level + 1)?.NeedExp ?? 0;

    /// <summary>Raised after a stone was fed with others.</summary>
    public Listeners<Meridians> Fed { get; } = new();

    /// <summary>Raised with the ids of the attributes that mixing has drawn, separated by commas.</summary>
    public Listeners<string> Mixed { get; } = new();

    private static MeridianDataView Stones => Instance.Get<MeridianDataView>()!;

    private Skills Skills => Role.Get<Skills>();

    private IEnumerable<Meridian> Acupoints => Role.currentData?.meridians ?? [];

    public override void OnEnter()
    {
        Mirror(Stones);
        Mirror(useMeridianItem);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_MERIDIAN, MeridianS2CMsg.MERIDIAN_S2C_BIANSTONE_LEVEL_UP_SUC, _ => Fed.Raise(this));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_MERIDIAN, MeridianS2CMsg.MERIDIAN_S2C_BIANSTONE_EXTRACT_SUC,
            message => Mixed.Raise(message.Text()));
        Stones.meridianItemAdd.Add(this, Remind);
    }

    /// <summary>The server sends the stones again in the next scene, and with them any open decision.</summary>
    public override void OnLeave() => _reminder?.End();

    // Requests

    public static void UseMedicine(string item) => Send(MeridianC2SMsg.MERIDIAN_C2S_SINGLE_ADD_EXP, item);

    /// <summary>Feeds stones out of the bag to the one in an acupoint.</summary>
    public static void Feed(int pos, IReadOnlyList<string> stones) =>
        Send([MeridianC2SMsg.MERIDIAN_C2S_BIANSTONE_LEVEL_UP, pos, stones.Count, .. stones]);

    /// <summary>Draws new attributes for the stone in an acupoint. This uses up another stone.</summary>
    public static void Mix(int pos, string stone) => Send(MeridianC2SMsg.MERIDIAN_C2S_BIANSTONE_EXTRACT, pos, stone);

    /// <summary>Accepts or rejects the drawn attributes.</summary>
    public static void DecideMix(int pos, bool keeps) => Send(MeridianC2SMsg.MERIDIAN_C2S_EXTRACT_SAVE_PAK, keeps ? 1 : 0, pos);

    /// <summary>Sets a stone from the bag into an acupoint.</summary>
    public static void SetStone(PackDataViewBaseItem stone, int pos) =>
        Move(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, stone.index, DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX, pos);

    /// <summary>Takes the stone out of an acupoint, if the bag has room.</summary>
    public static void TakeStone(int pos)
    {
        PackageDataView bag = Instance.Get<PackageDataView>()!;
        if (bag.packageViewProp.FreePackBoxCount > 0)
            Move(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX, pos, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, bag.GetFreeBagPos());
        else
            SystemText.ShowNoneSystemText(TextManager.GetUIString("BagFunn_CantReset"), true);
    }

    // Acupoints

    public Meridian? GetMeridianInfo(int id) => Acupoints.FirstOrDefault(acupoint => acupoint.ID == id);

    public Meridian? GetAcupointInfo(int type, int index) =>
        Acupoints.FirstOrDefault(acupoint => acupoint.type == type && acupoint.index == index);

    /// <param name="pos">The slot of the acupoint's stone.</param>
    public Meridian? GetAcupointInfo(int pos) => Acupoints.FirstOrDefault(acupoint => acupoint.pos == pos);

    public List<Meridian> GetMeridianList(int type) => [.. Acupoints.Where(acupoint => acupoint.type == type)];

    /// <summary>Whether the skill that opens the acupoint has been learned far enough.</summary>
    public bool IsOpen(Meridian acupoint) =>
        TemplateManager.GetTemplateData<AcupointData>()?.Find(acupoint.ID) is { } row && LevelOf(row.prevSkillId) >= row.prevSkillLv;

    /// <summary>Whether a stone in the bag fits an acupoint. The meridians may still lack the level for it.</summary>
    public static bool Fits(PackDataViewBaseItem stone, Meridian acupoint) => stone.BianStone?.posList.Contains(acupoint.pos) == true;

    // Passive skills

    public PassiveSkill? GetPassivitySkill(int type, int index) =>
        Role.currentData?.passiveSkills.FirstOrDefault(skill => skill.type == type && skill.index == index);

    public int LevelOf(int skill) => Skills.passiveSkillRecordData.GetPassiveSkillInfoByID(skill)?.level ?? 0;

    public PassiveSkillLvUpTemplate? NextLevel(PassiveSkill skill) =>
        TemplateManager.GetTemplateData<PassiveSkillLvUpData>()?.GetPassivitySkillGradeInfo(skill.id, LevelOf(skill.id) + 1);

    /// <summary>The first obstacle to the skill's next level, in the order in which the player should deal with them.</summary>
    public Obstacle FindObstacle(PassiveSkill skill)
    {
        if (LevelOf(skill.id) >= skill.maxLv || NextLevel(skill) is not { } next)
            return Obstacle.LastLevel;
        MoneyRecordData money = Role.Get<Purse>().moneyData;
        bool paysGold = next.capitalType == (int)MoneyRecordData.CapitalType.CAPITAL_Gold;
        return next.preSkillId > 0 && LevelOf(next.preSkillId) < next.preSkillLv ? Obstacle.PrecedingSkill
            : Role.mLevel < next.roleLimitLv ? Obstacle.RoleLevel
            : Skills.SkillPoint < next.costSkillPoint ? Obstacle.SkillPoints
            : money.SpendableOf((MoneyRecordData.CapitalType)next.capitalType) >= next.capitalAmount ? Obstacle.None
            : paysGold ? Obstacle.Gold : Obstacle.Copper;
    }

    /// <summary>Whether a further level exists, and the preceding skill is high enough for it. Other obstacles don't matter.</summary>
    public bool CanGradeUp(PassiveSkill skill) => FindObstacle(skill) is not (Obstacle.PrecedingSkill or Obstacle.LastLevel);

    /// <summary>The skill of a meridian to select first.</summary>
    public PassiveSkill? GetCanUpgradePassiveSkill(int type) => Role.currentData?.passiveSkills.Where(skill => skill.type == type)
        .OrderByDescending(CanGradeUp)
        .ThenByDescending(skill => LevelOf(skill.id) > 0)
        .ThenByDescending(static skill => skill.index).FirstOrDefault();

    /// <summary>What the skills of a meridian grant at their last levels, by attribute. Only each skill's first attribute counts.</summary>
    public Dictionary<string, int> GetTotalPassiveSkillProp(int type)
    {
        var totals = new Dictionary<string, int>();
        foreach (PassiveSkill skill in Role.currentData?.passiveSkills.Where(skill => skill.type == type) ?? [])
        {
            if (TemplateManager.GetTemplateData<PassiveSkillLvUpData>()?.GetPassivitySkillGradeInfo(skill.id, skill.maxLv)
                is { attrNames: [not "", ..] } level)
                totals[level.attrNames[0]] = totals.GetValueOrDefault(level.attrNames[0]) + level.attrValues[0];
        }
        return totals;
    }

    public static string GetMaiName(int type) => type switch
    {
        0 => TextManager.GetUIString("RenMai") ?? "",
        1 => TextManager.GetUIString("DuMai") ?? "",
        2 => TextManager.GetUIString("DaiMai") ?? "",
        _ => "",
    };

    /// <summary>The power from the meridians: their level, their skills and their stones.</summary>
    public int Power() => Stones.meridianPosItemDic.Values.Sum(static stone => stone.BattleAbility)
        + (TemplateManager.GetTemplateData<MeridianLevelData>()?.Find(Level) is { } level
            ? UtilsProp.GetBattleAbility(PropManager.GetMeridianPack(level.PropertyPak), 1)
            : 0)
        + Skills.passiveSkillRecordData.GetPassiveSkillInfoList()
            .Sum(static skill => UtilsProp.GetSkillBattleAbilityFormula($"{skill.passiveSkill.id}", skill.level) + PowerOf(skill));

    private static int PowerOf(PassiveSkillInfo skill) =>
        TemplateManager.GetTemplateData<PassiveSkillLvUpData>()?.GetPassivitySkillGradeInfo(skill.passiveSkill.id, skill.level) is { } level
            ? UtilsProp.CalcBattleAbility(level.attrNames
                .Zip(level.attrValues)
                .ToDictionary(static attribute => attribute.First, static attribute => attribute.Second))
            : 0;

    /// <summary>Opens the window again for a stone with an undecided offer, but only in ordinary scenes.</summary>
    private void Remind(MeridianItem stone)
    {
        bool IsDue() => stone.TempExtractPakList.Length > 0 && MainModes.Current == MainMode.Ordinary;
        if (IsDue() && _reminder is not { IsOver: false })
            _reminder = Interruptions.Open<BianstoneMixPanel>(Speech.Window, window => window.ShowOffer(stone), IsDue);
    }

    private static void Send(params object[] request) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, request);

    private static void Move(int fromView, int fromSlot, int toView, int toSlot) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER,
            PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, fromView, fromSlot, toView, toSlot);
}
