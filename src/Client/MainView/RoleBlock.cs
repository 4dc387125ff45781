using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>Shows the player's role: portrait, name, level, health, experience and battle power.</summary>
public sealed class RoleBlock : MainBlock
{
    private const double GainSeconds = 0.5;

    /// <summary>The flags for gifts that are still on sale.</summary>
    private const long LimitedGifts = 0x78;

    /// <summary>How much the red edges of the screen pulse, and how fast.</summary>
    private const float Breath = 0.25f;
    private const double BreathsPerSecond = 0.5;

    private OpacityGroup _warning = null!;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("VIPTitle"), static () => PayShoppingPanel.Show(ShopPanelTab.VIP), coolTime: 0.5f, soundIndex: 119);
        BindButton(Need<Button>("worldLevelExp"), static () => UIManager.CreatePanel<WorldLevelTipPanel>());
        _warning = Need("EUI_LastBlood").GetOrAddComponent<OpacityGroup>();
        _warning.Touchable = false;
    }

    protected internal override void OnReady(CRoleObject role)
    {
        Observe(role, ObjPropDefine.PropHP, OnHpChanged);
        Observe(role, ObjPropDefine.PropMaxHP, OnHpChanged);
        Observe(role, ObjPropDefine.PropGaintVal, OnGaintValChanged);
        Observe(role, ObjPropDefine.PropMaxGaintVal, OnGaintValChanged);
        Observe(role, ObjPropDefine.PropName, () => Need<Text>("roleName").Content = Text.Escape(role.Name));
        Observe(role, ObjPropDefine.PropLevel, OnLevelChanged);
        Observe(role, ObjPropDefine.PropBattleAbility,
            () => Need<Text>("powerText").Content = $"{role.IntOf(ObjPropDefine.PropBattleAbility, 0):N0}");
        Observe(role, ObjPropDefine.PropPlayerExp, OnPlayerExpChanged);
        Observe(role, ObjPropDefine.PropPlayerUpgradeExp, OnPlayerExpChanged);
        Observe(role, ObjPropDefine.PropNation, NationChangedCallBack);
        Observe(role, ObjPropDefine.PropResource, ShowHeadPic);
        Observe(role, ObjPropDefine.PropVipLevel, ShowVipLevel);
        Observe(role, ObjPropDefine.PropPlayerGlobalFlag, PlayerGlobalFlagCallBack);
        role.Get<WorldLevel>().Changed.Add(this, _ => ShowWorldLevelBuff());
        ShowPotion(isNews: false);
        role.Changes(ObjPropDefine.PropVipLevel).Add(this, _ => ShowPotion(isNews: true));
    }

    protected internal override void OnLeave() => _warning.Node.Active = false;

    protected override void OnFrame()
    {
        if (_warning.Node.Active)
            _warning.Opacity = 1 - Breath + Breath * (float)Math.Cos(World.Clock.RealTime * BreathsPerSecond * Math.Tau);
    }

    /// <summary>Shows or hides the bonus on experience for players below the highest levels of the server.</summary>
    public void ShowWorldLevelBuff()
    {
        if (Role is not { } role || role.Get<WorldLevel>() is not { } world)
            return;
        Need("worldLevelExp").Active = world.worldLevel > 0
            && role.mLevel >= GameConfigManager.GetIntVal("WorldLevelOpen")
            && world.WorldLevelAddExp < world.WorldLevelTotalExp
            && TemplateManager.GetTemplateData<WorldLevelExpRateData>()?.GetRateData(world.worldLevel - role.mLevel)
                is { AddExpRate: not 0 };
    }

    /// <summary>Shows the badge that belongs to the role's VIP level.</summary>
    public void ShowVipLevel()
    {
        if (Role is not { } role)
            return;
        int level = role.IntOf(ObjPropDefine.PropVipLevel, 0);
        bool sells = role.Get<Purse>().OpenCharge;
        Need("VIPTitle").Active = sells && level > 0;
        Need("NotVIPDisplay").Active = sells && level == 0;
        Need<UISprite>("CurrentVipLevel").spriteName = UtilTools.GetVipIconName(level);
    }

    private static float PartOf(long part, long whole) => whole > 0 ? Math.Clamp((float)part / whole, 0, 1) : 0;

    private void OnHpChanged()
    {
        if (Role is not { } role)
            return;
        long hp = role.LongOf(ObjPropDefine.PropHP), most = role.LongOf(ObjPropDefine.PropMaxHP);
        Need<Image>("HpSlider").FillAmount = PartOf(hp, most);
        Need<Text>("HpText").Content = most > 0 ? $"{hp:N0} / {most:N0}" : "";
        ShowHpWarningEffect(hp, most);
    }

    /// <summary>Lets the edges of the screen turn red while the role has little health left.</summary>
    private void ShowHpWarningEffect(long hp, long most) =>
        _warning.Node.Active = hp > 0 && hp <= most * GameConfigManager.GetFloatVal("HpWarning");

    private void OnGaintValChanged()
    {
        if (Role is not { } role)
            return;
        int gain = role.IntOf(ObjPropDefine.PropGaintVal, 0);
        var bar = Need<Image>("gainSlider");
        Tween.Stop(bar);
        bar.TweenFill(PartOf(gain, role.IntOf(ObjPropDefine.PropMaxGaintVal, 0)), GainSeconds);
        Need("gainSlider/Bg").Active = gain < 1;
    }

    private void OnLevelChanged()
    {
        Need<Text>("roleLevel").Content = $"{Role?.IntOf(ObjPropDefine.PropLevel, 1)}";
        ShowWorldLevelBuff();
    }

    private void OnPlayerExpChanged()
    {
        if (Role is not { } role)
            return;
        float part = PartOf(role.LongOf(ObjPropDefine.PropPlayerExp), role.LongOf(ObjPropDefine.PropPlayerUpgradeExp));
        Need<Slider>("ExpSlider").Value = part;
        Need<Text>("ExpNum").Content = $"{(int)(part * 100)}%";
    }

    private void NationChangedCallBack()
    {
        int nation = Role?.IntOf(ObjPropDefine.PropNation, 0) ?? 0;
        Need("nation01").Active = nation == 1;
        Need("nation02").Active = nation == 2;
    }

    private void ShowHeadPic()
    {
        if (Role is { } role && UtilTools.GetSpriteName(role.job, role.sex) is { Length: > 0 } head)
            Need<UISprite>("hero01").spriteName = head;
    }

    private void PlayerGlobalFlagCallBack()
    {
        if ((Role?.LongOf(ObjPropDefine.PropPlayerGlobalFlag) & LimitedGifts) == 0)
            PlayerMainPanel.Get<GiftButtons>()?.SetLimitGiftBtnState(0);
    }

    /// <summary>Shows the potion for the player's VIP level. A better one is announced like a new function.</summary>
    private void ShowPotion(bool isNews)
    {
        var potion = Need<UISprite>("skill06/Skill6");
        if (Role is not { } role || UtilTools.GetHpSpriteByVipLevel(role.IntOf(ObjPropDefine.PropVipLevel, 0)) is not { Length: > 0 } better
            || potion.spriteName == better)
            return;
        potion.spriteName = better;
        if (!isNews)
            return;
        role.Get<Functions>().FuncOpenQueue.Enqueue(new()
        {
            funcType = FuncActivityPanel.FuncActivityPanelType.HPSkill,
            sp = better,
            spName = TextManager.GetUIString(better),
            targetObj = potion.Node,
        });
        if (UIManager.GetPanelScript<FuncActivityPanel>() == null && !SequenceControl.isTotlePlaying)
            UIManager.CreatePanel<FuncActivityPanel>();
    }
}
