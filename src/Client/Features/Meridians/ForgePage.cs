/*
 * Keeps the unique ids of up to five selected stones and sends them as one batch, after a prompt
 * if one has a soul. In a series, the server's answer sets the time of the next batch; OnFrame
 * waits for it, fills the selection again and feeds once more. The series ends when the stone is
 * full, no stones are left, the player stops it or declines the prompt, or the page is left.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Presentation;

namespace Orrin.Client.Features;

/// <summary>
/// Feeds stones from the bag to the one in the acupoint: the selected ones, or a series of small batches that begins with them. Each
/// further batch follows the server's answer, and is filled up with plain stones up to a chosen quality. Leaving the page ends the series.
/// </summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel/StoneDevour")]
public sealed class ForgePage : StonePage
{
    private const int BatchSize = 5;
    private const double BatchPauseSeconds = 0.9;
    private const int DevourSound = 127;

    private static readonly (string Toggle, int Quality)[] s_qualities = [("greenToggle", 1), ("blueToggle", 2), ("purpleToggle", 3)];

    private readonly List<string> _chosen = [];
    private int _quality = 1;
    private bool _isSeries;
    /// <summary>
    /// MaxValue means that no batch is waiting, since the clock never reaches it.
    /// </summary>
    private double _nextBatchTime = double.MaxValue;

    public override string EmptyListText => "HaveNoForgeBianStone";

    public override float ListTop => 176;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>The stone has reached its last level.</summary>
    private bool IsFull => Part.Stone is { } stone && StoneWords.NeedExp(stone) is null;

    /// <summary>
    /// Ids whose stones have left the bag are skipped, so this can yield fewer stones than _chosen
    /// has ids.
    /// </summary>
    private IEnumerable<PackDataViewBaseItem> Chosen =>
        _chosen.Select(static id => Items.GetPackItemByUID(id)).OfType<PackDataViewBaseItem>();

    public override string DescriptionOf(PackDataViewBaseItem stone) => StoneWords.LevelAttributes(stone);

    public override void Begin() => FillSelection();

    public override void Stop()
    {
        (_isSeries, _nextBatchTime) = (false, double.MaxValue);
        _chosen.Clear();
    }

    public override bool IsSuitable(PackDataViewBaseItem stone) => true;

    public override bool IsChosen(PackDataViewBaseItem stone) => _chosen.Contains(stone.uniqueId);

    public override void OnStoneClicked(PackDataViewBaseItem stone)
    {
        // A selected stone is deselected by the click; another one is added while there is room,
        // and ignored once five are selected.
        if (!_chosen.Remove(stone.uniqueId) && _chosen.Count < BatchSize)
            _chosen.Add(stone.uniqueId);
    }

    public override void Paint()
    {
        _chosen.RemoveAll(static id => Items.GetPackItemByUID(id) is null);
        int gain = Chosen.Sum(static stone => stone.totalExp);
        Need<Text>("Gain").Content = _chosen.Count == 0 ? "" : $"{_chosen.Count} / {BatchSize}   +{gain}";
        BindText(Need<Text>("OnekeyBtn/Text"), _isSeries ? "StopeForge" : "OneKeyForge");
        // The bar shows the experience after feeding, capped at full: 80 + 50 of 100 gives 1, not
        // 1.3. At the last level there is no need to divide by, and the bar stays as it was.
        if (Part.Stone is { } stone && StoneWords.NeedExp(stone) is { } need)
            Need<Slider>("FeedShowSlider").Value = Math.Min(1, (stone.curExp + gain) / (float)need);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("NormalBtn"), ConfirmAndFeed, coolTime: 0.5f);
        BindButton(Need<Button>("OnekeyBtn"), () =>
        {
            if (_isSeries)
                EndSeries();
            else
                StartSeries();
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

    /// <summary>The next batch of a series follows after the effect of the previous one.</summary>
    protected override void OnFrame()
    {
        if (World.Current.Clock.RealTime < _nextBatchTime)
            return;
        // Disarmed before feeding, so that one answer leads to one batch; OnFed sets the time
        // again.
        _nextBatchTime = double.MaxValue;
        FillSelection();
        if (_chosen.Count > 0 && !IsFull)
        {
            ConfirmAndFeed();
            return;
        }
        EndSeries();
        ShowTipText(IsFull ? "BianStoneFull" : "HaveNoForgeBianStone");
    }

    private void ChooseUpTo(int quality)
    {
        // The quality also applies to the later batches of a series. Stones selected by hand are
        // dropped here.
        _quality = quality;
        _chosen.Clear();
        FillSelection();
        Part.RefreshChoice();
    }

    /// <summary>Fills the selection with plain stones (those without a soul), the lowest quality first.</summary>
    private void FillSelection()
    {
        _chosen.RemoveAll(static id => Items.GetPackItemByUID(id) is null);
        // Selected stones keep their places: with two selected, at most three are added. ToArray
        // completes the query, whose filter reads _chosen, before the list grows.
        _chosen.AddRange(Items.GetBianStoneListByColorAndSuit(_quality, 0).Where(stone => !IsChosen(stone))
            .OrderBy(static stone => stone.itemInfo!.iColorLevel)
            .ThenBy(static stone => stone.level)
            .Take(BatchSize - _chosen.Count)
            .Select(static stone => stone.uniqueId).ToArray());
    }

    private void StartSeries()
    {
        if (_chosen.Count == 0)
            FillSelection();
        if (_chosen.Count == 0)
        {
            ShowTipText("HaveNoForgeBianStone");
            return;
        }
        // Set before feeding, because ConfirmAndFeed may end the series at once if the stone is
        // full.
        _isSeries = true;
        ConfirmAndFeed();
        Part.RefreshChoice();
    }

    /// <summary>
    /// Unlike Stop, this keeps the selection and repaints the list and the button's text.
    /// </summary>
    private void EndSeries()
    {
        (_isSeries, _nextBatchTime) = (false, double.MaxValue);
        Part.RefreshChoice();
    }

    /// <summary>Feeds the selected stones, after a confirmation if one of them has a soul.</summary>
    private void ConfirmAndFeed()
    {
        if (IsFull)
        {
            EndSeries();
            ShowTipText("BianStoneFull");
        }
        else if (_chosen.Count == 0)
        {
            ShowTipText("NoBianstoneToForge");
        }
        else if (!Chosen.Any(static stone => stone.BianStone?.ExtractionLib > 0))
        {
            // A stone without a BianStone row compares as false here and counts as plain.
            Feed();
        }
        else
        {
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("HaveSpecialStone"), style: PromptType.Style.CANCEL_OK, funOk: _ =>
            {
                // The answer to the prompt can come much later, so the page and the selection are
                // checked again.
                if (Part.IsOpened && _chosen.Count > 0)
                    Feed();
            }, funCancel: _ => EndSeries(), isNeeded: () => Part.IsOpened);
        }
    }

    private void Feed()
    {
        // Registered before the request goes out, so that the answer finds its handler.
        ObjectManager.mRole!.Get<Meridians>().Fed.Add(this, OnFed);
        Meridians.Feed(Acupoint.pos, [.. _chosen]);
        // The request got its own copy of the ids, so clearing the selection does not affect it.
        _chosen.Clear();
    }

    private void OnFed(Meridians meridians)
    {
        if (!Part.IsOpened)
            return;
        EffectControl.PlayUIEffect("EUI_Devour01", Part.StoneNode);
        SoundControl.PlayUIAudio(DevourSound);
        // An answer at 12.0 seconds starts the next batch at 12.9. After a single feeding, or a
        // series stopped meanwhile, nothing is scheduled.
        if (_isSeries)
            _nextBatchTime = World.Current.Clock.RealTime + BatchPauseSeconds;
    }
}
