using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The rules for fights in a scene. Clients know them by these numbers.</summary>
internal enum FightRule
{
    /// <summary>Players can fight monsters, and choose themselves whether they fight each other.</summary>
    Open = 0,
    Nations = 1,
    Camps = 2,
    Guilds = 3,
    Peace = 4,
    AgainstMonsters = 5,
}

/// <summary>A scene with all entities in it.</summary>
public sealed class Scene : Replica
{
    private readonly List<Entity> _entities = [];

    internal Scene(Descriptions descriptions, SceneClient row) : base(descriptions, EmObjectFlag.EM_FLAG_SCENE)
    {
        Number = row.id;
        Start = new Position(row.bornPos.X, row.bornPos.Y, row.bornPos.Z, FacingOf(row));
        Set("ID", row.id);
        Set(ObjPropDefine.PropResource, row.resource);
        Set("AttackType", RuleOf(row.script));

        // Clients notice when a property changes, but not when it is added, so the scene has these from the start. A run can add others
        // before its first player comes.
        foreach (string number in (string[])[ObjPropDefine.PropWeather, .. NumberPropertiesOf(row.script)])
            Set(number, 0);
        if (row.resource == SceneClientData.NightCity)
            Set(ObjPropDefine.DropLimitType, 1);
    }

    public override ObjectID Id => ObjectID.zero;

    public int Number { get; }

    /// <summary>The rule for fights that applies at the moment.</summary>
    internal FightRule FightRule
    {
        get => (FightRule)Get("AttackType", 0);
        set => Set("AttackType", (int)value);
    }

    /// <summary>The run for which this copy of a scene was made; null for the common scenes.</summary>
    public Run? Run { get; internal set; }

    /// <summary>Where players arrive if no place is given.</summary>
    public Position Start { get; }

    public IReadOnlyList<Entity> Entities => _entities;

    /// <summary>The players who are here at the moment. The list is a copy, so players may leave while it is read.</summary>
    public IReadOnlyList<Player> Players => [.. _entities.OfType<Player>().Where(static player => player.IsOnline)];

    /// <summary>All other roles in the scene: first players who are online, then travellers.</summary>
    public IEnumerable<Player> OtherRoles(Player player) =>
        _entities.OfType<Player>().Where(role => role != player).OrderByDescending(static role => role.IsOnline);

    /// <summary>Adds an entity and removes it from its former scene. For players use <see cref="Player.GoTo"/>.</summary>
    public void Add(Entity entity, Position position)
    {
        entity.Scene?.Remove(entity);
        entity.SetPosition(position);
        Broadcast(ServerMessages.Added(entity));
        _entities.Add(entity);
        entity.Scene = this;
    }

    public void Remove(Entity entity)
    {
        if (!_entities.Remove(entity))
            return;
        entity.Scene = null;
        Broadcast(ServerMessages.Removed(entity));
    }

    /// <summary>The fighter with this id; null if it isn't here.</summary>
    internal Fighter? FindFighter(ObjectID id) => _entities.Find(entity => entity.Id.Equals(id)) as Fighter;

    /// <summary>A position to arrive at, free if possible: the given one, one beside it, or one in a row behind it.</summary>
    public Position FindFreePosition(Position position)
    {
        const float spacing = 1.3f;
        const int positionsPerRow = 5, rowCount = 4;
        return Enumerable.Range(0, positionsPerRow * rowCount).Select(CandidateAt)
            .Where(candidate => !_entities.Exists(entity => entity is Player && entity.Position.DistanceTo(candidate) < spacing / 2))
            .Append(position)
            .First();

        Position CandidateAt(int number)
        {
            int steps = ((number % positionsPerRow) + 1) / 2 * (number % positionsPerRow % 2 == 0 ? -1 : 1);
            (float x, float z) = (MathF.Sin(position.Facing), MathF.Cos(position.Facing));
            return position with { X = position.X + (spacing * ((z * steps) - (x * (number / positionsPerRow)))),
                Z = position.Z - (spacing * ((x * steps) + (z * (number / positionsPerRow)))) };
        }
    }

