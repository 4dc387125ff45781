using Orrin.Client.Movement;
using Orrin.Engine.Platform;

namespace Orrin.Client.MainView;

/// <summary>The button that starts and ends the automatic fight.</summary>
public sealed class AutoPlayButton : MainBlock
{
    /// <summary>If the automatic fight has started on its own, a press within this many seconds counts as a wish to start it.</summary>
    private const double Reaction = 5;

    private static readonly GameKey s_alone = new("Alone", "fights by itself, or no more", Key.Z);

    private double _began = double.MinValue;
    private bool _isOn;

    private bool HasJustBegun => World.Clock.RealTime < _began + Reaction;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("hangUpBtn"), HangUp);
        BindButton(Need<Button>("hangUpingBtn"), End);
        HangUpManager.Switched.Add(this, HangUpClickCallBack);
    }

    protected override void OnFrame()
    {
        Need("HungUpObj/Ends").Active = !HasJustBegun;
        if (s_alone.WasPressed)
            Node.GetComponent<PlayerMainPanel>()!.TryClick(Need<Button>(HangUpManager.Hangup ? "hangUpingBtn" : "hangUpBtn"));
    }

    private void HangUpClickCallBack(bool isOn)
    {
        if (isOn && !_isOn)
            _began = World.Clock.RealTime;
        _isOn = isOn;
        PlayerMainPanel.Get<RoadSign>()?.TopLblCallBack(isOn, true);
    }

    /// <summary>
    /// In dungeons and at the end of many walks, the automatic fight starts on its own. A player who presses out of habit just then wants
    /// it to run, so only his next press ends it.
    /// </summary>
    private void End()
    {
        bool agrees = HasJustBegun;
        _began = double.MinValue;
        if (!agrees)
            HangUpManager.CloseHangup();
    }

    private void HangUp()
    {
        if (Role is { mstrTaskResource.Length: > 0 })
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_HandUpError"), PromptType.Style.FAILED);
        else if (Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true)
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_QiongGongTip1"), PromptType.Style.FAILED);
        else
            Begin();
    }

    /// <summary>Somebody may still come by, but the player hears why the role stands there.</summary>
    private void Begin()
    {
        HangUpManager.SetHangUp();
        _began = double.MinValue;
        if (HangUpManager.Hangup && !HangUpManager.SearchesWholeScene && Role is { } role
            && HangUpManager.Finding?.HasEnemyNear(role.Position, HangUpManager.SearchDistance) == false)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_NoEnemyForChange"), isSystem: true);
    }
}
