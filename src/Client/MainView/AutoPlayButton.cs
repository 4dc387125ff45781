using Orrin.Client.Movement;
using Orrin.Engine.Platform;

namespace Orrin.Client.MainView;

/// <summary>Lets the role play by itself, and ends it again.</summary>
public sealed class AutoPlayButton : MainBlock
{
    private static readonly GameKey s_alone = new("Alone", "fights by itself, or no more", Key.Z);

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("hangUpBtn"), HangUp);
        BindButton(Need<Button>("hangUpingBtn"), static () => HangUpManager.CloseHangup());
        HangUpManager.Switched.Add(this, HangUpClickCallBack);
    }

    protected override void OnFrame()
    {
        if (s_alone.WasPressed)
            Node.GetComponent<PlayerMainPanel>()!.TryClick(Need<Button>(HangUpManager.Hangup ? "hangUpingBtn" : "hangUpBtn"));
    }

    private static void HangUpClickCallBack(bool isOn) => PlayerMainPanel.Get<RoadSign>()?.TopLblCallBack(isOn, true);

    private static void HangUp()
    {
        if (Role is { mstrTaskResource.Length: > 0 })
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_HandUpError"), PromptType.Style.FAILED);
        else if (Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true)
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_QiongGongTip1"), PromptType.Style.FAILED);
        else
            Begin();
    }

    /// <summary>Somebody may still come by, but the player hears why the role stands there.</summary>
    private static void Begin()
    {
        HangUpManager.SetHangUp();
        if (HangUpManager.Hangup && !HangUpManager.RoamsFreely && Role is { } role
            && HangUpManager.Finding?.SeesAnybody(role.Position, HangUpManager.SearchDistance) == false)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_NoEnemyForChange"), isSystem: true);
    }
}
