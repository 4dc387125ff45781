using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// Somebody who walks with a player. He waits when the player falls behind, loses his line for a moment, or an ambush isn't over, and
/// begins again at the start when he was left alone.
/// </summary>
internal sealed class Convoy
{
    private const int IsHere = 0, HasGone = 1;
    private const float Starts = 12;
    private const float FallsBehind = 22;
    private const float Lost = 70;
    private const float Threat = 14;

    private static readonly TimeSpan Step = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan Stays = TimeSpan.FromSeconds(6);

    /// <summary>So long he waits for a player whose line is lost.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    private readonly Player player;
    private readonly Task quest;
    private readonly QuestRule rule;
    private readonly Scene scene;
    private readonly Body companion;
    private readonly List<Body> enemies = [];
    private int next = 1;
    private bool walks;

    /// <summary>For how many steps the player has been away.</summary>
    private int missed;

    private Convoy(Player player, Task quest, QuestRule rule)
    {
        (this.player, this.quest, this.rule, scene) = (player, quest, rule, player.Scene!);
        companion = player.World.Summon(rule.Companion, scene, At(0).Towards(At(1)));
        companion.Set(ObjPropDefine.PropMoveSpeed, rule.Speed);
    }

    private sealed class Present
    {
        public Convoy? Convoy { get; set; }
    }

    /// <summary>He sets out when the player comes to him.</summary>
    public static void MaySetOut(Player player, Task quest, QuestRule rule)
    {
        if (player.State<Present>().Convoy is not null || !Quests.IsAt(player, quest.NpcList, Starts))
            return;
        Convoy convoy = player.State<Present>().Convoy = new Convoy(player, quest, rule);
        player.World.Every(Step, convoy.GoOn);
    }

    private Place At(int point) => new(rule.Way[point][0], 0, rule.Way[point][1], 0);

    /// <summary>Whether he is still on his way.</summary>
    private bool GoOn()
    {
        missed = player.Scene is null ? missed + 1 : 0;
        if (missed > 0 && missed * Step < Patience)
        {
            Head(false);
            return true;
        }
        float distance = player.Scene == scene ? companion.Place.DistanceTo(player.Place) : float.MaxValue;
        if (distance > Lost || !Quests.Running(player).Contains(quest))
        {
            End();
            return false;
        }
        if (companion.Place.DistanceTo(At(next)) < 0.5f)
            Reach(next++);
        if (next == rule.Way.Length)
        {
            End();
            Quests.Advance(player, quest);
            return false;
        }
        bool mayWalk = distance < FallsBehind && !enemies.Exists(IsThreat);
        if (mayWalk != walks || (walks && companion.Destination.DistanceTo(At(next)) > 0.1f))
            Head(mayWalk);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, IsHere, companion.Place.X, companion.Place.Z, quest.ID);
        return true;
    }

    private void Head(bool on)
    {
        walks = on;
        if (on)
            companion.Walk(At(next));
        else
            companion.Stand(companion.Place);
    }

    /// <summary>Nobody fights where it is safe, so nobody would ever drive him off from there.</summary>
    private bool IsThreat(Body enemy) =>
        enemy is Fighter { IsDead: false, Scene: not null }
        && enemy.Place.DistanceTo(companion.Place) < Threat && !scene.IsSafe(enemy.Place);

    private void Reach(int point)
    {
        foreach (Ambush ambush in rule.Ambushes.Where(ambush => ambush.Point == point))
        {
            for (int i = 0; i < ambush.Count; i++)
            {
                Place here = companion.Place;
                Body enemy = player.World.Summon(ambush.Config, scene, here with { X = here.X - 7, Z = here.Z + (3 * i) });
                (enemy as Monster)?.LieInWaitFor(player);
                enemies.Add(enemy);
            }
        }
    }

    private void End()
    {
        player.State<Present>().Convoy = null;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, HasGone, quest.ID);
        foreach (Body enemy in enemies.Where(enemy => enemy.Scene is not null))
            scene.Remove(enemy);
        companion.Stand(companion.Place);
        player.World.After(Stays, () =>
        {
            scene.Remove(companion);

            // Who has been left behind finds a player who waits at the start, too: he needn't take a step for it.
            Deeds.CheckPlaces(player);
        });
    }
}
