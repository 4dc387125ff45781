using System.Numerics;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Maps;

/// <summary>A mark that a feature shows on the maps.</summary>
/// <param name="Name">Shown on the large map only.</param>
/// <param name="Color">The colour of its health bar; null for none.</param>
/// <param name="Health">The remaining health, from 0 to 1.</param>
/// <param name="IsHighlighted">Draws the player's attention to it.</param>
/// <param name="ReturnTime">The real time at which an object that is gone returns; 0 if it is there.</param>
/// <param name="Clicked">Called when the mark is clicked on the large map.</param>
public sealed record MapMark(Vector3 Position, string Sprite, string Name = "", Color? Color = null, float Health = 1,
    bool IsHighlighted = false, double ReturnTime = 0, Action? Clicked = null);

/// <summary>
/// The marks of features on the maps of a scene, such as the flags of a battle. The small map of a battle and the map window draw them, so
/// a feature only adds its marks. They end with the scene.
/// </summary>
public sealed class MapMarks : RoleFeature
{
    private readonly OrderedDictionary<string, List<MapMark>> _groups = [];

    public Listeners<MapMarks> Changed { get; } = new();

    public IEnumerable<MapMark> All => _groups.Values.SelectMany(static marks => marks);

    /// <summary>Replaces all marks of a group.</summary>
    /// <param name="seconds">The time after which they are removed; 0 for no limit.</param>
    public void Show(string group, IEnumerable<MapMark> marks, double seconds = 0)
    {
        _groups[group] = [.. marks];
        Changed.Raise(this);
        if (seconds > 0)
            TimerManager.AddDelayTimer(TimerOf(group), seconds, _ => Clear(group));
        else
            TimerManager.Destroy(TimerOf(group));
    }

    public void Clear(string group)
    {
        TimerManager.Destroy(TimerOf(group));
        if (_groups.Remove(group))
            Changed.Raise(this);
    }

    public override void OnLeave()
    {
        foreach (string group in _groups.Keys)
            TimerManager.Destroy(TimerOf(group));
    }

    private static string TimerOf(string group) => $"{nameof(MapMarks)} {group}";
}
