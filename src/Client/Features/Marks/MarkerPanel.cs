/*
 * Runs the window of the player's mark: the list of skins, the model of the chosen one, the stars
 * and their bonuses. OnRole loads the state of a role, adds the listeners and paints everything
 * once; afterwards the callbacks repaint only what has changed. _chosen is the skin selected in
 * the window, while WornSkin is read from the role, and the two together decide which button is
 * offered. Answers from the server go on to MarkRefinePage. The red dots are bound at the end of
 * OnRole and released in OnClose.
 */
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The window of the player's mark: its skins, story, stars and skill. Refining has a page of its own.</summary>
public sealed class MarkerPanel : PanelLogic
{
    private const string Stage = "RenderTextureModel_Mark";
    private const string UnlockEffect = "EUI_Unlock007";

    /// <summary>In metres. Longer marks, such as the dragon, are scaled down to fit into the picture.</summary>
    private const float MaxLength = 2;

    /// <summary>
    /// The skins already known to be owned. A skin that can still be added to the set is new and
    /// gets its effect.
    /// </summary>
    private readonly HashSet<string> _owned = [];
    private MarkRefinePage _refining = null!;
    private NodeCopies _icons = null!;
    private NodeCopies _stars = null!;
    private NodeCopies _bonuses = null!;
    private List<Action> _tabs = [];
    private ModelUIFactory.UIModelInfo? _model;
    private TplMarkApperance? _chosen;

    /// <summary>The skin whose model is shown or still loading.</summary>
    private string _requestedSkin = "";
    /// <summary>
    /// The number of stars painted last; 0 means that none were painted for this role, so the next
    /// paint plays no effect.
    /// </summary>
    private int _starCount;

    private static Mark? Mark => Marks.OwnMark;

    private static List<TplMarkApperance> Skins =>
        Mark is { } mark ? TemplateManager.GetTemplateData<MarkApperanceData>()?.GetMarkApperanceList(mark.id) ?? [] : [];

    private static RPTTreeNode? Dots => RedPointTiperManager.GetRedPointTipper(Kind.MarkRedPointTipper);

    private static string WornSkin => ObjectManager.mRole?.markSkinID ?? "";

    protected override void OnInit()
    {
        _icons = new(Need("iconbg"), Need("TabContainer"));
        _stars = new(Need("starPrefab"), Need("activeStarContainer"));
        _bonuses = new(Need("attrPrefab"), Need("attrContainer"));
        _refining = Need("ConcisePanel").GetOrAddComponent<MarkRefinePage>();
        // Initialised before the tabs are bound, because the action of the first tab opens this
        // page.
        _refining.Init();
        _tabs = BindTab(
        [
            new()
            {
                m_TabBtn = Need<Button>("Tab01"),
                m_ActiveObj = Need("Tab01/Tab01Selected"),
                m_TabPanel = _refining.Node,
                m_ToggleAction = () => _refining.Open()
            },
            new() { m_TabBtn = Need<Button>("Tab03"), m_ActiveObj = Need("Tab03/Tab01Selected"), m_TabPanel = Need("MarkSkillNode") },
        ]);
        BindButton(Need<Button>("closeBtn"), HideSelf);
        BindButton(Need<Button>("MarkInfoBtn"), () => Need("MarkBg").Active = true);
        BindButton(Need<Button>("MarkBg"), () => Need("MarkBg").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("addBtn"), ShowBonuses);
        BindButton(Need<Button>("MarkAttr"), () => Need("MarkAttr").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("Unlockbtn"), Unlock);
        BindButton(Need<Button>("ChangeBtn"), Wear, coolTime: 0.5f);
    }

