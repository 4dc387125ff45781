using Orrin.Client.Movement;
using Orrin.Engine.Platform;

namespace Orrin.Client.MainView;

/// <summary>The button that starts and ends auto combat.</summary>
public sealed class AutoPlayButton : MainBlock
{
    /// <summary>If auto combat has started by itself, the first click within this many seconds doesn't end it.</summary>
    private const double IgnoredClickSeconds = 5;

    private static readonly GameKey s_autoCombat = new("Alone", "fights by itself, or no more", Key.Z);

    private double _startTime = double.MinValue;
    private bool _isOn;

    private bool HasJustStarted => World.Clock.RealTime < _startTime + IgnoredClickSeconds;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("hangUpBtn"), HangUp);
        BindButton(Need<Button>("hangUpingBtn"), Stop);
        HangUpManager.Switched.Add(this, HangUpClickCallBack);
    }

    protected override void OnFrame()
    {
        Need("HungUpObj/Ends").Active = !HasJustStarted;
        if (s_autoCombat.WasPressed)
            Node.GetComponent<PlayerMainPanel>()!.TryClick(Need<Button>(HangUpManager.Hangup ? "hangUpingBtn" : "hangUpBtn"));
    }

    private void HangUpClickCallBack(bool isOn)
    {
        if (isOn && !_isOn)
            _startTime = World.Clock.RealTime;
        _isOn = isOn;
        PlayerMainPanel.Get<RoadSign>()?.TopLblCallBack(isOn, true);
    }

    /// <summary>
    /// In dungeons and at the end of many walks, auto combat starts by itself. A player who clicks out of habit just then wants it to run,
    /// so only the next click ends it.
    /// </summary>
    private void Stop()
    {
        bool isIgnored = HasJustStarted;
        _startTime = double.MinValue;
        if (!isIgnored)
            HangUpManager.CloseHangup();
    }

    private void HangUp()
    {
        if (Role is { mstrTaskResource.Length: > 0 })
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_HandUpError"), PromptType.Style.FAILED);
        else if (Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true)
            SystemText.ShowMsgTips(TextManager.GetUIString("PlayerMainPanel_QiongGongTip1"), PromptType.Style.FAILED);
        else
            Start();
    }

    /// <summary>Starts auto combat, even without an enemy nearby, since one may still come.</summary>
    private void Start()
    {
        HangUpManager.SetHangUp();
        _startTime = double.MinValue;
        if (HangUpManager.Hangup && !HangUpManager.SearchesWholeScene && Role is { } role
            && HangUpManager.Finding?.HasEnemyNear(role.Position, HangUpManager.SearchDistance) == false)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_NoEnemyForChange"), isSystem: true);
    }
}
