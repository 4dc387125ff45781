using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>A person, animal or monster that lives in a scene.</summary>
public sealed class Townsman : Inhabitant
{
    /// <summary>Its row in the game's tables of NPCs. The name comes from there too, unless it has one of its own.</summary>
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string Config { get; set; } = "";

    /// <summary>The activity that clients show, by their numbers: 6 is fishing.</summary>
    public int Work { get; set; }

    /// <summary>For a cart: the people on it, the driver first.</summary>
    public Traveller[] Crew { get; set; } = [];

    internal override Body Create(GameWorld world)
    {
        NpcClientTpl row = world.Tables.Get<NpcClientData>().Find(Config) ?? world.Tables.Get<NpcFuncClientData>().Find(Config)
            ?? throw new InvalidOperationException($"No table of NPCs has {Config}, who lives in scene {Scene}.");
        if (world.Rules.Get<Monsters>().Find(Config) is { } monster)
            return new Monster(world, monster, row, Name);
        var body = new Body(world.Descriptions, world.NewId()) { SafeRadius = row.SpringRange };
        body.Set(ObjPropDefine.PropType, BodyKind.Npc);
        body.Set(ObjPropDefine.PropName, Name);
        body.Set(ObjPropDefine.PropConfig, Config);
        body.Set(ObjPropDefine.PropScript, row.Script);
        body.Set(ObjPropDefine.PropMoveSpeed, Speed);
        if (Work > 0)
        {
            body.Set(ObjPropDefine.WorkState, Work);
            // Clients show him like a player, whose looks they only get from the server.
            body.Set(ObjPropDefine.PropResource, row.Resource);
            body.Set(ObjPropDefine.PropLevel, row.Level);
        }
        return body;
    }
}

/// <summary>Everybody who lives in a scene. Only the server reads this table.</summary>
public sealed class Townsfolk : TemplateDict<int, Townsman>;
