using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// An NPC whom the player escorts along a path. It waits while the player is too far away or has lost the connection for a moment, and
/// during an ambush. If the player leaves it alone, the escort ends, and must be started again.
/// </summary>
internal sealed class Convoy
{
    private const int PositionUpdate = 0, EndUpdate = 1;
    private const float StartDistance = 12;
    private const float WaitDistance = 22;
    private const float LostDistance = 70;
    private const float ThreatDistance = 14;

    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan s_despawnDelay = TimeSpan.FromSeconds(6);

    /// <summary>How long it waits for a player who has lost the connection.</summary>
    private static readonly TimeSpan s_reconnectTimeout = TimeSpan.FromMinutes(1);

    private readonly Player _player;
    private readonly Task _quest;
    private readonly QuestRule _rule;
    private readonly Scene _scene;
    private readonly Entity _companion;
    private readonly List<Entity> _enemies = [];
    private int _nextPoint = 1;
    private bool _isWalking;

    /// <summary>For how many updates the player has been offline.</summary>
    private int _offlineUpdates;

    private Convoy(Player player, Task quest, QuestRule rule)
    {
        (_player, _quest, _rule, _scene) = (player, quest, rule, player.Scene!);
        _companion = player.World.Spawn(rule.Companion, _scene, PointAt(0).Towards(PointAt(1)));
        _companion.Set(ObjPropDefine.PropMoveSpeed, rule.Speed);
    }

    private sealed class Current
    {
        public Convoy? Convoy { get; set; }
    }

    /// <summary>Starts the escort if the player is near its start and isn't on another one.</summary>
    public static void TryStart(Player player, Task quest, QuestRule rule)
    {
        if (player.State<Current>().Convoy is not null || !Quests.IsAt(player, quest.NpcList, StartDistance))
            return;
        Convoy convoy = player.State<Current>().Convoy = new Convoy(player, quest, rule);
        player.World.Every(s_updateInterval, convoy.Update);
    }

    private Position PointAt(int point) => new(_rule.Way[point][0], 0, _rule.Way[point][1], 0);

    /// <summary>Called at each interval until it returns false.</summary>
    private bool Update()
    {
        _offlineUpdates = _player.Scene is null ? _offlineUpdates + 1 : 0;
        if (_offlineUpdates > 0 && _offlineUpdates * s_updateInterval < s_reconnectTimeout)
        {
            SetWalking(false);
            return true;
        }
        float distance = _player.Scene == _scene ? _companion.Position.DistanceTo(_player.Position) : float.MaxValue;
        if (distance > LostDistance || !Quests.Running(_player).Contains(_quest))
        {
            End();
            return false;
        }
        if (_companion.Position.DistanceTo(PointAt(_nextPoint)) < 0.5f)
            SpawnAmbushes(_nextPoint++);
        if (_nextPoint == _rule.Way.Length)
        {
            End();
            Quests.Advance(_player, _quest);
            return false;
        }
        bool canWalk = distance < WaitDistance && !_enemies.Exists(IsThreat);
        if (canWalk != _isWalking || (_isWalking && _companion.Destination.DistanceTo(PointAt(_nextPoint)) > 0.1f))
            SetWalking(canWalk);
        _player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, PositionUpdate, _companion.Position.X, _companion.Position.Z,
            _quest.ID);
        return true;
    }

    private void SetWalking(bool isWalking)
    {
        _isWalking = isWalking;
        if (isWalking)
            _companion.WalkTo(PointAt(_nextPoint));
        else
            _companion.SetPosition(_companion.Position);
    }

    /// <summary>Enemies in a safe area don't count, as the player can't fight them there.</summary>
    private bool IsThreat(Entity enemy) =>
        enemy is Fighter { IsDead: false, Scene: not null }
        && enemy.Position.DistanceTo(_companion.Position) < ThreatDistance && !_scene.IsSafe(enemy.Position);

    private void SpawnAmbushes(int point)
    {
        foreach (Ambush ambush in _rule.Ambushes.Where(ambush => ambush.Point == point))
        {
            for (int i = 0; i < ambush.Count; i++)
            {
                Position position = _companion.Position;
                Entity enemy = _player.World.Spawn(ambush.Config, _scene, position with { X = position.X - 7, Z = position.Z + (3 * i) });
                (enemy as Monster)?.RaiseLevelFor(_player);
                _enemies.Add(enemy);
            }
        }
    }

    private void End()
    {
        _player.State<Current>().Convoy = null;
        _player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, EndUpdate, _quest.ID);
        foreach (Entity enemy in _enemies.Where(enemy => enemy.Scene is not null))
            _scene.Remove(enemy);
        _companion.SetPosition(_companion.Position);
        _player.World.After(s_despawnDelay, () =>
        {
            _scene.Remove(_companion);

            // The player may still be waiting at the start, where the escort can start again at once.
            Deeds.CheckPositions(_player);
        });
    }
}
