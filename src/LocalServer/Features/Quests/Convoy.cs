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

    private static readonly TimeSpan s_step = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan s_stays = TimeSpan.FromSeconds(6);

    /// <summary>So long he waits for a player whose line is lost.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(1);

    private readonly Player _player;
    private readonly Task _quest;
    private readonly QuestRule _rule;
    private readonly Scene _scene;
    private readonly Body _companion;
    private readonly List<Body> _enemies = [];
    private int _next = 1;
    private bool _walks;

    /// <summary>For how many steps the player has been away.</summary>
    private int _missed;

    private Convoy(Player player, Task quest, QuestRule rule)
    {
        (_player, _quest, _rule, _scene) = (player, quest, rule, player.Scene!);
        _companion = player.World.Summon(rule.Companion, _scene, At(0).Towards(At(1)));
        _companion.Set(ObjPropDefine.PropMoveSpeed, rule.Speed);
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
        player.World.Every(s_step, convoy.GoOn);
    }

    private Place At(int point) => new(_rule.Way[point][0], 0, _rule.Way[point][1], 0);

    /// <summary>Whether he is still on his way.</summary>
    private bool GoOn()
    {
        _missed = _player.Scene is null ? _missed + 1 : 0;
        if (_missed > 0 && _missed * s_step < s_patience)
        {
            Head(false);
            return true;
        }
        float distance = _player.Scene == _scene ? _companion.Place.DistanceTo(_player.Place) : float.MaxValue;
        if (distance > Lost || !Quests.Running(_player).Contains(_quest))
        {
            End();
            return false;
        }
        if (_companion.Place.DistanceTo(At(_next)) < 0.5f)
            Reach(_next++);
        if (_next == _rule.Way.Length)
        {
            End();
            Quests.Advance(_player, _quest);
            return false;
        }
        bool mayWalk = distance < FallsBehind && !_enemies.Exists(IsThreat);
        if (mayWalk != _walks || (_walks && _companion.Destination.DistanceTo(At(_next)) > 0.1f))
            Head(mayWalk);
        _player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, IsHere, _companion.Place.X, _companion.Place.Z, _quest.ID);
        return true;
    }

    private void Head(bool on)
    {
        _walks = on;
        if (on)
            _companion.Walk(At(_next));
        else
            _companion.Stand(_companion.Place);
    }

    /// <summary>Nobody fights where it is safe, so nobody would ever drive him off from there.</summary>
    private bool IsThreat(Body enemy) =>
        enemy is Fighter { IsDead: false, Scene: not null }
        && enemy.Place.DistanceTo(_companion.Place) < Threat && !_scene.IsSafe(enemy.Place);

    private void Reach(int point)
    {
        foreach (Ambush ambush in _rule.Ambushes.Where(ambush => ambush.Point == point))
        {
            for (int i = 0; i < ambush.Count; i++)
            {
                Place here = _companion.Place;
                Body enemy = _player.World.Summon(ambush.Config, _scene, here with { X = here.X - 7, Z = here.Z + (3 * i) });
                (enemy as Monster)?.LieInWaitFor(_player);
                _enemies.Add(enemy);
            }
        }
    }

    private void End()
    {
        _player.State<Present>().Convoy = null;
        _player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, HasGone, _quest.ID);
        foreach (Body enemy in _enemies.Where(enemy => enemy.Scene is not null))
            _scene.Remove(enemy);
        _companion.Stand(_companion.Place);
        _player.World.After(s_stays, () =>
        {
            _scene.Remove(_companion);

            // Who has been left behind finds a player who waits at the start, too: he needn't take a step for it.
            Deeds.CheckPlaces(_player);
        });
    }
}
