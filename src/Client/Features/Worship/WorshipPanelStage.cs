/*
 * Plays the server for the worship window: it enters a sample role, adds a statue, prepares an
 * answer and opens the window on that statue.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Worship;

/// <summary>Worship of the most powerful player. The statue's model exists only in the world.</summary>
public sealed class WorshipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        var statue = SampleServer.AddNpc(ObjPropDefine.ScriptWorshipNpc, "statue", default,
            (ObjPropDefine.PropName, ""), (ObjPropDefine.PropWorshipType, 0), (ObjPropDefine.PropWorshipValue, 214));
        SampleServer.Set(statue, ObjPropDefine.PropName, "Tamsin Vale");
        SampleServer.Set(statue, ObjPropDefine.PropWorshipType, (int)EmWorshipType.EM_WORSHIP_TYPE_POWER);
        // Each request is answered with 0. Without an answer the window would keep its request
        // pending and refuse the next one.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP,
            static _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFICER_WORSHIP, 0));
        UIManager.CreatePanel<WorshipPanel>(window => window.Show(statue));
    }
}
