/*
 * Shows a partner's talents beside those found by a paid search, and sends the requests to search,
 * keep or discard. Found reads the last result from Companions and is null when that belongs to
 * another partner; painting, opening and closing branch on it. OnOpen subscribes to
 * GiftSearchChanged before it asks for a result, and OnGifts repaints when news arrives. The
 * buttons send requests and don't change the talents here themselves.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;

namespace Orrin.Client.Features.Partners;

/// <summary>
/// Searches for new talents of the chosen partner, and lets the player keep or discard them. Since the player has paid for them, they wait
/// for this decision until another search replaces them.
/// </summary>
[Layout("PartnerPanel/SubRoot/PartnerBaptizePanel")]
public sealed class SubPartnerBaptize : PartnerPanelLogic
{
    private const string FlashEffect = "EUI_Partner01";

    private GiftRow _own = null!;
    private GiftRow _found = null!;
    private GiftRow _possible = null!;
    private PriceRow _price = null!;

    private PartnerGiftMainTpl? Rules => TemplateManager.GetTemplateData<PartnerGiftMainData>()?.GetTpl(Chosen.id);

    /// <summary>
    /// The role holds one result together with its partner's id, so the ids are compared before the
    /// talents are used. Without a role, or when the result is another partner's, this is null.
    /// </summary>
    private string[]? Found =>
        ObjectManager.mRole?.Get<Companions>().FoundGifts is var (partner, gifts) && partner == Chosen.id ? gifts : null;

    protected override void OnInit()
    {
        Node template = Window.Node.FindChild("PoolItems/GiftItem")!;
        _own = new(template, Need("Root/Left/GiftItems"));
        _found = new(template, Need("Root/GiftPart/GiftItems"));
        _possible = new(template, Need("Root/GiftDisplay/Content"));
        _price = Need("Root/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindButton(Node.GetComponent<Button>(), OnClickCloseBtn, ButtonAniType.none);
        // A click on Root just closes the list of possible talents, while the panel's own node and
        // CloseBtn go through OnClickCloseBtn, which may ask first.
        BindButton(Need<Button>("Root"), () => Need("Root/GiftDisplay").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("Root/CloseBtn"), OnClickCloseBtn, ButtonAniType.none);
        // Saving and forgetting end in the same request: KeepTalents sends 0 and BtnForget sends
        // 1.
        BindButton(Need<Button>("Root/BtnSave"), OnClickSaveBtn, ButtonAniType.none, coolTime: 1);
        BindButton(Need<Button>("Root/BtnForget"),
            static () => Companions.OnLogicRequestPartnerLearnGiftSave(1), ButtonAniType.none, coolTime: 1);
        BindButton(Need<Button>("Root/BtnBaptize"), OnClickBaptizeBtn, ButtonAniType.none, coolTime: 0.5f);
        BindButton(Need<Button>("Root/BtnHelp"), () => Window.SetHelpText("PartnerHelpString3"));
        BindButton(Need<Button>("Root/BtnGiftList"), () => Need("Root/GiftDisplay").Active = !Need("Root/GiftDisplay").Active);
    }

    protected override void OnOpen(params object?[] args)
    {
        Need("Root/GiftDisplay").Active = false;
        ObjectManager.mRole?.Get<Companions>().GiftSearchChanged.Add(this, OnGifts);
        base.OnOpen(args);

        // Only one partner's found talents are known at a time. They may be another partner's.
        if (Found is null)
            Companions.OnLogicQueryPartnerSkill(Chosen.id);
    }

    public override void Paint()
    {
        // The panel needs a partner that has joined and its rules, so it closes without them. The
        // code below can then use both without null checks.
        if (Own is not { } partner || Rules is not { } rules)
        {
            Hide();
            return;
        }

        PaintSide(Need("Root/Left"), "PartnerGiftsNow", partner.score);
        _own.Show(partner.dicGiftRecord.Values, ShowTip);
        _price.Show(MoneyRecordData.CapitalType.CAPITAL_COPPER, 0, rules.CostItem);
        BindTextFormat(Need<Text>("Root/GiftDisplay/GiftLimit"), "PartnerGiftLimit", rules.TalentLimit);
        // These talents come from the template and fill no slots of the partner, so they are all
        // passed as open.
        _possible.Show([.. (rules.preGiftArray ?? []).Select(static gift => (gift, true, false))], ShowTip);

        string[]? found = Found;
        (Need("Root/GiftPart").Active, Need("Root/EmptyPart").Active, Need("Root/BtnSave").Active, Need("Root/BtnForget").Active) =
            (found is not null, found is null, found is not null, found is not null);
        BindText(Need<Text>("Root/BtnBaptize/Text"), found is null ? "PartnerGiftBaptizeTitle" : "PartnerGiftBaptizeContinue");
        if (found is null)
            return;
        // The partner's score already contains its current talents, so they are taken out before
        // the found ones go in. With a score of 1200, current talents worth 100 and 150 and found
        // ones worth 200 and 120, the result is 1200 - 250 + 320 = 1270. A talent without a
        // template counts as 0.
        PaintSide(Need("Root/GiftPart"), "PartnerGiftsFound",
            partner.score - partner.dicGiftRecord.Values.Sum(static gift => gift.GetTpl()?.PartnerScore ?? 0) + found.Sum(ScoreOf));
        int[] slots = Instance.Get<PartnerDataView>()!.GetPartnerSlotStateByID(Chosen.id);
        // The slots, not the found talents, set the number of cells. Slots 1, 1, 0 and one found
        // talent "a" give "a" in an open cell, an empty open cell and an empty closed one.
        _found.Show([.. slots.Select((isOpen, index) => (found.ElementAtOrDefault(index) ?? "", isOpen == 1, false))], ShowTip);
    }

    private void OnGifts(GiftNews news)
    {
        // A closed panel ignores the news, and so does an open one when talents were discarded.
        if (!IsOpened || news == GiftNews.Discarded)
            return;
        if (news == GiftNews.Found && Found is null)
        {
            // The found talents are another partner's.
            Companions.OnLogicQueryPartnerSkill(Chosen.id);
            return;
        }
        Need("Root/GiftDisplay").Active = false;
        Paint();
        // The flash falls on the side that changed: the found talents after a search, otherwise
        // the partner's own.
        EffectControl.PlayUIEffect(FlashEffect, Need(news == GiftNews.Found ? "Root/GiftPart/GiftItems" : "Root/Left/GiftItems"));
    }

    private static int ScoreOf(string gift) => TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(gift)?.PartnerScore ?? 0;

    private void PaintSide(Node side, string title, int power)
    {
        side.FindChild("RoleIconImage")!.GetComponent<UISprite>()!.spriteName = Chosen.id;
        side.FindChild("Title")!.GetComponent<Text>()!.Content = TextManager.GetUIString(title);
        side.FindChild("FightValue")!.GetComponent<Text>()!.Content = $"{power:N0}";
    }

    private void ShowTip(PartnerGiftItem gift) => Window.ShowGiftTips(gift.Node, gift.giftID);

    private void OnClickBaptizeBtn()
    {
        // ParseKeyNumber splits the cost into one item and its count. Comparing with true makes a
        // missing role count as unable to pay, so no request goes out.
        if (Rules is { } rules && TemplateUtilTools.ParseKeyNumber(rules.CostItem) is var (item, count)
            && ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(item, count, jumpTo: true) == true)
            Companions.OnLogicRequestPartnerGraspGift(Chosen.id);
    }

    private void OnClickSaveBtn()
    {
        // If CheckGiftLocked holds for the partner, the player must confirm first. Cancelling
        // sends nothing, so the found talents stay undecided.
        if (Instance.Get<PartnerDataView>()!.CheckGiftLocked(Chosen.id))
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("PartnerBaptizeGiftTip"),
                TextManager.GetUIString("PartnerBaptizeGiftTipContenet"), PromptType.Style.CANCEL_OK, static _ => KeepTalents());
        else
            KeepTalents();
    }

    private static void KeepTalents() => Companions.OnLogicRequestPartnerLearnGiftSave(0);

    /// <summary>Asks whether to keep found talents. Unless the player confirms, they stay undecided.</summary>
    private void OnClickCloseBtn()
    {
        if (Found is null)
        {
            Hide();
            return;
        }
        // Both answers close the panel, but confirming sends the request to keep the talents
        // first.
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("PartnerSaveGiftTip"), TextManager.GetUIString("PartnerSaveGiftContent"), PromptType.Style.CANCEL_OK,
            _ =>
            {
                KeepTalents();
                Hide();
            }, sureText: "PartnerGiftKeep", cancelText: "PartnerGiftLater", funCancel: _ => Hide());
    }
}