    protected override void OnRole(CRoleObject role)
    {
        // The pattern also takes the first skin for use below. Without a mark or skins there is
        // nothing to show, and the window closes.
        if (Mark is not { } mark || Skins is not [var first, ..] skins)
        {
            HideSelf();
            return;
        }
        var marks = role.Get<Marks>();
        _owned.Clear();
        _owned.UnionWith(skins.Select(static skin => skin.SkinID).Where(marks.Owns));
        _refining.Stop();
        // Must be reset before MarkConciseCallBack is called below, or the stars of a new role
        // could look like a gain.
        _starCount = 0;
        Instance.Get<MarkDataView>()!.markModifyCallBack.Add(this, MarkConciseCallBack);
        marks.markConciseCallBack.Add(this, MarkServerCallBack);
        marks.markAppearanceRecordData.AddMarkAppearanceCallBack.Add(this, MarkApperanceCallBack);
        role.Changes(ObjPropDefine.MarkerSkinID).Add(this, _ => PaintSkins());

        BindText(Need<Text>("SkinName"), mark.markName);
        BindText(Need<Text>("markStory"), mark.Story);
        Need<UISprite>("MarkName").spriteName = mark.id;
        Need<UISprite>("MarkSkillIcon").spriteName = mark.skillIcon;
        BindText(Need<Text>("MarkSkillNode/SkillName"), mark.skillName);
        BindText(Need<Text>("MarkSkillNode/SkillDes"), mark.skillDes);
        MarkConciseCallBack(mark);
        _tabs[0]();
        // Starts with the worn skin, or with the first one if the worn skin isn't in the list.
        ShowMarkBaseInfo(skins.Find(static skin => skin.SkinID == WornSkin) ?? first);
        // Comes after the icons have been painted, because the actions look for their nodes.
        BindDots();
    }

    protected override void OnClose(bool forceClose)
    {
        // The dots are reached through their manager and not through this window, so their actions
        // are removed here. Otherwise they would go on changing the nodes of a closed window.
        Dots?.SetPanelAction(null);
        Dots?.GetChild<MarkGrowRedPointTipper>(0)?.SetMinePanelAction(null);
        Dots?.GetChild<MarkApperanceRedPointTipper>(1)?.SetPanelAction(null);
        _refining.Close();
        ModelUIFactory.DestroyAndClear(ref _model);
    }

    private void MarkConciseCallBack(Mark mark)
    {
        // The event is raised for any mark that was read, and only the player's own is shown here.
        if (mark != Mark)
            return;
        int stars = mark.isHave ? mark.level : 0;
        _stars.Show(Enumerable.Range(0, stars).ToArray(), static (_, _) => { });
        // Going from 2 to 3 stars plays the effect on the star with index 2. The first paint is
        // left out, since _starCount is still 0.
        if (stars > _starCount && _starCount > 0)
            EffectControl.PlayUIEffect(UnlockEffect, _stars.All[stars - 1]);
        _starCount = stars;
        // A hidden page isn't painted here; it paints itself when it opens.
        if (_refining.Node.Active)
            _refining.Paint();
    }

    private void MarkServerCallBack(MessageValues message) => _refining.OnAnswer(message);

