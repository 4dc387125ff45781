/*
 * Opens a window on one partner of another player and fills it once the server has answered. Look
 * starts a fresh ThirdRolePetInfo and sends the request. The pages come back through the
 * PageArrived event of Profiles to OnPage, which passes them to that object. After the last page
 * it calls RefreshPetInfo, which writes the texts, stars, talents and model. The model handle in
 * _model lives across refreshes and is released on close.
 */
using System.Globalization;
using Orrin.Client.Features.Partners;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Character;

/// <summary>Shows a partner of another player.</summary>
public sealed class ThirdPartnerPanel : PanelLogic
{
    /// <summary>
    /// Replaced by each Look, because a collector that has finished ignores further pages.
    /// </summary>
    private ThirdRolePetInfo _petInfo = new("");
    private ModelUIFactory.UIModelInfo? _model;

    public static void ShowPartner(string roleName, string partnerId) =>
        UIManager.CreatePanel<ThirdPartnerPanel>(window => window.Look(roleName, partnerId));

    [OpenWith]
    public void Look(string roleName, string partnerId)
    {
        // Set before the request goes out, so that the pages of the answer meet an empty
        // collector.
        _petInfo = new(partnerId);
        (Need("Querying").Active, Need("MaskBG").Active) = (true, false);
        Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET, roleName);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("BGItem2/BG_Closed/ClosedBtn"), HideSelf);
        // The detail view is its own close button: a press on it hides it.
        BindButton(Need<Button>("GiftDetailPanel"), () => Need("GiftDetailPanel").Active = false, ButtonAniType.none);
    }

    protected override void OnRole(CRoleObject role) => role.Get<Profiles>().PageArrived.Add(this, OnPage);

    protected override void OnClose(bool forceClose) => ModelUIFactory.DestroyAndClear(ref _model);

    /// <summary>
    /// The event carries answers of other kinds too, such as those for ThirdRolePanel, so the kind
    /// is tested first.
    /// </summary>
    private void OnPage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET)
            _petInfo.UpdataInfo(news.Page, RefreshPetInfo);
    }

    private void RefreshPetInfo()
    {
        // PetVo is null when no row had the wanted id. The window then stays as Look left it.
        if (_petInfo.PetVo is not { } partner || ObjectManager.mRole == null)
            return;
        (Need("Querying").Active, Need("MaskBG").Active) = (false, true);
        Need<Text>("MaskBG/Right/CurNameText").Content = PartnerTexts.GetPartnerColorNameStr(partner.partnerID);
        BindTextFormat(Need<Text>("MaskBG/Right/CurLevelText"), "CreateRoleLv", partner.level);
        BindText(Need<Text>("MaskBG/Right/CurStepText"), $"RolePanel_Step_{partner.stepLevel}");
        Need<Text>("MaskBG/Right/Power/PowerText").Content = partner.score.ToString("N0", CultureInfo.InvariantCulture);
        Node stars = Need("MaskBG/Right/Stars");
        // The number of stars comes from the layout. With starLevel 3, the inner nodes of stars 0,
        // 1 and 2 are lit and the later ones are hidden.
        for (int i = 0; i < stars.ChildCount; i++)
            stars.GetChild(i).GetChild(0).Active = i < partner.starLevel;
        Node lines = Need("MaskBG/Right/CurProp");
        // The weapon's level is stored among the skills, under the id from the partner's template.
        // A missing template or skill gives 0, which selects NoAdd below; "w:3" with weapon id "w"
        // gives 3 and selects Add.
        int weaponLevel = partner.skilllDic.GetValueOrDefault(partner.GetPetMainTpl()?.AwakenWeapon ?? "");
        PartnerTexts.Write([lines.GetChild(0).GetComponent<Text>()!, lines.GetChild(1).GetComponent<Text>()!],
            Companions.GetSelfPackageByPartnerInfo(
                partner, weaponLevel > 0 ? PartnerAwakePropAdd.Add : PartnerAwakePropAdd.NoAdd, weaponLevel));
        ShowGifts(partner);
        ShowModel(partner);
    }

    /// <summary>
    /// Goes by the slots in the layout, not by the talents: a slot beyond the end of the array
    /// looks up "" just as an empty talent does.
    /// </summary>
    private void ShowGifts(ThirdPartnerInfo partner)
    {
        Node slots = Need("MaskBG/Right/Gifts");
        for (int i = 0; i < slots.ChildCount; i++)
        {
            Node slot = slots.GetChild(i);
            PartnerGiftTpl? gift = TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(partner.gifts.ElementAtOrDefault(i) ?? "");
            slot.FindChild("Icon")!.Active = gift is not null;
            Button button = slot.GetComponent<Button>()!;
            // Cleared before the test for an empty slot, so that a slot without a talent doesn't
            // keep the handler of a partner shown earlier.
            button.Clicked.Clear();
            if (gift is null)
                continue;
            BindImage(slot.FindChild("Icon")!.GetComponent<Image>(), PartnerTexts.IconOfTalent(gift));
            BindButton(button, () => ShowGift(gift));
        }
    }

    private void ShowGift(PartnerGiftTpl gift)
    {
        Need("GiftDetailPanel").Active = true;
        BindImage(Need<Image>("GiftDetailPanel/BG/Icon"), PartnerTexts.IconOfTalent(gift));
        Need<Text>("GiftDetailPanel/BG/Name").Content = PartnerTexts.NameOfTalent(gift.GiftID);
        BindText(Need<Text>("GiftDetailPanel/BG/Desc"), gift.GiftID + "Desc");
    }

    private void ShowModel(ThirdPartnerInfo partner)
    {
        // Without data for this star level the method ends here, and _model is left unchanged.
        if (TemplateManager.GetTemplateData<PartnerStarData>()?.GetStarInfoByIDAndStarLevel(partner.partnerID, partner.starLevel)
            is not { } star)
            return;
        var look = new RoleModel { needAssemble = false, modelId = star.Model + "_ui", path = ResourceDefine.RoleModelPath };
        // The handle of the previous model goes in as lastInfo, and the callback stores the new
        // one, which OnClose needs to destroy it.
        ModelUIFactory.CreateUIModel("RenderTextureModel_ThirdPartner", Need<RawImage>("MaskBG/RoleImage"), Need("MaskBG/RoleImage"),
            look, lastInfo: _model, callback: info =>
            {
                _model = info;
                info.Greet();
            });
    }
}
