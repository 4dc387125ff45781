/*
 * Builds one red dot per card below the dot of the cards, which hangs below that of the mall. Each
 * card's dot asks Payments for the state and shows while today's award is untaken. It checks again
 * when a card property changes or the clock is corrected, and a timer covers the end of a month
 * card.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Shop;

/// <summary>The red dot for the awards of the player's cards.</summary>
[RedDot(typeof(MallRedPointTipper), 1)]
public sealed class CardRedPointTipper() : RPTTreeNode(Kind.CardRedPointTipper)
{
    protected override void OnInit(CRoleObject role)
    {
        int index = 0;
        // Without card data there are no children. The index follows the order of the data.
        foreach (var card in TemplateManager.GetTemplateData<CardClientData>()?.GetAll() ?? [])
            AddChild(new CardItemRedPointTipper(card), index++);
    }
}

/// <summary>The red dot for today's award of one card.</summary>
public sealed class CardItemRedPointTipper(CardTpl card) : RPTTreeNode
{
    private const int PermanentCard = 2;
    private const string Timer = "MonthCardRedPoint";

    /// <summary>
    /// Only type 2 is permanent; any other value counts as a month card.
    /// </summary>
    public EmCardType cardType { get; } = card.CardType == PermanentCard ? EmCardType.EM_CARD_FORERVER : EmCardType.EM_CARD_MONTH;

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Changes(cardType == EmCardType.EM_CARD_MONTH ? ObjPropDefine.MonthCardEndDate : ObjPropDefine.ForeverCardState));
        UpdateOn(role.Changes(ObjPropDefine.CardPickedFlag));
        UpdateOn(UtilTools.CorrectionTime);
    }

    /// <summary>While an award waits, checks again when the month card ends.</summary>
    protected override bool ShouldShow(CRoleObject role)
    {
        bool hasAward = role.Get<Payments>().GetCardState(cardType) == CardState.NoGet;
        if (cardType != EmCardType.EM_CARD_MONTH)
            return hasAward;
        // Each check drops the previous timer, so a renewed card or a taken award leaves no
        // outdated one. An end at 5000 and a clock at 4400 give a delay of 600.
        TimerManager.Destroy(Timer);
        if (hasAward)
            TimerManager.AddDelayTimer(Timer, role.LongOf(ObjPropDefine.MonthCardEndDate) - UtilTools.GetUTCTime(), _ => ForceRefresh());
        return hasAward;
    }
}
