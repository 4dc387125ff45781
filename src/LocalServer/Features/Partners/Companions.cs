using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>One partner accompanies a player and fights beside the player. Partners who are sent home, or fall, have to rest.</summary>
internal sealed class Companions : IFeature
{
    /// <summary>Seconds until the player can change the companion again.</summary>
    private const int ChangeCooldown = 5;
    private const float MaxPartnerLevel = 20;

    public void Register(FeatureTable features)
    {
        features.OnEntering(static player =>
        {
            foreach (Partner partner in Partner.All(player))
                partner.Item.Set("WorkCD", player.World.ClampTime(partner.Item.Get("WorkCD", 0L)));
        });
        features.OnSceneLoaded(Spawn);
        features.OnSceneLoaded(ReplaceFallen);
        features.OnChanged(ObjPropDefine.AutoWork, ReplaceFallen);
        features.OnChanged(ObjPropDefine.PropLevel, static player =>
        {
            if (Partner.Fighting(player) is { } partner)
                UpdateStrength(partner);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_WORK_FIGHT, (player, request) => Summon(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_REST_FIGHT, (player, request) => SendHome(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_CLEAR_CD, BuyOffRest);
    }

    /// <summary>Summons a partner in place of the current one, unless the partner has to rest or the last change was just now.</summary>
    public static void Summon(Player player, string id)
    {
        if (Partner.Find(player, id) is not { Work: PartnerWorkState.NotInFight, IsRested: true } partner
            || Cooldowns.Refuses(player, TimeSpan.FromSeconds(player.State<CompanionState>().NextChange - player.World.UnixTime)))
            return;
        Roster.AddFighterToArray(player, id);
        foreach (Partner other in Partner.All(player).Where(other => other.Work == PartnerWorkState.InFight))
            SendToRest(player, other);
        partner.Item.Set("Work", (int)PartnerWorkState.InFight);
        player.Notes<Rest>().Fallen = "";
        StartChangeCooldown(player);
        Fights.Attributes.Recalculate(player);
        Spawn(player);
    }

    /// <summary>Sends a partner home to rest. If the partner has fallen, this also cancels the return after the rest.</summary>
    public static void SendHome(Player player, string id)
    {
        if (player.Notes<Rest>().Fallen == id)
            player.Notes<Rest>().Fallen = "";
        if (Partner.Find(player, id) is not { Work: PartnerWorkState.InFight } partner)
            return;
        SendToRest(player, partner);
        StartChangeCooldown(player);
        Fights.Attributes.Recalculate(player);
    }

    /// <summary>The level of a skill that the fighting partner grants the player; 0 for any other skill.</summary>
    public static int GrantedSkillLevel(Player player, string skill)
        => Partner.Fighting(player) is { } fighter && fighter.Row.AwakenSkill == skill ? fighter.LevelOf(skill) : 0;

    private static void StartChangeCooldown(Player player)
    {
        player.State<CompanionState>().NextChange = player.World.UnixTime + ChangeCooldown;
        Training.Send(player, SCPartnerMsg.PET_TALENT_PET_REST_CD, ChangeCooldown);
    }

    private static void SendToRest(Player player, Partner partner)
    {
        StartRest(partner);
        RemoveCompanion(player);
    }

    private static void StartRest(Partner partner)
    {
        partner.Item.Set("Work", (int)PartnerWorkState.NotInFight);
        partner.Item.Set("WorkCD", partner.Player.World.UnixTime);
    }

    private static void RemoveCompanion(Player player)
    {
        if (player.State<CompanionState>().Companion is { Scene: { } scene } companion)
            scene.Remove(companion);
        player.State<CompanionState>().Companion = null;
    }

    private static void BuyOffRest(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { Work: PartnerWorkState.NotInFight, IsRested: false } partner)
            return;
        if (!Purse.PayGold(player, partner.Row.CooldownPrice(partner.RestedAt - player.World.UnixTime)))
            return;
        partner.Item.Set("WorkCD", 0L);
        Training.Send(player, SCPartnerMsg.PET_CLEAR_CD_SUCCEED);
        ReplaceFallen(player);
    }

    /// <summary>Spawns the fighting partner in the player's scene.</summary>
    private static void Spawn(Player player)
    {
        if (player.Scene is not { } scene || Partner.Fighting(player) is not { } partner)
            return;
        if (player.State<CompanionState>().Companion is { Scene: { } oldScene } oldCompanion)
            oldScene.Remove(oldCompanion);

        (CombatStats stats, int health) = StrengthOf(partner);
        var companion = new Companion(player, partner.Row, partner.Level, stats, health, () => HandleFall(player, partner));
        player.State<CompanionState>().Companion = companion;
        scene.Add(companion, CompanionController.Beside(player.Position));

        string attack = partner.Row.partnerType switch { PartnerType.Attack => "31101", PartnerType.Defense => "11101", _ => "21101" };
        player.State<CompanionState>().Controller = CompanionController.Start(companion, player.World.Rules.Get<SkillRules>().Of(attack),
            SkillOf(partner));
    }

    private static SkillRule SkillOf(Partner partner)
    {
        string skill = partner.Row.skillArray[0];
        return partner.Player.World.Rules.Get<SkillRules>().Of(skill, partner.LevelOf(skill),
            partner.Player.World.Tables.Get<SkillDescPackData>());
    }

    /// <summary>Updates the companion's strength after the partner or the player has changed.</summary>
    public static void UpdateStrength(Partner partner)
    {
        if (partner.Work != PartnerWorkState.InFight || partner.Player.State<CompanionState>().Companion is not { IsDead: false } companion)
            return;
        (CombatStats stats, int health) = StrengthOf(partner);
        companion.SetStats(partner.Level, stats, health);
        partner.Player.State<CompanionState>().Controller?.SetSpecialSkill(SkillOf(partner));
    }

    /// <summary>
    /// Above the highest level of partners, the companion's strength grows with the player's level, to match the player's enemies.
    /// </summary>
    private static (CombatStats Stats, int Health) StrengthOf(Partner partner)
    {
        float growth = Math.Max(1, partner.Player.Level / MaxPartnerLevel);
        PropPackNew attributes = partner.OwnAttributes();
        (int health, int defence) = Partner.Packages(partner.Player).Toughness(partner.Growth);
        CombatStats baseStats = Fights.CombatFormulas.BaseStats(partner.Level);
        return Talents.ApplyTalents(
            partner,
            baseStats with
            {
                MinAttack = (int)(attributes.AttackAdd * 0.9f * growth),
                MaxAttack = (int)(attributes.AttackAdd * 1.1f * growth),
                Defence = defence,
                Critical = baseStats.Critical + attributes.CritAdd
            },
            (int)(health * growth * growth));
    }

    /// <summary>
    /// The rest starts at once, so that neither another scene nor another login shortens it. After a moment, another partner may take over.
    /// </summary>
    private static void HandleFall(Player player, Partner partner)
    {
        Companion fallen = player.State<CompanionState>().Companion!;
        StartRest(partner);
        player.Notes<Rest>().Fallen = partner.Id;
        Fights.Attributes.Recalculate(player);
        long pause = player.State<CompanionState>().NextChange - player.World.UnixTime;
        player.World.After(TimeSpan.FromSeconds(Math.Max(3, pause)), () =>
        {
            if (player.State<CompanionState>().Companion != fallen)
                return;
            RemoveCompanion(player);
            ReplaceFallen(player);
        });
    }

    /// <summary>
    /// Summons another partner after one has fallen, if the player wants that: AutoWork is 0 then. If no other can fight, or the fallen one
    /// has rested, the same one returns. Waits while the player is dead, as the new partner would soon fall, too.
    /// </summary>
    private static void ReplaceFallen(Player player)
    {
        if (player.Scene is null || player.Get(ObjPropDefine.AutoWork, 0) != 0
            || Partner.Find(player, player.Notes<Rest>().Fallen) is not { } fallen)
            return;

        // The fallen companion is still in the scene. This method is called again after its removal.
        if (player.State<CompanionState>().Companion is not null)
            return;
        if (fallen.IsRested || Roster.NextFighter(player, fallen.Id) is not { } next)
            SummonWhenRested(player);
        else if (player.IsDead)
            player.World.After(TimeSpan.FromSeconds(1), () => ReplaceFallen(player));
        else
            Summon(player, next.Id);
    }

    /// <summary>
    /// Summons a fallen partner again after the rest, if no other has taken over. Partners who were sent home stay there.
    /// </summary>
    private static void SummonWhenRested(Player player)
    {
        if (Partner.Find(player, player.Notes<Rest>().Fallen) is not { } partner)
            return;
        long ready = Math.Max(partner.RestedAt, player.State<CompanionState>().NextChange);
        player.World.After(TimeSpan.FromSeconds(Math.Max(0, ready - player.World.UnixTime) + 1), () =>
        {
            if (player.Scene is null || player.Notes<Rest>().Fallen != partner.Id || player.Get(ObjPropDefine.AutoWork, 0) != 0)
                return;
            if (player.IsDead)
                SummonWhenRested(player);
            else
                Summon(player, partner.Id);
        });
    }

    private sealed class Rest
    {
        public string Fallen { get; set; } = "";
    }

    private sealed class CompanionState
    {
        public Companion? Companion { get; set; }

        public CompanionController? Controller { get; set; }

        /// <summary>In seconds since 1970.</summary>
        public long NextChange { get; set; }
    }
}
