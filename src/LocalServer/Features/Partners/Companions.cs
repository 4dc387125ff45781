using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>One partner walks with a player and fights beside him. Who goes home, or falls, has to rest.</summary>
internal sealed class Companions : IFeature
{
    /// <summary>Seconds in which nobody else can be sent.</summary>
    private const int Pause = 5;
    private const float LastLevel = 20;

    public void Register(FeatureTable features)
    {
        features.OnArriving(static player =>
        {
            foreach (Partner partner in Partner.All(player))
                partner.Item.Set("WorkCD", player.World.Corrected(partner.Item.Get("WorkCD", 0L)));
        });
        features.OnReady(Appear);
        features.OnReady(Relieve);
        features.OnChange(ObjPropDefine.AutoWork, Relieve);
        features.OnChange(ObjPropDefine.PropLevel, static player =>
        {
            if (Partner.Fighting(player) is { } partner)
                Strengthen(partner);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_WORK_FIGHT, (player, request) => Send(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_REST_FIGHT, (player, request) => SendHome(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, CSPartnerMsg.PET_CLEAR_CD, EndRest);
    }

    /// <summary>Lets a partner walk with the player, in place of another.</summary>
    public static void Send(Player player, string id)
    {
        if (Partner.Find(player, id) is not { Work: PartnerWorkState.NotInFight, IsRested: true } partner
            || CoolDowns.Refuses(player, TimeSpan.FromSeconds(player.State<Walk>().NextChange - player.World.Seconds)))
            return;
        Places.SeatFighter(player, id);
        foreach (Partner other in Partner.All(player).Where(other => other.Work == PartnerWorkState.InFight))
            LetRest(player, other);
        partner.Item.Set("Work", (int)PartnerWorkState.InFight);
        player.Notes<Rest>().Fallen = "";
        Wait(player);
        Fights.Attributes.Count(player);
        Appear(player);
    }

    /// <summary>Lets a partner rest. One who has fallen isn't awaited any more.</summary>
    public static void SendHome(Player player, string id)
    {
        if (player.Notes<Rest>().Fallen == id)
            player.Notes<Rest>().Fallen = "";
        if (Partner.Find(player, id) is not { Work: PartnerWorkState.InFight } partner)
            return;
        LetRest(player, partner);
        Wait(player);
        Fights.Attributes.Count(player);
    }

    /// <summary>The level of what a player can call for, while the partner who grants it is with him; 0 for anything else.</summary>
    public static int LevelOfBlessing(Player player, string skill)
        => Partner.Fighting(player) is { } fighter && fighter.Row.AwakenSkill == skill ? fighter.LevelOf(skill) : 0;

    private static void Wait(Player player)
    {
        player.State<Walk>().NextChange = player.World.Seconds + Pause;
        Training.Tell(player, SCPartnerMsg.PET_TALENT_PET_REST_CD, Pause);
    }

    private static void LetRest(Player player, Partner partner)
    {
        BeginRest(partner);
        Dismiss(player);
    }

    private static void BeginRest(Partner partner)
    {
        partner.Item.Set("Work", (int)PartnerWorkState.NotInFight);
        partner.Item.Set("WorkCD", partner.Player.World.Seconds);
    }

    private static void Dismiss(Player player)
    {
        if (player.State<Walk>().Companion is { Scene: { } scene } companion)
            scene.Remove(companion);
        player.State<Walk>().Companion = null;
    }

    private static void EndRest(Player player, Request request)
    {
        if (Partner.Find(player, request.Text()) is not { Work: PartnerWorkState.NotInFight, IsRested: false } partner)
            return;
        if (!Purse.PayGold(player, partner.Row.PriceOfRest(partner.RestedAt - player.World.Seconds)))
            return;
        partner.Item.Set("WorkCD", 0L);
        Training.Tell(player, SCPartnerMsg.PET_CLEAR_CD_SUCCEED);
        Relieve(player);
    }

    /// <summary>Brings the partner who fights into the player's scene.</summary>
    private static void Appear(Player player)
    {
        if (player.Scene is not { } scene || Partner.Fighting(player) is not { } partner)
            return;
        if (player.State<Walk>().Companion is { Scene: { } before } old)
            before.Remove(old);

        (Might might, int health) = StrengthOf(partner);
        var companion = new Companion(player, partner.Row, partner.Level, might, health, () => Fall(player, partner));
        player.State<Walk>().Companion = companion;
        scene.Add(companion, CompanionMind.Beside(player.Place));

        string stroke = partner.Row.partnerType switch { PartnerType.Attack => "31101", PartnerType.Defense => "11101", _ => "21101" };
        player.State<Walk>().Mind = CompanionMind.Wake(companion, player.World.Rules.Get<SkillRules>().Of(stroke), SkillOf(partner));
    }

    private static SkillRule SkillOf(Partner partner)
    {
        string skill = partner.Row.skillArray[0];
        return partner.Player.World.Rules.Get<SkillRules>().Of(skill, partner.LevelOf(skill),
            partner.Player.World.Tables.Get<SkillDescPackData>());
    }

    /// <summary>He has grown while he walks with the player.</summary>
    public static void Strengthen(Partner partner)
    {
        if (partner.Work != PartnerWorkState.InFight || partner.Player.State<Walk>().Companion is not { IsDead: false } companion)
            return;
        (Might might, int health) = StrengthOf(partner);
        companion.Grow(partner.Level, might, health);
        partner.Player.State<Walk>().Mind?.Learn(SkillOf(partner));
    }

    /// <summary>Beyond the last level of partners, he grows with his friend, or the friend's foes would be too much for him.</summary>
    private static (Might Might, int Health) StrengthOf(Partner partner)
    {
        float growth = Math.Max(1, partner.Player.Level / LastLevel);
        PropPackNew own = partner.Own();
        (int health, int defence) = Partner.Packages(partner.Player).Toughness(partner.Growth);
        Might usual = Fights.Odds.Usual(partner.Level);
        return Talents.Improve(
            partner,
            usual with
            {
                LeastAttack = (int)(own.AttackAdd * 0.9f * growth),
                MostAttack = (int)(own.AttackAdd * 1.1f * growth),
                Defence = defence,
                Critical = usual.Critical + own.CritAdd
            },
            (int)(health * growth * growth));
    }

    /// <summary>
    /// He lies there for a moment, but his rest begins at once: neither another scene nor another login brings him back sooner. Then the
    /// next one of the battle array takes over, if the player wants that.
    /// </summary>
    private static void Fall(Player player, Partner partner)
    {
        Companion fallen = player.State<Walk>().Companion!;
        BeginRest(partner);
        player.Notes<Rest>().Fallen = partner.Id;
        Fights.Attributes.Count(player);
        long pause = player.State<Walk>().NextChange - player.World.Seconds;
        player.World.After(TimeSpan.FromSeconds(Math.Max(3, pause)), () =>
        {
            if (player.State<Walk>().Companion != fallen)
                return;
            Dismiss(player);
            Relieve(player);
        });
    }

    /// <summary>Nobody comes to a master who lies struck down: he would soon lie beside him.</summary>
    private static void Relieve(Player player)
    {
        if (player.Scene is null || Partner.Find(player, player.Notes<Rest>().Fallen) is not { } fallen)
            return;

        // He still lies there, and is looked after as soon as he has gone.
        if (player.State<Walk>().Companion is not null)
            return;
        if (fallen.IsRested || player.Get(ObjPropDefine.AutoWork, 0) != 0 || Places.NextFighter(player, fallen.Id) is not { } next)
            AwaitFallen(player);
        else if (player.IsDead)
            player.World.After(TimeSpan.FromSeconds(1), () => Relieve(player));
        else
            Send(player, next.Id);
    }

    /// <summary>Where nobody else takes over, he comes back himself once he is rested. Whoever was sent home stays there.</summary>
    private static void AwaitFallen(Player player)
    {
        if (Partner.Find(player, player.Notes<Rest>().Fallen) is not { } partner)
            return;
        long ready = Math.Max(partner.RestedAt, player.State<Walk>().NextChange);
        player.World.After(TimeSpan.FromSeconds(Math.Max(0, ready - player.World.Seconds) + 1), () =>
        {
            if (player.Scene is null || player.Notes<Rest>().Fallen != partner.Id || player.Get(ObjPropDefine.AutoWork, 0) != 0)
                return;
            if (player.IsDead)
                AwaitFallen(player);
            else
                Send(player, partner.Id);
        });
    }

    private sealed class Rest
    {
        public string Fallen { get; set; } = "";
    }

    private sealed class Walk
    {
        public Companion? Companion { get; set; }

        public CompanionMind? Mind { get; set; }

        /// <summary>In seconds since 1970.</summary>
        public long NextChange { get; set; }
    }
}
