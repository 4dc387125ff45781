/*
 * Leafs through the pictures named in the ActivityIntroImgs setting, with texts whose keys end in
 * the picture's index. Opening and both arrows go through Switch, which keeps _index within the
 * list. Opening doesn't reset _index.
 */
using Orrin.Client.App;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Activities;

/// <summary>A picture guide to the game's activities.</summary>
public sealed class ActivityIntroPanel : PanelLogic
{
    private string[] _names = [];
    private int _index;

    protected override void OnInit()
    {
        _names = GameConfigManager.GetStrVal("ActivityIntroImgs").Split(',', StringSplitOptions.RemoveEmptyEntries);
        BindButton("BtnClose", HideSelf);
        BindButton("LeftBtn", () => Switch(-1));
        BindButton("RightBtn", () => Switch(1));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is { } role)
            Config.SetFirstInMainCity(role.Name);
        // A step of 0 draws the current picture and sets the arrows without moving.
        Switch(0);
    }

    private void Switch(int direction)
    {
        // With 3 pictures, a step of 1 from index 2 gives 3 and is ignored. Without pictures even
        // a step of 0 ends here.
        if (_index + direction < 0 || _index + direction >= _names.Length)
            return;
        _index += direction;
        Need("LeftBtn").Active = _index != 0;
        Need("RightBtn").Active = _index < _names.Length - 1;
        BindImage(Need<Image>("Img"), ResourceDefine.ActivityNoticePath + _names[_index]);
        BindText("RuleText", $"ActivityIntroPanel_Rule{_index}");
        BindText("ConditionText", $"ActivityIntroPanel_Condition{_index}");
        BindText("TimeText", $"ActivityIntroPanel_Time{_index}");
    }
}
