/*
 * Keeps the role's part of the main window in step with the role's properties. OnInit binds the
 * buttons and prepares the red warning; OnReady then ties each property to a handler, which reads
 * the current value from the role again instead of receiving it. Two properties that form one
 * ratio, such as health and its maximum, share a handler, as either can change the result. The
 * warning node's Active flag is shared state: the health handler sets it, OnFrame pulses only
 * while it is set, and OnLeave clears it.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>Shows the player's role: portrait, name, level, health, experience and power.</summary>
public sealed class RoleBlock : MainBlock
{
    /// <summary>
    /// How long the guard bar takes to glide to a new value.
    /// </summary>
    private const double GuardTweenSeconds = 0.5;

    /// <summary>The flags for limited gifts that the player can still buy.</summary>
    private const long LimitedGifts = 0x78;

    /// <summary>The strength and speed at which the red edges of the screen pulse.</summary>
    private const float PulseStrength = 0.25f;
    /// <summary>
    /// At 0.5, one full pulse takes two seconds.
    /// </summary>
    private const double PulsesPerSecond = 0.5;

    /// <summary>
    /// Set in OnInit, which therefore has to run before OnFrame, OnLeave or any change of health.
    /// </summary>
    private OpacityGroup _warning = null!;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("VIPTitle"), static () => PayShoppingPanel.Show(ShopPanelTab.VIP), coolTime: 0.5f, soundIndex: 119);
        BindButton(Need<Button>("worldLevelExp"), static () => UIManager.CreatePanel<WorldLevelTipPanel>());
        _warning = Need("EUI_LastBlood").GetOrAddComponent<OpacityGroup>();
        // The red edges are only a picture and must not take touches meant for the buttons.
        _warning.Touchable = false;
    }

    protected internal override void OnReady(CRoleObject role)
    {
        Observe(role, ObjPropDefine.PropHP, OnHpChanged);
        Observe(role, ObjPropDefine.PropMaxHP, OnHpChanged);
        Observe(role, ObjPropDefine.PropGaintVal, OnGaintValChanged);
        Observe(role, ObjPropDefine.PropMaxGaintVal, OnGaintValChanged);
        // Escaped, so that characters of markup in a name are shown as they are.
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
        // The first potion is set silently. Only later changes of the VIP level pass true, so
        // entering a scene announces nothing.
        ShowPotion(isUpgrade: false);
        role.Changes(ObjPropDefine.PropVipLevel).Add(this, _ => ShowPotion(isUpgrade: true));
    }

    protected internal override void OnLeave() => _warning.Node.Active = false;

    protected override void OnFrame()
    {
        // The cosine runs from 1 to -1, so opacity swings between 1 and 0.5: 1 at 0 s, 0.75 at 0.5
        // s, 0.5 at 1 s. Real time keeps the pulse independent of the frame rate.
        if (_warning.Node.Active)
            _warning.Opacity = 1 - PulseStrength + PulseStrength * (float)Math.Cos(World.Clock.RealTime * PulsesPerSecond * Math.Tau);
    }

    /// <summary>Shows or hides the bonus on experience for players below the highest levels of the server.</summary>
    public void ShowWorldLevelBuff()
    {
        if (Role is not { } role || role.Get<WorldLevel>() is not { } world)
            return;
        // All four conditions must hold. The rate is looked up by the difference in levels, so
        // world level 60 and role level 55 ask for 5; no entry, or a rate of 0, hides the bonus.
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
        bool isShopOpen = role.Get<Purse>().OpenCharge;
        // While the shop is closed, neither node is shown, whatever the level.
        Need("VIPTitle").Active = isShopOpen && level > 0;
        Need("NotVIPDisplay").Active = isShopOpen && level == 0;
        Need<UISprite>("CurrentVipLevel").spriteName = UtilTools.GetVipIconName(level);
    }

    /// <summary>
    /// Casting before dividing keeps the fraction: 3000 of 22,600 gives 0.13, where whole numbers
    /// would give 0. A total of 0 or less yields an empty bar, and a value above the total a full
    /// one.
    /// </summary>
    private static float ShareOf(long value, long total) => total > 0 ? Math.Clamp((float)value / total, 0, 1) : 0;

    private void OnHpChanged()
    {
        if (Role is not { } role)
            return;
        long hp = role.LongOf(ObjPropDefine.PropHP), maxHp = role.LongOf(ObjPropDefine.PropMaxHP);
        Need<Image>("HpSlider").FillAmount = ShareOf(hp, maxHp);
        // Stays empty until a maximum is known, rather than showing "0 / 0".
        Need<Text>("HpText").Content = maxHp > 0 ? $"{hp:N0} / {maxHp:N0}" : "";
        // The limit is a share of the maximum and counts as low itself: with HpWarning at 0.2 and
        // a maximum of 22,600, the edges show from 4,520 down to 1. At 0 they vanish.
        ShowHpWarningEffect(hp, maxHp);
    }

    /// <summary>Shows red edges on the screen while the role has little health.</summary>
    private void ShowHpWarningEffect(long hp, long maxHp) =>
        _warning.Node.Active = hp > 0 && hp <= maxHp * GameConfigManager.GetFloatVal("HpWarning");

    private void OnGaintValChanged()
    {
        if (Role is not { } role)
            return;
        int guard = role.IntOf(ObjPropDefine.PropGaintVal, 0);
        var bar = Need<Image>("gainSlider");
        // Ends a tween that is still running, so that two don't pull the bar to different values.
        Tween.Stop(bar);
        bar.TweenFill(ShareOf(guard, role.IntOf(ObjPropDefine.PropMaxGaintVal, 0)), GuardTweenSeconds);
        // Switches at once, while the bar is still gliding.
        Need("gainSlider/Bg").Active = guard < 1;
    }

    private void OnLevelChanged()
    {
        // A role without the property counts as level 1; with no role the text is empty.
        Need<Text>("roleLevel").Content = $"{Role?.IntOf(ObjPropDefine.PropLevel, 1)}";
        // The bonus depends on the role's level too, so it is checked again here.
        ShowWorldLevelBuff();
    }

    private void OnPlayerExpChanged()
    {
        if (Role is not { } role)
            return;
        float share = ShareOf(role.LongOf(ObjPropDefine.PropPlayerExp), role.LongOf(ObjPropDefine.PropPlayerUpgradeExp));
        Need<Slider>("ExpSlider").Value = share;
        // The cast cuts off decimals, so 999 of 1000 reads 99% and not 100%.
        Need<Text>("ExpNum").Content = $"{(int)(share * 100)}%";
    }

    private void NationChangedCallBack()
    {
        // Without a role the nation is 0, which hides both emblems.
        int nation = Role?.IntOf(ObjPropDefine.PropNation, 0) ?? 0;
        Need("nation01").Active = nation == 1;
        Need("nation02").Active = nation == 2;
    }

    private void ShowHeadPic()
    {
        // If no sprite is found for this job and sex, the previous portrait stays.
        if (Role is { } role && UtilTools.GetSpriteName(role.job, role.sex) is { Length: > 0 } head)
            Need<UISprite>("hero01").spriteName = head;
    }

    private void PlayerGlobalFlagCallBack()
    {
        // Acts only when all four bits of the mask are clear; a single one left, such as 0x08, is
        // enough to skip it. Without a role the comparison is with null and therefore false.
        if ((Role?.LongOf(ObjPropDefine.PropPlayerGlobalFlag) & LimitedGifts) == 0)
            PlayerMainPanel.Get<GiftButtons>()?.SetLimitGiftBtnState(0);
    }

    /// <summary>Shows the potion for the player's VIP level. A better one is announced like a new function.</summary>
    private void ShowPotion(bool isUpgrade)
    {
        var potion = Need<UISprite>("skill06/Skill6");
        // Leaving when the sprite is unchanged means that a new VIP level with the same potion
        // isn't announced.
        if (Role is not { } role || UtilTools.GetHpSpriteByVipLevel(role.IntOf(ObjPropDefine.PropVipLevel, 0)) is not { Length: > 0 } sprite
            || potion.spriteName == sprite)
            return;
        potion.spriteName = sprite;
        if (!isUpgrade)
            return;
        role.Get<Functions>().Announce(new()
        {
            funcType = FuncActivityPanel.FuncActivityPanelType.HPSkill,
            sp = sprite,
            spName = TextManager.GetUIString(sprite),
            targetObj = potion.Node,
        });
    }
}
