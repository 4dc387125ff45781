using Orrin.Client.MainView;

namespace Orrin.Client.Features.Nations;

/// <summary>The king selects the building at which a skill takes effect.</summary>
public sealed class OfficialSkillSelectPanel : PanelLogic
{
    private NodeCopies _flags = null!;

    /// <summary>The buildings of the current battle at which a king's skill works. Empty without such a battle.</summary>
    public static List<BattleBuilding> Buildings =>
        TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildsByType(ObjectManager.mRole?.Battle?.KingsBuildings ?? 0)
            .FindAll(static row => row.BuildingType is 1 or 2) ?? [];

    protected override void OnInit()
    {
        _flags = new(Need("FlagRow"), Need("Buildings"));
        BindButton("CloseBtn", HideSelf, ButtonAniType.none);
    }

    [OpenWith]
    public void Show(List<BattleBuilding> buildings) => _flags.Show(buildings, (flag, row) =>
    {
        flag.Find("Icon")!.GetComponent<UISprite>()!.spriteName = ForOwnSide(row.SpriteName);
        flag.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(ForOwnSide(row.NpcID)) ?? "";
        BindButton(flag.GetComponent<Button>(), () =>
        {
            PlayerMainPanel.Get<SkillBar>()?.PlayOfficialSkill(UtilTools.IntParse(row.ID));
            HideSelf();
        });
    });

    /// <summary>A text of the table may have a value for each nation, separated by a comma.</summary>
    private static string ForOwnSide(string values) =>
        values.Split(',') is [var first, var second] ? ObjectManager.mRole?.Nation == 2 ? second : first : values;
}
