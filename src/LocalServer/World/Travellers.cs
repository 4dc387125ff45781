using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>Looks like another player, and is always on the way somewhere.</summary>
public sealed class Traveller : Inhabitant
{
    private const int FirstHP = 3000;

    public int Job { get; set; } = 1;

    public int Sex { get; set; } = 1;

    public int Level { get; set; } = 10;

    public int Nation { get; set; } = 1;

    public string Guild { get; set; } = "";

    /// <summary>A piece of equipment or a fashion; empty shows what such a role begins with.</summary>
    public string Weapon { get; set; } = "";

    public string Cloth { get; set; } = "";

    /// <summary>The skin of the mount on which he rides; empty goes on foot.</summary>
    public string Mount { get; set; } = "";

    /// <summary>Crosses every longer way in leaps.</summary>
    public bool Leaps { get; set; }

    /// <summary>What he answers to those who speak to him, one after the other.</summary>
    public string[] Says { get; set; } = ["Well met!", "I'm on my way, but ask me again later.", "Mind the boars beyond the bridge."];

    public override float Speed { get; set; } = 7;

    internal override Body Create(GameWorld world)
    {
        Body body = world.CreateBody(BodyKind.Player);
        Dress(world, body);
        return body;
    }

    /// <summary>Lets a body be him.</summary>
    internal void Dress(GameWorld world, Body body)
    {
        body.Set(ObjPropDefine.PropType, BodyKind.Player);
        body.Set(ObjPropDefine.PropName, Name);
        body.Set(ObjPropDefine.PropResource, world.Tables.Get<RoleInfoData>().GetModelInfo(Job, Sex)?.Id ?? "");
        body.Set(ObjPropDefine.PropLevel, Level);
        body.Set(ObjPropDefine.PropNation, Nation);
        body.Set(ObjPropDefine.PropGuildName, Guild);
        body.Set(ObjPropDefine.PropWeapon, Weapon);
        body.Set(ObjPropDefine.PropCloth, Cloth);
        body.Set(ObjPropDefine.PropActivatedRide, Mount);
        body.Set(ObjPropDefine.PropJumpSec, 0);
        body.Set(ObjPropDefine.PropHP, FirstHP);
        body.Set(ObjPropDefine.PropMaxHP, FirstHP);
        body.Set(ObjPropDefine.PropMoveSpeed, Speed);
    }
}

/// <summary>Who is on the way where. Only the server reads this table.</summary>
public sealed class Travellers : TemplateDict<int, Traveller>;
