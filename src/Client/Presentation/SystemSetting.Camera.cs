using Orrin.Client.Movement;

namespace Orrin.Client.Presentation;

public static partial class SystemSetting
{
    /// <summary>How the camera is led in this scene.</summary>
    public static EnumView CameraView { get; set; } = EnumView.Free;

    /// <summary>The player wants to tilt the camera where he may.</summary>
    public static bool BCameraFree => Unbuilt.Here(true);

    /// <summary>Degrees by which the camera turns in a second.</summary>
    public static float CameraSpeed => Unbuilt.Here(120f);
}
