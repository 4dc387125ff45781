using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>A person, animal, monster or thing that belongs to a scene.</summary>
public sealed class Townsman : Inhabitant
{
    /// <summary>Its row in the game's tables of NPCs. Also the key of its name, if <see cref="Inhabitant.Name"/> is empty.</summary>
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string Config { get; set; } = "";

    /// <summary>The number of the activity that clients show, such as 6 for fishing.</summary>
    public int Work { get; set; }

    /// <summary>For a cart: the people on it, the driver first.</summary>
    public Traveller[] Crew { get; set; } = [];

    internal override Entity CreateEntity(GameWorld world)
    {
        NpcClientTpl row = world.Tables.Get<NpcClientData>().Find(Config) ?? world.Tables.Get<NpcFuncClientData>().Find(Config)
            ?? throw new InvalidOperationException($"No table of NPCs has {Config}, who lives in scene {Scene}.");
        if (world.Rules.Get<Monsters>().Find(Config) is { } monster)
            return new Monster(world, monster, row, Name);
        var entity = new Entity(world.Descriptions, world.NewId()) { SafeRadius = row.SpringRange };
        entity.Set(ObjPropDefine.PropType, EntityKind.Npc);
        entity.Set(ObjPropDefine.PropName, Name);
        entity.Set(ObjPropDefine.PropConfig, Config);
        entity.Set(ObjPropDefine.PropScript, row.Script);
        entity.Set(ObjPropDefine.PropMoveSpeed, Speed);
        if (Work > 0)
        {
            entity.Set(ObjPropDefine.WorkState, Work);
            // Clients show a working townsman like a player, whose appearance they only get from the server.
            entity.Set(ObjPropDefine.PropResource, row.Resource);
            entity.Set(ObjPropDefine.PropLevel, row.Level);
        }
        return entity;
    }
}

/// <summary>The townsmen, monsters and things of all scenes. Clients don't read this table.</summary>
public sealed class Townsfolk : TemplateDict<int, Townsman>;
