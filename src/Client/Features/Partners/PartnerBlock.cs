using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The partner at the role's side, and the tip about ways to gain power.</summary>
public sealed class PartnerBlock : MainBlock
{
    private const float RestingOpacity = 0.4f;

    /// <summary>The number of ways to gain power at the last check.</summary>
    private int _tipCount = -1;

    /// <summary>The day of the last check. The player can switch the tip off for the rest of a day.</summary>
    private int _day;
    private Image _health = null!;

    protected internal override void OnInit()
    {
        _health = Need<Image>("RoleImage/hp");
        BindButton(Need<Button>("Role"), () => UIManager.CreatePanel<PartnerFightPanel>(true, Need("Role/location").Position));
        BindButton(Need<Button>("PowerTipPanel/Button"), OpenPowerTips);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        InitFollowRole(role.Get<Companions>().OnFightPartnerVo);
        role.Get<Companions>().FighterChanged.Add(this, InitFollowRole);
        role.Get<Companions>().onViewAddFunc.Add(this, _ => InitFollowRole(role.Get<Companions>().OnFightPartnerVo));
        role.Get<Companions>().fightTimeFunc.Add(this, _ => ShowRest());
        OpenPowerTip();
    }

    protected override void OnFrame()
    {
        if (_tipCount != RedPointTiperManager.powerTipDic.Count || _day != DateTime.Now.DayOfYear)
            OpenPowerTip();
        if (Role?.Get<Companions>().mPartner is { mMaxHP: > 0 } partner)
            _health.FillAmount = (float)partner.mHp / partner.mMaxHP;
    }

    /// <summary>Shows the partner that fights beside the role; null for none.</summary>
    public void InitFollowRole(PartnerDataViewObjectItem? partner)
    {
        Need("Role").Active = Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject.Count > 0;
        Need("RoleImageHave").Active = Need("RoleImage/hp").Active = partner != null;
        Need("RoleImageNone").Active = partner == null;
        ShowRest();
    }

    /// <summary>Shows the tip while there is a way to gain power, unless the player has switched it off for today.</summary>
    public void OpenPowerTip()
    {
        (_tipCount, _day) = (RedPointTiperManager.powerTipDic.Count, DateTime.Now.DayOfYear);
        Need("PowerTipPanel").Active = _tipCount > 0 && !Config.GetPowerNoticeState(Role?.RoleName ?? "");
    }

    /// <summary>Shows the fighting partner. If none fights, shows that a partner is ready, or how long the next one still rests.</summary>
    private void ShowRest()
    {
        if (Role?.Get<Companions>() is not { } companions)
            return;
        bool isAlone = companions.OnFightPartnerVo is null;
        var next = companions.HasPartnerCanFight() ? null : companions.GetViewPartnerInfoByID(companions.GetMinCDPartnerID());
        Need("RoleStateImage").Active = isAlone && next is null;
        Need("RoleTimeDown").Active = isAlone && next is not null;
        if (next is not null)
            Need<Text>("RoleTimeDown").Content = Companions.ConvertToSecondsForPartner((int)next.cdRemainSeconds);
        ShowFace(companions.OnFightPartnerVo ?? next, isAlone ? RestingOpacity : 1);
    }

    private void ShowFace(PartnerDataViewObjectItem? partner, float opacity)
    {
        var face = Need<UISprite>("RoleImageMask/Image");
        face.Node.Active = partner is not null;
        if (partner is null)
            return;
        face.spriteName = partner.partnerID;
        face.Color = face.Color with { A = opacity };
    }

    private void OpenPowerTips()
    {
        if (RedPointTiperManager.powerTipDic.Count > 0)
            UIManager.CreatePanel<PowerTipPanel>();
        else
            OpenPowerTip();
    }
}
