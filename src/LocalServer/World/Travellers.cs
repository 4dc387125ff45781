using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Login;

namespace Orrin.LocalServer.World;

/// <summary>
/// A character with a role like a player's, steered by the server. The id of the row is also the <see cref="Player.Uid"/> of the role.
/// </summary>
public sealed class Traveller : Inhabitant
{
    public int Job { get; set; } = 1;

    public int Sex { get; set; } = 1;

    public int Level { get; set; } = 10;

    public int Nation { get; set; } = 1;

    public string Guild { get; set; } = "";

    /// <summary>The weapon and the clothes that others see; if empty, those for the level.</summary>
    public string Weapon { get; set; } = "";
    public string Cloth { get; set; } = "";

    /// <summary>The skin of the mount; empty if the traveller walks.</summary>
    public string Mount { get; set; } = "";

    /// <summary>Whether the traveller leaps when the next stop is far.</summary>
    public bool Leaps { get; set; }

    /// <summary>The answers to players who talk to the traveller, in turn.</summary>
    public string[] Says { get; set; } = ["Well met!", "I'm on my way, but ask me again later.", "Mind the boars beyond the bridge."];

    public override float Speed { get; set; } = 7;

    /// <summary>The traveller's role if the world has it already, or a new one.</summary>
    internal override Entity CreateEntity(GameWorld world) => world.Role(Name) is { Traveller: not null } role ? role : CreateRole(world);

    /// <param name="level">Replaces the level of the row.</param>
    internal Player CreateRole(GameWorld world, int? level = null)
    {
        // Whenever the role is made, such as at each start of the server, its equipment has the same random attributes.
        var role = new Player(world, new NewRole(0, Name, Job, Sex), this) { Random = new(Id) };
        Attributes.RecalculateAfter(role, () =>
        {
            world.Features.InitializeRole(role);
            role.Set(ObjPropDefine.PropLevel, level ?? Level);
            WornEquipment.GiveEquipmentForLevel(role);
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

/// <summary>The travellers who live in the world. Clients don't read this table.</summary>
public sealed class Travellers : TemplateDict<int, Traveller>;
