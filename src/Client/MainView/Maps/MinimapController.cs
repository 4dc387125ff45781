namespace Orrin.Client.MainView.Maps;

/// <summary>The small map.</summary>
public sealed partial class MinimapController
{
    public bool Active { get; set; }

    public static void AddTimeDelayMark(LifeTimeMapMark mark) => Unbuilt.Here();

    /// <param name="parent">The window with the map's nodes.</param>
    /// <param name="scene">What the maps say of the scene.</param>
    public void InitController(Node parent, SceneIdComparision? scene) => Unbuilt.Here(hiding: [parent.FindBelow("map")!]);

    public void OnDispose() => Unbuilt.Here();

    public void Update() => Unbuilt.Here();
}
