using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Those whom players take for players: the others, and the travellers.</summary>
internal static class People
{
    /// <summary>Somebody of that name who is in the world now.</summary>
    public static Body? Find(GameWorld world, string name) => All(world).FirstOrDefault(one => NameOf(one) == name);

    public static IEnumerable<Body> All(GameWorld world) => world.Bodies.Where(IsPerson);

    /// <summary>Those around a player, without himself.</summary>
    public static IEnumerable<Body> Near(Player player) => player.Scene!.Bodies.Where(one => one != player && IsPerson(one)).OrderByDescending(static one => one is Player);

    public static string NameOf(Body one) => one.Get(ObjPropDefine.PropName, "");

    public static int LevelOf(Body one) => one.Get(ObjPropDefine.PropLevel, 1);

    public static RoleInfoTpl LooksOf(GameWorld world, Body one) => world.Tables.Get<RoleInfoData>().Find(one.Get(ObjPropDefine.PropResource, "")) ?? new();

    public static int PowerOf(Body one) => one.Get(ObjPropDefine.PropBattleAbility, LevelOf(one) * 120 + 700);

    private static bool IsPerson(Body one) => one.Get(ObjPropDefine.PropType, 0) == (int)BodyKind.Player;
}
