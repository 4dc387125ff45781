using Orrin.Client.MainView;

namespace Orrin.Client.Features.Nations;

/// <summary>A king's skill works at one of the buildings of the battle that is on: he chooses at which.</summary>
public sealed class OfficialSkillSelectPanel : PanelLogic
{
    private NodeCopies _flags = null!;

    /// <summary>Those of the battle in which the role is; none elsewhere.</summary>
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
        flag.Find("Icon")!.GetComponent<UISprite>()!.spriteName = OfSide(row.SpriteName);
        flag.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(OfSide(row.NpcID)) ?? "";
        BindButton(flag.GetComponent<Button>(), () =>
        {
            PlayerMainPanel.Get<SkillBar>()?.PlayOfficialSkill(UtilTools.IntParse(row.ID));
            HideSelf();
        });
    });

    /// <summary>Tables give one for each side, between commas.</summary>
    private static string OfSide(string both) =>
        both.Split(',') is [var first, var second] ? ObjectManager.mRole?.Nation == 2 ? second : first : both;
}
