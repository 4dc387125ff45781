using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Partners;

/// <summary>Covers a partner during the common cooldown, and shrinks with the seconds.</summary>
[Layout("PartnerPanel/PoolItems/PartnerItem/mask")]
public sealed class PartnerItemMask : SubPanelLogic
{
    private bool _isCounting;

    /// <summary>Starts the countdown, if there is a common cooldown and it isn't counted here already.</summary>
    public void StartTimeDown()
    {
        if (_isCounting || ObjectManager.mRole?.Get<Companions>() is not { PartnerStateCDValue: > 0 } companions)
            return;
        _isCounting = true;
        Node.Active = true;
        companions.partnerStateCD.Add(this, ShowTime);
        ShowTime(companions.PartnerStateCDValue);
        Slider mask = Node.GetComponent<Slider>()!;
        mask.Value = companions.GetCurPartnerStateCD();
        mask.TweenValue(0, companions.PartnerStateCDValue).WithEase(Ease.Linear).OnEnd(ResetTimeDown);
    }

    public void ResetTimeDown()
    {
        Tween.Stop(Node.GetComponent<Slider>()!);
        _isCounting = false;
        Node.Active = false;
    }

    protected override void OnClose() => ResetTimeDown();

    private void ShowTime(int seconds) => Need<Text>("TimeDown").Content = $"{seconds}";
}
