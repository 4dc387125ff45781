/*
 * Runs the mount window by feeding three sub-pages (growth, skills, food) from the role's mount
 * data. OnInit creates the pages and then the tabs that switch between them, OnRole subscribes
 * Repaint to the data the window depends on, and Paint hands the active mount to the pages. The
 * food list takes the place of the 3D model, so OnClickUpgradeBtn switches both together.
 * ShowModel loads the model and its effects asynchronously, and _shownSkin records which request
 * is current. OnHide undoes this state so that the next opening loads the model again.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features;

/// <summary>The player's mount: its model, growth, food and skills.</summary>
public sealed class MountPanel : PanelLogic
{
    /// <summary>The second parameter that opens the window with the list of food.</summary>
    private const int WithFeed = 1;

    /// <summary>
    /// Effects attached to the model now shown. ClearEffects destroys them before another skin is
    /// loaded and when the window hides.
    /// </summary>
    private readonly List<Node> _effects = [];
    private List<Action> _tabs = [];
    private MountPropPage _growth = null!;
    private MountSkillPage _skills = null!;
    private MountFeedList _feed = null!;
    private ModelUIFactory.UIModelInfo? _model;
    /// <summary>
    /// The skin requested last, set before its model has loaded. Null means that the next Paint
    /// with a skin must load a model.
    /// </summary>
    private MountSkinClientTpl? _shownSkin;

    /// <summary>
    /// The values are indexes into _tabs, so they must match the order of the list given to BindTab
    /// in OnInit.
    /// </summary>
    public enum TabT
    {
        Prop = 0,
        Skill = 1,
    }

    /// <summary>Shows the list of food in place of the mount's model, or the model again.</summary>
    public void OnClickUpgradeBtn(bool real)
    {
        if (real)
            _feed.Open();
        else
            _feed.Hide();
        // The picture, its scenery and the wardrobe button share the area with the food list, so
        // they show exactly when it does not.
        foreach (string scene in (ReadOnlySpan<string>)["RawImage", "Meadow", "BtnSkin"])
            Need("Root/Center/Main").FindChild(scene)!.Active = !real;
        _growth.SetFeedButton(isFeeding: real);
    }

    protected override void OnInit()
    {
        _growth = Need("Root/Center/Info/Prop").GetOrAddComponent<MountPropPage>();
        _skills = Need("Root/Center/Info/Skill").GetOrAddComponent<MountSkillPage>();
        _feed = Need("Root/Center/Main/FeedsContainer").GetOrAddComponent<MountFeedList>();
        // The handler reads IsOpened at the press, so one button both opens and closes the food
        // list.
        _growth.FeedPressed = () => OnClickUpgradeBtn(!_feed.IsOpened);
        foreach (SubPanelLogic page in (ReadOnlySpan<SubPanelLogic>)[_growth, _skills, _feed])
            page.Init();
        // The pages must exist by now, because TabOf reads the node of its page.
        _tabs = BindTab([TabOf(Need<Button>("Tabs/Button_Prop"), _growth), TabOf(Need<Button>("Tabs/Button_Skill"), _skills)]);
        BindButton(Need<Button>("BtnClose"), HideSelf);
        BindButton(Need<Button>("Root/Center/Main/BtnSkin"), OpenWardrobe);
    }

    /// <param name="showParams">An unused number, then 1 for the list of food.</param>
    protected override void OnOpen(params object?[] showParams) => ShowTab(showParams);

    protected override void OnRefresh(params object?[] showParams)
    {
        // A refresh without parameters leaves the current tab and the food list as they are.
        if (showParams is not [])
            ShowTab(showParams);
    }

    protected override void OnRole(CRoleObject role)
    {
        var mounts = role.Get<Mounts>();
        Instance.Get<MountDataView>()!.Changed.Add(this, Repaint);
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
        mounts.SkinsChanged.Add(this, Repaint);
        mounts.rideFeedRecordData.Changed.Add(this, Repaint);
        role.Changes(ObjPropDefine.PropCurFeeding).Add(this, Repaint);
        role.Get<Skills>().passiveSkillRecordData.mountSkillUpgrade.Add(this, Repaint);
        role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_COPPER).Add(this, Repaint);
        // Sent after the subscriptions above, so that a change of the skins in answer to it
        // repaints the window. Paint below shows what is known until then.
        Mounts.OnLogicMountQuerySkinList(1);
        Paint();
    }

    protected override void OnHide()
    {
        OnClickUpgradeBtn(false);
        _skills.Hide();
        ClearEffects();
        // Clearing _shownSkin along with the model makes the skin differ at the next Paint, which
        // then loads it anew. It also makes AddEffect destroy an effect that finishes loading
        // after the window was hidden.
        ModelUIFactory.DestroryUIModel(_model, entire: true);
        (_model, _shownSkin) = (null, null);
        Need<RawImage>("Root/Center/Main/RawImage").Color = Color.Clear;
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private void ShowTab(object?[] showParams)
    {
        // The parameters (0, 1) match and open the growth tab with the food list. With (0, 0) or
        // no parameters the last selected tab opens and the food list is hidden.
        bool showsFeed = showParams is [_, WithFeed, ..];
        _tabs[showsFeed ? (int)TabT.Prop : UIManager.GetTabSelect(panelName)]();
        OnClickUpgradeBtn(showsFeed);
    }

    private ToggleTab TabOf(Button button, SubPanelLogic page) => new()
    {
        m_TabBtn = button,
        m_ActiveObj = button.Node.FindChild("Select"),
        m_TabPanel = page.Node,
        m_ToggleAction = () =>
        {
            // The food list belongs to the growth page, so going to the skills brings the model
            // back.
            if (page == _skills)
                OnClickUpgradeBtn(false);
            // Paint skips the skill page while it is inactive, so a page that has just been shown
            // needs painting.
            Repaint();
        },
    };

    public override void Paint()
    {
        // Without a role or an active mount the window keeps what it last showed.
        if (ObjectManager.mRole?.Get<Mounts>() is not { } mounts || Instance.Get<MountDataView>()!.GetActiveRemoteMount() is not { } mount)
            return;
        _growth.Paint(mounts, mount);
        if (_skills.Node.Active)
            _skills.Paint(mount);
        if (_feed.IsOpened)
            _feed.Paint(mounts);
        Need("Tabs/Button_Prop/redPoint").Active = mounts.CanFeed();
        Need("Tabs/Button_Skill/redPoint").Active = mounts.CanUpgradeMountSkill();
        Need("Root/Center/Main/BtnSkin/RedPoint").Active = mounts.CanHaveNewSkin() || mounts.CanHaveUnlockMount();
        // Data changes often repaint the window, and comparing the skins avoids loading the same
        // model again each time.
        if (mounts.GetNoActiveSkin() is { } skin && skin != _shownSkin)
            ShowModel(skin);
    }

    /// <summary>Shows the mount in a skin. The skin that was requested last stays, in whatever order the models load.</summary>
    private void ShowModel(MountSkinClientTpl skin)
    {
        _shownSkin = skin;
        ClearEffects();
        RawImage picture = Need<RawImage>("Root/Center/Main/RawImage");
        var model = new RoleModel { path = ResourceDefine.MountPrefabPath, modelId = skin.model, needAssemble = false };
        ModelUIFactory.CreateUIModel("RenderTextureModel_mountPanel", picture, picture.Node, model, lastInfo: _model, callback: info =>
        {
            _model = info;
            if (info.oModel.OrNull() is not { } modelNode)
                return;
            modelNode.LocalScale = new(skin.infoScale);
            modelNode.LocalEulerAngles = new(0, skin.rotate, 0);
            // Effects is a comma-separated list. Empty entries are dropped, so "a,,b" plays two
            // effects and an empty text plays none.
            foreach (string effect in skin.Effects.Split(',', StringSplitOptions.RemoveEmptyEntries))
                EffectControl.PlayPosEffect(effect, default, GameLayer.Layer_UIModel, node => AddEffect(node, skin), modelNode,
                    destroyTime: -1);
        });
    }

    /// <summary>
    /// Effects load on their own time. One that arrives after another skin was requested has no
    /// place in _effects and is destroyed at once.
    /// </summary>
    private void AddEffect(Node effect, MountSkinClientTpl skin)
    {
        if (skin == _shownSkin)
            _effects.Add(effect);
        else
            EffectControl.DestroyEffect(effect);
    }

    private void ClearEffects()
    {
        _effects.ForEach(EffectControl.DestroyEffect);
        _effects.Clear();
    }

    private void OpenWardrobe()
    {
        // The window stays open if the wardrobe could not be entered.
        if (FashionPanel.Enter(FashionType.FASHION_TYPE_MOUNT))
            HideSelf();
    }
}
