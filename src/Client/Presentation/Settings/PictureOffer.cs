using Orrin.Client.App;
using Orrin.Client.MainView;

namespace Orrin.Client.Presentation;

/// <summary>The button that offers a lower picture quality.</summary>
public sealed class PictureOffer : MainBlock
{
    /// <param name="force">The best quality has been on for long: offers the middle one instead of the next lower one.</param>
    public void RefreshDownFrameObj(bool show, bool force)
    {
        Need("FrameTip").Active = show;
        if (!show)
        {
            GameOrrin.forceUpdateFps = false;
            return;
        }
        BindButton(Need<Button>("FrameTipBtn"), () =>
        {
            RefreshDownFrameObj(false, false);
            SystemPrompt.ShowMsgBox(
                strContent: TextManager.GetUIString(force ? "PlayerMainPanel_FpsTip2" : "PlayerMainPanel_FpsTip"),
                style: PromptType.Style.CANCEL_OK,
                funOk: _ => SystemSetting.ImageQuality = force
                    ? GameQuality.MIDDLE
                    : (GameQuality)Math.Max((int)GameQuality.SUPER_LOW, (int)SystemSetting.ImageQuality - 1));
        });
    }
}
