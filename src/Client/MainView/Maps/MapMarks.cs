using System.Numerics;
using Orrin.Client.Role;

namespace Orrin.Client.MainView.Maps;

/// <summary>Something that a feature shows on the maps.</summary>
/// <param name="Name">Only the large map has room for it.</param>
/// <param name="Side">The colour of those who hold it; null for somebody who just stands there.</param>
/// <param name="Health">What is left of it, up to 1.</param>
/// <param name="Glows">Orders speak of it.</param>
/// <param name="Back">It has been taken, and comes back at this second of the real time; 0 for what is there.</param>
/// <param name="Pressed">What a press on the large map does with it.</param>
public sealed record MapMark(Vector3 Place, string Sprite, string Name = "", Color? Side = null, float Health = 1, bool Glows = false,
    double Back = 0, Action? Pressed = null);

/// <summary>
/// What features show on the maps of a scene, such as the flags of a battle. The small and the large map each draw it for themselves, so a
/// feature only says what is there. It ends with the scene.
/// </summary>
public sealed class MapMarks : RoleFeature
{
    private readonly OrderedDictionary<string, (List<MapMark> Marks, double End)> _groups = [];

    public Listeners<MapMarks> Changed { get; } = new();

    public IEnumerable<MapMark> All => _groups.Values.SelectMany(static group => group.Marks);

    /// <summary>Shows these in place of all that the group had.</summary>
    /// <param name="seconds">Until they go by themselves; 0 for never.</param>
    public void Show(string group, IEnumerable<MapMark> marks, double seconds = 0)
    {
        _groups[group] = ([.. marks], seconds > 0 ? Now + seconds : double.MaxValue);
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

    private static double Now => World.Current.Clock.RealTime;

    private static string TimerOf(string group) => $"{nameof(MapMarks)} {group}";
}
