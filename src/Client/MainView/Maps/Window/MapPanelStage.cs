using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>The great map of the valley, with the role on its way to the meadow.</summary>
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

/// <summary>The same for the town.</summary>
public sealed class TownMapStage : MapPanelStage
{
    protected override int Scene => 12;
}

/// <summary>The same for the mountain.</summary>
public sealed class MountainMapStage : MapPanelStage
{
    protected override int Scene => 13;
}

/// <summary>The border after a search for escorts, which then rests.</summary>
public sealed class BorderMapStage : MapPanelStage
{
    protected override int Scene => 3004;

    protected override void Open()
    {
        base.Open();
        FinishLoading();
        SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_ESCORT,
            MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN, 2, 1, 6f, 20f, 2, -40f, -80f);
        SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, MessageDefine.S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SCAN_CD, 30_000);
    }
}

/// <summary>The map of the world, with a city that a guild holds and one that nobody does.</summary>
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
