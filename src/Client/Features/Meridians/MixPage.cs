/*
 * Lets the player pick one stone from the bag and sends its id, with the slot of the acupoint, to
 * the server. Mix checks in order for an undecided offer, a chosen stone and enough copper, and
 * sends only after a confirmation. The answer comes through Meridians.Mixed to OnMixed, which
 * stores it on the acupoint's stone and opens BianstoneMixPanel after an effect. Between these
 * steps, _chosen keeps the selection and _requestedPos the slot the answer belongs to.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features;

/// <summary>Uses up a stone with a soul to draw new attributes for the one in the acupoint.</summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel/StoneFuse")]
public sealed class MixPage : StonePage
{
    private const int MinQuality = 4;
    private const double EffectSeconds = 0.7;

    private string _chosen = "";
    private int _requestedPos;

    public override string EmptyListText => "NoBianstoneToMix";

    private static int Price => GameConfigManager.GetIntVal("StoneExtra");

    public override bool CanOpen(bool showsReason)
    {
        // Must come first: the code below uses Part.Stone without a null test and relies on this
        // check to have ruled out an empty acupoint.
        if (!base.CanOpen(showsReason))
            return false;
        MeridianItem stone = Part.Stone!;
        // The row's key is the item id directly followed by the colour, so item "abc" of colour 4
        // is found as "abc4".
        if (stone.color >= MinQuality
            && TemplateManager.GetTemplateData<BianstoneMainData>()?.Find($"{stone.itemID}{stone.color}") is { ExtractionLib: > 0 })
            return true;
        if (showsReason)
            ShowTipText("MeridianHaveNoSoulBianStone");
        return false;
    }

    public override void Begin() => _chosen = "";

    public override bool IsSuitable(PackDataViewBaseItem stone) =>
        stone.BianStone is { ExtractionLib: > 0 } && stone.itemInfo!.iColorLevel >= MinQuality;

    public override bool IsChosen(PackDataViewBaseItem stone) => stone.uniqueId == _chosen;

    public override void OnStoneClicked(PackDataViewBaseItem stone) => _chosen = stone.uniqueId == _chosen ? "" : stone.uniqueId;

    public override void Paint() => Need<Text>("mixCostMoney").Content = Price.ToString("N0", CultureInfo.InvariantCulture);

    protected override void OnInit() => BindButton(Need<Button>("mixBtn"), Mix, coolTime: 1);

    private void Mix()
    {
        if (Part.Stone is { TempExtractPakList.Length: > 0 } undecided)
        {
            UIManager.CreatePanel<BianstoneMixPanel>(window => window.ShowOffer(undecided));
            return;
        }
        if (Instance.Get<PackageDataView>()!.GetPackItemByUID(_chosen) is not { } stone)
        {
            ShowTipText("NoBianstoneToMix");
            return;
        }
        if (!ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_COPPER,
            Price, jumpTo: true, showTip: true))
            return;
        string question = UtilTools.FormatWith(TextManager.GetUIString("MixConfirm"), UtilsProp.GetColorName(stone.itemInfo!));
        // Read now because the callback runs later, when Acupoint may be another one.
        int pos = Acupoint.pos;
        ObjectManager.mRole!.Get<Meridians>().Mixed.Add(this, OnMixed);
        SystemPrompt.ShowMsgBox(strContent: question, style: PromptType.Style.CANCEL_OK, funOk: _ =>
        {
            // Set only on confirmation, so that cancelling doesn't redirect the answer to an
            // earlier request.
            _requestedPos = pos;
            Meridians.Mix(pos, stone.uniqueId);
        });
    }

    /// <summary>
    /// The answer names no acupoint, and the player may have selected another one by now. If no acupoint is shown any more, the offer
    /// comes again when the role next enters an ordinary scene.
    /// </summary>
    private void OnMixed(string offer)
    {
        if (!Part.IsOpened || Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(_requestedPos) is not { } stone)
            return;
        // Stored before the effect plays, so the stone keeps the offer even if the panel closes
        // during the wait and no window opens.
        stone.TempExtractPakList = offer;
        EffectControl.PlayUIEffect("EUI_StoneFuse03", Part.StoneNode);
        new Sequence(Node).Wait(EffectSeconds).Then(() =>
        {
            if (Part.IsOpened)
                UIManager.CreatePanel<BianstoneMixPanel>(window => window.ShowOffer(stone));
        });
    }
}
