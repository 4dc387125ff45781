using Orrin.Client.App;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Activities;

/// <summary>A picture book about the game's activities, which each role sees once.</summary>
public sealed class ActivityIntroPanel : PanelLogic
{
    private string[] names = [];
    private int index;

    protected override void OnInit()
    {
        names = GameConfigManager.GetStrVal("ActivityIntroImgs").Split(',', StringSplitOptions.RemoveEmptyEntries);
        BindButton("BtnClose", HideSelf);
        BindButton("LeftBtn", () => Switch(-1));
        BindButton("RightBtn", () => Switch(1));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is { } role)
            Config.SetFirstInMainCity(role.Name);
        Switch(0);
    }

    private void Switch(int direction)
    {
        if (index + direction < 0 || index + direction >= names.Length)
            return;
        index += direction;
        Need("LeftBtn").Active = index != 0;
        Need("RightBtn").Active = index < names.Length - 1;
        BindImage(Need<Image>("Img"), ResourceDefine.ActivityNoticePath + names[index]);
        BindText("RuleText", $"ActivityIntroPanel_Rule{index}");
        BindText("ConditionText", $"ActivityIntroPanel_Condition{index}");
        BindText("TimeText", $"ActivityIntroPanel_Time{index}");
    }
}
