using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The functions of the game open to a role one by one, with its level and with the quests that it has finished.</summary>
internal sealed class Functions : IFeature
{
    private const int ByQuest = 0;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Open);

        // The table may have changed since the role was played.
        features.OnArriving(Open);
        features.OnChange(ObjPropDefine.PropLevel, Open);
        features.OnChange(TaskCompleteRecordId, Open);
    }

    private static void Open(Player role)
    {
        int level = role.Get(ObjPropDefine.PropLevel, 1);
        Record finished = role.Record(TaskCompleteRecordId);
        long open = role.World.Tables.Get<FuncActivityData>().GetAll()
            .Where(function => function.Type == ByQuest ? finished.Find(0, function.Value) >= 0 : function.Value <= level)
            .Aggregate(role.Get(ObjPropDefine.PropFunctionState, 0L), static (open, function) => open | 1L << function.ActivityFunction);
        role.Set(ObjPropDefine.PropFunctionState, open);
    }
}
