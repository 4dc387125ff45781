namespace Orrin.Client.MainView.Maps;

/// <summary>The small map.</summary>
public static partial class MinimapController
{
    public static void AddTimeDelayMark(LifeTimeMapMark mark) => Unbuilt.Here();
}
