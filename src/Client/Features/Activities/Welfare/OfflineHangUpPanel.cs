using Orrin.Client.Features.Character;
using Orrin.Client.Features.Team.Offers;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>What the role has gained while the player was away.</summary>
public sealed class OfflineHangUpPanel : PanelLogic
{
    private const int Minute = 60;

    /// <param name="award">Money and things, as in a parcel.</param>
    /// <param name="away">Seconds.</param>
    /// <param name="counted">Those of them that have brought something.</param>
    [OpenWith]
    public void Show(long experience, string award, int away, int counted)
    {
        var role = ObjectManager.mRole;
        bool hasCard = role?.Get<Payments>().IsHaveCard(EmCardType.EM_CARD_MONTH) == true;
        BindTextFormat(Need<Text>("Tips"), "OfflineHangUpPanel_Tips", Spell(away), Spell(counted), role?.Get<IntimacyOffers>().IntimacyOfferLastLevelStr,
            TextManager.GetUIString(hasCard ? "OfflineHangUpPanel_MonthTips" : "OfflineHangUpPanel_NoMonthTips"));
        BindText("ExpNum", $"{experience}");
        BindText("MoneyNum", $"{AwardManager.GetPackList(award, haveCapital: true, containCapital: true, containItem: false).FirstOrDefault()?.StackNumber ?? 0}");
        var things = AwardManager.GetPackList(award, haveCapital: true, containCapital: false, containItem: true);
        Need("Nothing").Active = things.Count == 0;
        AwardCells.Show(Need("ItemScrollView"), things.OrderBy(static thing => thing.itemInfo is EquipItemInfo).ThenByDescending(static thing => thing.itemInfo?.iColorLevel));
    }

    /// <summary>"47 min", "1 d 5 h": whatever is 0 drops out.</summary>
    private static string Spell(int seconds)
    {
        UtilTools.ConvertSecondToDate(seconds, out int days, out int hours, out int minutes, out _);
        (int Count, string Unit)[] units = [(days, "Day"), (hours, "Hour"), (minutes, "Minute")];
        return string.Concat(units.Where(unit => unit.Count > 0 || (unit.Unit == "Minute" && seconds < Minute))
            .Select(static unit => $"{unit.Count}{TextManager.GetUIString(unit.Unit)}")).Trim();
    }

    protected override void OnInit() => BindButton("CloseBtn", HideSelf);

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("ItemScrollView"));
}
