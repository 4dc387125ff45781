using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>The map window in the valley.</summary>
public class MapPanelStage : PanelStage
{
    protected virtual int Scene => 11;

    protected override void Open()
    {
        SampleRole.Enter();
        GameSceneManager.sceneID = Scene;
        UIManager.CreatePanel<MapPanel>();
    }
}

/// <summary>The map window in the town.</summary>
public sealed class TownMapStage : MapPanelStage
{
    protected override int Scene => 12;
}

/// <summary>The map window on the mountain.</summary>
public sealed class MountainMapStage : MapPanelStage
{
    protected override int Scene => 13;
}

/// <summary>The map window at the border after a search for escorts, with the cooldown of the search.</summary>
public sealed class BorderMapStage : MapPanelStage
{
    protected override int Scene => 3004;

    protected override void Open()
    {
        base.Open();
        FinishLoading();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT,
            MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN, 2, 1, 6f, 20f, 2, -40f, -80f);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN_CD, 30_000);
    }
}

/// <summary>The world map, with a city that a guild owns and one without an owner.</summary>
public sealed class WorldMapStage : MapPanelStage
{
    protected override void Open()
    {
        base.Open();
        FinishLoading();
        var map = UIManager.GetPanelScript<MapPanel>()!;
        map.SetBtnState(MapPanel.MapPage.Nation);
        map.Get<GuildCities>().RefreshCityList([new(10, "The Nine Lanterns", 1, "Lanterns"), new(11, "", 0, "")]);
    }
}
