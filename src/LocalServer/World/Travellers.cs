using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Login;

namespace Orrin.LocalServer.World;

/// <summary>
/// A character with a role like a player's, whom the server steers. He is always on the way somewhere. The id of his row is also the
/// <see cref="Player.Uid"/> of his role.
/// </summary>
public sealed class Traveller : Inhabitant
{
    public int Job { get; set; } = 1;

    public int Sex { get; set; } = 1;

    public int Level { get; set; } = 10;

    public int Nation { get; set; } = 1;

    public string Guild { get; set; } = "";

    /// <summary>The weapon or fashion that he wears. If empty, he wears the best equipment for his level.</summary>
    public string Weapon { get; set; } = "";

    public string Cloth { get; set; } = "";

    /// <summary>The skin of his mount; empty if he goes on foot.</summary>
    public string Mount { get; set; } = "";

    /// <summary>Whether he leaps on long ways.</summary>
    public bool Leaps { get; set; }

    /// <summary>His answers to players who talk to him, in turn.</summary>
    public string[] Says { get; set; } = ["Well met!", "I'm on my way, but ask me again later.", "Mind the boars beyond the bridge."];

    public override float Speed { get; set; } = 7;

    /// <summary>The one of that name who is known in the world already, or a new one.</summary>
    internal override Entity CreateEntity(GameWorld world) => world.Role(Name) is { Traveller: not null } known ? known : CreateRole(world);

    /// <param name="level">Another one than usual.</param>
    internal Player CreateRole(GameWorld world, int? level = null)
    {
        // He is made anew at each start of the server, and is as strong each time.
        var role = new Player(world, new NewRole(0, Name, Job, Sex), this) { Random = new(Id) };
        Attributes.RecalculateAfter(role, () =>
        {
            world.Features.InitializeRole(role);
            role.Set(ObjPropDefine.PropLevel, level ?? Level);
            WornEquipment.PutOnUsual(role);
        });
        world.Features.EnterWorld(role);
        role.Set(ObjPropDefine.PropNation, Nation);
        role.Set(ObjPropDefine.PropGuildName, Guild);
        if (Weapon.Length > 0)
            role.Set(ObjPropDefine.PropWeapon, Weapon);
        if (Cloth.Length > 0)
            role.Set(ObjPropDefine.PropCloth, Cloth);
        role.Set(ObjPropDefine.PropActivatedRide, Mount);
        role.Set(ObjPropDefine.PropMoveSpeed, Speed);
        role.Random = Random.Shared;
        foreach (Record record in role.AllRecords)
            record.HasChanged = false;
        return role;
    }
}

/// <summary>All travellers and their ways. Only the server reads this table.</summary>
public sealed class Travellers : TemplateDict<int, Traveller>;
