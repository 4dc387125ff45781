using Orrin.Client.Role;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>Sells gifts to roles of some levels.</summary>
public sealed class LevelGiftPanel : PanelLogic
{
    private const string Rows = nameof(LevelGiftItem);

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        UIManager.CreateUIPrefabPool<LevelGiftItem>(Rows, Need("GiftItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GiftOffers>().levelGiftRecordData.Changed.Add(this, _ => ShowGift(role));
        ShowGift(role);
    }

    protected override void OnClose(bool forceClose)
    {
        LoopScrollManager.Clear(Need<RecyclingList>("GiftParent"));
        UIManager.DestroyPrefabPool(Rows);
    }

    private void ShowGift(CRoleObject role)
    {
        var offers = role.Get<GiftOffers>();
        if (offers.GetLevelGiftList(0) is [var first, ..])
            BindText("TipsText", UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_TipsText"), first.MinLevel, first.MaxLevel));
        bool isOffered = offers.GetLevelGiftList(1).Count > 0;
        Need("TipsText2").Active = isOffered;
        if (isOffered)
            BindText("TipsText2", UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_TipsText2"), UtilTools.ConvertSecsToSecend(role.LongOf("LevelGiftRefreshDate"))));

        var gifts = offers.GetLevelGiftList(-1).FindAll(gift => offers.BoughtOf(gift) < gift.LimitCount);
        Need("NoGifts").Active = gifts.Count == 0;
        LoopScrollManager.Start<LevelGiftItem>(Need<RecyclingList>("GiftParent"), gifts.Count, Rows,
            (row, index) => row.ShowGiftItem(gifts[index], offers.BoughtOf(gifts[index])));
    }
}
