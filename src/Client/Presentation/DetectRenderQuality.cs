/*
 * Recommends LOW if the screen is rendered in software, otherwise HIGH; the device model is logged
 * but has no influence.
 */
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Recommends a picture quality for this machine.</summary>
public static class DetectRenderQuality
{
    public static GameQuality CheckAndroid()
    {
        LogSystem.Log("-------------------------- DeviceModel : ", PlatformUtils.DeviceModel);
        return Screen.IsSoftwareRendered ? GameQuality.LOW : GameQuality.HIGH;
    }
}
