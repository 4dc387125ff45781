/*
 * Shows the attributes of the player's mark with the price of the next step, and sends the
 * requests to refine it or raise its star. Paint fills the rows, and their isMax flags then decide
 * which buttons and which price appear. A button first checks the price through CanPay and then
 * sends one request. MarkerPanel passes the server's answers to OnAnswer, which shows the gains
 * and, while _remaining is above 0, sends the next request of a series. MarkerPanel also calls
 * Paint when the mark's data changes, and Stop when a role is set.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>
/// On this page the player refines the mark, once or ten times in a row. When all attributes have reached their limits, the player can
/// raise it to the next star.
/// </summary>
[Layout("MarkerPanel/Root/Side/ConcisePanel")]
public sealed class MarkRefinePage : SubPanelLogic
{
    private const int SeriesLength = 10;
    private const int LevelUpSound = 113;

    private NodeCopies _rows = null!;
    private PriceRow _price = null!;

    /// <summary>How many refinings of the series follow the pending one.</summary>
    private int _remaining;

    private static Mark? Mark => Marks.OwnMark;

    private static MarkLevelUp? LevelUpRow =>
        Mark is { } mark ? TemplateManager.GetTemplateData<MarkLevelUpData>()?.GetMarkLevelUp(mark.id, mark.level) : null;

    private static MarkPropGrowData Growths => TemplateManager.GetTemplateData<MarkPropGrowData>()!;

    /// <summary>
    /// Inactive copies are left out, because they would distort CanBreak. Active ones have been
    /// through Paint, which gives them the component.
    /// </summary>
    private IEnumerable<ConcisePrefabInfo> Rows =>
        _rows.All.Where(static row => row.Active).Select(static row => row.GetComponent<ConcisePrefabInfo>()!);

    /// <summary>Whether every attribute has reached its limit.</summary>
    public bool CanBreak() => Rows.Any() && Rows.All(static row => row.isMax);

    public override void Paint()
    {
        if (Mark is not { } mark)
            return;
        // The rows must be filled before CanBreak is called below, since it reads their isMax
        // flags.
        _rows.Show(Growths.GetMarkPropById(mark.id)?.attrDic.GetValueOrDefault(mark.level) ?? [], (node, attribute) =>
        {
            var row = node.GetOrAddComponent<ConcisePrefabInfo>();
            // A copy that is already open from an earlier paint isn't opened again.
            if (!row.IsOpened)
                row.Open();
            float next = Growths.GetNextLvHaveValueByIDAndPropType(mark, attribute.propName);
            // A positive gain is added to the present value: 20 with a gain of 5 is passed on as
            // 25. Without a gain, 0 is passed.
            row.Show(attribute, next > 0 ? next + attribute.value : 0);
        });
        Need<Text>("MarkPower").Content = Marks.CalcMarkPower(mark).ToString("N0", CultureInfo.InvariantCulture);
        PaintStars(mark);

        // Gives three states: refining with its price below the limits, the star button with its
        // price at the limits, and only the final notice when the mark is also at its highest
        // level.
        bool canLevelUp = CanBreak(), isDone = canLevelUp && mark.level >= Growths.getMaxLevel(mark.id);
        (Need("reachMaxLevel").Active, Need("CostNode").Active, Need("ConciseNode").Active, Need("BreakBtn").Active) =
            (isDone, !isDone, !canLevelUp, canLevelUp && !isDone);
        if (LevelUpRow is not { } step || isDone)
            return;
        var (copper, items) = canLevelUp
            ? (step.lvUpCoin, $"{step.lvUpId}:{step.lvUpNum}")
            : (step.onceCost, $"{step.batiseItemID}:{step.batisNum}");
        _price.Show(CapitalType.CAPITAL_COPPER, copper, items);
        Need<Text>("What").Content = TextManager.GetUIString(canLevelUp ? "MarkPanel_ForStar" : "MarkPanel_ForOnce");
    }

    /// <summary>Ends the series, which may have been started for another role.</summary>
    public void Stop() => _remaining = 0;

    /// <summary>
    /// The values of the message are read one after another, so the order of the reads must match
    /// the order in which they were sent.
    /// </summary>
    public void OnAnswer(MessageValues message)
    {
        var subMessage = (MsgMarker)message.Int();
        if (subMessage is not (MsgMarker.MSG_MARKER_ACTIVATE_ACK or MsgMarker.MSG_MARKER_BAPTISE_ACK or MsgMarker.MSG_MARKER_LVUP_ACK))
            return;
        var result = (MarkerResult)message.Skip().Int();
        if (result != MarkerResult.MARKER_RESULT_SUCCESS)
        {
            // A refusal of any of the three requests ends the series; otherwise a later success
            // would resume it.
            _remaining = 0;
            ShowRefusal(subMessage, result);
        }
        else if (subMessage == MsgMarker.MSG_MARKER_BAPTISE_ACK)
        {
            // Arguments are evaluated from left to right, so the critical factor is read before
            // the list of gains, as the message has them.
            ShowGains(critical: message.Int(),
                message.List(() => new Attri { type = MarkPropGrowData.getAttType(message.Text()), value = message.Int() }));
            if (_remaining > 0)
            {
                // Counted down before the request. A series starts with 9 remaining, so the first
                // request and nine successes make ten refinings.
                _remaining--;
                Refine();
            }
        }
        else if (subMessage == MsgMarker.MSG_MARKER_LVUP_ACK)
        {
            SoundControl.PlayUIAudio(LevelUpSound);
        }
    }

    protected override void OnInit()
    {
        _rows = new(Need("ConcisePrefabInfo"), Need("ConcisePrefabContainer"));
        _price = Need("CostNode/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindButton(Need<Button>("OnceConciseBtn"), RefineOnce);
        BindButton(Need<Button>("TenConciseBtn"), RefineSeries, coolTime: 1.5f);
        BindButton(Need<Button>("BreakBtn"), LevelUp, coolTime: 0.5f);
    }

    protected override void OnOpen(params object?[] args) => Paint();

    protected override void OnClose() => _price.Hide();

    private static void Refine()
    {
        if (Mark is { } mark)
            Marks.OnLogicMarkConcise(mark.id);
    }

    /// <summary>
    /// Items are checked before copper, and the copper check is skipped if items are missing, so
    /// that the player meets one shortage at a time. The callbacks are handed to the purse with the
    /// checks.
    /// </summary>
    private static bool CanPay(int copper, string item, int count, Action whenBought, Action? whenItemsBought) =>
        ObjectManager.mRole?.Get<Purse>() is { } purse && purse.HaveEnoughItem(item, count, jumpTo: true, whenItemsBought)
        && purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, copper, jumpTo: true, whenBought, showTip: true);

    private static void ShowRefusal(MsgMarker subMessage, MarkerResult result)
    {
        // Results without a case, and missing material when there is no price row, show nothing.
        switch (result)
        {
            case MarkerResult.MARKER_RESULT_CONFIG_ERROR:
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MarkPanel_Fault"));
                break;
            case MarkerResult.MARKER_RESULT_MISS_TARGET:
                ShowTipText("MarkPanel_MarkLevel_0");
                break;
            case MarkerResult.MARKER_RESULT_LACK_GOLD:
                ShowTipText("lackGold");
                break;
            case MarkerResult.MARKER_RESULT_LACK_MATERIAL when LevelUpRow is { } step:
                // The refused request tells which of the two prices wasn't met.
                bool isForStar = subMessage == MsgMarker.MSG_MARKER_LVUP_ACK;
                ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(isForStar ? step.lvUpId : step.batiseItemID,
                    isForStar ? step.lvUpNum : step.batisNum, jumpTo: true);
                break;
        }
    }

    private void PaintStars(Mark mark)
    {
        BindText(Need<Text>("meridianLevelText"), $"MarkPanel_MarkLevel_{(mark.isHave ? mark.level : 0)}");
        Need<Text>("MeridianMax").Content = Marks.BonusOf(mark.id, mark.level) is { } bonus ? UtilsProp.GetPropNameAndValue(bonus) : "";
    }

    private void RefineOnce()
    {
        // Ends a running series, or the answer to this single refining would carry it on.
        _remaining = 0;
        if (LevelUpRow is { } step && CanPay(step.onceCost, step.batiseItemID, step.batisNum, Refine, Refine))
            Refine();
    }

    /// <summary>Each refining is requested after the success of the previous one. A running series isn't started a second time.</summary>
    private void RefineSeries()
    {
        if (_remaining > 0 || LevelUpRow is not { } step || !CanPay(step.onceCost, step.batiseItemID, step.batisNum, StartSeries, null))
            return;
        StartSeries();

        // The count is set here and not in the caller, because the purse may also get this
        // function as a callback. The series then counts only once it really starts.
        void StartSeries()
        {
            _remaining = SeriesLength - 1;
            Refine();
        }
    }

    private void LevelUp()
    {
        if (LevelUpRow is { } step && CanPay(step.lvUpCoin, step.lvUpId, step.lvUpNum, RequestLevelUp, null))
            RequestLevelUp();

        // Looks the mark up again when it runs, because it is also handed out as a callback.
        static void RequestLevelUp()
        {
            if (Mark is { } mark)
                Marks.OnLogicMarkBreak(mark.id);
        }
    }

    private void ShowGains(int critical, List<Attri> gains)
    {
        foreach (ConcisePrefabInfo row in Rows)
            row.InitAttrList(gains, critical);
        // A factor of 1 is the ordinary case and isn't announced.
        if (critical > 1)
            ShowCriticalFactor(critical);
    }

    /// <summary>"x3" flies up beside the attributes.</summary>
    private void ShowCriticalFactor(int critical)
    {
        Node window = Node.GetComponentAbove<MarkerPanel>()!.Node;
        // A copy is animated and destroyed at the end, so the template remains for the next time,
        // and factors of a quick series can overlap.
        Node text = window.FindChild("Critical")!.Copy(window);
        text.Active = true;
        text.GetComponent<Text>()!.Content = $"x{critical}";
        text.Area!.AnchoredPosition = new(280, -50);
        new Sequence(text).Then(text.Area.TweenAnchoredY(100, 0.2)).With(text.TweenScale(1.2f, 0.3)).Wait(0.5).Then(text.Destroy);
    }
}
