namespace Orrin.Client.Features.Activities;

/// <summary>The calendar of activities.</summary>
public static partial class ActivityManager
{
    /// <summary>Begins to hear what the server says of activities.</summary>
    public static void Initialize() => Unbuilt.Here();
}
