using Orrin.Engine.Windows;

namespace Orrin.Client.Ui;

/// <summary>Shows one text of help; opened with its key.</summary>
public sealed class HelpPromotePanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("Button"), HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (showParams is [string key, ..])
            Need<Text>("content").Content = TextManager.GetUIString(key);
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);
}
