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
/// Refines the player's mark, once or ten times in a row, and carries it over to its next star once nothing is left to refine.
/// </summary>
[Layout("MarkerPanel/Root/Side/ConcisePanel")]
public sealed class MarkRefinePage : SubPanelLogic
{
    private const int TimesInARow = 10;
    private const int RisesSound = 113;

    private NodeCopies _rows = null!;
    private PriceRow _price = null!;

    /// <summary>How many times the run still goes on after the answer that is on its way.</summary>
    private int _left;

    private static Mark? Mark => Marks.OwnMark;

    private static MarkLevelUp? Step =>
        Mark is { } mark ? TemplateManager.GetTemplateData<MarkLevelUpData>()?.GetMarkLevelUp(mark.id, mark.level) : null;

    private static MarkPropGrowData Growths => TemplateManager.GetTemplateData<MarkPropGrowData>()!;

    private IEnumerable<ConcisePrefabInfo> Rows =>
        _rows.All.Where(static row => row.Active).Select(static row => row.GetComponent<ConcisePrefabInfo>()!);

    /// <summary>Whether every attribute has reached its limit.</summary>
    public bool CanBreak() => Rows.Any() && Rows.All(static row => row.isMax);

    /// <summary>Shows how far the mark is.</summary>
    public override void Paint()
    {
        if (Mark is not { } mark)
            return;
        _rows.Show(Growths.GetMarkPropById(mark.id)?.attrDic.GetValueOrDefault(mark.level) ?? [], (node, attribute) =>
        {
            var row = node.GetOrAddComponent<ConcisePrefabInfo>();
            if (!row.IsOpened)
                row.Open();
            float next = Growths.GetNextLvHaveValueByIDAndPropType(mark, attribute.propName);
            row.Show(attribute, next > 0 ? next + attribute.value : 0);
        });
        Need<Text>("MarkPower").Content = Marks.CalcMarkPower(mark).ToString("N0", CultureInfo.InvariantCulture);
        PaintStars(mark);

        bool canRise = CanBreak(), isDone = canRise && mark.level >= Growths.getMaxLevel(mark.id);
        (Need("reachMaxLevel").Active, Need("CostNode").Active, Need("ConciseNode").Active, Need("BreakBtn").Active) =
            (isDone, !isDone, !canRise, canRise && !isDone);
        if (Step is not { } step || isDone)
            return;
        var (copper, items) = canRise
            ? (step.lvUpCoin, $"{step.lvUpId}:{step.lvUpNum}")
            : (step.onceCost, $"{step.batiseItemID}:{step.batisNum}");
        _price.Show(CapitalType.CAPITAL_COPPER, copper, items);
        Need<Text>("What").Content = TextManager.GetUIString(canRise ? "MarkPanel_ForStar" : "MarkPanel_ForOnce");
    }

    /// <summary>Forgets a run: its answers were for another role.</summary>
    public void Stop() => _left = 0;

    /// <summary>The server has refined the mark, raised it, or says why not.</summary>
    public void OnAnswer(MessageValues read)
    {
        var about = (MsgMarker)read.Int();
        if (about is not (MsgMarker.MSG_MARKER_ACTIVATE_ACK or MsgMarker.MSG_MARKER_BAPTISE_ACK or MsgMarker.MSG_MARKER_LVUP_ACK))
            return;
        var result = (MarkerResult)read.Skip().Int();
        if (result != MarkerResult.MARKER_RESULT_SUCCESS)
        {
            _left = 0;
            Explain(about, result);
        }
        else if (about == MsgMarker.MSG_MARKER_BAPTISE_ACK)
        {
            ShowGains(critical: read.Int(),
                read.List(() => new Attri { type = MarkPropGrowData.getAttType(read.Text()), value = read.Int() }));
            if (_left > 0)
            {
                _left--;
                Refine();
            }
        }
        else if (about == MsgMarker.MSG_MARKER_LVUP_ACK)
        {
            SoundControl.PlayUIAudio(RisesSound);
        }
    }

    protected override void OnInit()
    {
        _rows = new(Need("ConcisePrefabInfo"), Need("ConcisePrefabContainer"));
        _price = Need("CostNode/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindButton(Need<Button>("OnceConciseBtn"), RefineOnce);
        BindButton(Need<Button>("TenConciseBtn"), RefineInARow, coolTime: 1.5f);
        BindButton(Need<Button>("BreakBtn"), Rise, coolTime: 0.5f);
    }

    protected override void OnOpen(params object?[] args) => Paint();

    protected override void OnClose() => _price.Hide();

    private static void Refine()
    {
        if (Mark is { } mark)
            Marks.OnLogicMarkConcise(mark.id);
    }

    private static bool CanPay(int copper, string item, int count, Action whenBought, Action? whenItemsBought) =>
        ObjectManager.mRole?.Get<Purse>() is { } purse && purse.HaveEnoughItem(item, count, jumpTo: true, whenItemsBought)
        && purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, copper, jumpTo: true, whenBought, showTip: true);

    private static void Explain(MsgMarker about, MarkerResult result)
    {
        switch (result)
        {
            case MarkerResult.MARKER_RESULT_CONFIG_ERROR:
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MarkPanel_Fault"));
                break;
            case MarkerResult.MARKER_RESULT_MISS_TARGET:
                Tell("MarkPanel_MarkLevel_0");
                break;
            case MarkerResult.MARKER_RESULT_LACK_GOLD:
                Tell("lackGold");
                break;
            case MarkerResult.MARKER_RESULT_LACK_MATERIAL when Step is { } step:
                bool isForStar = about == MsgMarker.MSG_MARKER_LVUP_ACK;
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
        _left = 0;
        if (Step is { } step && CanPay(step.onceCost, step.batiseItemID, step.batisNum, Refine, Refine))
            Refine();
    }

    /// <summary>Each answer asks for the next one. A run that is on isn't begun a second time.</summary>
    private void RefineInARow()
    {
        if (_left > 0 || Step is not { } step || !CanPay(step.onceCost, step.batiseItemID, step.batisNum, Begin, null))
            return;
        Begin();

        void Begin()
        {
            _left = TimesInARow - 1;
            Refine();
        }
    }

    private void Rise()
    {
        if (Step is { } step && CanPay(step.lvUpCoin, step.lvUpId, step.lvUpNum, Ask, null))
            Ask();

        static void Ask()
        {
            if (Mark is { } mark)
                Marks.OnLogicMarkBreak(mark.id);
        }
    }

    private void ShowGains(int critical, List<Attri> gains)
    {
        foreach (ConcisePrefabInfo row in Rows)
            row.InitAttrList(gains, critical);
        if (critical > 1)
            ShowLuck(critical);
    }

    /// <summary>"x3" flies up beside the attributes.</summary>
    private void ShowLuck(int critical)
    {
        Node window = Node.GetComponentAbove<MarkerPanel>()!.Node;
        Node flyer = window.FindChild("Critical")!.Copy(window);
        flyer.Active = true;
        flyer.GetComponent<Text>()!.Content = $"x{critical}";
        flyer.Area!.AnchoredPosition = new(280, -50);
        new Sequence(flyer).Then(flyer.Area.TweenAnchoredY(100, 0.2)).With(flyer.TweenScale(1.2f, 0.3)).Wait(0.5).Then(flyer.Destroy);
    }
}
