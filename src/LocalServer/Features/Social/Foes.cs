using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Enemies: roles who have killed or robbed the player in the open world, with more hatred each time. From a certain level on, a
/// traveller of another nation who accepts a challenge is added, if there is one.
/// </summary>
public sealed class Foes : IFeature
{
    private const int OnlineColumn = 9;
    private const int HatredColumn = 10;
    private const int HatredPerHarm = 10;
    private const int MaxFoes = 50;
    private const int MinRivalLevel = 12;

    private sealed class Quarrels
    {
        /// <summary>The id of the traveller who was added last without having done any harm.</summary>
        public long Rival { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_DelEnemy, static (player, request) =>
        {
            string name = request.Text();
            if (FoesOf(player).Find(1, name) is >= 0 and var row)
                FoesOf(player).RemoveAt(row);
        });
        features.OnEntering(RefreshFoes);
        features.OnChanged(ObjPropDefine.PropLevel, EnsureRival);
        features.OnSceneLoaded(static player => UpdateOnlineState(player, 1));
        features.OnLeaving(static player => UpdateOnlineState(player, 0));
    }

    /// <summary>
    /// Adds a player who has killed or robbed the victim to the victim's enemies. A letter tells the victim who it was, and whether it was
    /// revenge.
    /// </summary>
    public static void AddEnemy(Player victim, Player attacker)
    {
        // Raiders exist only for a short time, so the victim could never find them.
        if (victim == attacker || victim.Traveller is not null || victim.World.Role(attacker.Uid) != attacker)
            return;
        bool isRevenge = FoesOf(attacker).Find(0, $"{victim.Uid}") >= 0;
        AddHatred(victim, attacker);
        string title = isRevenge ? "RevengeMail_2" : "RevengeMail_1";
        Letters.Send(victim, title, $"{title}_text,{attacker.Name}", sender: attacker.Name);
    }

    private static Record FoesOf(Player player) => player.Record(DataViewRecordNameDefine.EnemyRecordID);

    private static void AddHatred(Player player, Player foe)
    {
        Record foes = FoesOf(player);
        int row = foes.Find(0, $"{foe.Uid}"), hatred = row < 0 ? 0 : foes.Get<int>(row, HatredColumn);
        if (row < 0 && foes.Count >= MaxFoes)
            foes.RemoveAt(Enumerable.Range(0, foes.Count).MinBy(index => foes.Get<int>(index, HatredColumn)));
        foes.Put(Describe(foe, hatred + HatredPerHarm, foe.World.UnixTime));
    }

    private static object[] Describe(Player foe, int hatred, long time) =>
        [.. Friends.Describe(foe), 0, foe.CanAnswer ? 1 : 0, hatred, time, foe.Get(ObjPropDefine.PropVipLevel, 0)];

    private static void EnsureRival(Player player)
    {
        if (player.Traveller is not null || player.Level < MinRivalLevel
            || (player.World.Role(player.Notes<Quarrels>().Rival) is { } rival && Opponents.AcceptsRingFight(rival, player)))
            return;
        if (player.World.Roles
            .Where(role => role.Traveller is not null && role.Nation != player.Nation && Opponents.AcceptsRingFight(role, player))
            .MinBy(role => Math.Abs(role.Level - player.Level)) is not { } rivalRole)
            return;
        player.Notes<Quarrels>().Rival = rivalRole.Uid;
        AddHatred(player, rivalRole);
    }

    private static void RefreshFoes(Player player)
    {
        foreach (object[] row in FoesOf(player).Rows.ToArray())
            if (player.World.Role(long.Parse((string)row[0], null)) is { } foe)
                FoesOf(player).Put(Describe(foe, (int)row[HatredColumn], (long)row[HatredColumn + 1]));
        EnsureRival(player);
    }

    private static void UpdateOnlineState(Player player, int isHere)
    {
        foreach (Player other in player.World.Players.Where(static other => other.IsOnline))
            if (FoesOf(other).Find(0, $"{player.Uid}") is >= 0 and var row)
                Friends.SetIfChanged(FoesOf(other), row, OnlineColumn, isHere);
    }
}
