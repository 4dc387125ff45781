/*
 * Shows a red piece's stars, its attributes now and with one more star, and the price of that
 * star. The button only passes the slot to Forge; the page recognises a success when ShowPiece
 * next runs and the same piece has more stars than _shown recorded. It then draws the row one star
 * short and lets StarUpgradeAni fly the last one in, after which the full row is drawn. OnInit
 * must come first, as it creates the price row.
 */
using Orrin.Client.Features.Character;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Adds stars to red pieces.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/StarUpgradeBottom")]
public sealed class StarPage : EquipPage
{
    private const float FlightStartScale = 3;
    private const double FlightSeconds = 0.5;

    private PriceRow _price = null!;
    /// <summary>
    /// The piece drawn last and its stars, compared with the next draw to tell a new star from a
    /// mere repaint or a change of piece.
    /// </summary>
    private (string Piece, int Stars) _shown = ("", 0);

    protected override (Node Upgrade, Node None) Parts => (Need("StarUpgradePart"), Need("NoStarUpgradePart"));

    protected override void OnInit()
    {
        _price = Need("StarUpgradePart/Bottom/ItemGrid").GetOrAddComponent<PriceRow>();
        _price.Init();
        BindButton(Need<Button>("StarUpgradePart/Bottom/StarUpgradeBtn"), () => Forge.OnLogicStarUpgrade(Slot), coolTime: 0.5f);
    }

    protected override void OnOpen(params object?[] args)
    {
        _price.Open();
        // Forgets the last draw, so that a star gained while the page was closed is not animated
        // as new.
        _shown = ("", 0);
    }

    protected override void OnHide()
    {
        base.OnHide();
        _price.Hide();
        StopAnimation();
    }

    protected override bool CanUpgrade(PackDataViewEquipmentItem piece) => piece.itemInfo!.iColorLevel == (int)ItemQuality.Red;

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHeader(piece, "StarUpgradePart/Top/ItemPoint", "StarUpgradePart/Top/ItemName", "StarUpgradePart/Top/Lv");
        var equip = (EquipItemInfo)piece.itemInfo!;
        var table = TemplateManager.GetTemplateData<EquipStarUpgradeData>()!;
        int maxStars = table.GetMaxStar(equip.iLimitLevel);
        // With 3 stars recorded and 4 now on the same piece, isNew is true: 3 are drawn and the
        // fourth flies in. A different piece with more stars is not new.
        bool isMaximum = equip.StarLevel >= maxStars, isNew = _shown.Piece == piece.uniqueId && _shown.Stars < equip.StarLevel;
        // The animation ends by drawing the row for the piece it began with, which would overwrite
        // the row of this one.
        if (_shown.Piece != piece.uniqueId)
            StopAnimation();
        // Must follow the comparison above, which needs the old values.
        _shown = (piece.uniqueId, equip.StarLevel);
        ShowStars(isNew ? equip.StarLevel - 1 : equip.StarLevel, maxStars);
        if (isNew)
            StarUpgradeAni(equip.StarLevel, maxStars);

        Need<Text>("StarUpgradePart/Mid/Bg/LeftProp").Content = PropertiesOf(equip, 0);
        // The right column previews one more star, or says that the maximum is reached.
        Need<Text>("StarUpgradePart/Mid/Bg/RightProp").Content = isMaximum
            ? TextManager.GetUIString("StarUpgradePanel_Max")
            : PropertiesOf(equip, 1);
        (Need("StarUpgradePart/Bottom/StarUpgradeBtn").Active, Need("StarUpgradePart/Bottom/StarMaxText").Active) = (!isMaximum, isMaximum);
        // Looks up the row of the following star, for example 5 for a piece with 4. Without such a
        // row the price is hidden.
        EquipStarUpgradeTpl? next = table.GetStarUpgradeInfo(equip.iLimitLevel, equip.StarLevel + 1);
        _price.Node.Active = next is not null;
        if (next is not null)
            _price.Show((CapitalType)next.CapitalType, next.CapitalNum, next.Items);
    }

    private static string PropertiesOf(EquipItemInfo piece, int extraStars)
        => string.Join('\n', UtilsProp.GetEquipStarProperty(piece, extraStars, translate: true)
            .Select(static property => $"{property.ValueName} {property.ValueNum}"));

    private void ShowStars(int starNum, int maxStars)
    {
        Node row = Need("StarUpgradePart/Top/StarInfo");
        // Relies on DestroyNow removing the child at once; otherwise ChildCount would not fall and
        // the loop would not end.
        while (row.ChildCount > 0)
            row.GetChild(0).DestroyNow();
        // For 3 of 5 stars this copies Shi three times and then Kong twice, so the child index is
        // the star's number less one.
        for (int i = 0; i < maxStars; i++)
            Need(i < starNum ? "StarUpgradePart/Top/Shi" : "StarUpgradePart/Top/Kong").Copy(row).Active = true;
    }

    /// <summary>Animates the new star, which flies to its position in the row.</summary>
    private void StarUpgradeAni(int star, int maxStars)
    {
        Node flying = Need("StarUpgradePart/Top/Flying"), row = Need("StarUpgradePart/Top/StarInfo");
        // Ends an earlier flight first, as its last step would hide the node in the middle of this
        // one.
        Tween.Stop(flying);
        (flying.Active, flying.LocalScale, flying.LocalPosition) = (true, new(FlightStartScale), default);
        new Sequence(flying)
            .Wait(0.05)
            .Then(() => flying.TweenPosition(row.GetChild(star - 1).Position, FlightSeconds)) // the row may be drawn anew by then
            .Then(flying.TweenScale(1, FlightSeconds))
            .With(flying.TweenTurn(new(0, 0, 720), FlightSeconds))
            .Then(() =>
            {
                flying.Active = false;
                // Only now does the row get the new star, in the place that was drawn empty.
                ShowStars(star, maxStars);
            });
    }

    private void StopAnimation()
    {
        Node flying = Need("StarUpgradePart/Top/Flying");
        Tween.Stop(flying);
        // A stopped sequence does not reach the step that hides the star, so it is hidden here.
        flying.Active = false;
    }
}
