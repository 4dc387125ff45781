/*
 * Runs the passive skill page: three meridian maps behind tabs, a detail part for either a skill
 * or an acupoint, and the level and point totals. Clicks on a map and on the tabs end in ShowSkill
 * or ShowAcupoint, which switch the map through ShowMeridian, swap the detail part and mark the
 * point. OnInit listens to the stones, while OnOpen listens to the role's values; these changes
 * lead through Repaint to Paint. The shared state is _type, which selects the map and is −1 while
 * none is shown.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Reddot;

namespace Orrin.Client.Features;

/// <summary>The map of a meridian, and the details of the selected skill or acupoint.</summary>
[Layout("SkillPanel/Root/passive")]
public sealed class MeridianPage : SubPanelLogic
{
    private const int MinSkillPointsToHighlight = 64;
    private const int LearnedSound = 128;

    /// <summary>
    /// Indexed by the number of the meridian, like s_tabs and _maps. The order must agree in all
    /// three, with an entry for each of Meridians.Types.
    /// </summary>
    private static readonly string[] s_maps = ["RenContainer", "DuContainer", "DaiContainer"];
    private static readonly string[] s_tabs = ["RenBtn", "DuBtn", "DaiBtn"];

    private readonly List<JingMaiContainer> _maps = [];
    private PassiveSkillPart _skill = null!;
    private AcupointPart _acupoint = null!;
    private int _type = -1;

    /// <summary>The selected acupoint; null while a skill is selected.</summary>
    public Meridian? Acupoint => _acupoint.IsOpened ? _acupoint.Acupoint : null;

    private static Meridians Meridians => ObjectManager.mRole!.Get<Meridians>();

    /// <summary>
    /// Only valid after ShowMeridian; with _type at −1 the index throws.
    /// </summary>
    private JingMaiContainer Map => _maps[_type];

    public void ShowSkill(PassiveSkill skill)
    {
        // Comes first, because Choose compares with the skills that the map's items receive when
        // it opens.
        ShowMeridian(skill.type);
        _acupoint.Hide();
        _skill.Show(skill);
        Map.Choose(skill);
    }

    /// <summary>
    /// The counterpart of ShowSkill. Hiding the skill part keeps a single detail part open, which
    /// Acupoint and Paint rely on.
    /// </summary>
    public void ShowAcupoint(Meridian acupoint)
    {
        ShowMeridian(acupoint.type);
        _skill.Hide();
        _acupoint.Show(acupoint);
        Map.Choose(acupoint);
    }

    protected override void OnInit()
    {
        for (int i = 0; i < Meridians.Types; i++)
        {
            // A copy for the lambda below. It would otherwise capture the loop variable itself,
            // and each tab would pass its value after the loop.
            int type = i;
            JingMaiContainer map = Node.FindChild(s_maps[i])!.GetOrAddComponent<JingMaiContainer>();
            map.Init();
            (map.SkillClicked, map.AcupointClicked) = (ShowSkill, ShowAcupoint);
            _maps.Add(map);
            BindButton(Node.FindChild(s_tabs[i])!.GetComponent<Button>(), () => ShowFirst(type));
        }
        _skill = Need("JingMaiDes").GetOrAddComponent<PassiveSkillPart>();
        _skill.Init();
        _acupoint = Need("AcupointPanel").GetOrAddComponent<AcupointPart>();
        _acupoint.Init();
        BindButton(Need<Button>("addBtn"), static () => UIManager.CreatePanel<SkillUsePanel>());
        BindButton(Need<Button>("SkillHelpBtn"),
            static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("SkillPassiveHelp")));
        BindButton(Need<Button>("helpBtn"), () => Need("HelpBg").Active = true);
        BindButton(Need<Button>("HelpBg/BtnClose"), () => Need("HelpBg").Active = false);
        BindText(Need<Text>("HelpBg/monsterDes"), "SkillPanel_SkillPointDes");
        // Falls back to meridian 0 while no map is shown.
        BindButton(Need<Button>("DetailedBtn"),
            () => UIManager.CreatePanel<MeridianPropPanel>(window => window.ShowMeridian(Math.Max(0, _type))));
        BindButton(Need<Button>("ResetActive"), ConfirmReset);
        BindButton(Need<Button>("soulAttrBtn"), static () =>
        {
            // Without a single soul the panel would be empty, so a tip appears instead.
            if (Instance.Get<MeridianDataView>()!.InitSoulMeridainDic().Count > 0)
                UIManager.CreatePanel<MerdianSoulPanel>();
            else
                ShowTipText("HaveNoSoulType");
        });
        // Added once at start-up and not in OnOpen, so these handlers can also run while the page
        // is closed.
        MeridianDataView stones = Instance.Get<MeridianDataView>()!;
        stones.meridianItemAdd.Add(this, OnStoneSet);
        stones.meridianItemChanged.Add(this, Repaint);
        stones.meridianItemRemove.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] args)
    {
        // Without a role there is nothing to read or listen to, and _type stays at −1.
        if (ObjectManager.mRole is not { } role)
            return;
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropMeridianLevel, ObjPropDefine.MeridianExp,
            ObjPropDefine.PropSkillPoint, ObjPropDefine.PropLevel])
            role.Changes(property).Add(this, Repaint);
        PassiveSkillRecordData learned = role.Get<Skills>().passiveSkillRecordData;
        learned.passivitySkillUnLock.Add(this, OnLearned);
        learned.Changed.Add(this, Repaint);
        role.Get<Purse>().moneyData.Changed.Add(this, Repaint);
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.PassiveSkillRedPointTipper)?.SetPanelAction(
            ShowDot);
        // Begins with the meridian that GetMaxMerdianPoint names.
        ShowFirst(role.Get<Skills>().passiveSkillRecordData.GetMaxMerdianPoint());
        // Called separately, because selecting a skill does not fill the level, progress and point
        // texts.
        ShowState();
    }

    protected override void OnHide()
    {
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.PassiveSkillRedPointTipper)?.SetPanelAction(null);
        Need("HelpBg").Active = false;
        _skill.Hide();
        _acupoint.Hide();
        _maps.ForEach(static map => map.Hide());
        // Makes the next ShowMeridian open its map again. With the old number it would return
        // early and leave the map hidden.
        _type = -1;
    }

    /// <summary>
    /// The first indices stand for the tabs, in the order of s_tabs; a higher one lights the dot on
    /// addBtn.
    /// </summary>
    private void ShowDot(int index, bool red) =>
        Node.FindChild(index < Meridians.Types ? $"{s_tabs[index]}/redPoint" : "addBtn/redPoint")!.Active = red;

    /// <summary>
    /// Selects the skill that GetCanUpgradePassiveSkill returns for the meridian. If it returns
    /// null, the map and selection stay as they are.
    /// </summary>
    private void ShowFirst(int type)
    {
        if (Meridians.GetCanUpgradePassiveSkill(type) is { } skill)
            ShowSkill(skill);
    }

    private void ShowMeridian(int type)
    {
        // Choosing another point on the same map must not reopen it, since opening shows the
        // strands at once and would cut off a running animation.
        if (_type == type)
            return;
        _type = type;
        for (int i = 0; i < Meridians.Types; i++)
        {
            Node.FindChild(s_tabs[i])!.GetComponent<Button>()!.IsChosen = i == type;
            if (i == type)
                _maps[i].Open(type);
            else
                _maps[i].Hide();
        }
    }

    private void OnLearned(PassiveSkillInfo skill)
    {
        if (IsOpened)
            SoundControl.PlayUIAudio(LearnedSound);
    }

    private void OnStoneSet(MeridianItem stone)
    {
        Repaint();
        // The event also comes for each stone when the role enters a scene, so the effect needs an
        // open page and an acupoint on the shown map. The comparison with _type also guards Map,
        // which would throw at −1.
        if (IsOpened && Meridians.GetAcupointInfo(stone.pos) is { } acupoint && acupoint.type == _type)
            Map.PlayStoneEffect(acupoint);
    }

    public override void Paint()
    {
        // A change can arrive before a map is chosen or after the page was hidden, when Map has no
        // valid index.
        if (_type < 0 || ObjectManager.mRole is null)
            return;
        // A strand that has just opened grows in the animation; those already lit keep their
        // light.
        Map.Redraw(immediately: false);
        ShowState();
        // Only the visible detail part is painted, and the selection stays as it was.
        if (_acupoint.IsOpened)
            _acupoint.Paint();
        else
            _skill.Paint();
    }

    private void ShowState()
    {
        Meridians meridians = Meridians;
        int level = meridians.Level;
        // Integer division picks one title for ten levels: level 37 uses SkillPanel_Level_3.
        Need<Text>("meridianLevelText").Content = $"{TextManager.GetUIString($"SkillPanel_Level_{level / 10}")}  ·  {level}";
        // The bar is full at the last level. It is also full when NeedExp is 0, which avoids a
        // division by zero. Otherwise 30 of 120 gives 0.25.
        Need<Slider>("progressSlider").Value = meridians.IsAtLastLevel || meridians.NeedExp == 0 ? 1
            : meridians.Exp / (float)meridians.NeedExp;
        Need<Text>("progress").Content = meridians.IsAtLastLevel
            ? TextManager.GetUIString("BianStoneMaxLevel") ?? ""
            : $"{meridians.Exp} / {meridians.NeedExp}";
        Need<Text>("SkillPoint").Content = ObjectManager.mRole!.Get<Skills>().SkillPoint.ToString(CultureInfo.InvariantCulture);
        BindTextFormat(Need<Text>("meridianTotalPower"), "MeridianTotalPower", meridians.Power());
        for (int i = 0; i < Meridians.Types; i++)
        {
            int points = ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.GetMeridianPoint(i);
            // The text depends on job and meridian: job 2 on meridian 1 looks up "2_1". A missing
            // row gives an empty text.
            string trend = TextManager.GetUIString(TemplateManager.GetTemplateData<MeridianTrendData>()
                ?.Find($"{ObjectManager.mRole!.job}_{i}")?.Des ?? "") ?? "";
            // From 64 points the number turns yellow; 63 is still plain.
            string spent = points >= MinSkillPointsToHighlight ? LabelTool.YellowString($"{points}") : $"{points}";
            Node.FindChild($"{s_tabs[i]}/Text")!.GetComponent<Text>()!.Content =
                $"{Meridians.GetMaiName(i)}  <size=14>{trend} {spent}</size>";
        }
    }

    /// <summary>
    /// The conditions are checked in the callback, so they use the bag and stones as they are when
    /// the player answers.
    /// </summary>
    private static void ConfirmReset()
    {
        string question = TextManager.GetSysString("sys_info_ps_reset_success1") ?? "";
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("SystemPrompt_UI00031"), question, PromptType.Style.CANCEL_OK, static _ =>
        {
            // The bag needs a free slot for each set stone: five stones with four free slots only
            // bring the tip. The item is checked after that, so the player is not sent to get it
            // while the bag is too full.
            if (Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount
                < Instance.Get<MeridianDataView>()!.meridianPosItemDic.Count)
                ShowTipText("BagFunn_CantReset");
            else if (ObjectManager.mRole?.Get<Purse>().HaveEnoughItem("Item2090004", 1, jumpTo: true) == true)
                Skills.OnLogicResetPassiveSkill();
        });
    }
}
