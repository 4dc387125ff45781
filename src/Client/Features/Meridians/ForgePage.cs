using Orrin.Client.Features.Character;
using Orrin.Client.Presentation;

namespace Orrin.Client.Features;

/// <summary>
/// Feeds stones out of the bag to the one in the acupoint: those that the player has chosen, or a few plain ones after the other until none
/// is left. A series goes on when the server has answered, and ends with the page.
/// </summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel/StoneDevour")]
public sealed class ForgePage : StonePage
{
    private const int Most = 5;
    private const double Pause = 0.9;
    private const int DevourSound = 127;

    private static readonly (string Toggle, int Quality)[] s_qualities = [("greenToggle", 1), ("blueToggle", 2), ("purpleToggle", 3)];

    private readonly List<string> _chosen = [];
    private int _quality = 1;
    private bool _isSeries;
    private double _next = double.MaxValue;

    public override string NothingOffered => "HaveNoForgeBianStone";

    public override float ListTop => 176;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>At its last level the stone takes no more.</summary>
    private bool IsFull => Part.Stone is { } stone && StoneWords.NeedExp(stone) is null;

    private IEnumerable<PackDataViewBaseItem> Chosen =>
        _chosen.Select(static id => Items.GetPackItemByUID(id)).OfType<PackDataViewBaseItem>();

    public override string WordsOf(PackDataViewBaseItem stone) => StoneWords.OfLevel(stone);

    public override void Begin() => Choose();

    public override void Stop()
    {
        (_isSeries, _next) = (false, double.MaxValue);
        _chosen.Clear();
    }

    public override bool Offers(PackDataViewBaseItem stone) => true;

    public override bool IsChosen(PackDataViewBaseItem stone) => _chosen.Contains(stone.uniqueId);

    public override void Press(PackDataViewBaseItem stone)
    {
        if (!_chosen.Remove(stone.uniqueId) && _chosen.Count < Most)
            _chosen.Add(stone.uniqueId);
    }

    public override void Paint()
    {
        _chosen.RemoveAll(static id => Items.GetPackItemByUID(id) is null);
        int gain = Chosen.Sum(static stone => stone.totalExp);
        Need<Text>("Gain").Content = _chosen.Count == 0 ? "" : $"{_chosen.Count} / {Most}   +{gain}";
        BindText(Need<Text>("OnekeyBtn/Text"), _isSeries ? "StopeForge" : "OneKeyForge");
        if (Part.Stone is { } stone && StoneWords.NeedExp(stone) is { } need)
            Need<Slider>("FeedShowSlider").Value = Math.Min(1, (stone.curExp + gain) / (float)need);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("NormalBtn"), Send, coolTime: 0.5f);
        BindButton(Need<Button>("OnekeyBtn"), () =>
        {
            if (_isSeries)
                EndSeries();
            else
                BeginSeries();
        });
        BindButton(Need<Button>("StoneHelpBtn"),
            static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("StoneForgeHelp")));
        foreach (var (toggle, quality) in s_qualities)
            BindToggle(Node.FindChild(toggle)!.GetComponent<Toggle>(), isOn =>
            {
                if (isOn)
                    ChooseUpTo(quality);
            });
    }

    /// <summary>The next stones of a series follow once the player has seen the last ones go.</summary>
    protected override void OnFrame()
    {
        if (World.Current.Clock.RealTime < _next)
            return;
        _next = double.MaxValue;
        Choose();
        if (_chosen.Count > 0 && !IsFull)
        {
            Feed();
            return;
        }
        EndSeries();
        Tell(IsFull ? "BianStoneFull" : "HaveNoForgeBianStone");
    }

    private void ChooseUpTo(int quality)
    {
        _quality = quality;
        _chosen.Clear();
        Choose();
        Part.RefreshChoice();
    }

    /// <summary>Adds plain stones, the least ones first, but never one with a soul.</summary>
    private void Choose()
    {
        _chosen.RemoveAll(static id => Items.GetPackItemByUID(id) is null);
        _chosen.AddRange(Items.GetBianStoneListByColorAndSuit(_quality, 0).Where(stone => !IsChosen(stone))
            .OrderBy(static stone => stone.itemInfo!.iColorLevel)
            .ThenBy(static stone => stone.level)
            .Take(Most - _chosen.Count)
            .Select(static stone => stone.uniqueId).ToArray());
    }

    private void BeginSeries()
    {
        if (_chosen.Count == 0)
            Choose();
        if (_chosen.Count == 0)
        {
            Tell("HaveNoForgeBianStone");
            return;
        }
        _isSeries = true;
        Send();
        Part.RefreshChoice();
    }

    private void EndSeries()
    {
        (_isSeries, _next) = (false, double.MaxValue);
        Part.RefreshChoice();
    }

    /// <summary>Asks first when a stone with a soul is among them.</summary>
    private void Send()
    {
        if (IsFull)
        {
            EndSeries();
            Tell("BianStoneFull");
        }
        else if (_chosen.Count == 0)
        {
            Tell("NoBianstoneToForge");
        }
        else if (!Chosen.Any(static stone => stone.BianStone?.ExtractionLib > 0))
        {
            Feed();
        }
        else
        {
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("HaveSpecialStone"), style: PromptType.Style.CANCEL_OK, funOk: _ =>
            {
                if (Part.IsOpened && _chosen.Count > 0)
                    Feed();
            }, funCancel: _ => EndSeries(), isNeeded: () => Part.IsOpened);
        }
    }

    private void Feed()
    {
        ObjectManager.mRole!.Get<Meridians>().Fed.Add(this, OnFed);
        Meridians.Feed(Acupoint.pos, [.. _chosen]);
        _chosen.Clear();
    }

    private void OnFed(Meridians meridians)
    {
        if (!Part.IsOpened)
            return;
        EffectControl.PlayUIEffect("EUI_Devour01", Part.Place);
        SoundControl.PlayUIAudio(DevourSound);
        if (_isSeries)
            _next = World.Current.Clock.RealTime + Pause;
    }
}
