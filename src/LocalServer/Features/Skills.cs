using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The skills of a player's career, which the player's level unlocks. New roles have a buff for a while.</summary>
internal sealed class Skills : IFeature
{
    private const int Capacity = 50;
    private const int MeridianSkillType = 4;

    /// <summary>The number of skills that can be trained.</summary>
    public const int Count = 4;

    private const string NewRoleBuff = "buff_firm";

    public void Register(FeatureTable features)
    {
        features.OnNewRole(AddStartSkills);
        features.OnEntering(static player => UpdateUnlocked(player));
        features.OnChanged(ObjPropDefine.PropLevel, static player => UpdateUnlocked(player, notifies: true));
        features.OnSceneLoaded(GiveNewRoleBuff);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_UPGRADE_CITTA,
            (player, request) => Train(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, MessageDefine.CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI,
            static (player, _) => TrainAll(player));
    }

    /// <summary>
    /// The effects of a skill at its level for this player. Equipment can raise the levels of the skills that the player knows. A skill
    /// that the player's partner grants has its level from the partner.
    /// </summary>
    public static SkillRule RuleOf(Player player, string id)
    {
        int level = player.Container(SKILLVIEWID).Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == id) is { } skill
            ? skill.Get("Level", 1) + player.Get(ObjPropDefine.IncreaseSkillLevel, 0)
            : Companions.GrantedSkillLevel(player, id);
        return player.World.Rules.Get<SkillRules>().Of(id, level, player.World.Tables.Get<SkillDescPackData>());
    }

    /// <summary>How many levels a player has trained in all. Gestures are skills of level 0, and don't count.</summary>
    public static int CountTrainedLevels(Player player) =>
        player.Container(SKILLVIEWID).Items.Sum(static skill => Math.Max(0, skill.Get("Level", 1) - 1));

    private static void AddStartSkills(Player player)
    {
        player.Container(SKILLVIEWID, Capacity);
        UpdateUnlocked(player);
        if (CareerOf(player)?.passiveSkills is [var first, ..])
            player.Record(PassivitySkillRecordName).Add(first.id, 1, MeridianSkillType);
    }

    /// <summary>
    /// Adds the career's skills that the player's level unlocks, and removes its others. In the first battle, the player has all of them.
    /// </summary>
    /// <param name="notifies">Whether the player is told about new skills.</param>
    public static void UpdateUnlocked(Player player, bool notifies = false)
    {
        Container skills = player.Container(SKILLVIEWID);
        foreach (Skill skill in CareerOf(player)?.skills ?? [])
        {
            bool isUnlocked = skill.unLockLv <= player.Level || player.Duel is Quests.FirstBattle;
            Item? known = skills.Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == skill.oldSkillID);
            if (isUnlocked && known is null)
            {
                skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, skill.oldSkillID), ("Level", 1), ("StorageNum", 3));
                if (notifies)
                    player.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE,
                        MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_SKILL_UNLOCKED, skill.oldSkillID);
            }
            else if (!isUnlocked && known is not null)
                skills.Remove(known.Slot);
        }
    }

    /// <summary>
    /// Trains all skills as far as the player's money and level allow, always the one with the cheapest next level, so that none lags
    /// behind.
    /// </summary>
    private static void TrainAll(Player player)
    {
        while (player.Container(SKILLVIEWID).Items
            .Where(skill => FindNextLevel(player, skill) is { } step
                && Purse.CanPay(player, (Currency)step.capitalType, step.capitalAmount))
            .MinBy(skill => FindNextLevel(player, skill)!.capitalAmount) is { } cheapest)
            Train(player, cheapest.Get(ObjPropDefine.PropConfig, ""));
    }

    /// <summary>Whether all skills that the player knows have reached their highest level.</summary>
    public static bool AreAtMaximum(Player player) => player.Container(SKILLVIEWID).Items.All(skill => NextLevelRow(player, skill) is null);

    /// <summary>Raises a skill by one level, if that is allowed and the player can pay.</summary>
    private static void Train(Player player, string id)
    {
        if (player.Container(SKILLVIEWID).Items.FirstOrDefault(known => known.Get(ObjPropDefine.PropConfig, "") == id) is not { } skill
            || FindNextLevel(player, skill) is not { } step || !Purse.Pay(player, (Currency)step.capitalType, step.capitalAmount))
            return;
        skill.Set("Level", skill.Get("Level", 1) + 1);
        Attributes.Recalculate(player);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_UPGRADE_SKILL);
    }

    /// <summary>The next level and its price; null if there is none, or the skill has reached the player's level.</summary>
    private static SkillLvUpTemplate? FindNextLevel(Player player, Item skill) =>
        skill.Get("Level", 1) < player.Level ? NextLevelRow(player, skill) : null;

    private static SkillLvUpTemplate? NextLevelRow(Player player, Item skill)
        => CareerOf(player)?.skills.Find(row => row.oldSkillID == skill.Get(ObjPropDefine.PropConfig, "")) is { } row
            ? player.World.Tables.Get<SkillLvUpData>().Find($"{row.index}_{skill.Get("Level", 1) + 1}") : null;

    private static SkillBaseTemplate? CareerOf(Player player) => player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Career);

    private static void GiveNewRoleBuff(Player player)
    {
        if (player.Notes<Blessed>().Begun || player.Duel is Quests.FirstBattle)
            return;
        player.Notes<Blessed>().Begun = true;
        Buffs.Give(player, NewRoleBuff, player);
    }

    private sealed class Blessed
    {
        public bool Begun { get; set; }
    }
}