    /// <summary>The buildings that block the way. Banners don't.</summary>
    private IEnumerable<Building> Buildings => _entities.OfType<Building>()
        .Where(static building => building is { IsDead: false, WallRadius: > 1 });

    /// <summary>Whether a position is inside a building.</summary>
    internal bool IsInsideBuilding(Position position) =>
        Buildings.Any(building => building.Position.DistanceTo(position) < building.WallRadius);

    /// <summary>
    /// The next point to walk to in a straight line: the goal, or a point beside the building that stands in between. If the goal is inside
    /// a building, the path ends at its wall.
    /// </summary>
    internal Position AvoidBuildings(Position from, Position goal)
    {
        // The distances from the wall at which fighters attack a building and walk past it.
        const float attackDistance = 1, passDistance = 2;
        if (Buildings.FirstOrDefault(building => building.Position.DistanceTo(goal)
            < building.WallRadius + attackDistance) is { } targetBuilding)
        {
            Position centre = targetBuilding.Position, side = centre.DistanceTo(goal) > attackDistance ? goal : from;
            goal = centre.Towards(side).Ahead(targetBuilding.WallRadius + attackDistance) with { Facing = goal.Facing };
        }

        // If the fighter is at the goal already, this divides by zero. Then x and z are NaN and all comparisons below are false.
        float distance = from.DistanceTo(goal);
        (float x, float z) = ((goal.X - from.X) / distance, (goal.Z - from.Z) / distance);
        foreach (Building building in Buildings.OrderBy(building => building.Position.DistanceTo(from)))
        {
            (float buildingX, float buildingZ) = (building.Position.X - from.X, building.Position.Z - from.Z);
            float ahead = (buildingX * x) + (buildingZ * z), sideways = (buildingX * z) - (buildingZ * x);
            float sideOffset = (sideways > 0 ? -1 : 1) * (building.WallRadius + passDistance);
            if (ahead > 0 && ahead < distance && MathF.Abs(sideways) < building.WallRadius + (attackDistance / 2))
                return goal with { X = building.Position.X + (z * sideOffset), Z = building.Position.Z - (x * sideOffset) };
        }
        return goal;
    }

    internal bool IsSafe(Position position) => _entities.Exists(entity =>
        entity.SafeRadius > 0 && entity.Position.DistanceTo(position) <= entity.SafeRadius);

    internal override void Broadcast(byte[] message) => BroadcastExcept(null, message);

    /// <summary>Sends a message to all players here whose client has loaded the scene, except one.</summary>
    internal void BroadcastExcept(Player? excluded, byte[] message)
    {
        foreach (Entity entity in _entities)
        {
            if (entity is Player { HasLoadedScene: true } player && player != excluded)
                player.SendToClient(message);
        }
    }

    /// <summary>Whether players choose themselves which other players they fight in this scene.</summary>
    internal static bool IsOpen(SceneClient row) => RuleOf(row.script) == FightRule.Open;

    private static FightRule RuleOf(string script) => script switch
    {
        "NormalScene" => FightRule.Open,
        "FrontierScene" => FightRule.Nations,
        "CrossGuildScene" => FightRule.Guilds,
        _ => FightRule.AgainstMonsters,
    };

    /// <summary>The further properties that clients follow in a scene with this script.</summary>
    private static string[] NumberPropertiesOf(string script) => script switch
    {
        "FrontierScene" => [ObjPropDefine.VehicleJHNum, ObjPropDefine.VehicleCTNum],
        "GuildChaosFightScene" =>
            [ObjPropDefine.PropChaosFightState, ObjPropDefine.PropChaosGuardState, ObjPropDefine.PropChaosFightBossState],
        "WorldBossScene" => ["WorldBossVisitFlag"],
        "AsuraBattleScene" => ["AsuraBattleId"],
        _ => [],
    };

    private static float FacingOf(SceneClient row) =>
        row.BornPos.Split(',') is [_, _, _, var radians] ? float.Parse(radians, CultureInfo.InvariantCulture) : 0;
}
