using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>The row of activity buttons at the top right.</summary>
public sealed class ActivityButtons : MainBlock
{
    protected internal override void OnInit() =>
        BindButton(Need<Button>("HideTop"), () => OnHideTopBtnClick(!topBtnFlag), ButtonAniType.none);

    protected internal override void OnReady(CRoleObject role) => OnHideTopBtnClick(true);

    /// <summary>Whether the row is shown.</summary>
    public bool topBtnFlag { get; private set; }

    /// <summary>Shows or hides the row.</summary>
    public void OnHideTopBtnClick(bool shown)
    {
        topBtnFlag = shown;
        Need("ActivityBtnContainer").Active = shown;
        Need("BordScore").Active = !shown;
        var arrow = Need("HideTop/Icon");
        Tween.Stop(arrow);
        Tween.Value(arrow.LocalScale.X, shown ? 1 : -1, 0.2, width => arrow.LocalScale = arrow.LocalScale with { X = width }, arrow);
    }
}
