using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>
/// The bar that fills while the role is carried off, changes its form or puts a flag down. What it was for happens when it is full.
/// </summary>
public sealed class TransferBar : MainBlock
{
    private Node? _transEffect;
    private int _effectNumber;
    private Action? _whenBroken;

    private bool IsRunning => Need<Slider>("TransferSlider").Value > 0 || Tween.IsRunningOn(Need<Slider>("TransferSlider"));

    /// <summary>Fills the bar, unless it is filling already. The role stands still for it.</summary>
    /// <param name="whenFull">What it is for.</param>
    /// <param name="whenBroken">Runs instead when something comes between.</param>
    public void ShowTransferSlider(Action? whenFull, PlayerMainPanel.TransformIconType type, float seconds, Action? whenBroken = null)
    {
        if (IsRunning)
            return;
        FindRoadTool.BreakAutoMove();
        var bar = Need<Slider>("TransferSlider");
        bar.Node.Active = true;
        Need("TransferSlider/Icon01").Active = type != PlayerMainPanel.TransformIconType.DROPFLAG;
        Need("IconDropFlag").Active = type == PlayerMainPanel.TransformIconType.DROPFLAG;
        BindText("TransferSlider/des", type switch
        {
            PlayerMainPanel.TransformIconType.CHANGEMODEL => "ChangeBody",
            PlayerMainPanel.TransformIconType.DROPFLAG => "DropFlaging",
            _ => "Transfering",
        }, isPath: true);
        if (type == PlayerMainPanel.TransformIconType.TRANSFORM)
            PlayEffect();

        bar.Value = 0;
        _whenBroken = whenBroken;
        bar.TweenValue(1, seconds).OnEnd(() =>
        {
            _whenBroken = null;
            CancleTransferSlider(false);
            whenFull?.Invoke();
        });
    }

    /// <summary>Ends the bar, and what it was for.</summary>
    /// <param name="tip">Tells the player.</param>
    public void CancleTransferSlider(bool tip)
    {
        if (tip && IsRunning)
            ShowTipText("CancelTranformSliderTip");
        EndEffect();
        var bar = Need<Slider>("TransferSlider");
        Tween.Stop(bar);
        bar.Value = 0;
        bar.Node.Active = false;
        var whenBroken = _whenBroken;
        _whenBroken = null;
        whenBroken?.Invoke();
    }

    protected internal override void OnReady(CRoleObject role) => CancleTransferSlider(false);

    protected internal override void OnLeave() => CancleTransferSlider(false);

    private void PlayEffect()
    {
        EndEffect();
        int number = _effectNumber;
        EffectControl.PlayEffect("EModel_Transmit", Role, -1, 1, 0, effect =>
        {
            // The bar may have ended while it was loading.
            if (number == _effectNumber)
                _transEffect = effect;
            else
                EffectControl.DestroyEffect(effect);
        });
    }

    private void EndEffect()
    {
        _effectNumber++;
        EffectControl.DestroyEffect(_transEffect);
        _transEffect = null;
    }
}
