using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Reddot;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>The partner at the role's side, and what would add to its power.</summary>
public sealed class PartnerBlock : MainBlock
{
    /// <summary>How much is seen of the face of one who rests.</summary>
    private const float Resting = 0.4f;

    /// <summary>How many ways there were to grow stronger when the tip was last looked at.</summary>
    private int _ways = -1;

    /// <summary>The day on which that was: "no more today" ends with it.</summary>
    private int _day;
    private Image _health = null!;

    protected internal override void OnInit()
    {
        _health = Need<Image>("RoleImage/hp");
        BindButton(Need<Button>("Role"), () => UIManager.CreatePanel<PartnerFightPanel>(true, Need("Role/location").Position));
        BindButton(Need<Button>("PowerTipPanel/Button"), OpenWays);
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
        if (_ways != RedPointTiperManager.powerTipDic.Count || _day != DateTime.Now.DayOfYear)
            OpenPowerTip();
        if (Role?.Get<Companions>().mPartner is { mMaxHP: > 0 } partner)
            _health.FillAmount = (float)partner.mHp / partner.mMaxHP;
    }

    /// <summary>Shows who fights beside the role; null for nobody.</summary>
    public void InitFollowRole(PartnerDataViewObjectItem? partner)
    {
        Need("Role").Active = Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject.Count > 0;
        Need("RoleImageHave").Active = Need("RoleImage/hp").Active = partner != null;
        Need("RoleImageNone").Active = partner == null;
        ShowRest();
    }

    /// <summary>Shows the tip while there is a way to grow stronger, unless the player wants no more of it today.</summary>
    public void OpenPowerTip()
    {
        (_ways, _day) = (RedPointTiperManager.powerTipDic.Count, DateTime.Now.DayOfYear);
        Need("PowerTipPanel").Active = _ways > 0 && !Config.GetPowerNoticeState(Role?.RoleName ?? "");
    }

    /// <summary>While nobody fights beside the role: whether somebody could, or else how long the first one still rests.</summary>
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
        ShowFace(companions.OnFightPartnerVo ?? next, isAlone ? Resting : 1);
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

    private void OpenWays()
    {
        if (RedPointTiperManager.powerTipDic.Count > 0)
            UIManager.CreatePanel<PowerTipPanel>();
        else
            OpenPowerTip();
    }
}
