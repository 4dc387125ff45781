using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>The buttons for an escort cart or a hostage, in place of the skills.</summary>
public sealed class EscortButtons : MainBlock
{
    /// <summary>The best quality, and the only one with helpers.</summary>
    private const int EscortColorOrange = (int)EscortColors.ESCORT_COLOR_ORANGE;

    private const int SpeedSound = 150;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("EscortSpeedUp"),
            static () => Send(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_SPEED_UP), soundIndex: SpeedSound);
        BindButton(Need<Button>("EscortCallBtn"), static () => Send(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CALL));
        BindButton(Need<Button>("EscortClimbDown"), static () => Role?.Get<Escorts>().EscortClimb(false));
        BindButton(Need<Button>("KidnapSpeedUp"), Hostages.RequestKidnapSpeedUp);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        Need("EscortControlPanel").Active = false;
        Observe(role, ObjPropDefine.PropKidnap, () => SetBtnStateForKidnap(role.bKidnap));
    }

    /// <summary>Switches between the buttons of an escort cart and the skills.</summary>
    public void SetBtnStateForEscort(bool real)
    {
        SetEscortSkillState(real, Role?.IsEscortMumber() != true);
        PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(!real);
    }

    /// <summary>Shows or hides the buttons of an escort cart. Only the leader steers it.</summary>
    public void SetEscortSkillState(bool isShown, bool isLeader)
    {
        if (Role?.Get<Escorts>().Cart is { } cart)
        {
            bool isBest = cart.EscortColor == EscortColorOrange;
            Need("EscortSpeedUp").Active = !isBest || isLeader;
            Need("EscortCallBtn").Active = isBest && isShown && isLeader;
        }

        Need("EscortControlPanel").Active = isShown;
        if (!isLeader)
            UIManager.SetJoyStickState(!isShown);
    }

    /// <summary>Switches between the buttons for a hostage and the skills.</summary>
    public void SetBtnStateForKidnap(bool hasHostage)
    {
        PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(!hasHostage);
        Need("KidnapSpeedUp").Active = Need("KidnapControlPanel").Active = hasHostage;
    }

    /// <summary>Shows the seconds of a button's cooldown; 0 ends it.</summary>
    public void SetSpeedUpBtnCD(int cdtime) => ShowCooldown("EscortSpeedUp", "EscortSpeedUp/EscortSpeedUpCD", cdtime);

    /// <inheritdoc cref="SetSpeedUpBtnCD"/>
    public void SetEscortCallBtnCD(int cdtime) => ShowCooldown("EscortCallBtn", "EscortCallBtn/EscortCallBtnCD", cdtime);

    /// <inheritdoc cref="SetSpeedUpBtnCD"/>
    public void SetKidnapSpeedUpBtnCD(int seconds) => ShowCooldown("KidnapSpeedUp", "KidnapSpeedUp/KidnapSpeedUpCD", seconds);

    private static void Send(C2S_Escort_Sub_Msg request) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)request);

    private void ShowCooldown([NodeName(typeof(Button))] string button, [NodeName(typeof(Text))] string label, int seconds)
    {
        Need<Button>(button).Usable = seconds < 1;
        var counter = Need<Text>(label);
        counter.Node.Active = seconds >= 1;
        counter.Content = seconds >= 1 ? $"{seconds}" : "";
    }
}
