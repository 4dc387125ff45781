/*
 * Shows one row of the list, with a name that depends on the type of its point, and passes clicks
 * to the action that PointList hands to Open.
 */
namespace Orrin.Client.MainView.Maps;

/// <summary>A point in the map window's list.</summary>
[Layout("MapPanel/SpecialPoint")]
public sealed class SpecialPointInfo : UIBase
{
    private const int MonsterType = 3;

    public SpecialPoint Point { get; private set; } = new();

    public void Open(SpecialPoint point, Action choose)
    {
        Point = point;
        // A player's REM2 is the name itself and gets escaped, while for other types it is a key
        // to look up.
        string name = point.Type == PointList.PlayersType ? Text.Escape(point.REM2) : TextManager.GetNameString(point.REM2)!;
        if (point.Type == MonsterType && TemplateManager.GetTemplateData<NpcClientData>()?.Find(point.REM2) is { } monster)
            name = $"{name} · {UtilTools.FormatWith(TextManager.GetUIString("UnLockSkill"), monster.Level)}";
        Need<Text>("BtnEnter/nameOff").Content = Need<Text>("BtnEnter/Select/nameOn").Content = name;
        BindButton(Need<Button>("BtnEnter"), choose);
        // A row from the pool may still look selected from its last use.
        Choose(false);
    }

    public void Choose(bool isChosen)
    {
        Need("BtnEnter/Select").Active = isChosen;
        Need("BtnEnter/nameOff").Active = !isChosen;
    }
}
