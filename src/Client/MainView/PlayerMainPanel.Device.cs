/*
 * Keeps the status display of the main window up to date and switches the camera between its free
 * and fixed view. InitDevice registers ShowDevice with the settings and starts a timer that calls
 * show_ping; StopDevice has to undo both. The camera's mode is kept in SystemSetting, and ShowView
 * writes the button's text from it after each change here.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// Shows the time, the connection and the battery, and has the button for the camera's mode.
public partial class PlayerMainPanel
{
    private const string DeviceTimer = "UpdateWifi";
    private const int DeviceIntervalSeconds = 5;
    private const int GoodPingMilliseconds = 200;
    private const int FairPingMilliseconds = 1000;
    private const double FpsIntervalSeconds = 0.5;

    /// <summary>
    /// Frames counted since _lastInterval; both are reset together when a new rate is shown.
    /// </summary>
    private int _frames;
    private double _lastInterval;

    /// <summary>Shows or hides the time, the connection and the battery.</summary>
    public void ShowDevice(bool isShown) => Need("Device").Active = Need("wifi").Active = Need("time").Active = isShown;

    /// <summary>Shows the frame rate, if called in every frame. Not used.</summary>
    public void UpdateFps()
    {
        var label = Need<Text>("FPSText");
        label.Node.Active = true;
        _frames++;
        double now = World.Clock.RealTime;
        if (now < _lastInterval + FpsIntervalSeconds)
            return;
        // 30 frames in 0.5 seconds give "Fps:60". The real elapsed time is used, because a frame
        // seldom ends exactly on the interval.
        label.Content = $"Fps:{_frames / (now - _lastInterval):F0}";
        (_frames, _lastInterval) = (0, now);
    }

    /// <summary>Shows the button for the camera's mode if the scene allows changing it.</summary>
    public void SetCameraView()
    {
        // A scene without camera information counts as not free. The setting is then forced to
        // Fixed below, while a free scene keeps the current choice.
        bool isFree = SceneConfigManager.GetCameraInfo(GameSceneManager.mstrSceneID)?.CameraView == (int)EnumView.Free;
        Need("ChangeView").Active = isFree;
        BindButton(Need<Button>("ChangeView"), ChangeView);
        if (!isFree)
            SystemSetting.CameraView = EnumView.Fixed;
        ShowView();
    }

    public void ChangeView()
    {
        // This is the new state, not the current one: if the camera is fixed now, isFree becomes
        // true. The settings change even if there is no camera to reset.
        bool isFree = SystemSetting.CameraView != EnumView.Free;
        SystemSetting.CameraView = isFree ? EnumView.Free : EnumView.Fixed;
        SystemSetting.BCameraFree = isFree;
        var camera = Instance.Get<FirstPersonCameraControl>().OrNull();
        if (camera != null && isFree)
            camera.ResetFreeView();
        else if (camera != null)
            camera.ResetFixedView();
        ShowView();
    }

    /// <summary>The position of the download button.</summary>
    public Vector3 GetDownLoadPos() => Need("DownloadBtnPos").Position;

    private void InitDevice()
    {
        // The callback is static and refers to this window, so it would keep calling a closed
        // window if StopDevice didn't clear it.
        SystemSetting.showPingCallback = ShowDevice;
        ShowDevice(SystemSetting.BPing_battery_time);
        begin_refreshTime_Battery_Ping();
    }

    private void begin_refreshTime_Battery_Ping()
    {
        // Fills the labels at once instead of leaving that to the timer. The timer goes on while
        // the display is hidden, so the values are recent when it is shown again.
        show_ping();
        TimerManager.AddTimerRepeat(DeviceTimer, DeviceIntervalSeconds, _ => show_ping());
    }

    private static void StopDevice()
    {
        SystemSetting.showPingCallback = null;
        TimerManager.Destroy(DeviceTimer);
    }

    private void ShowView() => Need<Text>("ChangeView/Text").Content = SystemSetting.CameraView == EnumView.Free ? "3D" : "2.5D";

    private void show_ping()
    {
        long ping = Instance.Get<Game>()!.PingValue;
        // Both limits belong to the better state: 200 gives 0 and 201 gives 1, 1000 gives 1 and
        // 1001 gives 2. The state picks the colour and the one icon of wifi01 to wifi03 that is
        // active.
        int state = ping <= GoodPingMilliseconds ? 0 : ping <= FairPingMilliseconds ? 1 : 2;
        Need<Text>("time").Content = $"{DateTime.Now:HH:mm}";
        Need<Text>("Ping").Content = state switch
        {
            0 => LabelTool.GreenString($"{ping}"),
            1 => LabelTool.YellowString($"{ping}"),
            _ => LabelTool.RedString($"{ping}"),
        };
        for (int i = 0; i < 3; i++)
            Need($"wifi0{i + 1}").Active = i == state;
        Need<Image>("battry").FillAmount = PlatformUtils.GetBatteryLevel();
    }
}
