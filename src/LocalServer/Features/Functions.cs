using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Which functions of the game are open to a role: those of its level.</summary>
internal sealed class Functions : IFeature
{
    private const int ByLevel = 1;

    public void Register(FeatureTable features) => features.OnNewRole(Open);

    private static void Open(Player role)
    {
        int level = role.Get(ObjPropDefine.PropLevel, 1);
        role.Set(ObjPropDefine.PropFunctionState, role.World.Tables.Get<FuncActivityData>().GetAll()
            .Where(function => function.Type == ByLevel && function.Value <= level)
            .Aggregate(0L, static (open, function) => open | 1L << function.ActivityFunction));
    }
}
