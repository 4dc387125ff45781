using Orrin.Client.MainView;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>The row of activities at the top right.</summary>
public sealed class ActivityButtons : MainBlock
{
    /// <summary>The welfare that the server points at, and whether it does.</summary>
    public readonly Dictionary<ServerRedPointType, bool> redObjDic = [];

    protected internal override void OnInit()
    {
        InitActivityBtn();
        BindButton(Need<Button>("HideTop"), () => OnHideTopBtnClick(!topBtnFlag), ButtonAniType.none);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        OnHideTopBtnClick(true);
        IniWelfareRedPoint(role);
        ResetActivityBtn();
    }

    /// <summary>The row at the top right is shown.</summary>
    public bool topBtnFlag { get; private set; }

    /// <summary>Shows or folds the row; the arrow beside it turns.</summary>
    public void OnHideTopBtnClick(bool shown)
    {
        topBtnFlag = shown;
        Need("ActivityBtnContainer").Active = shown;
        Need("BordScore").Active = !shown;
        var arrow = Need("HideTop");
        Tween.Stop(arrow);
        Tween.Value(arrow.LocalScale.X, shown ? 1 : -1, 0.2, width => arrow.LocalScale = arrow.LocalScale with { X = width }, arrow);
    }

    private void InitActivityBtn() => Unbuilt.Here();

    private void ResetActivityBtn() => Unbuilt.Here();

    private void ShowRedPointCallBack(ServerRedPoint dot) => Unbuilt.Here();

    private void IniWelfareRedPoint(CRoleObject role)
    {
        redObjDic[ServerRedPointType.NEW_NOTIFY_MONTHSIGN] = redObjDic[ServerRedPointType.NEW_NOTIFY_ACTIVITY] = false;
        role.Get<ServerRedPointManager>().RedPointChangeCallBack.Add(this, ShowRedPointCallBack);
    }
}
