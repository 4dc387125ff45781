/*
 * Fills a panel that celebrates one partner, in a variant for joining and one for awakening.
 * Celebrate is the entry: it stores the type and the partner, which the other methods read, paints
 * everything once and then listens for property changes, so that a score that arrives later
 * repaints the power. OnInit has to run before it, because it creates the gift copies. Closing
 * destroys the model and calls SetModelShow on the partner window, if there is one.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Partners;

/// <summary>Presents a partner who has joined, or whose weapon has awakened.</summary>
public sealed class PartnerShowPanel : PanelLogic
{
    private const int FanfareSound = 114;
    private const int MaxShownGifts = 4;

    private PartnerDataViewObjectItem? _partner;
    private PartnerShowType _type;
    private ModelUIFactory.UIModelInfo? _model;
    private NodeCopies _gifts = null!;

    [OpenWith]
    public void Celebrate(PartnerShowType type, PartnerDataViewObjectItem partner)
    {
        (_type, _partner) = (type, partner);
        BindText(Need<Text>("Title"), type == PartnerShowType.Active ? "PartnerShowJoined" : "PartnerShowAwakened");
        Need<Text>("Name").Content = PartnerTexts.GetPartnerColorNameStr(partner.partnerID);
        // Someone who has just joined has no earlier state to compare with, so the second column
        // is hidden.
        Need("Prop/CurProp").Active = type != PartnerShowType.Active;
        PartnerTexts.RefreshPropertyTextList(type, partner,
            [Need<Text>("Prop/LastProp/PropertyText1"), Need<Text>("Prop/LastProp/PropertyText2")],
            [Need<Text>("Prop/CurProp/PropertyText1"), Need<Text>("Prop/CurProp/PropertyText2")]);
        ShowPower();
        ShowGifts(partner);
        ShowSkill(partner);
        ShowModel(partner);
        ObjectManager.mRole?.Get<Companions>().onPropertyChangeFunc.Add(this, OnPartnerPropChange);
    }

    protected override void OnInit()
    {
        _gifts = new(Need("Gift"), Need("Words/Gifts"));
        BindButton(Need<Button>("ConfirmBtn"), HideSelf);
    }

    protected override void OnClose(bool forceClose)
    {
        ModelUIFactory.DestroyAndClear(ref _model);
        UIManager.GetPanelScript<PartnerPanel>()?.SetModelShow();
    }

    protected override Button FindEscapeButton() => Need<Button>("ConfirmBtn");

    private void OnPartnerPropChange((string Property, string PartnerId) news)
    {
        // Property and partner must both match. The partner is then looked up again, and if none
        // is found, the panel keeps what it shows.
        if (news != (PartnerDataView.Score, _partner?.partnerID)
            || ObjectManager.mRole?.Get<Companions>().GetViewPartnerInfoByID(news.PartnerId) is not { } partner)
            return;
        _partner = partner;
        ShowPower();
    }

    private void ShowPower()
    {
        // For a new partner the first text holds the present score, and the arrow and the second
        // text are hidden. Otherwise the two read from lastScore to score, such as 412 and 450.
        bool isNew = _type == PartnerShowType.Active;
        (Need("Power/Arrow").Active, Need("Power/NewPowerText").Active) = (!isNew, !isNew);
        Need<Text>("Power/PowerText").Content = $"{(isNew ? _partner!.score : _partner!.lastScore):N0}";
        Need<Text>("Power/NewPowerText").Content = $"{_partner.score:N0}";
    }

    private void ShowGifts(PartnerDataViewObjectItem partner)
    {
        // Records without a template are dropped before the limit applies, so they don't use up
        // one of the four places. None, A, B, none, C, D, E gives A, B, C, D.
        PartnerGiftTpl[] gifts =
            [.. partner.dicGiftRecord.Values.Select(static gift => gift.GetTpl()).OfType<PartnerGiftTpl>().Take(MaxShownGifts)];
        Need("Words/Gifts").Active = _type == PartnerShowType.Active && gifts.Length > 0;
        _gifts.Show(gifts, (icon, gift) => BindImage(icon.GetComponent<Image>(), PartnerTexts.IconOfTalent(gift)));
    }

    private void ShowSkill(PartnerDataViewObjectItem partner)
    {
        // Skill and weapon bonus show only for Awake and the gifts only for Active, so they never
        // appear together. The texts are filled in either case.
        string skill = partner.GetPetMainTpl()?.AwakenSkill ?? "";
        (Need("Words/Skill").Active, Need("Words/RoleAddProp").Active) = (_type == PartnerShowType.Awake, _type == PartnerShowType.Awake);
        Need<Text>("Words/RoleAddProp").Content = SubPartnerAwake.WeaponBonus(partner.GetPetMainTpl()?.AwakenWeapon ?? "", 1);
        Need<UISprite>("Words/Skill/Ring/Icon").spriteName = PartnerTexts.GetPartnerSkillIcon(skill);
        Need<Text>("Words/Skill/SkillDesc").Content = PartnerTexts.ShowSkillDes(skill, 1);
    }

    private void ShowModel(PartnerDataViewObjectItem partner)
    {
        string model = TemplateManager.GetTemplateData<PartnerStarData>()
            ?.GetStarInfoByIDAndStarLevel(partner.partnerID, partner.starLevel)?.Model ?? "";
        RawImage picture = Need<RawImage>("RoleImage");
        // The previous model goes in as lastInfo, and the callback stores the new one, which
        // OnClose later destroys. Greeting, effects and sound wait for the callback, because the
        // first effect is attached to the finished model.
        ModelUIFactory.CreateUIModel("RenderTextureModel", picture, picture.Node,
            new() { modelId = model + "_ui", path = ResourceDefine.RoleModelPath, needAssemble = false }, lastInfo: _model,
            callback: info =>
            {
                _model = info;
                info.Greet();
                EffectControl.PlayPosEffect(Messages.MessageDefine.EUIROLERENOVATE, default, GameLayer.Layer_UIEffect, trans: info.oModel);
                EffectControl.PlayUIEffect(_type == PartnerShowType.Awake ? "EUI_Partner02" : "EUI_Partner03", Need("EffectLocation"));
                SoundControl.PlayUIAudio(FanfareSound);
            });
    }
}
