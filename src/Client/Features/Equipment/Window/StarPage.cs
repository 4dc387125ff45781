using Orrin.Client.Features.Character;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>Red pieces win stars. What the piece grants stands beside what it grants with one more.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/StarUpgradeBottom")]
public sealed class StarPage : EquipPage
{
    private const float FlyingSize = 3;
    private const double FlyingTime = 0.5;

    private PriceRow _price = null!;
    private (string Piece, int Stars) _shown = ("", 0);

    protected override (Node Work, Node Nothing) Bodies => (Need("StarUpgradePart"), Need("NoStarUpgradePart"));

    protected override void OnInit()
    {
        _price = Need("StarUpgradePart/Bottom/ItemGrid").GetOrAddComponent<PriceRow>();
        _price.Init();
        BindButton(Need<Button>("StarUpgradePart/Bottom/StarUpgradeBtn"), () => Forge.OnLogicStarUpgrade(Slot), coolTime: 0.5f);
    }

    protected override void OnOpen(params object?[] args)
    {
        _price.Open();
        _shown = ("", 0);
    }

    protected override void OnHide()
    {
        base.OnHide();
        _price.Hide();
        EndFlight();
    }

    protected override bool CanWorkOn(PackDataViewEquipmentItem piece) => piece.itemInfo!.iColorLevel == (int)ItemQuality.Red;

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHead(piece, "StarUpgradePart/Top/ItemPoint", "StarUpgradePart/Top/ItemName", "StarUpgradePart/Top/Lv");
        var equip = (EquipItemInfo)piece.itemInfo!;
        var table = TemplateManager.GetTemplateData<EquipStarUpgradeData>()!;
        int most = table.GetMaxStar(equip.iLimitLevel);
        bool isMost = equip.StarLevel >= most, isNew = _shown.Piece == piece.uniqueId && _shown.Stars < equip.StarLevel;
        if (_shown.Piece != piece.uniqueId)
            EndFlight();
        _shown = (piece.uniqueId, equip.StarLevel);
        ShowStars(isNew ? equip.StarLevel - 1 : equip.StarLevel, most);
        if (isNew)
            StarUpgradeAni(equip.StarLevel, most);

        Need<Text>("StarUpgradePart/Mid/Bg/LeftProp").Content = PropertiesOf(equip, 0);
        Need<Text>("StarUpgradePart/Mid/Bg/RightProp").Content = isMost
            ? TextManager.GetUIString("StarUpgradePanel_Max")
            : PropertiesOf(equip, 1);
        (Need("StarUpgradePart/Bottom/StarUpgradeBtn").Active, Need("StarUpgradePart/Bottom/StarMaxText").Active) = (!isMost, isMost);
        EquipStarUpgradeTpl? next = table.GetStarUpgradeInfo(equip.iLimitLevel, equip.StarLevel + 1);
        _price.Node.Active = next is not null;
        if (next is not null)
            _price.Show((CapitalType)next.CapitalType, next.CapitalNum, next.Items);
    }

    private static string PropertiesOf(EquipItemInfo piece, int more)
        => string.Join('\n', UtilsProp.GetEquipStarProperty(piece, more, translate: true)
            .Select(static property => $"{property.ValueName} {property.ValueNum}"));

    private void ShowStars(int starNum, int most)
    {
        Node row = Need("StarUpgradePart/Top/StarInfo");
        while (row.ChildCount > 0)
            row.GetChild(0).DestroyNow();
        for (int i = 0; i < most; i++)
            Need(i < starNum ? "StarUpgradePart/Top/Shi" : "StarUpgradePart/Top/Kong").Copy(row).Active = true;
    }

    /// <summary>The new star flies to its place.</summary>
    private void StarUpgradeAni(int star, int most)
    {
        Node flying = Need("StarUpgradePart/Top/Flying"), row = Need("StarUpgradePart/Top/StarInfo");
        Tween.Stop(flying);
        (flying.Active, flying.LocalScale, flying.LocalPosition) = (true, new(FlyingSize), default);
        new Sequence(flying)
            .Wait(0.05)
            .Then(() => flying.TweenPosition(row.GetChild(star - 1).Position, FlyingTime)) // the row may be a new one by then
            .Then(flying.TweenScale(1, FlyingTime))
            .With(flying.TweenTurn(new(0, 0, 720), FlyingTime))
            .Then(() =>
            {
                flying.Active = false;
                ShowStars(star, most);
            });
    }

    /// <summary>The star belongs to the piece that has won it.</summary>
    private void EndFlight()
    {
        Node flying = Need("StarUpgradePart/Top/Flying");
        Tween.Stop(flying);
        flying.Active = false;
    }
}
