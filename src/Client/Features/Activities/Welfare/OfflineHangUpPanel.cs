using Orrin.Client.Features.Character;
using Orrin.Client.Features.Team.Offers;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards for the time in which the player was offline.</summary>
public sealed class OfflineHangUpPanel : PanelLogic
{
    private const int SecondsPerMinute = 60;

    /// <param name="award">Currencies and items, as <see cref="AwardManager.GetPackList"/> reads them.</param>
    /// <param name="away">The offline time in seconds.</param>
    /// <param name="counted">The part of it that counts for the awards, in seconds.</param>
    [OpenWith]
    public void Show(long experience, string award, int away, int counted)
    {
        var role = ObjectManager.mRole;
        bool hasCard = role?.Get<Payments>().IsHaveCard(EmCardType.EM_CARD_MONTH) == true;
        BindTextFormat(Need<Text>("Tips"), "OfflineHangUpPanel_Tips", Describe(away), Describe(counted),
            role?.Get<IntimacyOffers>().IntimacyOfferLastLevelStr,
            TextManager.GetUIString(hasCard ? "OfflineHangUpPanel_MonthTips" : "OfflineHangUpPanel_NoMonthTips"));
        BindText("ExpNum", $"{experience:N0}");
        var money = AwardManager.GetPackList(award, haveCapital: true, containCapital: true, containItem: false).FirstOrDefault();
        BindText("MoneyNum", $"{money?.StackNumber ?? 0:N0}");
        var items = AwardManager.GetPackList(award, haveCapital: true, containCapital: false, containItem: true);
        Need("Nothing").Active = items.Count == 0;
        AwardCells.Show(Need("ItemScrollView"),
            items.OrderBy(static item => item.itemInfo is EquipItemInfo).ThenByDescending(static item => item.itemInfo?.iColorLevel));
    }

    protected override void OnInit() => BindButton("CloseBtn", HideSelf);

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("ItemScrollView"));

    /// <summary>A duration such as "62 d 23 h", "12 h 38 min" or "4 h". Days are shown without minutes.</summary>
    private static string Describe(int seconds)
    {
        UtilTools.ConvertSecondToDate(seconds, out int days, out int hours, out int minutes, out _);
        (int Count, string Unit)[] parts = [(days, "Day"), (hours, "Hour"), (days > 0 ? 0 : minutes, "Minute")];
        return string.Concat(parts.Where(part => part.Count > 0 || (part.Unit == "Minute" && seconds < SecondsPerMinute))
            .Select(static part => $"{part.Count}{TextManager.GetUIString(part.Unit)}")).Trim();
    }
}
