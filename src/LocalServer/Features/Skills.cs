using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The skills that a player knows: those of his job up to his level. New roles stand under a good star for a while.</summary>
internal sealed class Skills : IFeature
{
    private const int Capacity = 50;
    private const int OwnSkill = 4;

    /// <summary>So many skills can be trained.</summary>
    public const int Count = 4;

    private const string Blessing = "buff_firm";

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnEntering(static player => Learn(player));
        features.OnChanged(ObjPropDefine.PropLevel, static player => Learn(player, isNews: true));
        features.OnSceneLoaded(Bless);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_UPGRADE_CITTA,
            (player, request) => Train(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, MessageDefine.CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI,
            static (player, _) => TrainAll(player));
    }

    /// <summary>
    /// What a skill does as well as the player knows it: its level, with what his equipment adds to all of them, or that of
    /// the partner who grants it.
    /// </summary>
    public static SkillRule RuleOf(Player player, string id)
    {
        int level = player.Container(SKILLVIEWID).Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == id) is { } skill
            ? skill.Get("Level", 1) + player.Get(ObjPropDefine.IncreaseSkillLevel, 0)
            : Companions.LevelOfBlessing(player, id);
        return player.World.Rules.Get<SkillRules>().Of(id, level, player.World.Tables.Get<SkillDescPackData>());
    }

    /// <summary>How many levels a player has trained in all.</summary>
    public static int Trained(Player player) => player.Container(SKILLVIEWID).Items.Sum(static skill => skill.Get("Level", 1) - 1);

    private static void Begin(Player player)
    {
        player.Container(SKILLVIEWID, Capacity);
        Learn(player);
        if (JobOf(player)?.passiveSkills is [var first, ..])
            player.Record(PassivitySkillRecordName).Add(first.id, 1, OwnSkill);
    }

    /// <summary>Whoever fights in the first battle has all skills, until it is over.</summary>
    /// <param name="isNews">He has come so far just now, and is told.</param>
    public static void Learn(Player player, bool isNews = false)
    {
        Container skills = player.Container(SKILLVIEWID);
        foreach (Skill skill in JobOf(player)?.skills ?? [])
        {
            bool isHis = skill.unLockLv <= player.Level || player.Duel is Quests.FirstBattle;
            Item? known = skills.Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == skill.oldSkillID);
            if (isHis && known is null)
            {
                skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill.oldSkillID), ("Level", 1), ("StorageNum", 3));
                if (isNews)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE,
                        MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_SKILL_UNLOCKED, skill.oldSkillID);
            }
            else if (!isHis && known is not null)
                skills.Remove(known.Slot);
        }
    }

    /// <summary>
    /// As far as the money goes. Clients ask for one after the other; the cheapest step of all comes first, so that none lags behind.
    /// </summary>
    private static void TrainAll(Player player)
    {
        while (player.Container(SKILLVIEWID).Items
            .Where(skill => NextStep(player, skill) is { } step && Purse.CanPay(player, (Currency)step.capitalType, step.capitalAmount))
            .MinBy(skill => NextStep(player, skill)!.capitalAmount) is { } cheapest)
            Train(player, cheapest.Get(ObjPropDefine.PropConfig, ""));
    }

    /// <summary>Whether no skill can grow any more, however much he does.</summary>
    public static bool AreComplete(Player player) => player.Container(SKILLVIEWID).Items.All(skill => StepAfter(player, skill) is null);

    /// <summary>Raises a skill by one level; false when he can't or may not.</summary>
    private static bool Train(Player player, string id)
    {
        if (player.Container(SKILLVIEWID).Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == id) is not { } skill
            || NextStep(player, skill) is not { } step || !Purse.Pay(player, (Currency)step.capitalType, step.capitalAmount))
            return false;
        skill.Set("Level", skill.Get("Level", 1) + 1);
        Attributes.Recalculate(player);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_UPGRADE_SKILL);
        return true;
    }

    /// <summary>What the next level costs. A skill grows no further than the player himself.</summary>
    private static SkillLvUpTemplate? NextStep(Player player, Item skill) =>
        skill.Get("Level", 1) < player.Level ? StepAfter(player, skill) : null;

    private static SkillLvUpTemplate? StepAfter(Player player, Item skill)
        => JobOf(player)?.skills.Find(row => row.oldSkillID == skill.Get(ObjPropDefine.PropConfig, "")) is { } row
            ? player.World.Tables.Get<SkillLvUpData>().Find($"{row.index}_{skill.Get("Level", 1) + 1}") : null;

    private static SkillBaseTemplate? JobOf(Player player) => player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Job);

    private static void Bless(Player player)
    {
        if (player.Notes<Blessed>().Begun || player.Duel is Quests.FirstBattle)
            return;
        player.Notes<Blessed>().Begun = true;
        Buffs.Give(player, Blessing, player);
    }

    private sealed class Blessed
    {
        public bool Begun { get; set; }
    }
}
