using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Judges what picture the machine can draw.</summary>
public static class DetectRenderQuality
{
    public static GameQuality CheckAndroid()
    {
        LogSystem.Log("-------------------------- DeviceModel : ", PlatformUtils.DeviceModel);
        return Screen.IsSoftwareRendered ? GameQuality.LOW : GameQuality.HIGH;
    }
}
