using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Duels;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Who has done somebody harm in the open is his foe, each time with more hatred. Who plays alone would have none, so there is always a
/// traveller of the other nation who takes up his challenge.
/// </summary>
public sealed class Foes : IFeature
{
    private const int OnlineColumn = 9;
    private const int HatredColumn = 10;
    private const int Hatred = 10;
    private const int MostFoes = 50;
    private const int FirstLevel = 12;

    private sealed class Quarrels
    {
        /// <summary>The latest traveller who became his foe by himself.</summary>
        public long Rival { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_DelEnemy, static (player, request) =>
        {
            string name = request.Text();
            if (Of(player).Find(1, name) is >= 0 and var row)
                Of(player).RemoveAt(row);
        });
        features.OnArriving(CatchUp);
        features.OnChange(ObjPropDefine.PropLevel, Quarrel);
        features.OnReady(static player => TellFoes(player, 1));
        features.OnLeaving(static player => TellFoes(player, 0));
    }

    /// <summary>Somebody has killed a player or robbed him. Letters tell the victim who, and whether it was revenge.</summary>
    public static void Remember(Player victim, Player culprit)
    {
        // Raiders come and go: nobody would ever find them again.
        if (victim == culprit || victim.Traveller is not null || victim.World.Role(culprit.Uid) != culprit)
            return;
        bool isRevenge = Of(culprit).Find(0, $"{victim.Uid}") >= 0;
        Hate(victim, culprit);
        string title = isRevenge ? "RevengeMail_2" : "RevengeMail_1";
        Letters.Send(victim, title, $"{title}_text,{culprit.Name}", sender: culprit.Name);
    }

    private static Record Of(Player player) => player.Record(DataViewRecordNameDefine.EnemyRecordID);

    private static void Hate(Player player, Player foe)
    {
        Record foes = Of(player);
        int row = foes.Find(0, $"{foe.Uid}"), hatred = row < 0 ? 0 : foes.Get<int>(row, HatredColumn);
        if (row < 0 && foes.Count >= MostFoes)
            foes.RemoveAt(Enumerable.Range(0, foes.Count).MinBy(one => foes.Get<int>(one, HatredColumn)));
        foes.Put(Describe(foe, hatred + Hatred, foe.World.Seconds));
    }

    private static object[] Describe(Player foe, int hatred, long time) =>
        [.. Friends.Describe(foe), 0, foe.IsHere ? 1 : 0, hatred, time, foe.Get(ObjPropDefine.PropVipLevel, 0)];

    /// <summary>Once a player has outgrown his rival, the next one is as strong as he.</summary>
    private static void Quarrel(Player player)
    {
        if (player.Traveller is not null || player.Level < FirstLevel
            || (player.World.Role(player.Notes<Quarrels>().Rival) is { } rival && Opponents.DaresInRing(rival, player)))
            return;
        if (player.World.Roles
            .Where(role => role.Traveller is not null && role.Nation != player.Nation && Opponents.DaresInRing(role, player))
            .MinBy(role => Math.Abs(role.Level - player.Level)) is not { } next)
            return;
        player.Notes<Quarrels>().Rival = next.Uid;
        Hate(player, next);
    }

    private static void CatchUp(Player player)
    {
        foreach (object[] row in Of(player).Rows.ToArray())
            if (player.World.Role(long.Parse((string)row[0], null)) is { } foe)
                Of(player).Put(Describe(foe, (int)row[HatredColumn], (long)row[HatredColumn + 1]));
        Quarrel(player);
    }

    private static void TellFoes(Player player, int isHere)
    {
        foreach (Player other in player.World.Players.Where(static one => one.IsPlayed))
            if (Of(other).Find(0, $"{player.Uid}") is >= 0 and var row)
                Friends.Write(Of(other), row, OnlineColumn, isHere);
    }
}
