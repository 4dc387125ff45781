using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The containers of what grows with a player. A mark keeps new roles company from the start.</summary>
internal sealed class Growth : IFeature
{
    private const int Capacity = 50;

    public void Register(FeatureTable features) => features.OnNewRole(Begin);

    private static void Begin(Player player)
    {
        player.Container(VIEWPORT_PARTNER, Capacity);
        player.Container(VIEWPORT_PARTNER_SKILL, Capacity);
        player.Container(VIEWPORT_MERIDIAN_BOX, Capacity);
        Container marks = player.Container(MarkViewID, Capacity);
        if (player.World.Tables.Get<MarkData>().GetAll().FirstOrDefault() is { } mark)
            marks.Put(1, (ObjPropDefine.PropConfig, mark.id), ("Level", 1), ("IsLook", 0));
    }
}
