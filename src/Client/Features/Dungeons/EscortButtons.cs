using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What the role can do on an escort cart or with a hostage, in place of the skills.</summary>
public sealed class EscortButtons : MainBlock
{
    protected internal override void OnInit()
    {
        InitEscoetBtns();
        InitKidnapBtn();
    }

    protected internal override void OnReady(CRoleObject role) => Follow(role, ObjPropDefine.PropKidnap, () => SetBtnStateForKidnap(role.bKidnap));

    /// <summary>Shows the buttons of an escort cart in place of the skills.</summary>
    public void SetBtnStateForEscort(bool real) => Unbuilt.Here();

    /// <summary>Shows what can be done on an escort cart.</summary>
    public void SetEscortSkillState(bool isShown, bool isLeader) => Unbuilt.Here();

    /// <summary>Shows how long a hostage can't be carried faster.</summary>
    public void SetKidnapSpeedUpBtnCD(int seconds) => Unbuilt.Here();

    private void InitEscoetBtns() => Unbuilt.Here();

    private void InitKidnapBtn() => Unbuilt.Here();

    /// <summary>Shows what can be done with a hostage in place of the skills.</summary>
    public void SetBtnStateForKidnap(bool hasHostage) => Unbuilt.Here();
}
