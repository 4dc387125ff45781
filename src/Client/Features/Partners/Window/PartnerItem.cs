/*
 * Fills one cell of the partner list from a record and, once the partner has joined, from the
 * player's own data about it. The window calls Show on each paint, so it copes with a repeat for
 * the same partner as well as with a change of partner. Between paints, the window passes on rest
 * times and the start of the common cooldown, which the mask counts by itself.
 */
namespace Orrin.Client.Features.Partners;

/// <summary>A partner in the window's list.</summary>
[Layout("PartnerPanel/PoolItems/PartnerItem")]
public sealed class PartnerItem : SubPanelLogic
{
    private PartnerItemMask _mask = null!;
    private bool _isBound;

    /// <summary>Null before the first partner is shown.</summary>
    internal PartnerRecordItem? Partner { get; private set; }

    internal void Show(PartnerRecordItem partner, Action choose)
    {
        if (!_isBound)
            _mask = Need("mask").GetOrAddComponent<PartnerItemMask>();
        _isBound = true;
        // A cell that gets another partner drops the old countdown first. For the same partner the
        // mask runs on through a repaint.
        if (Partner != partner)
            _mask.ResetTimeDown();
        Partner = partner;
        BindButton(Node.GetComponent<Button>(), choose);
        PartnerDataViewObjectItem? own = partner.GetPartnerVo();
        Need<UISprite>("RoleIconImage").spriteName = partner.id;
        Need<UISprite>("RoleIconImage").Color = Color.White.WithAlpha(own is null ? 0 : 1);
        BindImage(Need<Image>("RoleIconBG"), PartnerTexts.GeneratePartnerFrameStrSquare(partner.GetTpl()!.activeItemID));
        (Need("Stars").Active, Need("StateImage2").Active) = (own is not null, own is null);
        PartnerPanelLogic.ShowStars(Need("Stars"), own?.starLevel ?? 0);
        Need("StateImage1").Active = own?.fightState == PartnerWorkState.InFight;
        Need("StateImage3").Active = own is not null
            && ObjectManager.mRole?.Get<Companions>().partnerHelpRecordData.CheckPartnerIsHelping(partner.id) == true;
        Need("RedPoint").Active = PartnerHints.HasAny(partner);
        StartFightTimeDown((int)(own?.cdRemainSeconds ?? 0));
        // Only joined partners are covered. A mask that already counts ignores the call.
        if (own is not null)
            _mask.StartTimeDown();
    }

    public void SetSelectState(bool isChosen) => Need("Selected").Active = isChosen;

    /// <summary>Shows how long the partner still rests; nothing at 0.</summary>
    public void StartFightTimeDown(int time)
    {
        Need("CountDownTimeText").Active = time > 0;
        Need<Text>("CountDownTimeText").Content = UtilTools.ConvertSecsToMinute(time);
    }

    public void StartTimeDown()
    {
        if (Partner?.GetPartnerVo() is not null)
            _mask.StartTimeDown();
    }
}
