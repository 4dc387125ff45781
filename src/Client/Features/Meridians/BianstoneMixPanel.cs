using System.Globalization;
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>
/// Lets the player choose between a stone's current attributes and those that mixing has drawn. Closing the window decides nothing: the
/// server keeps the offer, and the window opens again later.
/// </summary>
public sealed class BianstoneMixPanel : PanelLogic
{
    /// <summary>The group of a stone's attributes that mixing replaces.</summary>
    private const int SoulGroup = 1;

    private readonly List<Node> _rows = [];
    private NormalItem? _cell;
    private int _pos;

    [OpenWith]
    public void ShowOffer(MeridianItem stone)
    {
        Clear();
        _pos = stone.pos;
        NormalItem.Show(ref _cell, Need("ItemPoint0"), new() { itemInfo = stone.itemInfo, showTip = true });
        float oldPower = stone.packageDic.GetValueOrDefault(SoulGroup, []).Sum(pack => AddRow(stone, pack, Need("oldAttrContainer")));
        float newPower = stone.TempExtractPakList.Split(',')
            .Sum(pack => AddRow(stone, TemplateUtilTools.IntParse(pack), Need("newAttrContainer")));
        (Need("powerUp").Active, Need("powerDown").Active) = (newPower > oldPower, newPower < oldPower);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Button"), HideSelf);
        BindButton(Need<Button>("saveBtn"), () => Decide(keeps: true));
        BindButton(Need<Button>("cancelBtn"), () => Decide(keeps: false));
    }

    protected override void OnHide() => Clear();

    protected override void OnClose(bool forceClose) => Clear();

    private void Decide(bool keeps)
    {
        Meridians.DecideMix(_pos, keeps);
        HideSelf();
    }

    /// <summary>Adds a row with an attribute and how near it is to its maximum. Returns its power.</summary>
    private float AddRow(MeridianItem stone, int package, Node container)
    {
        BasePackInfo attribute = PropManager.GetBaseInfo(package);
        if (attribute.ValueName.Length == 0)
            return 0;
        Node row = Need("mixAttrPrefab").Copy(container);
        row.Active = true;
        _rows.Add(row);
        float amount = float.Parse(attribute.ValueNum, CultureInfo.InvariantCulture);
        int max = UtilsProp.GetMaxAttrValue(attribute.ValueName, stone.ToItem().BianStone?.ExtractionLib ?? 0, 0);
        row.FindChild("attrValue")!.GetComponent<Text>()!.Content = UtilsProp.GetPropNameAndValue(attribute);
        row.FindChild("progressSlider")!.GetComponent<Slider>()!.Value = max == 0 ? 1 : Math.Min(1, amount / max);
        return UtilsProp.BaseCalcPower(attribute.ValueName, amount);
    }

    private void Clear()
    {
        NormalItem.Recycle(ref _cell);
        _rows.ForEach(static row => row.Destroy());
        _rows.Clear();
    }
}