    /// <summary>Plays an effect for each new skin, even if the player has selected another one by now.</summary>
    private void MarkApperanceCallBack(MarkAppearanceRecordData record)
    {
        foreach (TplMarkApperance skin in Skins)
        {
            // Passes only skins that are in the record and not yet in the set. Add also marks them
            // as known, so a later call doesn't announce them again.
            if (record.GetValue(skin.SkinID).skinID != skin.SkinID || !_owned.Add(skin.SkinID))
                continue;
            // The icons are shown in the order of Skins, so the same index finds the icon. It may
            // be missing if the list hasn't been painted.
            if (_icons.All.ElementAtOrDefault(Skins.IndexOf(skin)).OrNull() is { } icon)
                EffectControl.PlayUIEffect(UnlockEffect, icon);
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("MarkUnLockSuccess"), TextManager.GetUIString(skin.SkinID)), true);
        }
        PaintSkins();
    }

    private void ShowMarkBaseInfo(TplMarkApperance skin)
    {
        // Set before PaintSkins, which takes the selection and the buttons from it.
        _chosen = skin;
        BindText(Need<Text>("Title/SkinName"), skin.SkinID);
        Need<UISprite>("MarkLevelBg").spriteName = skin.MarkSkinLevel;
        PaintSkins();
        ShowModel(skin);
    }

    private void PaintSkins()
    {
        // The skill icon is grey while no skin is worn.
        Need<UISprite>("MarkSkillIcon").setSpriteGrey(WornSkin.Length == 0);
        _icons.Show(Skins, (icon, skin) =>
        {
            bool isOwned = _owned.Contains(skin.SkinID);
            BindImage(icon.FindChild("Picture")!.GetComponent<Image>(), ResourceDefine.IconItemPath + skin.SkinID);
            icon.FindChild("Veil")!.Active = icon.FindChild("lockObj")!.Active = !isOwned;
            icon.FindChild("curUse")!.Active = skin.SkinID == WornSkin;
            icon.FindChild("selectImage")!.Active = skin == _chosen;
            BindButton(icon.FindChild("iconPrefab")!.GetComponent<Button>(), () => ShowMarkBaseInfo(skin), ButtonAniType.none);
        });
        // Exactly one of the three nodes is active: unlock for a skin that isn't owned, change for
        // one that is owned but not worn, or the notice that it is worn. If owns is true, _chosen
        // isn't null, which the lines below rely on.
        bool owns = _chosen is { } chosen && _owned.Contains(chosen.SkinID);
        Need("Unlockbtn").Active = !owns;
        Need("ChangeBtn").Active = owns && _chosen!.SkinID != WornSkin;
        Need("Worn").Active = owns && _chosen!.SkinID == WornSkin;
    }

    /// <summary>Several models may be loading at once: the stage keeps the one that was requested last.</summary>
    private void ShowModel(TplMarkApperance skin)
    {
        // Choosing the same skin again would only load the same model once more.
        if (skin.SkinID == _requestedSkin)
            return;
        _requestedSkin = skin.SkinID;
        RawImage picture = Need<RawImage>("markModel");
        var look = new RoleModel { modelId = skin.SkinID, path = ResourceDefine.MarkResPath, needAssemble = false };
        ModelUIFactory.CreateUIModel(Stage, picture, picture.Node, look, lastInfo: _model, callback: info =>
        {
            // Kept even if no model came with it, so that the next request and OnClose can pass it
            // back.
            _model = info;
            if (info.oModel.OrNull() is not { } model)
                return;
            // Extents are half sizes, so they are doubled. A length of 4 gives a factor of 2 / 4 =
            // 0.5, and lengths up to 2 give 1, so short marks aren't enlarged. A model without
            // bounds counts as length 0.
            float length = CGameObject.Measure(model) is { } bounds ? bounds.Extents.Z * 2 : 0;
            model.LocalScale = new((Mark?.Scale ?? 1) * MaxLength / Math.Max(length, MaxLength));
            ModelLoader.PlayMarkEffects(skin, model, static effect => effect.SetLayerRecursively(GameLayer.Layer_UIModel));
        });
    }

    private void ShowBonuses()
    {
        if (Mark is not { } mark)
            return;
        int stars = TemplateManager.GetTemplateData<MarkPropGrowData>()!.getMaxLevel(mark.id);
        // The stars count from 1 up to and including the highest level, so the number can go
        // straight into the name of the text.
        _bonuses.Show(Enumerable.Range(1, stars).ToArray(), (node, star) =>
        {
            string amount = Marks.BonusOf(mark.id, star) is { } bonus
                ? $"{TextManager.GetUIString(bonus.ValueName)} +{bonus.ValueNum}"
                : "";
            // Without the mark no star counts as reached, whatever its level says.
            bool isReached = mark.isHave && star <= mark.level;
            node.GetOrAddComponent<MarkAttr>().Show(TextManager.GetUIString($"MarkPanel_MarkLevel_{star}"),
                isReached ? LabelTool.BattleGreen(amount) : amount);
        });
        Need("MarkAttr").Active = true;
    }

    private void Unlock()
    {
        if (_chosen is not { } skin)
            return;
        if (skin.NeedMarkLv == 1)
            ShowTipText("MarkerPanel_LevelTooLow");
        else
            UIManager.CreatePanel<MarkUnlockPanel>(window => window.ShowSkin(skin));
    }

    private void Wear()
    {
        if (_chosen is { } skin)
            Marks.WearSkin(skin);
    }

    private void BindDots()
    {
        Dots?.SetPanelAction((index, red) =>
        {
            // Index 0 is the node for refining and stars. The skins report under index 1, which is
            // ignored here, since their dots sit on the icons.
            if (index == 0)
                Need("Tab01/redPoint").Active = red;
        });
        Dots?.GetChild<MarkGrowRedPointTipper>(0)?.SetMinePanelAction(red =>
        {
            // One state serves all three buttons: the node judges either a refining or a star, and
            // MarkRefinePage shows only the buttons that fit.
            foreach (string button in (string[])["OnceConciseBtn", "TenConciseBtn", "BreakBtn"])
                Node.FindChild(button)!.Find("redPoint")!.Active = red;
        });
        Dots?.GetChild<MarkApperanceRedPointTipper>(1)?.SetPanelAction((index, red) =>
        {
            // The index was given by MarkApperanceRedPointTipper in the order of the skin list,
            // which is also the order of the icons. An index without an icon is passed over.
            if (_icons.All.ElementAtOrDefault(index).OrNull() is { } icon)
                icon.Find("redPoint")!.Active = red;
        });
    }
}
