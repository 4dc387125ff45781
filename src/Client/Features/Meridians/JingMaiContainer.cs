/*
 * Shows one meridian as skill and acupoint nodes joined by a MeridianChannel. OnInit finds the
 * nodes and builds the channel's strands from their positions; OnOpen then sets the meridian and
 * calls Redraw, which reopens the items and hands their IsOpen to the strands that lead to them.
 * The items look up their own data by meridian and index, and a click travels from their Clicked
 * to SkillClicked or AcupointClicked. The strand numbers in Redraw depend on the order in which
 * OnInit adds them: the path first, then the branches.
 */
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Framework;

namespace Orrin.Client.Features;

/// <summary>The map of one meridian: its thirteen skills on a thread of light, and the six acupoints beside them.</summary>
[Layout("SkillPanel/Root/passive/Map/RenContainer")]
public sealed class JingMaiContainer : SubPanelLogic
{
    /// <summary>
    /// Thirteen points make twelve path strands, numbered 0 to 11, so the first branch has the
    /// number SkillCount - 1.
    /// </summary>
    private const int SkillCount = 13;
    private const int AcupointCount = 6;

    private readonly List<PassiveSkillItem> _skills = [];
    private readonly List<AcupointItem> _acupoints = [];
    private MeridianChannel _channel = null!;

    /// <summary>The number of the meridian; −1 until the map is first opened.</summary>
    private int _type = -1;

    [NotStored] public Action<PassiveSkill>? SkillClicked { get; set; }

    [NotStored] public Action<Meridian>? AcupointClicked { get; set; }

    /// <summary>
    /// Looked up again on each use with the current _type. It is null when there is no such tipper,
    /// so callers use a null-conditional call.
    /// </summary>
    private RPTTreeNode? Dots => RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.PassiveSkillRedPointTipper)
        ?.GetChild<MeridianRedPointTipper>(_type);

    /// <summary>
    /// Matches against the skill that each item holds now, so the map must have been opened for
    /// that skill's meridian first. The acupoints are cleared as well, because the two kinds share
    /// one selection.
    /// </summary>
    public void Choose(PassiveSkill skill)
    {
        _skills.ForEach(item => item.IsChosen = item.Skill == skill);
        _acupoints.ForEach(static item => item.IsChosen = false);
    }

    public void Choose(Meridian acupoint)
    {
        _skills.ForEach(static item => item.IsChosen = false);
        _acupoints.ForEach(item => item.IsChosen = item.Acupoint == acupoint);
    }

    /// <summary>Call it when a stone was set.</summary>
    public void PlayStoneEffect(Meridian acupoint) => EffectControl.PlayUIEffect("EUI_Meridians06", _acupoints[acupoint.index].Node);

    /// <param name="immediately">Shows the open parts of the channel at once, without an animation.</param>
    public void Redraw(bool immediately)
    {
        for (int i = 0; i < SkillCount; i++)
        {
            // Open comes before IsOpen is read, because the item works out IsOpen while it opens.
            _skills[i].Open(_type, i);
            // Skill i lies at the end of strand i - 1: when skill 4 is open, strand 3 glows. Skill
            // 0 begins the path and has no strand leading to it.
            if (i > 0)
                _channel.Open(i - 1, _skills[i].IsOpen, immediately);
        }
        for (int i = 0; i < AcupointCount; i++)
        {
            _acupoints[i].Open(_type, i);
            // The branches follow the twelve path strands, so acupoint 0 has strand 12 and
            // acupoint 5 has strand 17.
            _channel.Open(SkillCount - 1 + i, _acupoints[i].IsOpen, immediately);
        }
    }

    protected override void OnInit()
    {
        _channel = Need<MeridianChannel>("Channel");
        for (int i = 0; i < SkillCount; i++)
        {
            // The node names count from 01 with two digits: index 0 finds Meridian01 and index 12
            // finds Meridian13.
            _skills.Add(Node.FindChild($"Meridian{i + 1:00}")!.GetOrAddComponent<PassiveSkillItem>());
            _skills[i].Init();
            // The lambda reads SkillClicked at the time of the click, so the owner may set it
            // after Init.
            _skills[i].Clicked = skill => SkillClicked?.Invoke(skill);
        }
        for (int i = 0; i < AcupointCount; i++)
        {
            _acupoints.Add(Node.FindChild($"Acupoint{i + 1:00}")!.GetOrAddComponent<AcupointItem>());
            _acupoints[i].Init();
            _acupoints[i].Clicked = acupoint => AcupointClicked?.Invoke(acupoint);
        }
        // SetPath clears the strands, so it has to run before AddBranch. The positions are read
        // only here; a node that moves later leaves its thread behind.
        _channel.SetPath([.. _skills.Select(static skill => PositionOf(skill))]);

        // The skills 1, 3, 5, 7, 9 and 11 each lead to an acupoint.
        for (int i = 0; i < AcupointCount; i++)
            _channel.AddBranch(PositionOf(_skills[i * 2]), PositionOf(_acupoints[i]));
    }

    /// <param name="args">The number of the meridian.</param>
    protected override void OnOpen(params object?[] args)
    {
        // Set first, because both Redraw and Dots read it.
        _type = (int)args[0]!;
        // Strands that are open already appear fully lit, instead of growing each time the map is
        // opened.
        Redraw(immediately: true);
        Dots?.SetPanelAction((index, red) =>
        {
            // Lower indices do not belong to acupoints and are ignored. The rest are shifted, so
            // FirstAcupointIndex itself reaches acupoint 0.
            if (index >= MeridianRedPointTipper.FirstAcupointIndex)
                _acupoints[index - MeridianRedPointTipper.FirstAcupointIndex].RedPoint.Active = red;
        });
    }

    /// <summary>
    /// Takes the callback off the child for the same _type that OnOpen used, so a hidden map no
    /// longer changes its dots.
    /// </summary>
    protected override void OnHide() => Dots?.SetPanelAction(null);

    private static Vector2 PositionOf(SubPanelLogic point) => point.Node.Area!.AnchoredPosition;
}

