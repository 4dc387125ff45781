using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>
/// The bar that fills before the role is transferred, changes its form or plants a flag. The action follows when the bar is full.
/// </summary>
public sealed class TransferBar : MainBlock
{
    private Node? _transEffect;
    private int _effectVersion;
    private Action? _onCancel;

    private bool IsRunning => Need<Slider>("TransferSlider").Value > 0 || Tween.IsRunningOn(Need<Slider>("TransferSlider"));

    /// <summary>Ends an automatic walk and fills the bar, unless it is filling already.</summary>
    /// <param name="onFull">The action that follows when the bar is full.</param>
    /// <param name="onCancel">Called instead if the bar is cancelled.</param>
    public void ShowTransferSlider(Action? onFull, PlayerMainPanel.TransformIconType type, float seconds, Action? onCancel = null)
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
        _onCancel = onCancel;
        bar.TweenValue(1, seconds).OnEnd(() =>
        {
            _onCancel = null;
            CancleTransferSlider(false);
            onFull?.Invoke();
        });
    }

    /// <summary>Cancels the bar and its action.</summary>
    /// <param name="tip">Whether the player is told.</param>
    public void CancleTransferSlider(bool tip)
    {
        if (tip && IsRunning)
            ShowTipText("CancelTranformSliderTip");
        EndEffect();
        var bar = Need<Slider>("TransferSlider");
        Tween.Stop(bar);
        bar.Value = 0;
        bar.Node.Active = false;
        var onCancel = _onCancel;
        _onCancel = null;
        onCancel?.Invoke();
    }

    protected internal override void OnReady(CRoleObject role) => CancleTransferSlider(false);

    protected internal override void OnLeave() => CancleTransferSlider(false);

    private void PlayEffect()
    {
        EndEffect();
        int version = _effectVersion;
        EffectControl.PlayEffect("EModel_Transmit", Role, -1, 1, 0, effect =>
        {
            // The bar may have ended while the effect was loading.
            if (version == _effectVersion)
                _transEffect = effect;
            else
                EffectControl.DestroyEffect(effect);
        });
    }

    private void EndEffect()
    {
        _effectVersion++;
        EffectControl.DestroyEffect(_transEffect);
        _transEffect = null;
    }
}
