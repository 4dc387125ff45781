/*
 * Adapts the main window's controls while the role is in jail, and undoes this in Exit. Enter
 * relabels the quit button, makes the countdown open the list of reasons, and starts WayOut with
 * the time left whenever the InJailTime property is reported.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Prison;

/// <summary>The main window in jail: the remaining time, the reasons for the sentence, and the button to the warden.</summary>
public sealed class JailBlock() : ModeBlock(MainMode.Jail)
{
    private string _leaveText = "";

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("LeftCenterPanel"));
        // The right side is evaluated first, so _leaveText gets the old label, which Exit puts
        // back.
        var label = Need<Text>("FightTime/QuitActivity/Text");
        (_leaveText, label.Content) = (label.Content, TextManager.GetUIString("JailPanel_ExitBtn") ?? "");
        var time = Need<Text>("FightTime/CountDown");
        time.Touchable = true;
        BindButton(time.Node.GetOrAddComponent<Button>(), static () => UIManager.CreatePanel<JailPunishPanel>());
        // Milliseconds become whole seconds: 90500 gives 90.
        Observe(role, ObjPropDefine.InJailTime,
            () => Node.GetComponent<WayOut>()!.Begin(this, role.Get<Jail>().inJailTime / 1000, Jail.WalkToWarden));
    }

    protected override void Exit()
    {
        Need<Text>("FightTime/QuitActivity/Text").Content = _leaveText;
        var time = Need<Text>("FightTime/CountDown");
        time.Touchable = false;
        if (time.Node.GetComponent<Button>() is { } button)
            button.Destroy();
        Node.GetComponent<WayOut>()!.End(this);
    }
}