/// <summary>A passive skill on the map of its meridian.</summary>
[Layout("SkillPanel/Root/passive/Map/RenContainer/Meridian01")]
public sealed class PassiveSkillItem : SubPanelLogic
{
    /// <summary>
    /// Null when the meridian has no skill at this index; the node is hidden then.
    /// </summary>
    [NotStored] public PassiveSkill? Skill { get; private set; }

    [NotStored] public Action<PassiveSkill>? Clicked { get; set; }

    public bool IsOpen { get; private set; }

    public bool IsChosen
    {
        set => Need<LightPoint>("active").IsChosen = value;
    }

    /// <summary>
    /// Bound once. The handler reads Skill at the time of the click, so it stays right when the
    /// item is opened for another skill.
    /// </summary>
    protected override void OnInit() => BindButton(Need<Button>("inactive"), () =>
    {
        if (Skill is not null)
            Clicked?.Invoke(Skill);
    }, ButtonAniType.none);

    /// <param name="args">The meridian, and the index on it.</param>
    protected override void OnOpen(params object?[] args)
    {
        Meridians meridians = ObjectManager.mRole!.Get<Meridians>();
        Skill = meridians.GetPassivitySkill((int)args[0]!, (int)args[1]!);
        Node.Active = Skill is not null;
        if (Skill is null)
            return;
        IsOpen = meridians.LevelOf(Skill.id) > 0;
        // A learned skill is bright, one at level 0 that can be upgraded now pulses, and the rest
        // stay dark.
        Need<LightPoint>("active").State = IsOpen ? LightPoint.PointState.Open
            : meridians.CanGradeUp(Skill) ? LightPoint.PointState.Ready : LightPoint.PointState.Closed;
        // A node without an icon is finished here, so steps that concern such nodes too must stand
        // above this line.
        if (Node.FindChild("skillIcon") is not { } icon)
            return;
        icon.GetComponent<UISprite>()!.spriteName = Skill.spriteName;
        // The icon of a skill that is not learned is drawn at 40% opacity.
        icon.GetComponent<UISprite>()!.Color = Color.White with { A = IsOpen ? 1 : 0.4f };
    }
}

/// <summary>An acupoint with its stone, on a map or in a list.</summary>
[Layout("SkillPanel/Root/passive/Map/RenContainer/Acupoint01")]
public sealed class AcupointItem : SubPanelLogic
{
    [NotStored] public Meridian? Acupoint { get; private set; }

    [NotStored] public Action<Meridian>? Clicked { get; set; }

    /// <summary>
    /// Whether the acupoint itself is open, with or without a stone. The light's Open state means
    /// something else: that a stone is set.
    /// </summary>
    public bool IsOpen { get; private set; }

    public Node RedPoint => Need("redPoint");

    public bool IsChosen
    {
        set => Need<LightPoint>("light").IsChosen = value;
    }

    protected override void OnInit() => BindButton(Need<Button>("acupoint"), () =>
    {
        if (Acupoint is not null)
            Clicked?.Invoke(Acupoint);
    }, ButtonAniType.none);

    /// <param name="args">The meridian, and the index on it.</param>
    protected override void OnOpen(params object?[] args)
    {
        Meridians meridians = ObjectManager.mRole!.Get<Meridians>();
        Acupoint = meridians.GetAcupointInfo((int)args[0]!, (int)args[1]!);
        Node.Active = Acupoint is not null;
        if (Acupoint is null)
            return;
        IsOpen = meridians.IsOpen(Acupoint);
        // Stones are keyed by the slot of their acupoint; an empty slot gives null.
        MeridianItem? stone = Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(Acupoint.pos);
        // The stone is tested first. An open acupoint without one gets Ready and pulses to show
        // that it can take a stone.
        Need<LightPoint>("light").State = stone is not null ? LightPoint.PointState.Open
            : IsOpen ? LightPoint.PointState.Ready
            : LightPoint.PointState.Closed;
        // Hidden without a stone, so the icon of an earlier stone does not stay visible.
        Need("GemIcon").Active = stone is not null;
        if (stone?.itemInfo is { } info)
            BindImage(Need<Image>("GemIcon"), ResourceDefine.IconItemPath + info.strPhoto);
        // A stone at level 3 shows "Lv.3" in the style of its quality. Level 0 or no stone clears
        // the text, which may still hold an earlier level.
        Need<Text>("bianLv").Content = stone is { totalLevel: > 0 } ? LabelTool.Quality($"Lv.{stone.totalLevel}", stone.color) : "";
    }
}
